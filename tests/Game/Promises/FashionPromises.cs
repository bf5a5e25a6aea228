using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class FashionPromises : Promises
{
    private const int c_Cap = 840201, c_Coat = 840202, c_Frock = 1100501, c_Petalpip = 100506;

    public FashionPromises()
    {
        Begins(static player => player.Give(c_Petalpip, 1, new CommonMap.RESOURCE()));
        Follows(UIFormId.RoleDressForm, static (player, gains) => player.Give(c_Cap, 1, gains));
        Follows(UIFormId.FashionCatalogForm, static (player, gains) => player.Give(c_Coat, 1, gains));
        Happens(static (player, gains) => player.Give(c_Frock, 1, gains));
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
