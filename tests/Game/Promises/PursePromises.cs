/*
 * Hands the inherited Promises methods a set of lambdas about the player's currencies, level,
 * settings, bag, board and red dots. Setups and server changes act on a Player, while the checks
 * read the game's own managers, such as UserDataManager and BackpackMgr. Those reads happen when a
 * lambda is called, not while the constructor runs. LitBelow supplies the red dot check, and
 * s_Brought narrows the board check.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What the player is, has in the purse and the bag, and what is marked as new.</summary>
internal sealed class PursePromises : Promises
{
    private const int c_Elf = 100103;
    /// <summary>
    /// Left out of the board check, together with the ids in s_Brought.
    /// </summary>
    private const int c_Shell = 210103;
    private const int c_MoreGold = 5;

    /// <summary>
    /// Built once from the item table when the static fields are initialised, so World.Tables has
    /// to be loaded by then.
    /// </summary>
    private static readonly HashSet<int> s_Brought = [.. World.Tables.DTItemDef.DataList.Select(static row => row.NearbyCreate)];

    public PursePromises()
    {
        // The gains go into a fresh RESOURCE that nothing here reads again.
        AddSetup(static player => player.Give((int)CurrencyType.BagExpansionItem, 5, new CommonMap.RESOURCE()));
        ExpectFormUpdate(UIFormId.UserInfoForm, static (player, gains) => player.Give(c_Elf, 1, gains));
        ExpectFormUpdate(
            UIFormId.BackpackForm,
            static (player, gains) => player.Give((int)CurrencyType.TravelTicket, 1, gains),
            tab: "Purse"
        );
        // The bag's limit is part of the form's parameter, so a lambda builds it and picks up the
        // limit of that moment.
        ExpectFormUpdate(
            UIFormId.CommonExpansionForm,
            static (player, gains) => player.Give((int)CurrencyType.BagExpansionItem, 1, gains),
            static object? () =>
                new CommonExpansionFormParams(BackpackMgr.Instance.TravellingBagItemUpperLimit, CurrencyType.BagExpansionItem)
        );
        ExpectFormUpdate(
            UIFormId.ItemAccessForm,
            static (player, gains) => player.Give((int)CurrencyType.Gold, 1, gains),
            new ItemAccessFormParam((int)CurrencyType.Gold, 0)
        );
        // The bag's limit is the value to watch. The price pairs a currency id with an amount, and
        // both come from the config rather than from a number written here.
        ExpectRetryWorks(
            UIFormId.CommonExpansionForm,
            "m_BtnExpansion",
            static () => BackpackMgr.Instance.TravellingBagItemUpperLimit,
            static object? () =>
                new CommonExpansionFormParams(BackpackMgr.Instance.TravellingBagItemUpperLimit, CurrencyType.BagExpansionItem),
            price: static () =>
                ((int)CurrencyType.BagExpansionItem, GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PackingExpansionCount)
        );
        // Each amount is paired with its type, so a difference shows which currency it belongs to.
        ExpectStateKept(
            "the purse",
            static () =>
                Enum.GetValues<CurrencyType>().Select(static type => (type, UserDataManager.Instance.GetCurrencyOrProps((int)type)))
        );
        AddServerChange(static (player, _) => player.RaiseAttributes([(c_MoreGold, 500)]));
        ExpectStateKept(
            "what the purse can hold",
            static () =>
                Enum.GetValues<CurrencyType>().Select(static type => (type, UserDataManager.Instance.GetMaxCurrencyOrProps((int)type)))
        );
        ExpectStateKept(
            "the level",
            static () =>
                new[]
                {
                    UserDataManager.Instance.GetLevel(),
                    UserDataManager.Instance.GetExp(),
                    UserDataManager.Instance.GetElfPower(),
                    UserDataManager.Instance.GetComfort(),
                }
        );
        // First throws unless the board holds an item that is alive, unlocked, draggable and
        // allowed in storage.
        AddPlayerAction(static () =>
            ItemMgr.Instance.PutInTravellingBag(
                ItemMgr
                    .Instance.ItemDic.Values.First(static item =>
                        item is { Info: { Dead: false, IsLock: false }, IsInADraggableState: true } && !item.Info.ItemDef.CantStorage
                    )
                    .ItemId,
                showTips: true
            )
        );
        // The form of the settings shows them.
        AddPlayerAction(static () =>
        {
            // Mixes true and false, so a reset of all seven to one value would not give the same
            // result.
            var setting = SettingManager.Instance;
            setting.SetMerge5(true);
            setting.SetContinuousMerge(false);
            setting.SetCoverMerge(true);
            setting.SetShowMergeCount(false);
            setting.SetElfMerge5(true);
            setting.SetMagnetBtnShow(false);
            setting.SetBackpackBtnShow(false);
        });
        // Compares the keys of the bag, not what is stored under them.
        ExpectStateKept("the bag", static () => BackpackMgr.Instance.TravellingBagDic.Keys);
        // Squirrels and others bring more at any time.
        ExpectStateKept(
            "the board",
            static () =>
                ItemMgr
                    .Instance.ItemDic.Values.Select(static item => item.Info.DefId)
                    .Where(static id => id != c_Shell && !s_Brought.Contains(id))
        );
        // A leaf gives its full name if its value is above zero, and a parent gives just what its
        // children give. With two leaves at 0 and 3, the result is the name of the second.
        ExpectStateKept("red dots", static () => LitBelow(GameEntry.RedDot.Root));
    }

    /// <summary>Neighbours go on talking meanwhile, so their marks don't count.</summary>
    public static IEnumerable<string> LitBelow(RedDotNode node) =>
        node.Name == "WorldChat" ? []
        : node.ChildCount == 0
            ? node.Value > 0 ? [node.FullName]
                : []
        : node.GetAllChild().SelectMany(LitBelow);
}
