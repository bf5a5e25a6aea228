namespace Vantry.Game;

internal sealed class ClubsFeature : Feature
{
    public ClubsFeature()
    {
        AtLogin(nameof(SocialClubMgr), static _ => SocialClubMgr.Instance.Initialization());
        GameTaskMgr.Owns(TaskOwner.SocialClub, static () => SocialClubMgr.Instance.CurSelfTask is { } task ? [task.TaskId] : [],
            static (task, count) => SocialClubMgr.Instance.VerifyTaskByServer(task, count));
        Opens(UIFormId.SocialClubStartForm, OpenClub);
        Opens(UIFormId.SocialClubMainForm, OpenClub);
        Plays(RegattaBoat.Effects, static effect => RegattaBoat.Create(effect[RegattaBoat.Effects.Length..]));
        Frames(static () => new ClubCompeteTaskEnter());
    }

    private static void OpenClub(object? data, Action<UIFormId, object?> open) => SocialClubMgr.Instance.OpenClub(form => open(form, data));
}
