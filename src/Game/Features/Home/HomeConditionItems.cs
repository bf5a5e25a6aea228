/*
 * Turns progress at home, such as building levels, repairs, finished orders and known recipes,
 * into conditions that can be checked and shown. Each concrete class hands its Condition to the
 * base, names the events after which it has to be checked again, and overrides the current value;
 * some also override the target, the texts or the jump. Values are read from the managers on every
 * call, so an event only prompts a check and its data isn't used here. Whatever doesn't exist yet
 * counts as 0.
 */
namespace Vantry.Game;

/// <summary>A condition that can only be met on the home island. While the island is locked, the description tells how to unlock it.</summary>
public abstract class HomeConditionItem(Condition condition) : ConditionItemBase(condition)
{
    protected static bool IsHomeOpen => FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap);
    protected static string HomeTip => FunctionUnlockMgr.Instance.GetUnlockConditionUnmetTip(GameFunctionType.OperateMap);

    /// <summary>Leads to the building named by the condition, or to its repair.</summary>
    protected static Action? WayToBuilding(ConditionParam conditionParam) =>
        BuildingMgr.Instance.GetBuild(conditionParam.GetConditionParamA)?.BuildEntity is not { } house
            ? null
            : () =>
            {
                // Forms are closed before the click, since closing them afterwards would also
                // close a form that the click opens in these groups.
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
                house.OnClickBuild();
            };

    /// <summary>
    /// The name comes from the item table and not from the building, so it is known before the
    /// building exists; without a row it is empty.
    /// </summary>
    protected static string NameOfBuilding(ConditionParam conditionParam) =>
        GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(conditionParam.GetConditionParamA)?.Name ?? "";
}

/// <summary>The level of a technology. C is the technology's id times 100 plus the level.</summary>
public sealed class TechTreeConditionItem : HomeConditionItem
{
    public TechTreeConditionItem()
        : base(Condition.TechTree) => CheckOnEvent<TechTreeUpdateEventArgs>();

    /// <summary>
    /// Without the tech tree the current level reads as 0, which could pass for a target of 0. The
    /// check for null keeps the condition unmet until the tree is there.
    /// </summary>
    public override bool IsMeetCondition(ConditionParam conditionParam) => TechTree != null && base.IsMeetCondition(conditionParam);

    /// <summary>
    /// With C = 1203, 1203 / 100 gives technology 12 and 1203 % 100 gives level 3. A level must
    /// stay below 100, or it would run into the id.
    /// </summary>
    public override int GetConditionCurrValue(ConditionParam conditionParam) => TechTree?.GetTechLevel(conditionParam.C / 100) ?? 0;

    public override int GetConditionValue(ConditionParam conditionParam) => conditionParam.C % 100;

    public override string GetConditionDesc(ConditionParam conditionParam, string currValueColorStr) =>
        IsHomeOpen ? base.GetConditionDesc(conditionParam, currValueColorStr) : HomeTip;

    protected override string NameOf(ConditionParam conditionParam) =>
        GameEntry.ConfigTable.Tables.DTTechDef.GetOrDefault(conditionParam.C / 100)?.Name ?? "";

    /// <summary>
    /// Null while the function is locked, even if the building's info exists already.
    /// </summary>
    private static TechTreeBuildingInfo? TechTree =>
        FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.TechTree) ? BuildingMgr.Instance.TechTreeInfo : null;
}

/// <summary>
/// The level of the building in A, where a missing building has level 0. It is checked after a
/// repair as well as after a change of level.
/// </summary>
public sealed class MockBuildLevelConditionItem : HomeConditionItem
{
    public MockBuildLevelConditionItem()
        : base(Condition.MockBuildLevel)
    {
        CheckOnEvent<BuildLevelUpdateEventArgs>();
        CheckOnEvent<BuildUnlockEventArgs>();
    }

    public override int GetConditionCurrValue(ConditionParam conditionParam) =>
        BuildingMgr.Instance.GetBuildingInfo(conditionParam.GetConditionParamA)?.Level ?? 0;

    /// <summary>
    /// A building of type Home has a text of its own, which takes the two levels but no name. The
    /// type is read from the table, so this works before the building exists.
    /// </summary>
    public override string GetConditionDesc(ConditionParam conditionParam, string currValueColorStr) =>
        GameEntry.ConfigTable.Tables.DTBuildDef.GetOrDefault(conditionParam.GetConditionParamA) is { BuildType: BuildType.Home }
            ? Texts.Get(
                "Condition/Desc/PlayerHutLevel",
                Colored(GetConditionCurrValue(conditionParam), currValueColorStr),
                GetConditionValue(conditionParam)
            )
            : base.GetConditionDesc(conditionParam, currValueColorStr);

    /// <summary>
    /// The locked island comes first, because a tip about a building's level is of no use until the
    /// player can get there.
    /// </summary>
    public override string GetConditionUnmetTip(ConditionParam conditionParam, string principal) =>
        !IsHomeOpen ? HomeTip
        : conditionParam.A == HouseId.Hut ? Texts.Get("Condition/LockTip/PlayerHutLevel", GetConditionValue(conditionParam), principal)
        : base.GetConditionUnmetTip(conditionParam, principal);

    public override Action? GetJumpAction(ConditionParam conditionParam) => WayToBuilding(conditionParam);

