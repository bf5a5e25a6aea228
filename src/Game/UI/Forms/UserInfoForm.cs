/*
 * Builds the profile window and fills it from UserDataManager. OnOpen writes the present values
 * first and then subscribes through WhileOpen, so later events redraw just what they concern.
 * RefreshPersonality serves head, frame and epithet alike, as the row of the configuration id
 * tells which one is meant. The pictures of head, frame and figure are held by serial id: a new
 * one replaces the old, and OnClose closes what is left.
 */
namespace Vantry.Game;

/// <summary>The player's profile: who they are, what they have reached, and the elves that they show to others.</summary>
public sealed partial class UserInfoForm : UGuiForm
{
    /// <summary>
    /// Build sets these through As(out ...), so they can't be used before it has run.
    /// </summary>
    private UINode m_HeadParent = null!, m_HeadFrameParent = null!, m_RoleSkinIcon = null!;
    private UINode m_HeadRedTip = null!, m_EpithetRedTip = null!;
    private readonly Badge m_EpithetParent = new("", Theme.Title);
    private Image m_VipLogo = null!;
    private Text m_TxtVipLevel = null!, m_TxtNickName = null!, m_TxtUID = null!, m_TxtGuild = null!, m_TxtLevel = null!;
    private Bar m_ImgExpProgress = null!;
    /// <summary>
    /// Serial ids of the open pictures, 0 for none. Each is the only handle by which its picture
    /// can be closed.
    /// </summary>
    private int m_HeadUIEntityId, m_HeadFrameUIentityId, m_PlayerRoleUIEntityId;

    private static UserDataManager Player => UserDataManager.Instance;

    /// <summary>
    /// The description panel belongs to the stack and not to the column, so OnBtnSelectCenterAttr
    /// can place it freely over the rows.
    /// </summary>
    protected override UINode Build() => PopUp(Ui.Window(Texts.Say("我的资料"), 700, 780, Ui.Stack(
        Ui.Column(
            Ui.Row(BuildAvatar(), BuildPerson().Growing()).Sized(0, 340),
            Ui.Row(
                Ui.Text("", Role.Heading).As(out m_TxtLevel), Ui.Bar(Theme.Go, 0, 34).As(out m_ImgExpProgress).Growing(),
                Ui.Button("?", Theme.Calm, OnBtnLevelTip).Named("BtnLevelTip").Sized(52, 46)).Sized(0, 56),
            BuildAttributes(),
            BuildShowcase()).Over(),
        BuildDescPanel()), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ShopManager.ChangeVipHead(m_VipLogo, m_TxtVipLevel, Player.UserPrivilegeVipLevel, true, false);
        RefreshPersonality(Player.GetHeadId());
        RefreshPersonality(Player.GetHeadFrameId());
        RefreshPersonality(Player.GetEpithetId());
        RefreshRedTips(true);
        RefreshNickName();
        m_TxtUID.Value = Player.GetUserId().ToString(CultureInfo.InvariantCulture);
        // A club id of 0 means no club. The name is escaped so that markup characters in it show
        // as plain text.
        m_TxtGuild.Value = Player.GetSocialClubID() != 0 ? Markup.Escape(Player.GetSocialClubName()) : Texts.Get("UI/Guild/NotJoinGuild");
        m_TxtLevel.Value = Texts.Get("UI/LevelExplain/Level", Player.GetLevel());
        int exp = Player.GetExp(), needed = Player.UpgradeExp;
        // A need below 1 stands for the highest level: the bar is full and nothing is divided by
        // zero. Otherwise 30 of 120 gives 0.25; without the cast, integer division would give 0.
        m_ImgExpProgress.Value = needed < 1 ? 1 : exp / (float)needed;
        m_ImgExpProgress.Caption = needed < 1 ? Texts.Get("UI/LevelExplain/LevelMax") : $"({exp}/{needed})";
        RefreshAttributes();
        // TakeShowcaseHint clears the stored hint as it reads it, so it is called once here, and
        // the event below passes false.
        RefreshElfDisplayField(TakeShowcaseHint());
        // An event that equips nothing is passed on as 0, which RefreshPersonality ignores, so the
        // present look stays.
        WhileOpen.Subscribe<UserPersonalityUpdateEventArgs>(e => RefreshPersonality(e.IsEquip ? e.ConfigId : 0));
        WhileOpen.Subscribe<UserDataRedTipUpdateEventArgs>(e => RefreshRedTips(e.IsShowRedTip));
        WhileOpen.Subscribe<UserElfDisplayUpdateEventArgs>(_ => RefreshElfDisplayField(false));
        WhileOpen.Subscribe<UserNickNameUpdateEventArgs>(_ => RefreshNickName());
        WhileOpen.Subscribe<GameTaskEventArgs>(e => RefreshHealedLand(e.ConditionType));
        // Comes after the subscriptions, so that an event fired by this call would reach
        // RefreshRedTips.
        Player.RefreshRedTip(true);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            GameEntry.UIEntity.TryCloseUIEntity(m_HeadUIEntityId);
            GameEntry.UIEntity.TryCloseUIEntity(m_HeadFrameUIentityId);
            GameEntry.UIEntity.TryCloseUIEntity(m_PlayerRoleUIEntityId);
        }
        // Forgotten on shutdown too, so that the next opening doesn't try to close pictures by old
        // ids.
        m_HeadUIEntityId = m_HeadFrameUIentityId = m_PlayerRoleUIEntityId = 0;
        // Ends the countdown as well, which would otherwise be left to run for a closed form.
        HideCenterAttrUI();
        base.OnClose(isShutdown, userData);
    }

