namespace Vantry.Game;

/// <summary>Shows the level of intimacy with a friend as a picture and a word, and follows its changes.</summary>
public sealed class FriendIntimacyLevelTag : UINode
{
    private readonly Image m_TagIcon = new();
    private readonly Text m_TagTxt = Ui.Text("", Role.Soft);
    private int m_FriendUserId;

    public FriendIntimacyLevelTag()
        : base("InitmacyLevel")
    {
        this.Sized(190, 34);
        Add(Ui.Row(m_TagIcon.Sized(34, 34), m_TagTxt.Flexible()).Stretched());
        Scope.Subscribe<IntimacyLevelUpEventArgs>(e =>
        {
            if (e.friendID == m_FriendUserId)
            {
                InitTag(e.level, e.friendID);
            }
        });
    }

    /// <param name="userId">The friend; 0 if changes needn't be followed.</param>
    public void InitTag(int level, int userId)
    {
        m_FriendUserId = userId;
        var row = GameEntry.ConfigTable.Tables.DTIntimacyLevel.GetOrDefault(level);
        ActiveSelf = row != null;
        m_TagTxt.Value = Texts.Get(row?.KeyName);
        m_TagIcon.ActiveSelf = row is { Icon: not "" };
        m_TagIcon.Sprite = row is { Icon: not "" } ? Sprites.Get(UIExtension.GetFriendIntimacyLevel(row.Icon)) : null;
    }
}
