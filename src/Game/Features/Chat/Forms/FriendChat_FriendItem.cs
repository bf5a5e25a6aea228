using GameExpand;

namespace Vantry.Game;

/// <summary>A conversation in the row of friends. A tap on the selected one opens the friend's card.</summary>
internal sealed class FriendChat_FriendItem : Toggle
{
    private const int c_LongestName = 4;

    private readonly Surface m_Chosen;
    private readonly Button m_Delete;

    public FriendChat_FriendItem(FRIEND_CHAT_INFO chat, ToggleGroup group, Action<int> choose, Action<int> delete) : base(nameof(FriendChat_FriendItem))
    {
        var friend = chat.FriendUserInfo;
        UserID = chat.FriendUserId;
        Preferred = SizeDelta = new Vector2(100, 112);
        var head = new PlayerHead(72).Show(friend.HeadId, friend.HeadFrameId);
        head.IsTarget = false;
        this.With(Ui.Card(true).As(out m_Chosen).Over(), head.At(0.5f, 1, 0, -6), new VipBadge(30).Show(friend.VipLevel).At(0, 0, 4, 28),
            Ui.Text(Markup.Escape(ChatPreview.Shorten(friend.NickName, c_LongestName)), Role.Tiny, 0.5f).Sized(96, 24).At(0.5f, 0, 0, 4),
            new CloseButton { LocalScale = new Vector3(0.55f, 0.55f, 1) }.OnClicked(() => delete(UserID)).As(out m_Delete).At(1, 1, 6, 4));
        this.Marked(-70, 0, ChatManager.Instance.ChatStartNode, $"{nameof(GameFunctionType.Friends)}.{UserID}");
        Group = group;
        bool wasOn = false;
        Clicked += () =>
        {
            if (wasOn)
            {
                FriendManager.Instance.ShowCard(UserID);
            }
            wasOn = true;
        };
        Changed += isOn =>
        {
            wasOn = false;
            if (isOn)
            {
                choose(UserID);
            }
        };
        OnSwitched();
    }

    public int UserID { get; }

    protected override void OnSwitched() => m_Chosen.ActiveSelf = m_Delete.ActiveSelf = IsOn;
}
