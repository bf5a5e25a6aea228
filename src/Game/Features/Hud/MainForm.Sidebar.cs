namespace Vantry.Game;

// The sidebar with the less important entrances, which slides in from the right. A tap outside closes it.
public abstract partial class MainForm
{
    private const float c_SidebarWidth = 300;
    private const float c_SidebarTop = -124;
    private const float c_SidebarSeconds = 0.35f;
    private const int c_SidebarSlots = 12;

    // These guides point at entrances in the sidebar, so it has to be open at once.
    private static readonly GuideID[] s_SidebarGuides =
    [
        GuideID.ModelGuide_DailyTask,
        GuideID.ModelGuide_Achievement,
        GuideID.ModelGuide_Travel,
        GuideID.ModelGuide_Friends,
        GuideID.ModelGuide_SocialClub,
        GuideID.ModelGuide_RoleDress,
        GuideID.ModelGuide_ElfDress,
        GuideID.ModelGuide_Course,
        GuideID.ModelGuide_DailyLottery,
        GuideID.ModelGuide_MiniGameHouse,
        GuideID.ModelGuide_Travel_New,
    ];

    private readonly UINode[] m_RightMenu_Sidebar_BtnParents =
    [
        .. Enumerable.Range(1, c_SidebarSlots).Select(static order => new UINode($"Slot{order}")),
    ];

    private UINode m_BtnSiderActive = null!;
    private UINode m_RightMenu_Sidebar = null!;
    private UINode m_RightMenu_BtnSidebarRedTipObj = null!;
    private UINode m_RightMenu_Sidebar_BtnMailRedTipObj = null!;
    private GridBox m_SidebarGrid = null!;
    private Surface m_RightMenuAnimaPart = null!;
    private Owned? m_SidebarMotion;
    private bool isAnima_RightMenu;

    /// <summary>The button that opens the sidebar.</summary>
    public Button BtnSidebar { get; } = new(nameof(BtnSidebar));

    public bool IsSidebarOut => m_BtnSiderActive.Active;

    public void PlaySidebarOpenAnima()
    {
        UpdatePopup(false);
        foreach (var slot in m_RightMenu_Sidebar_BtnParents)
        {
            slot.ActiveSelf = slot.ChildCount > 0;
        }

        m_RightMenuAnimaPart.SizeDelta = new Vector2(c_SidebarWidth, m_SidebarGrid.Measure(c_SidebarWidth - 50).Y + 52);
        m_RightMenu_Sidebar.ActiveSelf = true;
        m_BtnSiderActive.ActiveSelf = true;
        m_RightList.ActiveSelf = false;
        m_SidebarMotion?.End();
        isAnima_RightMenu = false;
        if (GuideManager.Instance.IsGuideRunning && s_SidebarGuides.Contains(GuideManager.Instance.currentGuideId))
        {
            SlideSidebar(0);
            return;
        }

        isAnima_RightMenu = true;
        m_SidebarMotion = Scope
            .Tween(c_SidebarWidth, 0, c_SidebarSeconds, SlideSidebar)
            .SetEase(Eases.OutQuad)
            .OnComplete(() => isAnima_RightMenu = false);
    }

    /// <param name="needSetShow">Whether pop-ups are allowed again, because no other form opens.</param>
    public void PlaySidebarOutAnima(bool needSetShow)
    {
        if (isAnima_RightMenu || !m_RightMenu_Sidebar.ActiveSelf)
        {
            return;
        }

        isAnima_RightMenu = true;
        // While the sidebar slides out, a tap on its button opens it again.
        m_BtnSiderActive.ActiveSelf = false;
        m_SidebarMotion = Scope
            .Tween(0, c_SidebarWidth, c_SidebarSeconds, SlideSidebar)
            .SetEase(Eases.InQuad)
            .OnComplete(() =>
            {
                isAnima_RightMenu = false;
                m_RightMenu_Sidebar.ActiveSelf = false;
                m_RightList.ActiveSelf = true;
                if (needSetShow)
                {
                    // A requested form may still be waiting for its data, so pop-ups wait until the player is idle.
                    UpdatePopup(GameEntry.UI.IsIdle(UIGroupId.Default), isAfterForm: false);
                }
            });
    }

