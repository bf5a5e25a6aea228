/*
 * Shows whose map the player is visiting and offers the ways on: home, to the friend's street or
 * to the friend's island. Build creates the nodes once, OnInit adds the hand and the click mask to
 * them, and OnOpen fills them from the profile it receives. That profile is kept in pInfo, which
 * the counters, the card and the map buttons read afterwards. While the form is open, events
 * refresh the counters through UpdateLeftTextUI, and forms that open or close in the default group
 * hide or show this one. OnClose takes back the callback given to FlotageMgr and clears the
 * selection.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The main form on another player's island: the owner's name, the number of finds left, and the way home.</summary>
public sealed partial class FriendMapForm : UGuiForm
{
    private const float c_FadeTime = 0.35f;
    private const float c_TitleTime = 2;

    private readonly PlayerHead m_Head = new(100);
    private readonly Badge m_Mark = LastSeen.CreateNeighbourBadge(0);
    private readonly Surface m_NameCanvasGroup = Ui.Ribbon("", 560, 38);
    private Text m_TxtName = null!;
    private Text m_TxtPower = null!;
    private Text m_Friend_TxtName = null!;
    private Text m_TxtVipLevel = null!;
    private Text m_Friend_TxtDailyLeftFlotageCount = null!;
    private Text m_Friend_TxtCurFriendLeftFlotageCount = null!;
    private Image m_ImgVip = null!;
    private UINode m_Host = null!;
    private UINode m_Finds = null!;
    private UINode m_Corner = null!;
    private UINode m_ClickMask = null!;
    private RoundButton m_FriendHomeBtn = null!;
    private RoundButton m_FriendMergeBtn = null!;
    private PointingHand m_Hand = null!;
    /// <summary>
    /// OnOpen replaces this with the profile of the visited player. OnIntimacyLevelUp changes its
    /// intimacy level later, so read it at the time of use instead of keeping copies of its values.
    /// </summary>
    private USER_LIST_PROFILE_INFO pInfo = new();

    private static FriendManager Friends => FriendManager.Instance;

    /// <summary>
    /// Tests the unlock condition with the lower of the two levels and the friend's power. With a
    /// friend at level 12 and the player at level 9, level 9 is tested. A missing power counts as
    /// 0.
    /// </summary>
    private bool IsStreetKnown =>
        FunctionUnlockMgr.IsMeetUnlockCondition(
            GameFunctionType.OperateMap,
            Math.Min(pInfo.Level, UserDataManager.Instance.GetLevel()),
            pInfo.PowerAll ?? 0
        );
    /// <summary>
    /// False as long as there is no current friend map, and also when its unlock status is 0.
    /// </summary>
    private static bool IsStreetOpen => MapMgr.Instance.CurfriendMap is { HomeMapUnlockStatus: not 0 };

    protected override bool KeepsMusicOnClose => true;

    protected override UINode Build()
    {
        var host = Ui.Card();
        m_Host = host;
        // The handler reads pInfo at the moment of the click, so it can be attached here, before a
        // profile is known.
        m_Head.Clicked += () => Friends.ShowCard(pInfo.UserId);
        host.With(
            m_Head.FromTopLeft(16, 14),
            Ui.Text("", Role.Body).As(out m_Friend_TxtName).FromTopLeft(128, 14, 282, 36),
            Ui.Row(m_Mark, Ui.Picture(CurrencyType.Power.Picture, 30), Ui.Text("", Role.Soft).As(out m_TxtPower))
                .FromTopLeft(128, 52, 286, 34),
            new Image().As(out m_ImgVip).FromTopLeft(128, 90, 76, 34).With(Ui.Text("", Role.Label, 0.5f).As(out m_TxtVipLevel).Stretched()),
            Ui.Column(
                    Ui.Text("", Role.Soft).As(out m_Friend_TxtCurFriendLeftFlotageCount).Sized(0, 30),
                    Ui.Text("", Role.Soft).As(out m_Friend_TxtDailyLeftFlotageCount).Sized(0, 30)
                )
                .As(out m_Finds)
                .FromTopLeft(20, 122, 354, 64)
        );
        ((LinearBox)m_Finds).Gap = 2;
        // The ribbon was created as a field and holds its own text, which is looked up here so
        // that OnOpen can set it.
        m_TxtName = m_NameCanvasGroup.GetInChildren<Text>()!;
        // A press on the back button leaves the map directly, while escape goes through GoBack and
        // may just deselect. The two buttons in the corner have the same place, which works
        // because OnOpen activates one of them and hides the other.
        return Ui.Stack(
                host.AtAnchor(0, 1, 16, -16),
                m_NameCanvasGroup.AtAnchor(0.5f, 1, 0, -236),
                CreateRoundButton("BackSelfMap", "MainUI/Function/MainMap", Texts.Get("Common/Btn/Back"), Theme.Buy, 96, BackSelfMap)
                    .OnEscape(GoBack)
                    .AtAnchor(1, 1, -24, -20),
                Ui.Box(
                        300,
                        110,
                        CreateRoundButton(
                                "SwichFriendMap_Home",
                                "MainUI/Function/OperateMap",
                                Texts.Get("Function/OperateMap"),
                                Theme.Go,
                                92,
                                SwichFriendMap_Home
                            )
                            .As(out m_FriendHomeBtn)
                            .AtAnchor(0, 0, 24, 34),
                        CreateRoundButton(
                                "SwichFriendMap_Merge",
                                "Thing/Cottage",
                                Texts.Get("Function/MainMap"),
                                Theme.Go,
                                92,
                                SwichFriendMap_Merge
                            )
                            .As(out m_FriendMergeBtn)
                            .AtAnchor(0, 0, 24, 34)
                    )
                    .As(out m_Corner)
                    .AtAnchor(0, 0),
                BuildBag(),
                BuildInfoBar()
            )
            .StretchedOverWindow();
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        // The hand is a child of the street button, so it moves and disappears together with it.
        m_Hand = m_FriendHomeBtn.Add(new PointingHand().AtAnchor(0.5f, 1, 0, 56));
        // Blocks all input while the merchant walks to his stall.
        m_ClickMask = Add(new UINode("clickMask") { IsPressTarget = true }.Stretched());
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ClickMask.ActiveSelf = false;
        // Callers may pass either kind of profile. A detailed one is converted to the list kind,
        // so that the rest of the form deals with one type. Null or another type gives an empty
        // profile instead of an exception.
        pInfo = userData switch
        {
            USER_LIST_PROFILE_INFO info => info,
            USER_DETAIL_INFO info => new USER_LIST_PROFILE_INFO
            {
                UserId = info.UserId,
                HeadId = info.HeadId,
                HeadFrameId = info.HeadFrameId,
                Level = info.Level,
                NickName = info.NickName,
                PowerAll = info.PowerAll,
                IsFriend = info.IsFriend,
                IntimacyLevel = info.IntimacyLevel,
            },
            _ => new USER_LIST_PROFILE_INFO(),
        };
        WhileOpen.Subscribe<SetInfoBarPanelStateEventArgs>(SetInfoBarPanelState);
        WhileOpen.Subscribe<PutItemInBackpackEventArgs>(OnPutFlotageInTempBackpack);
        // Opening and closing both change which form is the current one of a group, so both events
        // lead to the same check.
        WhileOpen.Subscribe(
            OpenUIFormSuccessEventArgs.EventId,
            (_, e) => DefaultUIGroupRefresh(((OpenUIFormSuccessEventArgs)e).UIForm.UIGroup)
        );
        WhileOpen.Subscribe(
            CloseUIFormCompleteEventArgs.EventId,
            (_, e) => DefaultUIGroupRefresh(((CloseUIFormCompleteEventArgs)e).UIGroup)
        );
        WhileOpen.Subscribe<IntimacyLevelUpEventArgs>(OnIntimacyLevelUp);
        Follow<FriendTreeChangedEventArgs>(UpdateLeftTextUI);
        Follow<GameTaskEventArgs>(UpdateLeftTextUI, static e => e.ConditionType == Condition.Friend);
        // On Cloudrow the corner offers the way to the island, and on another map the way to the
        // street.
        bool isStreet = MapMgr.Instance.friendMapId == Map.Cloudrow;
        m_FriendMergeBtn.ActiveSelf = isStreet;
        m_FriendHomeBtn.ActiveSelf = !isStreet;
        // The button is greyed when the street can't be visited but still takes presses, and
        // SwichFriendMap_Home then tells the player the reason.
        m_FriendHomeBtn.Color = IsStreetKnown && IsStreetOpen ? Theme.Go : Theme.Off;
        // The trees are on Cloudrow. On the island, players look for them in the fog.
        m_Hand.ActiveSelf = Friends.IsTreeSought && IsStreetKnown && IsStreetOpen;
        m_Head.Show(pInfo.HeadId, pInfo.HeadFrameId, pInfo.Level);
        m_Mark.ActiveSelf = FriendRules.IsNeighbour(pInfo.UserId);
        m_Friend_TxtName.Value = Markup.Escape(pInfo.NickName);
        m_TxtPower.Value = $"{pInfo.PowerAll ?? 0}";
        m_TxtName.Value = Texts.Get(isStreet ? "UI/Friends/StreetOf" : "UI/Friends/IslandOf", Markup.Escape(pInfo.NickName));
        ShopManager.ChangeVipHead(m_ImgVip, m_TxtVipLevel, pInfo.VipLevel, isUserSelf: false, isNeedShowZeroLevel: false);
        ResetBag();
        UpdateLeftTextUI();
        // OnClose passes null to the same method, so that FlotageMgr no longer calls into a closed
        // form.
        FlotageMgr.Instance.AddAction(UpdateLeftTextUI);
        // The fade and the delay below start together. The title is fully visible after 0.35
        // seconds, begins to fade out at 2 seconds and is gone at about 2.35.
        WhileOpen.Tween(0, 1, c_FadeTime, Fade);
        WhileOpen.Delay(
            c_TitleTime,
            () =>
            {
                WhileOpen.Tween(1, 0, c_FadeTime, Fade);
                Friends.GuideToTree();
            }
        );
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        FlotageMgr.Instance.AddAction(null);
        CloseInfoBar();
        base.OnClose(isShutdown, userData);
    }

    private static RoundButton CreateRoundButton(string name, string picture, string text, SKColor color, float size, Action clicked)
    {
        var button = new RoundButton(picture, text, color, size).Named(name);
        button.Clicked += clicked;
        return button;
    }

    // The form is hidden while another one is open.
    private void DefaultUIGroupRefresh(UIGroup group)
    {
        // Forms of other groups don't affect this one. In the default group it stays visible if it
        // is the current form itself or if the current form is modeless.
        if (group.Name == nameof(UIGroupId.Default))
        {
            ActiveSelf = group.CurrentUIForm == this || group.CurrentUIForm is UGuiForm { IsModeless: true };
        }
    }

    private void Fade(float alpha) => m_NameCanvasGroup.Alpha = alpha;

    // As on the player's own island, the first press only deselects the selected object.
    private void GoBack()
    {
        // TryDeSelect returns true when it has used up the press, and the player then stays on the
        // map.
        if (!GameEntry.GameEntityMoverManager.TryDeSelect())
        {
            BackSelfMap();
        }
    }

    // The player can't leave while a dialogue with the merchant is about to open.
    private void BackSelfMap()
    {
        // The pattern also matches when there is no merchant at all, so his absence doesn't keep
        // the player here.
        if (RoleMgr.Instance.MerchantRole is not { isOpeningForm: true })
        {
            Close();
            Friends.BackSelfMap();
        }
    }

    /// <summary>
    /// Goes to the island of the same player. The profile isn't loaded again, just its user ID is
    /// passed on.
    /// </summary>
    private void SwichFriendMap_Merge() => Friends.VisitFriendMap(pInfo.UserId, [], Map.Island, doNotChangeMapId: true);

    /// <summary>
    /// Checks the player's own unlock first, as its tip names the condition that is unmet. After
    /// that, a street that is unknown or not open gives the general prompt, and otherwise the visit
    /// starts.
    /// </summary>
    private void SwichFriendMap_Home()
    {
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap))
        {
            FunctionUnlockMgr.Instance.ShowUnlockConditionUnmetTip(GameFunctionType.OperateMap);
        }
        else if (IsStreetKnown && IsStreetOpen)
        {
            Friends.VisitFriendMap(pInfo.UserId, [], Map.Cloudrow, doNotChangeMapId: true);
        }
        else
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.StreetClosed);
        }
    }

    /// <summary>
    /// Recomputes both counters from the managers instead of counting down, so it can be called at
    /// any time and any number of times. It needs pInfo, which is why OnOpen sets that first.
    /// </summary>
    private void UpdateLeftTextUI()
    {
        // The number of finds applies to friends only.
        m_Finds.ActiveSelf = pInfo.IsFriend;
        // The card is 62 units lower without the two lines of finds, which begin at 122 and are 64
        // high. Change these heights together with the layout in Build.
        m_Host.SizeDelta = new Vector2(424, pInfo.IsFriend ? 196 : 134);
        int all = FlotageMgr.GoFriendHomeTotalFlotageCount;
        // The limit for this friend depends on the intimacy level. With a limit of 10 and 3 finds
        // taken, the text gets 7 and 10.
        int dailyLimit = FriendRules.DailyFlotageLimit(GameEntry.ConfigTable.Tables, pInfo.IsFriend, pInfo.IntimacyLevel);
        m_Friend_TxtDailyLeftFlotageCount.Value = Texts.Get(
            "UI/Friends/DayCollectCount",
            all - UserDataManager.Instance.DailyFriendFlotageCount,
            all
        );
        m_Friend_TxtCurFriendLeftFlotageCount.Value = Texts.Get(
            "UI/Friends/FriendsCollectCount",
            dailyLimit - Friends.CurFriendFlotageCount,
            dailyLimit
        );
    }

    /// <summary>
    /// Events about other friends are ignored. The new level has to be stored before the refresh,
    /// because the limit is calculated from it.
    /// </summary>
    private void OnIntimacyLevelUp(IntimacyLevelUpEventArgs e)
    {
        if (e.friendID == pInfo.UserId)
        {
            pInfo.IntimacyLevel = e.level;
            UpdateLeftTextUI();
        }
    }
}
