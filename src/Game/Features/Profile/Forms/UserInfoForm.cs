/*
 * Shows the player's card and keeps it current while it is open. Build stacks the identity, the
 * level, the attributes and the meadow, and lays the explanation panel over them. OnOpen fills in
 * the data once and then subscribes to events, whose handlers rerun just the refresh methods
 * concerned. Those methods read the current values from the managers, so they can be repeated in
 * any number. OnClose clears the entities that the refresh methods have placed.
 */
namespace Vantry.Game;

/// <summary>The player's profile: head, name and title, progress, and the chosen elves.</summary>
public sealed partial class UserInfoForm : UGuiForm
{
    private readonly UIEntityAnchoring m_HeadParent = new();
    private readonly UIEntityAnchoring m_HeadFrameParent = new();
    private readonly UIEntityAnchoring m_EpithetParent = new();
    private readonly UIEntityAnchoring m_RoleSkinIcon = new();
    private UINode m_HeadRedTip = null!;
    private UINode m_EpithetRedTip = null!;
    private Image m_VipLogo = null!;
    private Text m_TxtVipLevel = null!;
    private Text m_TxtNickName = null!;
    private Text m_TxtUID = null!;
    private Text m_TxtGuild = null!;
    private Text m_TxtLevel = null!;
    private Bar m_ImgExpProgress = null!;

    private static UserDataManager Player => UserDataManager.Instance;

