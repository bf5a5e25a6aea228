using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class FashionPromises : Promises
{
    private const int c_Cap = 840201;
    private const int c_Coat = 840202;
    private const int c_Frock = 1100501;
    private const int c_Petalpip = 100506;
    private const int c_FirstSuit = 850001;
    private const int c_Boots = 840303;
    private const int c_Eyes = 840401;
    private const int c_MoonClerk = 850004;

    public FashionPromises()
    {
        Begins(static player =>
        {
            player.Give(c_Petalpip, 1, new CommonMap.RESOURCE());
            player.Give(c_Boots, 1, new CommonMap.RESOURCE());
            player[CurrencyType.ClothbookPoint] = 130;
        });
        Follows(UIFormId.RoleDressForm, static (player, gains) => player.Give(c_Cap, 1, gains));
        Follows(UIFormId.RoleDressForm, static (player, gains) => player.Give(c_Frock, 1, gains), tab: "ElfToggle");
        Follows(UIFormId.FashionCatalogForm, static (player, gains) => player.Give(c_Coat, 1, gains));
        Follows(UIFormId.FashionSuitForm, static (player, gains) => player.Give(c_Eyes, 1, gains));
        Follows(UIFormId.FashionStoryForm, static (player, gains) => player.Give(c_MoonClerk, 1, gains), new StoryPar(c_MoonClerk));
        Follows(UIFormId.FashionCollectForm, static (player, gains) => player.Give((int)CurrencyType.ClothbookPoint, 10, gains));
        Follows(UIFormId.UserInfoForm, static () =>
        {
            var worn = UserDataManager.Instance.UserCurrentPartTypeIdDicts;
            UserDataManager.Instance.NotifyUSER_PROTAGONIST_SET_DRESS(worn.GetValueOrDefault(1), c_Coat, worn.GetValueOrDefault(3), worn.GetValueOrDefault(4), 0, 0, static () => { });
        });
        Retries(UIFormId.RoleDressForm, "m_BtnConfirm", static () => UserDataManager.Instance.UserCurrentPartTypeIdDicts[3], tab: "Rain Walker");
        Retries(UIFormId.FashionStoryForm, "BtnReward", static () => FashionCatalogManager.Instance.IsDue(c_FirstSuit), new StoryPar(c_FirstSuit));
        Retries(UIFormId.FashionCollectForm, "BtnReward", static () => FashionCatalogManager.Instance.userDressHandbookLevel);
        Does(static () => UserDataManager.Instance.NotifyUSER_PROTAGONIST_SET_DRESS(c_Cap, c_Coat, 0, 0, 0, 0, static () => { }));
        Does(static () => ElfDressManager.Instance.C_ELF_DRESS_UPDATE(null,
            [new WEAR_DRESS { WearType = 2, ConfigId = c_Petalpip, ElfId = ElfMgr.Instance.GetElfsList(c_Petalpip)[0].ElfServerId, DressId = c_Frock }]));
        Keeps("clothes", static () => UserDataManager.Instance.UserCurrentHavePartTypeDicts.Values.SelectMany(static parts => parts));
        Keeps("what is worn", static () => UserDataManager.Instance.UserCurrentPartTypeIdDicts);
        Keeps("elves' dresses", static () => UserDataManager.Instance.DicInfo);
        Keeps("dresses for elves", static () => UserDataManager.Instance.eLF_DRESS_INFOs.Select(static dress => dress.ItemId));
        Keeps("the fashion book", static () => FashionCatalogManager.Instance.m_HandbookElfDressCollectedConfigIds);
    }
}
