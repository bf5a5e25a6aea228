using GameExpand;

namespace Vantry.Game;

/// <summary>A conversation in the row of friends. A tap on the selected one opens the friend's card.</summary>
internal sealed class FriendChat_FriendItem : Toggle
{
    private const float c_MinWidth = 100;
    private const float c_DoubleClickSeconds = 0.4f;

    private readonly Surface m_Chosen;
    private readonly Button m_Delete;

    public FriendChat_FriendItem(FRIEND_CHAT_INFO chat, ToggleGroup group, Action<int> choose, Action<int> delete)
        : base(nameof(FriendChat_FriendItem))
    {
        var friend = chat.FriendUserInfo;
        UserID = chat.FriendUserId;
        // Each message rebuilds the row. The label identifies the friend whose button is pressed meanwhile.
        Label = friend.NickName;
        var name = Ui.Text(Markup.Escape(friend.NickName), Role.Tiny, 0.5f);
        Preferred = SizeDelta = new Vector2(MathF.Max(c_MinWidth, name.Measure(float.MaxValue).X + 20), 112);
        var head = new PlayerHead(72).Show(friend.HeadId, friend.HeadFrameId);
        head.IsPressTarget = false;
        head.With(new VipBadge(30).Show(friend.VipLevel).AtAnchor(0, 0, -10, -6))
            .WithRedDot(-56, 6, ChatManager.Instance.ChatStartNode, $"{nameof(GameFunctionType.Friends)}.{UserID}");
        // The button isn't scaled itself, since buttons return to their full size after a press.
        var corner = Ui.Box(60, 60, new CloseButton().OnClicked(() => delete(UserID)).As(out m_Delete).AtAnchor(1, 1));
        corner.LocalScale = new Vector3(0.55f, 0.55f, 1);
        this.With(
            Ui.Card(true).As(out m_Chosen).Stretched(),
            head.AtAnchor(0.5f, 1, 0, -6),
            name.Sized(SizeDelta.X, 24).AtAnchor(0.5f, 0, 0, 4),
            corner.AtAnchor(1, 1, 6, 4)
        );
        Group = group;
        double chosenAt = double.MinValue;
        Clicked += () =>
        {
            // The second click of a double click doesn't open the card.
            if (IsOn && Clock.RealNow - chosenAt > c_DoubleClickSeconds)
            {
                FriendManager.Instance.ShowCard(UserID);
            }
        };
        Changed += isOn =>
        {
            if (isOn)
            {
                chosenAt = Clock.RealNow;
                choose(UserID);
            }
        };
        OnSwitched();
    }

    public int UserID { get; }

    protected override void OnSwitched() => m_Chosen.ActiveSelf = m_Delete.ActiveSelf = IsOn;
}
