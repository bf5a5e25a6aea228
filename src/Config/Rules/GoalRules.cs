namespace Vantry.Config;

/// <summary>The rule for the grand prize of a goal, for client and server.</summary>
public static class GoalRules
{
    /// <summary>Whether the bar is full in time. Then the grand prize waits until it is taken.</summary>
    public static bool IsWon(DRGoalPlanType row, int points, int createdAt, long now) =>
        points >= row.ProgressReward[^1].Num && now <= createdAt + row.Limit;
}
