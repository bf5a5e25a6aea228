using Club;

namespace Vantry.Game;

/// <summary>The player's club.</summary>
public sealed class SocialClubMgr : SingLeton<SocialClubMgr>
{
    /// <summary>What the player does for the club in its competition.</summary>
    public S_CLUB_COMPETE_TASK_MESSAGE? curSelfTask => null;

    /// <summary>Asks for what the club's form shows; without a club, for clubs that could be joined.</summary>
    public void OpenClub(Action<UIFormId> onReady)
    {
        if (UserDataManager.Instance.GetSocialClubID() != 0)
        {
            C_CLUB_INFO(() => C_CLUB_CONTRIBUTION_RANKING(() => onReady(UIFormId.SocialClubMainForm)));
        }
        else
        {
            C_CLUB_SEARCH("", () => onReady(UIFormId.SocialClubStartForm));
        }
    }

    public void C_CLUB_INFO(Action onReply) => onReply();
    public void C_CLUB_CONTRIBUTION_RANKING(Action onReply) => onReply();
    public void C_CLUB_SEARCH(string content, Action onReply) => onReply();
}
