namespace Vantry.Config;

/// <summary>The rules for conditions of tasks, for client and server.</summary>
public static class TaskRules
{
    /// <summary>Whether a condition asks for a state of the player. All others ask how often something was done, which the server counts.</summary>
    public static bool IsState(Condition kind) =>
        kind
            is Condition.Power
                or Condition.Have
                or Condition.HaveHealedLand
                or Condition.Level
                or Condition.Comfort
                or Condition.ElfFavor
                or Condition.CategoryElfFavor
                or Condition.IsFavor
                or Condition.Illustrate
                or Condition.LandUnlock
                or Condition.DestinationProgress
                or Condition.Vip
                or Condition.MockBuildLevel
                or Condition.UnlockMockBuild
                or Condition.StageLandUnlock
                or Condition.Comfort1
                or Condition.Friend;

    /// <summary>
    /// Whether the game counts or measures a condition at all. The build refuses tasks that ask for one of these. A new kind of condition
    /// belongs here as long as nothing reports or measures it. Land of small worlds is known only to those.
    /// </summary>
    public static bool CanCount(Condition kind) =>
        kind
            is not (
                0
                or Condition.Key
                or Condition.DropDragonOn
                or Condition.Previous
                or Condition.ValueDecline
                or Condition.Event
                or Condition.Prism
                or Condition.StageGive
                or Condition.UnlockFunction
                or Condition.SentHarvest
                or Condition.ProduceItem
                or Condition.HaveCookbook
                or Condition.InnLevel
                or Condition.InnBuildLevel
                or Condition.DecorationExp
                or Condition.FoodShopCopperCoin
                or Condition.StageLandUnlock
            );
}

/// <summary>How far a task is. Messages carry it as a number.</summary>
public static class TaskState
{
    public const int Open = 1;
    public const int Done = 2;
    public const int Claimed = 3;
}
