namespace Vantry.Game;

/// <summary>The owners of tasks, in the order in which they are told of changes. The last two are told only of the server's counts.</summary>
public enum TaskOwner
{
    MainTask,
    DailyTask,
    Achievement,
    SevenDaysTask,
    TriggerPack,
    SocialClub,
    BattlePass,
    LimitTask,
    RankList,
    GoalPlan,
    SevenDaysTaskActivity,
    UnlimitPack,
    MatchSuperEleven,
    ProductionManual,
    DrawCard,
    ThemedEventGame
}
