/*
 * Registers what must hold for clothes of the player and of elves. The setup gives an elf, a coat
 * and points that later checks build on; form updates then give one piece each, to see that the
 * wardrobe, catalogue, suit, story and collection forms follow. Retries cover putting clothes on
 * and taking rewards. Two player actions change what is worn before the new login, after which
 * clothes, worn pieces and dresses must be the same.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class FashionPromises : Promises
{
    private const int c_Face = 840201;
    private const int c_Hair = 840202;
    private const int c_Frock = 1100501;
    private const int c_Petalpip = 100506;
    private const int c_FirstSuit = 850001;
    private const int c_PuddleCoat = 840303;
    private const int c_Eyes = 840401;
    private const int c_MoonClerk = 850004;

    public FashionPromises()
    {
        AddSetup(static player =>
        {
            player.Give(c_Petalpip, 1, new CommonMap.RESOURCE());
            player.Give(c_PuddleCoat, 1, new CommonMap.RESOURCE());
            player[CurrencyType.ClothbookPoint] = 130;
        });
        ExpectFormUpdate(UIFormId.RoleDressForm, static (player, gains) => player.Give(c_Face, 1, gains));
        ExpectFormUpdate(UIFormId.RoleDressForm, static (player, gains) => player.Give(c_Frock, 1, gains), tab: "ElfToggle");
        ExpectFormUpdate(UIFormId.FashionCatalogForm, static (player, gains) => player.Give(c_Hair, 1, gains));
        ExpectFormUpdate(UIFormId.FashionSuitForm, static (player, gains) => player.Give(c_Eyes, 1, gains));
        ExpectFormUpdate(
            UIFormId.FashionStoryForm,
            static (player, gains) => player.Give(c_MoonClerk, 1, gains),
            new StoryPar(c_MoonClerk)
        );
        ExpectFormUpdate(UIFormId.FashionCollectForm, static (player, gains) => player.Give((int)CurrencyType.ClothbookPoint, 10, gains));
        ExpectFormUpdate(
            UIFormId.UserInfoForm,
            static () =>
            {
                // Changes the hair alone: the call sets the whole outfit at once, so the other
                // pieces are read from what is worn now and passed back. A piece that isn't worn
                // has no entry and goes in as 0.
                var worn = UserDataManager.Instance.UserCurrentPartTypeIdDicts;
                UserDataManager.Instance.NotifyUSER_PROTAGONIST_SET_DRESS(
                    worn.GetValueOrDefault(1),
                    c_Hair,
                    worn.GetValueOrDefault(3),
                    worn.GetValueOrDefault(4),
                    0,
                    0,
                    static () => { }
                );
            }
        );
        // The outcome is the piece worn under key 3, read with the indexer, so an entry must be
        // there before the tap as well as after it.
        ExpectRetryWorks(
            UIFormId.RoleDressForm,
            "m_BtnConfirm",
            static () => UserDataManager.Instance.UserCurrentPartTypeIdDicts[3],
            tab: "Rain Walker"
        );
        // True while the first suit still has a reward to take, so a tap that works turns it to
        // false.
        ExpectRetryWorks(
            UIFormId.FashionStoryForm,
            "BtnReward",
            static () => FashionCatalogManager.Instance.HasUnclaimedReward(c_FirstSuit),
            new StoryPar(c_FirstSuit)
        );
        ExpectRetryWorks(UIFormId.FashionCollectForm, "BtnReward", static () => FashionCatalogManager.Instance.userDressHandbookLevel);
        // Unlike the deed above, this passes 0 for the other pieces instead of keeping what is
        // worn.
        AddPlayerAction(static () =>
            UserDataManager.Instance.NotifyUSER_PROTAGONIST_SET_DRESS(c_Face, c_Hair, 0, 0, 0, 0, static () => { })
        );
        // Puts the frock on the elf from the setup. Her server id is known only in the running
        // game, so it is looked up when the action runs; without her in the list, index 0 would
        // throw. In this class the frock itself comes from the update on the ElfToggle tab.
        AddPlayerAction(static () =>
            ElfDressManager.Instance.C_ELF_DRESS_UPDATE(
                null,
                [
                    new WEAR_DRESS
                    {
                        WearType = 2,
                        ConfigId = c_Petalpip,
                        ElfId = ElfMgr.Instance.GetElfsList(c_Petalpip)[0].ElfServerId,
                        DressId = c_Frock,
                    },
                ]
            )
        );
        // Flattens the lists of all part types into one, so that each piece counts and not the
        // lists that hold them.
        ExpectStateKept(
            "clothes",
            static () => UserDataManager.Instance.UserCurrentHavePartTypeDicts.Values.SelectMany(static parts => parts)
        );
        ExpectStateKept("what is worn", static () => UserDataManager.Instance.UserCurrentPartTypeIdDicts);
        ExpectStateKept("elves' dresses", static () => UserDataManager.Instance.DicInfo);
        ExpectStateKept("dresses for elves", static () => UserDataManager.Instance.eLF_DRESS_INFOs.Select(static dress => dress.ItemId));
        ExpectStateKept("the fashion book", static () => FashionCatalogManager.Instance.m_HandbookElfDressCollectedConfigIds);
    }
}
