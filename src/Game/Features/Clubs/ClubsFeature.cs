namespace Vantry.Game;

internal sealed class ClubsFeature : Feature
{
    public ClubsFeature()
    {
        OnLogin(nameof(SocialClubMgr), static _ => SocialClubMgr.Instance.Initialization());
        GameTaskMgr.AddOwner(
            TaskOwner.SocialClub,
            static () => SocialClubMgr.Instance.CurSelfTask is { } task ? [task.TaskId] : [],
            static (task, count) => SocialClubMgr.Instance.VerifyTaskByServer(task, count)
        );
        AddFormOpener(UIFormId.SocialClubStartForm, OpenClub);
        AddFormOpener(UIFormId.SocialClubMainForm, OpenClub);
        AddEffectFigure(RegattaBoat.Effects, static effect => RegattaBoat.Create(effect[RegattaBoat.Effects.Length..]));
        AddHudPart(static () => new ClubCompeteTaskEnter());
    }

    private static void OpenClub(object? data, Action<UIFormId, object?> open) => SocialClubMgr.Instance.OpenClub(form => open(form, data));
}