    /// <summary>
    /// The explanation panel comes last in the stack, so it lies above the other content and its
    /// mask receives the touches first.
    /// </summary>
    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/UserInfo/MyCard"),
                    690,
                    1130,
                    Ui.Stack(Ui.Column(Identity(), Level(), Attributes(), Meadow()).Stretched(), DescPanel()),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ShopManager.ChangeVipHead(m_VipLogo, m_TxtVipLevel, Player.UserPrivilegeVipLevel, isUserSelf: true, isNeedShowZeroLevel: false);
        RefreshIdentity();
        RefreshRedTips();
        m_TxtUID.Value = Player.GetUserId().ToString(CultureInfo.InvariantCulture);
        RefreshClub();
        RefreshLevel();
        RefreshAttributes();
        // The order of the two tests matters: the red point is consumed only once the function is
        // unlocked, so it is not used up while the player cannot choose elves yet.
        RefreshElfDisplayField(FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Illustrated) && Player.ConsumeElfDisplayRedPoint());
        WhileOpen.Subscribe<UserPersonalityUpdateEventArgs>(OnUserPersonalityUpdate);
        WhileOpen.Subscribe<UserDataRedTipUpdateEventArgs>(_ => RefreshRedTips());
        // The player has just dealt with the elves, so the red dot goes out.
        WhileOpen.Subscribe<UserElfDisplayUpdateEventArgs>(_ => RefreshElfDisplayField(false));
        WhileOpen.Subscribe<UserNickNameUpdateEventArgs>(_ => RefreshNickName());
        WhileOpen.Subscribe<ClubMainFormCheckEventArgs>(_ => RefreshClub());
        WhileOpen.Subscribe<ClubRefreshEventArgs>(_ => RefreshClub());
        WhileOpen.Subscribe<GameTaskEventArgs>(OnGameTask);
        WhileOpen.Subscribe<UserLevelExpUpdateEventArgs>(_ => RefreshLevel());
        Follow<GainsAppliedEventArgs>(RefreshAttributes);
        WhileOpen.Subscribe<PlayerRoleDressUpdateEventArgs>(_ => RefreshPlayerRole());
        Follow<UserInfoUpdateEventArgs>(() =>
        {
            RefreshIdentity();
            // Passes on the present state of the red dot, because a general update of the player's
            // data must neither light it nor put it out.
            RefreshElfDisplayField(m_ElfDisplayFieldRedPoint.ActiveSelf);
        });
        // Called after the subscriptions, so that a red tip event raised by it reaches
        // RefreshRedTips.
        Player.RefreshRedTip(true);
    }

    /// <summary>
    /// The three ids go through the same method, which finds the right place from the type in the
    /// table.
    /// </summary>
    private void RefreshIdentity()
    {
        RefreshPersonality(Player.GetHeadId());
        RefreshPersonality(Player.GetHeadFrameId());
        RefreshPersonality(Player.GetEpithetId());
        RefreshNickName();
        RefreshPlayerRole();
    }

    private void RefreshLevel()
    {
        // An upgrade cost below 1 stands for the highest level. Testing it first also keeps the
        // division below from dividing by zero.
        bool isHighest = Player.UpgradeExp < 1;
        m_TxtLevel.Value = Player.GetLevel().ToString(CultureInfo.InvariantCulture);
        m_ImgExpProgress.Caption = isHighest ? Texts.Get("UI/LevelExplain/LevelMax") : $"({Player.GetExp()}/{Player.UpgradeExp})";
        // The cast keeps the fraction: 30 of 120 fills the bar to 0.25 under the caption
        // "(30/120)". At the highest level the bar is full.
        m_ImgExpProgress.FillAmount = isHighest ? 1 : Player.GetExp() / (float)Player.UpgradeExp;
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        UIEntityAnchoring[] own = [m_HeadParent, m_HeadFrameParent, m_EpithetParent, m_RoleSkinIcon];
        // Includes the places in the elf slots, so no entity shown by this form is left in place.
        foreach (var place in own.Concat(m_ElfDisplayFieldUIEntityAnchings))
        {
            place.Clear();
        }

        // Switched off directly, without the shrinking, so that an explanation left open does not
        // greet the player at the next opening.
        m_DescPanelMask.ActiveSelf = false;
        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// Lays out the head, the name, the title, the number and the club on one card. The texts start
    /// empty and the places without content; both are filled by the refresh methods. The head frame
    /// follows the head in the same button, so that it lies over the picture.
    /// </summary>
    private Surface Identity() =>
        Ui.Card()
            .Sized(0, 200)
            .With(
                PersonalityButton("BtnHead", UserPersonalityType.Head)
                    .Sized(152, 152)
                    .AtAnchor(0, 0.5f, 22)
                    .With(
                        m_HeadParent.Stretched(),
                        m_HeadFrameParent.Stretched(),
                        new RedDot().As(out m_HeadRedTip).AtAnchor(1, 1, -6, -6)
                    ),
                Ui.Text("", Role.Heading).As(out m_TxtNickName).Sized(250, 44).AtAnchor(0, 1, 196, -16),
                Icon("BtnModifyNickName", "UserInfo/edit", OnBtnModifyNickName).AtAnchor(1, 1, -16, -12),
                new Image()
                    .As(out m_VipLogo)
                    .Sized(84, 38)
                    .AtAnchor(1, 1, -76, -18)
                    .With(Ui.Text("", Role.Label, 0.5f).As(out m_TxtVipLevel).Stretched()),
                PersonalityButton("BtnEpithet", UserPersonalityType.Epithet)
                    .Sized(230, 52)
                    .AtAnchor(0, 1, 192, -66)
                    .With(m_EpithetParent.Stretched(), new RedDot().As(out m_EpithetRedTip).AtAnchor(1, 1, 8, 8)),
                Ui.Row(
                        Ui.Text(Texts.Get("UI/UserInfo/Number"), Role.Soft),
                        Ui.Text("", Role.Note).As(out m_TxtUID),
                        Icon("BtnCopyUID", "UserInfo/copy", OnBtnCopyUID).Sized(44, 44)
                    )
                    .Sized(300, 44)
                    .AtAnchor(0, 0, 196, 40),
                Ui.Text("", Role.Soft).As(out m_TxtGuild).Sized(380, 30).AtAnchor(0, 0, 196, 12)
            );

    private Button Level()
    {
        var level = new Badge("", Theme.Title).Sized(66, 40);
        // RefreshLevel writes the level through this label, so the badge itself need not be kept.
        m_TxtLevel = level.Label;
        // Opens the same explanation as a tap on the rest of the row.
        var help = Icon("BtnLevelTip", "UserInfo/help", OnBtnLevelTip);
        return new Button("BtnLevel")
            .OnClicked(OnBtnLevelTip)
            .Sized(0, 72)
            .With(Ui.CardRow(72, level, Ui.Bar(Theme.Go, 0, 32).As(out m_ImgExpProgress).Flexible(), help).Stretched());
    }

    private void RefreshNickName()
    {
        string name = Player.GetNickName();
        // A player without a name sees a prompt in a paler colour. A real name is escaped, so that
        // characters with a meaning in markup appear as typed.
        m_TxtNickName.Value = name == "" ? Texts.Get("UI/ModifyName/Tip") : Markup.Escape(name);
        m_TxtNickName.Color = name == "" ? Theme.InkPale : Theme.Ink;
    }

    /// <summary>
    /// Shows one head, head frame or title. Callers pass only the id; the type in its table row
    /// selects the place.
    /// </summary>
    private void RefreshPersonality(int configId)
    {
        // For an id without a row, the error is logged and the place keeps what it showed before.
        if (GameEntry.ConfigTable.Tables.DTUserPersonality.GetOrDefault(configId) is not { } row)
        {
            Log.Error($"用户个性配置表不存在配置id为 {configId} 的配置信息");
            return;
        }

        // Types without a place on this card give null, and the call below then does nothing.
        var place = row.PersonalityType switch
        {
            UserPersonalityType.Head => m_HeadParent,
            UserPersonalityType.HeadFrame => m_HeadFrameParent,
            UserPersonalityType.Epithet => m_EpithetParent,
            _ => null,
        };
        place?.Show(configId);
    }

    /// <summary>
    /// A club id of 0 means that the player is in no club. The name of a club is escaped like that
    /// of a player.
    /// </summary>
    private void RefreshClub() =>
        m_TxtGuild.Value = Player.GetSocialClubID() == 0 ? Texts.Get("UI/Guild/NotJoinGuild") : Markup.Escape(Player.GetSocialClubName());

    private void RefreshRedTips()
    {
        // One red dot stands for new heads and new head frames, since the head button is the way
        // to both from here.
        m_HeadRedTip.ActiveSelf =
            Player.GetUnlockedUserPersonalityIsNew(UserPersonalityType.Head)
            || Player.GetUnlockedUserPersonalityIsNew(UserPersonalityType.HeadFrame);
        m_EpithetRedTip.ActiveSelf = Player.GetUnlockedUserPersonalityIsNew(UserPersonalityType.Epithet);
    }

    /// <summary>
    /// The role's id comes from the global table, and its clothes are put on in the callback. A
    /// change of clothes therefore only needs the same call again.
    /// </summary>
    private void RefreshPlayerRole() =>
        m_RoleSkinIcon.Show(
            GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PlayerRoleId,
            static role => RoleMgr.Instance.UpdateUIPlayerRole(role, [.. Player.UserCurrentPartTypeIdDicts.Values], isHaveBase: true)
        );

    private void OnUserPersonalityUpdate(UserPersonalityUpdateEventArgs e)
    {
        // Events that do not put an item on leave the card unchanged.
        if (e.IsEquip)
        {
            RefreshPersonality(e.ConfigId);
        }
    }

    private static void OnBtnModifyNickName() => GameEntry.UI.OpenUIForm(UIFormId.ModifyNickNameForm, userData: true);

    private static void OnBtnPersonalitySetting(UserPersonalityType subtab) =>
        GameEntry.UI.OpenUIForm(UIFormId.PersonalitySettingForm, subtab);

    private static void OnBtnLevelTip() => GameEntry.UI.OpenUIForm(UIFormId.PlayerLevelExplainForm);

    /// <summary>
    /// Copies the number as it is displayed. The message is shown from the callback of the copy and
    /// not before.
    /// </summary>
    private void OnBtnCopyUID() =>
        CommonUtility.SetClipboardData(m_TxtUID.Value, static () => TipsForm.ShowMessage(Texts.Get("UI/UserInfo/Tip/IDCopy")));

    private static Button PersonalityButton(string name, UserPersonalityType subtab) =>
        new Button(name).OnClicked(() => OnBtnPersonalitySetting(subtab));

    /// <summary>
    /// The size is a default that a caller can override, as the copy button does with 44 by 44.
    /// </summary>
    private static Button Icon(string name, string picture, Action clicked) =>
        new Button(name).OnClicked(clicked).Sized(52, 52).With(Ui.Picture(picture).Stretched());
}