    private Surface BuildAvatar()
    {
        var card = Ui.Card(true).Sized(230, 330);
        // The inner node is only a place: ShowPlayerRole later opens the figure within it.
        card.Add(new Button("BtnChangeRoleSkin").OnClicked(OnBtnClickChangeRoleSkin).Over().With(
            new UINode().As(out m_RoleSkinIcon).Sized(220, 300).At(0.5f, 0.5f)));
        return card;
    }

    /// <summary>
    /// Head and frame have a node each over the same button, so either picture can be replaced
    /// while the other stays. The button has one red dot for both.
    /// </summary>
    private LinearBox BuildPerson() => Ui.Column(
        Ui.Row(
            new Button("BtnHead").OnClicked(static () => OnBtnPersonalitySetting(UserPersonalityType.Head)).Sized(110, 110).With(
                new UINode().As(out m_HeadParent).Over(), new UINode().As(out m_HeadFrameParent).Over(),
                new RedDot().As(out m_HeadRedTip).At(1, 1)),
            new Button("BtnEpithet").OnClicked(static () => OnBtnPersonalitySetting(UserPersonalityType.Epithet)).Sized(190, 60).With(
                m_EpithetParent.Over(0, 8, 0, 8), new RedDot().As(out m_EpithetRedTip).At(1, 1, 4, 4)),
            new Image().As(out m_VipLogo).Sized(70, 38).With(Ui.Text("", Role.Label, 0.5f).As(out m_TxtVipLevel).Over())).Sized(0, 116),
        Ui.Row(
            Ui.Text("", Role.Heading).As(out m_TxtNickName).Growing(),
            Ui.Button("✎", Theme.Calm, OnBtnModifyNickName).Named("BtnModifyNickName").Sized(62, 50)).Sized(0, 56),
        Ui.Row(
            Ui.Text(Texts.Say("编号"), Role.Soft), Ui.Text("", Role.Note).As(out m_TxtUID).Growing(),
            Ui.Button(Texts.Say("复制"), Theme.Go, OnBtnCopyUID).Named("BtnCopyUID").Sized(110, 50)).Sized(0, 56),
        Ui.Row(Ui.Picture("MainUI/Function/SocialClub", 40), Ui.Text("", Role.Note).As(out m_TxtGuild).Growing()).Sized(0, 50));

