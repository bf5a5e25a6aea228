/*
 * Fills the table by which ConditionMgr judges conditions: for each kind, how to read the current
 * value, which target it must reach and what name to show. IsMeetCondition compares the two, and
 * the subscriptions at the end of Init call OnChanged, which looks again at those waiting for that
 * kind. A kind missing from m_Items counts as met, so leaving one out opens what it should lock.
 */
namespace Vantry.Game;

public partial class ConditionMgr
{
    private readonly Dictionary<Condition, ConditionItem> m_Items = [];

    /// <summary>How each kind of condition is measured, and what tells that its value may have changed.</summary>
    public override void Init()
    {
        var player = UserDataManager.Instance;
        Add(Condition.Level, _ => player.GetLevel());
        Add(Condition.Power, _ => player.GetPowerMax());
        Add(Condition.Comfort, _ => player.GetComfortMax());
        Add(Condition.IsFavor, _ => player.GetIslandElfFavorLevel());
        Add(Condition.Have, condition => Have(condition), null, NameOfThing);
        Add(Condition.Get, condition => player.GetCurrencyCumulativeValue((CurrencyType)(condition.A ?? 0)), null, NameOfThing);
        // C is the function's id here, not an amount, so the target is fixed at 1. Compared with
        // the default target, an unlocked function 7 would give 1 against 7 and never be met.
        Add(Condition.UnlockFunction, condition => FunctionUnlockMgr.Instance.IsUnlocked((GameFunctionType)condition.C) ? 1 : 0, _ => 1, condition =>
            GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault((GameFunctionType)condition.C)?.Name ?? "");
        // Measured by features that this player hasn't met.
        foreach (var later in (ReadOnlySpan<Condition>)
            [Condition.Travel, Condition.Order, Condition.TechTree, Condition.FriendLevel, Condition.WateredCount, Condition.Train, Condition.MockBuildLevel,
             Condition.UnlockMockBuild, Condition.KitchenLevel, Condition.KitchenLevel1, Condition.FoodDevelop, Condition.GetCopperCoin, Condition.Postcard, Condition.TravelLevel])
        {
            // A value of 0 keeps any condition with a C of 1 or more unmet.
            Add(later, _ => 0);
        }
        Scope.Subscribe<UserLevelUpdateEventArgs>(_ => OnChanged(Condition.Level));
        Scope.Subscribe<ElfPowerUpdateEventArgs>(_ => OnChanged(Condition.Power));
        Scope.Subscribe<ComfortUpdateEventArgs>(_ => OnChanged(Condition.Comfort));
        Scope.Subscribe<GameFunctionLockStateUpdateEventArgs>(_ => OnChanged(Condition.UnlockFunction));
        // Have covers items, currencies and props, hence two events lead to it.
        Scope.Subscribe<CurrencyUpdateEventArgs>(_ => OnChanged(Condition.Have));
        Scope.Subscribe<GameResourceUpdateEventArgs>(_ => OnChanged(Condition.Have));
    }

    private static string NameOfThing(ConditionParam condition) => condition.A is { } id ? GameEntry.ConfigTable.Tables.GetItemName(id) : "";

    /// <summary>
    /// Without an id nothing is counted. Items are counted by ItemMgr, every other type is looked
    /// up as a currency or prop.
    /// </summary>
    private static int Have(ConditionParam condition) => condition.A is not { } id ? 0
        : GameEntry.ConfigTable.Tables.GetConfigIdType(id) == ConfigIdType.ItemId ? ItemMgr.Instance.GetItemCount(id)
        : UserDataManager.Instance.GetCurrencyOrProps(id);

    /// <summary>
    /// Without a target of its own, a kind is measured against C. Adding the same kind twice
    /// throws.
    /// </summary>
    private void Add(Condition condition, Func<ConditionParam, int> current, Func<ConditionParam, int>? target = null, Func<ConditionParam, string>? name = null) =>
        m_Items.Add(condition, new ConditionItem(current, target ?? (static param => param.C), name ?? (static _ => "")));

    private sealed record ConditionItem(Func<ConditionParam, int> Current, Func<ConditionParam, int> Target, Func<ConditionParam, string> Name);
}
