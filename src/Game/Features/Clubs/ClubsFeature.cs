namespace Vantry.Game;

internal sealed class ClubsFeature : Feature
{
    public ClubsFeature()
    {
        Opens(UIFormId.SocialClubStartForm, OpenClub);
        Opens(UIFormId.SocialClubMainForm, OpenClub);
        Frames(static () => new ClubCompeteTaskEnter());
    }

    private static void OpenClub(object? data, Action<UIFormId, object?> open) => SocialClubMgr.Instance.OpenClub(form => open(form, data));
}