    private void BuildSidebar()
    {
        m_Right.Add(
            BtnSidebar
                .OnClicked(PlaySidebarOpenAnima)
                .Sized(72, 72)
                .AtAnchor(1, 1, -12, -14)
                .With(Ui.Picture("HUD/more").Stretched(), new UINode("", 26, 26).As(out m_RightMenu_BtnSidebarRedTipObj).AtAnchor(1, 1))
        );
        m_SidebarGrid = Ui.Grid(116, 104, m_RightMenu_Sidebar_BtnParents);
        m_SidebarGrid.With(
            SidebarButton("HUD/setting", "UI/SetOptions/Title", ToSetting),
            SidebarButton("HUD/letter", "UI/Announcement/Title", OnBtnAnnouncement),
            SidebarButton("HUD/mail", "UI/Mail/Title", OnBtnMail)
                .With(new UINode("", 26, 26).As(out m_RightMenu_Sidebar_BtnMailRedTipObj).AtAnchor(1, 1, -10, -4)),
            SidebarButton("HUD/code", "UI/ExchangeCode/Title", OnBtnExchangeCode)
        );
        m_Right.Add(
            Ui.Stack(
                    new Button().OnClicked(OnBtnSiderActiveClick).OnEscape().As(out m_BtnSiderActive).Stretched(),
                    Ui.Panel(false)
                        .As(out m_RightMenuAnimaPart)
                        .Sized(c_SidebarWidth, 100)
                        .AtAnchor(1, 1, 0, c_SidebarTop)
                        .With(m_SidebarGrid.Stretched(25, 24, 25, 28))
                )
                .As(out m_RightMenu_Sidebar)
                .Stretched()
                .Hidden()
        );
    }

    private void SidebarOpen()
    {
        var inSidebar = GameEntry
            .ConfigTable.Tables.DTEntranceList.DataList.Where(row =>
                GetEntranceMainMapUILocation(row)?.DirectionType == MainFormDirectionType.Sidebar
            )
            .Select(static row => row.ID.ToString());
        OpenRedDot(m_RightMenu_BtnSidebarRedTipObj, [.. inSidebar, "Mail"]);
        OpenRedDot(m_RightMenu_Sidebar_BtnMailRedTipObj, "Mail");
    }

    private void OpenRedDot(UINode parent, params string[] paths) =>
        WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(parent, paths));

    private static Button SidebarButton(string icon, string term, Action clicked) =>
        new Button("Btn" + icon[(icon.LastIndexOf('/') + 1)..])
            .OnClicked(clicked)
            .With(
                Ui.Picture(icon).Sized(68, 68).AtAnchor(0.5f, 1, 0, -2),
                Ui.Text(Texts.Get(term), Role.Note, 0.5f).Sized(110, 32).AtAnchor(0.5f, 0)
            );

    private void OnBtnSiderActiveClick() => PlaySidebarOutAnima(true);

    private void ToSetting() => LeaveSidebarFor(UIFormId.SettingForm);

    private void OnBtnAnnouncement()
    {
        PlaySidebarOutAnima(false);
        FormOpeners.Open(UIFormId.AnnouncementForm, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
    }

    private void OnBtnMail() => MailManager.Instance.RequestSync(() => LeaveSidebarFor(UIFormId.MailForm));

    private void OnBtnExchangeCode() => LeaveSidebarFor(UIFormId.ExchangeCodeForm);

    private void LeaveSidebarFor(UIFormId form) => PlaySidebarOutAnima(GameEntry.UI.OpenUIForm(form) == null);

    private void SlideSidebar(float x) => m_RightMenuAnimaPart.AnchoredPosition = new Vector2(x, c_SidebarTop);
}
