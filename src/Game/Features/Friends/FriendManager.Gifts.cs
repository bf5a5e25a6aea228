namespace Vantry.Game;

// What friends give each other.
public sealed partial class FriendManager
{
    /// <summary>Shows what a friend may be given.</summary>
    public void OpenGifts(int userId) =>
        C_USER_DETAIL_INFO(userId, static info => GameEntry.UI.OpenUIForm(UIFormId.FriendGiftForm, new FriendGiftFormParam(info)));
}
