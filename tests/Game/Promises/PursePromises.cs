using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What the player is, has in the purse and the bag, and what is marked as new.</summary>
internal sealed class PursePromises : Promises
{
    private const int c_Elf = 100103;
    private const int c_Shell = 210103;
    private const int c_MoreGold = 5;

    private static readonly HashSet<int> s_Brought = [.. World.Tables.DTItemDef.DataList.Select(static row => row.NearbyCreate)];

    public PursePromises()
    {
        Begins(static player => player.Give((int)CurrencyType.BagExpansionItem, 5, new CommonMap.RESOURCE()));
        Follows(UIFormId.UserInfoForm, static (player, gains) => player.Give(c_Elf, 1, gains));
        Follows(UIFormId.BackpackForm, static (player, gains) => player.Give((int)CurrencyType.TravelTicket, 1, gains), tab: "Purse");
        Follows(UIFormId.CommonExpansionForm, static (player, gains) => player.Give((int)CurrencyType.BagExpansionItem, 1, gains),
            static object? () => new CommonExpansionFormParams(BackpackMgr.Instance.TravellingBagItemUpperLimit, CurrencyType.BagExpansionItem));
        Follows(UIFormId.ItemAccessForm, static (player, gains) => player.Give((int)CurrencyType.Gold, 1, gains),
            new ItemAccessFormParam((int)CurrencyType.Gold, 0));
        Retries(UIFormId.CommonExpansionForm, "m_BtnExpansion", static () => BackpackMgr.Instance.TravellingBagItemUpperLimit,
            static object? () => new CommonExpansionFormParams(BackpackMgr.Instance.TravellingBagItemUpperLimit, CurrencyType.BagExpansionItem),
            price: static () => ((int)CurrencyType.BagExpansionItem, GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PackingExpansionCount));
        Keeps("the purse", static () => Enum.GetValues<CurrencyType>().Select(static type => (type, UserDataManager.Instance.GetCurrencyOrProps((int)type))));
        Happens(static (player, _) => player.Raise([(c_MoreGold, 500)]));
        Keeps("what the purse can hold", static () => Enum.GetValues<CurrencyType>().Select(static type => (type, UserDataManager.Instance.GetMaxCurrencyOrProps((int)type))));
        Keeps("the level", static () => new[] { UserDataManager.Instance.GetLevel(), UserDataManager.Instance.GetExp(), UserDataManager.Instance.GetElfPower(), UserDataManager.Instance.GetComfort() });
        Does(static () => ItemMgr.Instance.PutInTravellingBag(ItemMgr.Instance.ItemDic.Values.First(static item => item is { Info: { Dead: false, IsLock: false }, IsInADraggableState: true }
            && !item.Info.ItemDef.CantStorage).ItemId, showTips: true));
        // The form of the settings shows them.
        Does(static () =>
        {
            var setting = SettingManager.Instance;
            setting.SetMerge5(true);
            setting.SetContinuousMerge(false);
            setting.SetCoverMerge(true);
            setting.SetShowMergeCount(false);
            setting.SetElfMerge5(true);
            setting.SetMagnetBtnShow(false);
            setting.SetBackpackBtnShow(false);
        });
        Keeps("the bag", static () => BackpackMgr.Instance.TravellingBagDic.Keys);
        // Squirrels and others bring more at any time.
        Keeps("the board", static () => ItemMgr.Instance.ItemDic.Values.Select(static item => item.Info.DefId).Where(static id => id != c_Shell && !s_Brought.Contains(id)));
        Keeps("red dots", static () => LitBelow(GameEntry.RedDot.Root));
    }

    /// <summary>Neighbours go on talking meanwhile, so their marks don't count.</summary>
    public static IEnumerable<string> LitBelow(RedDotNode node) =>
        node.Name == "WorldChat" ? [] : node.ChildCount == 0 ? node.Value > 0 ? [node.FullName] : [] : node.GetAllChild().SelectMany(LitBelow);
}
