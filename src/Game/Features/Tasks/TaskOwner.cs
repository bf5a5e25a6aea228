namespace Vantry.Game;

/// <summary>Whoever has tasks, in the order in which they hear that something has changed. The last two hear only of what the server counts.</summary>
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