    protected override string NameOf(ConditionParam conditionParam) => NameOfBuilding(conditionParam);
}

/// <summary>The building in A is repaired.</summary>
public sealed class UnlockMockBuildConditionItem : HomeConditionItem
{
    public UnlockMockBuildConditionItem()
        : base(Condition.UnlockMockBuild) => CheckOnEvent<BuildUnlockEventArgs>();

    /// <summary>
    /// Both sides are building ids and not amounts, so they are compared for equality: with A = 7,
    /// the current value is 7 once the building is repaired and 0 before.
    /// </summary>
    public override bool IsMeetCondition(ConditionParam conditionParam) =>
        GetConditionCurrValue(conditionParam) == GetConditionValue(conditionParam);

    public override int GetConditionValue(ConditionParam conditionParam) => conditionParam.GetConditionParamA;

    /// <summary>
    /// The pattern fails for a missing building as well as for a ruin, so both give 0.
    /// </summary>
    public override int GetConditionCurrValue(ConditionParam conditionParam) =>
        BuildingMgr.Instance.GetBuildingInfo(conditionParam.GetConditionParamA) is { IsBuildingToBeRepaired: false } building
            ? building.BuildDef.BuildID
            : 0;

    /// <summary>
    /// There is no count to show, so the colour of the current value goes to the building's name.
    /// </summary>
    public override string GetConditionDesc(ConditionParam conditionParam, string currValueColorStr) =>
        Texts.Get(ConditionDef?.KeyDesc, Colored(NameOfBuilding(conditionParam), currValueColorStr));

    public override string GetConditionUnmetTip(ConditionParam conditionParam, string principal) =>
        IsHomeOpen ? Texts.Get(ConditionDef?.LockTip, NameOfBuilding(conditionParam)) : HomeTip;

    public override Action? GetJumpAction(ConditionParam conditionParam) => WayToBuilding(conditionParam);
}

public sealed class OrderConditionItem : ConditionItemBase
{
    public OrderConditionItem()
        : base(Condition.Order) => CheckOnEvent<RestaurantOrderCompleteEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => BuildingMgr.Instance.RestaurantInfo?.AllOrderCount ?? 0;

    /// <summary>
    /// Unlike the way to a building, this is there even if the restaurant isn't, hence the return
    /// type without null.
    /// </summary>
    public override Action GetJumpAction(ConditionParam conditionParam) => static () => GameTaskMgr.Instance.Follow(Way.Restaurant);
}

public sealed class TrainConditionItem : ConditionItemBase
{
    public TrainConditionItem()
        : base(Condition.Train) => CheckOnEvent<TrainOrderCompleteEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => BuildingMgr.Instance.TrainInfo?.AllOrderCount ?? 0;

    public override Action GetJumpAction(ConditionParam conditionParam) => static () => GameTaskMgr.Instance.Follow(Way.Station);
}

/// <summary>The cooking level of a kind of kitchen. There is one instance for each kind.</summary>
public sealed class KitchenLevelConditionItem : ConditionItemBase
{
    /// <summary>
    /// Tells the instances apart: the event and the calculation are the same for each, and only
    /// this decides whose cooking level is read.
    /// </summary>
    private readonly BuildType m_KitchenType;

    public KitchenLevelConditionItem(Condition condition, BuildType kitchenType)
        : base(condition)
    {
        m_KitchenType = kitchenType;
        CheckOnEvent<KitchenCookingLevelUpdateEventArgs>();
    }

    public override int GetConditionCurrValue(ConditionParam conditionParam) =>
        BuildingMgr.Instance.GetBuildingInfo<KitchenBuildingInfo>(m_KitchenType)?.CookingSkillLevel ?? 0;
}

/// <summary>The recipe in A is known, or a number of recipes if A is empty.</summary>
public sealed class FoodDevelopConditionItem : ConditionItemBase
{
    public FoodDevelopConditionItem()
        : base(Condition.FoodDevelop)
    {
        CheckOnEvent<CookbookDevelopmentEventArgs>();
        // New recipes come as goods.
        CheckOnEvent<GameResourceUpdateEventArgs>();
    }

    /// <summary>
    /// Null in A asks for the number of known recipes. Any other value, even 0, is taken as a
    /// recipe's id and gives only 1 or 0, so the two uses need different targets.
    /// </summary>
    public override int GetConditionCurrValue(ConditionParam conditionParam) =>
        conditionParam.A is not { } cookbook ? CookingMgr.Instance.Cookbooks.Count
        : CookingMgr.Instance.GetCookbook(cookbook) != null ? 1
        : 0;
}

/// <summary>The copper that the money tree has given in all.</summary>
public sealed class GetCopperCoinConditionItem : ConditionItemBase
{
    public GetCopperCoinConditionItem()
        : base(Condition.GetCopperCoin) => CheckOnEvent<YaoQianShuCopperCoinCumulativeValueUpdateEventArgs>();

    /// <summary>
    /// Reads the running total from the tree's info instead of adding up events, so coins given
    /// before this object was created count too.
    /// </summary>
    public override int GetConditionCurrValue(ConditionParam conditionParam) =>
        BuildingMgr.Instance.YaoQianShuInfo?.CopperCoinCumulativeValue ?? 0;
}