    private void RefreshPersonality(int configId)
    {
        if (configId == 0)
        {
            return;
        }
        // An id without a row is logged, and what was shown before stays.
        if (GameEntry.ConfigTable.Tables.DTUserPersonality.GetOrDefault(configId) is not { } row)
        {
            Log.Error($"用户个性配置表不存在配置id为 {configId} 的配置信息");
            return;
        }
        switch (row.PersonalityType)
        {
            case UserPersonalityType.Head:
                Show(ref m_HeadUIEntityId, m_HeadParent, configId);
                // A head brings its figure along, named by the row's Prefab, so both change
                // together.
                ShowPlayerRole(row.Prefab);
                break;
            case UserPersonalityType.HeadFrame:
                Show(ref m_HeadFrameUIentityId, m_HeadFrameParent, configId);
                break;
            // The quality serves as an index, so Theme.Quality needs a colour for each quality
            // that an epithet can have.
            case UserPersonalityType.Epithet:
                (m_EpithetParent.Label.Value, m_EpithetParent.Color) = (row.Name, Theme.Quality[(int)row.Quality]);
                break;
        }
    }

    // The player looks as the head says, from head to foot.
    private void ShowPlayerRole(string picture)
    {
        // Closed before the id is overwritten; afterwards nothing would know the old figure, and
        // it would stay behind the new one.
        GameEntry.UIEntity.TryCloseUIEntity(m_PlayerRoleUIEntityId);
        var param = new UIEntityItemParam { parent = m_RoleSkinIcon, ScaleFactor = 1 };
        m_PlayerRoleUIEntityId = GameEntry.UIEntity.OpenUIEntity(picture, param);
    }

    /// <summary>
    /// Runs on opening and on each UserNickNameUpdateEventArgs, so a changed name shows without
    /// reopening the form.
    /// </summary>
    private void RefreshNickName()
    {
        string name = Player.GetNickName();
        m_TxtNickName.Value = name == "" ? Texts.Say("还没有名字") : Markup.Escape(name);
    }

    /// <summary>
    /// Takes the id by reference, so that one method can close the old picture and store the new id
    /// for head and frame alike.
    /// </summary>
    private static void Show(ref int uiEntityId, UINode parent, int configId)
    {
        GameEntry.UIEntity.TryCloseUIEntity(uiEntityId);
        uiEntityId = GameEntry.UIEntity.OpenUIEntity(configId, new UIEntityItemParam { configID = configId, parent = parent });
    }

    /// <summary>
    /// False hides both dots, whatever is new. With true, a new frame alone lights the dot on the
    /// head, since frames have no button of their own here.
    /// </summary>
    private void RefreshRedTips(bool isShown)
    {
        bool IsNew(UserPersonalityType type) => isShown && Player.GetUnlockedUserPersonalityIsNew(type);
        m_HeadRedTip.ActiveSelf = IsNew(UserPersonalityType.Head) || IsNew(UserPersonalityType.HeadFrame);
        m_EpithetRedTip.ActiveSelf = IsNew(UserPersonalityType.Epithet);
    }

    private static void OnBtnModifyNickName() => GameEntry.UI.OpenUIForm(UIFormId.ModifyNickNameForm, true);

    /// <summary>
    /// The type travels as the user data of the form that opens.
    /// </summary>
    private static void OnBtnPersonalitySetting(UserPersonalityType subtab) =>
        GameEntry.UI.OpenUIForm(UIFormId.PersonalitySettingForm, subtab);

    private static void OnBtnLevelTip() => GameEntry.UI.OpenUIForm(UIFormId.PlayerLevelExplainForm);

    /// <summary>
    /// Copies the number as it is shown, and the message appears only when SetClipboardData calls
    /// back.
    /// </summary>
    private void OnBtnCopyUID() =>
        CommonUtility.SetClipboardData(m_TxtUID.Value, static () => TipsForm.ShowMessage(Texts.Get("UI/UserInfo/Tip/IDCopy")));

    private static void OnBtnClickChangeRoleSkin()
    {
        // While the condition is unmet, a tap explains what is missing instead of opening the
        // form.
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.RoleDress))
        {
            GameEntry.UI.OpenUIForm(UIFormId.RoleDressForm);
        }
        else
        {
            FunctionUnlockMgr.Instance.ShowUnlockConditionUnmetTip(GameFunctionType.RoleDress);
        }
    }
}
