namespace Vantry.Game;

/// <summary>What officers can do with the members of their club, for all forms that show members.</summary>
public static class ClubMembers
{
    public static void Expel(int userId, string name, Action then) =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/Guild/KickConfirm", Markup.Escape(name)),
                OnClickConfirm = _ => SocialClubMgr.Instance.C_CLUB_USER_EXPEL(userId, then),
            }
        );

    public static void Appoint(int userId, string name, int position, Action<int> then) =>
        GameEntry.UI.OpenUIForm(
            UIFormId.SocialClubEditorSubForm,
            new SocialClubEditorSubParam(SocialClubEditorType.clubPosition)
            {
                enditorType = 1,
                oldPosition = position,
                userId = userId,
                userName = name,
                clubPositionCallback = then,
            }
        );
}
