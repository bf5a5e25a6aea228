namespace Vantry.Game;

/// <summary>The form of the player's hut, whose levels decide what can be built: ratings, and the price and effects of the next level.</summary>
public sealed partial class PlayerHutForm : BuildForm
{
    private const float c_Height = 700;

    private PlayerHutBuildItemCtrl m_PlayerHut = null!;
    private ProductionManualPage m_ProductionManual = null!;
    private LinearBox m_Tabs = null!;
    private UINode m_BtnRooms = null!;

    protected override float m_CameraZoomFactor => 22;

    protected override UINode Build()
    {
        CreatePage(c_Height, Theme.Stop, hasLevel: false);
        Page.Overlay.Add(
            new RoundButton("HUD/door", Texts.Get("UI/Renovate/Title"), Theme.Calm)
                .OnClicked(static () => ChannelListManager.Instance.JumpUIForm(Way.Rooms, 0, 0))
                .Named("BtnRooms")
                .As(out m_BtnRooms)
                .AtAnchor(1, 0, -30, c_Height + 60)
        );
        Page.SetContent(Ui.Stack(BuildRating(), new ProductionManualPage().As(out m_ProductionManual).Stretched()));
        m_Tabs = Page.AddTabs(
            0,
            OnTab,
            ("MainUI/Function/OperateMap", Texts.Get("UI/PlayerHut/BtnHomeRating")),
            ("MainUI/Function/Task", Texts.Get("UI/PlayerHut/BtnProductionManual"))
        );
        return Page;
    }

    protected override void OnOpen(object? userData)
    {
        m_PlayerHut = BuildingMgr.Instance.PlayerHut ?? (PlayerHutBuildItemCtrl)userData!;
        base.OnOpen(m_PlayerHut);
        ShowDoor();
        Follow<BuildLevelUpdateEventArgs>(ShowDoor);
        OpenRating();
        m_ProductionManual.Open(WhileOpen);
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam((UINode)m_Tabs.Children[1], "")
            {
                StartNode = ProductionManualMgr.Instance.RedDot,
                Corner = new Vector2(-6, -8),
            }
        );
        ((Toggle)m_Tabs.Children[0]).SetSilently(true);
        OnTab(0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        CloseBuildLevel();
        base.OnClose(isShutdown, userData);
    }

    protected override void OnOpenAnimComplete()
    {
        base.OnOpenAnimComplete();
        CheckBuildGuide();
    }

    protected override void OnBuildLevelUpdate()
    {
        base.OnBuildLevelUpdate();
        // The player may have switched to the page with the goals.
        if (m_BuildLevelObj.ActiveSelf)
        {
            OnBtnBuildLevelUp();
        }
    }

    // The sign names the open tab.
    protected override void RefreshTitle() =>
        Page.Sign.SetTitle(Texts.Get(m_ProductionManual.ActiveSelf ? "UI/PlayerHut/BtnProductionManual" : "UI/PlayerHut/BtnHomeRating"));

    private void ShowDoor() => m_BtnRooms.ActiveSelf = ChannelListManager.IsOpen(Way.Rooms);

    private void OnTab(int tab)
    {
        m_ProductionManual.ActiveSelf = tab == 1;
        RefreshTitle();
        CloseBuildLevel();
        if (tab == 0)
        {
            OnBtnBuildLevelUp();
        }
    }
}
