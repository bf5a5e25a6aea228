/*
 * Makes a refillable row for lists of players: friends, search results and friend requests. The
 * constructor creates the buttons for all of these lists, and UpdataData fills in a player and
 * shows the buttons that suit the list. The handlers read m_Friend when tapped, so a row can pass
 * to another player without new handlers. Red dots belong to m_WhileFilled, which restarts with
 * each filling and ends with the row.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>A player in a list, with the buttons of that list. A tap beside them opens the player's card.</summary>
public sealed class FriendItemViewsHolder : Button
{
    public const float c_Height = 156;

    /// <summary>
    /// The head takes no presses itself, so a tap on it counts as a tap on the row and opens the
    /// card.
    /// </summary>
    private readonly PlayerHead m_Head = new(94) { IsPressTarget = false };
    private readonly Text m_TxtName = Ui.Text("", Role.Body);
    private readonly Text m_OnlineDesc = Ui.Text("", Role.Soft);
    private readonly Text m_TxtPower = Ui.Text("", Role.Soft);
    private readonly Text m_NoCloudrow = Ui.Text(Texts.Get("UI/Friends/NoCloudrow"), Role.Tiny);
    private readonly FriendIntimacyLevelTag m_IntimacyItem = new();
    private readonly Badge m_Mark = LastSeen.CreateNeighbourBadge(0);
    private readonly VipBadge m_ImgVip = new();
    private readonly TitleSlot m_EpithetParent = new();
    private readonly UINode m_GiftRedDotParent = Ui.Box(26, 26);
    private readonly UINode m_Stall = Ui.Picture("MainUI/Function/SocialTrade", 36);
    private readonly Button m_Visit;
    private readonly Button m_Chat;
    private readonly Button m_Add;
    private readonly Button m_Pass;
    private readonly Button m_Ignore;
    private readonly Button m_Delete;
    private readonly Text m_Apply = Ui.Text(Texts.Get("Common/RequestSent"), Role.Soft, 0.5f);
    /// <summary>
    /// Holds what belongs only to the player now in the row. Anything opened for a single filling
    /// should be opened through this scope, or it would pile up as the row is refilled.
    /// </summary>
    private readonly Scope m_WhileFilled = new(nameof(FriendItemViewsHolder));
    /// <summary>
    /// Starts as an empty profile, so the handlers have an object to read even before the first
    /// UpdataData.
    /// </summary>
    private USER_LIST_PROFILE_INFO m_Friend = new();

    /// <param name="decided">Called when a friend request was answered.</param>
    public FriendItemViewsHolder(UGuiForm form, Action<string> decided)
        : base(nameof(FriendItemViewsHolder))
    {
        var friends = FriendManager.Instance;
        // Both answers to a request go through here. They differ in the type sent and in the text
        // key that decided receives, which happens only when C_FRIEND_APPLY_AUTH calls back.
        void Decide(int type, string words) => friends.C_FRIEND_APPLY_AUTH(m_Friend.UserId, type, _ => decided(words));
        // Hands over the form that holds the list, whereas the player card closes itself first and
        // passes an empty list.
        m_Visit = CreateRoundButton(
            "visit",
            "MainUI/Function/OperateMap",
            "UI/Friends/Visit",
            Theme.Go,
            () => friends.VisitFriendMap(m_Friend.UserId, [form])
        );
        m_Chat = CreateRoundButton(
            "chat",
            "MainUI/Function/WorldChat",
            "UI/Chat/Title",
            Theme.Calm,
            () => ChatManager.Instance.Call_Friend_Chat(m_Friend)
        );
        m_Add = Ui.Button(Texts.Get("UI/Friends/Befriend"), Theme.Go, () => friends.C_FRIEND_APPLY($"{m_Friend.UserId}"))
            .Named("add")
            .Sized(150, 60);
        m_Pass = Ui.Button(Texts.Get("Common/Btn/LetIn"), Theme.Go, () => Decide(FriendRules.Accept, "Tips/AccpetFriendsQuest"))
            .Named("pass")
            .Sized(118, 60);
        m_Ignore = Ui.Button(Texts.Get("Common/Btn/Ignore"), Theme.Calm, () => Decide(FriendRules.Ignore, "Tips/RefuseFriendsQuest"))
            .Named("ignore")
            .Sized(118, 60);
        m_Delete = Ui.Button(Texts.Get("UI/Friends/PartWays"), Theme.Stop, () => ConfirmUnfriend(m_Friend.UserId))
            .Named("delete")
            .Sized(150, 60);
        Clicked += () => friends.ShowCard(m_Friend.UserId);
        var known = Ui.Row(m_EpithetParent, Ui.Picture(CurrencyType.Power.Picture, 28), m_TxtPower).Sized(0, 32);
        known.Gap = 6;
        var words = Ui.Column(
            Ui.Row(m_TxtName, m_ImgVip, m_Stall, m_NoCloudrow).Sized(0, 36),
            known,
            m_IntimacyItem,
            Ui.Row(m_OnlineDesc, m_Mark).Sized(0, 30)
        );
        words.Gap = 3;
        words.MainAlign = Align.Center;
        Add(
            Ui.CardRow(
                    c_Height,
                    m_Head.With(m_GiftRedDotParent.AtAnchor(1, 1, 2, 2)),
                    words.Flexible(),
                    m_Chat,
                    m_Visit,
                    m_Add,
                    m_Apply.Sized(150, 60),
                    m_Ignore,
                    m_Pass,
                    m_Delete
                )
                .Stretched()
        );
    }

    /// <summary>Asks for confirmation, and then ends a friendship.</summary>
    public static void ConfirmUnfriend(int userId, Action? then = null) =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/Friends/Delete"),
                OnClickConfirm = _ =>
                {
                    // The follow-up runs directly after this call, without waiting for an answer.
                    // If the dialog is cancelled, neither happens.
                    FriendManager.Instance.C_FRIEND_DELETE(userId);
                    then?.Invoke();
                },
            }
        );

    /// <summary>
    /// Can be called repeatedly on the same row. The visibility of each button is set both ways,
    /// not just switched on, so no button is left over from the previous player or list type.
    /// </summary>
    public void UpdataData(USER_LIST_PROFILE_INFO friend, FriendItemType type)
    {
        m_Friend = friend;
        // Buttons are identified by their paths. With the player's id in it, a double click doesn't also press the button of the player who
        // moves up.
        Children[0].Name = $"{friend.UserId}";
        // Ends the red dots of the previous player, so it has to run before the new ones are
        // opened further down.
        m_WhileFilled.Restart();
        m_Head.Show(friend.HeadId, friend.HeadFrameId, friend.Level);
        m_TxtName.Value = Markup.Escape(friend.NickName);
        m_TxtPower.Value = $"{friend.PowerAll ?? 0}";
        m_OnlineDesc.Value = LastSeen.DescribeOnline(friend.OfflineTime);
        m_NoCloudrow.ActiveSelf = !HasCloudrow(friend);
        m_Mark.ActiveSelf = FriendRules.IsNeighbour(friend.UserId);
        m_ImgVip.Show(friend.VipLevel);
        m_EpithetParent.Show(friend.EpithetId);
        // The list types lead to separate sets of buttons. The friends list offers visit and chat,
        // or just delete in manage mode; search results offer visit for a friend, and for a
        // stranger either add or the note that a request was sent; requests offer ignore and pass.
        bool isList = type == FriendItemType.FriendsList;
        // Manage mode counts only in the friends list. Elsewhere this is false, whatever the
        // manager says.
        bool isManaged = isList && FriendManager.Instance.isManageMode;
        bool isFound = type == FriendItemType.FriendsScearch;
        m_Visit.ActiveSelf = isList && !isManaged || isFound && friend.IsFriend;
        // A blocked friend keeps the visit button but loses the chat button.
        m_Chat.ActiveSelf = isList && !isManaged && !ChatManager.Instance.isBlocked(friend.UserId);
        m_Delete.ActiveSelf = isManaged;
        // IsApplyFriend decides between the next two, so a stranger has exactly one of them.
        bool isStranger = isFound && !friend.IsFriend;
        m_Add.ActiveSelf = isStranger && !friend.IsApplyFriend;
        m_Apply.ActiveSelf = isStranger && friend.IsApplyFriend;
        m_Pass.ActiveSelf = m_Ignore.ActiveSelf = type == FriendItemType.FriendsApply;
        // If the list was opened from the market, a mark shows which friends have a stall there.
        m_Stall.ActiveSelf =
            m_Visit.ActiveSelf
            && GameEntry.UI.HasUIForm(UIFormId.SocialTradeForm)
            && SocialTradeMgr.HasStall(friend.Level, friend.PowerAll ?? 0);
        // The visible visit button stands for a friend outside manage mode, so this must come
        // after the line that sets it. In the other cases the tag gets 0, even if the profile
        // holds a higher level.
        m_IntimacyItem.InitTag(m_Visit.ActiveSelf ? friend.IntimacyLevel : 0, friend.UserId);
        // Only rows of the friends list have red dots: one on the head for the intimacy level and
        // one on the chat button. They start from different nodes, the first from FriendManager
        // and the second from ChatManager.
        if (isList)
        {
            m_WhileFilled.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(m_GiftRedDotParent, $"IntimacyLevel.{friend.UserId}")
                {
                    StartNode = FriendManager.Instance.StartNode,
                }
            );
            m_WhileFilled.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(m_Chat, $"{nameof(GameFunctionType.Friends)}.{friend.UserId}")
                {
                    StartNode = ChatManager.Instance.ChatStartNode,
                    Corner = Vector2.Zero,
                }
            );
        }
    }

    /// <summary>
    /// The row created this scope itself and has to end it, or the red dots of the last player
    /// would outlive the row.
    /// </summary>
    protected override void OnDestroy()
    {
        m_WhileFilled.End();
        base.OnDestroy();
    }

    // Also true while the player's own Cloudrow is locked, so that the list doesn't mention it yet.
    private static bool HasCloudrow(USER_LIST_PROFILE_INFO friend) =>
        !FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap)
        || FunctionUnlockMgr.IsMeetUnlockCondition(GameFunctionType.OperateMap, friend.Level, friend.PowerAll ?? 0);

    /// <summary>
    /// The term is a text key for the visible label, while the name becomes part of the button's
    /// path and so stays the same in each language.
    /// </summary>
    private static Button CreateRoundButton(string name, string picture, string term, SKColor color, Action clicked) =>
        new RoundButton(picture, Texts.Get(term), color, 68).OnClicked(clicked).Named(name);
}
