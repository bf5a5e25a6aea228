/*
 * Shows the themed page of current activities and the banners that lead to them. Build lays out
 * empty nodes; OnOpen fills the header from the board and follows its changes while the page is
 * open. RefreshBanners rebuilds the list at opening and after each change. Each PopItemGrideHolder
 * reads its texts and its jump target from the model, and passes clicks to the channel list.
 */
namespace Vantry.Game;

/// <summary>Shows this week's activities, each with a link.</summary>
public sealed class PopUpEventForm : UGuiForm
{
    private const float c_SheetHeight = 670;
    private const float c_MinSheetHeight = 300;
    /// <summary>
    /// The scenery reaches this far behind the sheet: it ends 670 - 44 = 626 above the bottom.
    /// </summary>
    private const float c_SceneryOverlap = 44;

    private UINode Img_EventBG = null!;
    private UINode TimeParent = null!;
    private Image Img_EventName = null!;
    private LinearBox m_PopItemAdapter = null!;

    private static PopUpEventMgr Board => PopUpEventMgr.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(
            Texts.Get("Function/ThemedActivity"),
            new UINode("EventBG").As(out Img_EventBG).Stretched(0, c_SheetHeight - c_SceneryOverlap),
            c_SheetHeight
        )
        {
            MinHeight = c_MinSheetHeight,
            Close = Close,
        };
        page.Add(new Image().As(out Img_EventName).FromTopLeft(24, 104, 130, 130));
        page.Add(new UINode("Time").As(out TimeParent).FromTopLeft(215, 92, 320, 40));
        var scroll = Ui.Scroll();
        // The content of the scroll must be a LinearBox, or the page fails while it is being
        // built.
        m_PopItemAdapter = (LinearBox)scroll.Content;
        page.SetContent(scroll);
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Pairs subscribing with unsubscribing for the time the page is open, so a closed page is
        // not refreshed.
        WhileOpen.Follow(static it => Board.Changed += it, static it => Board.Changed -= it, RefreshBanners);
        RefreshBanners();
        // Without a board that has an end time, the header keeps what it had, and only the banners
        // are refreshed.
        if (Board.ACTIVITY_POP_UP is { EndAt: > 0 } board)
        {
            string folder = "ZarIrIzezaZov/";
            Img_EventBG.DestroyChildren();
            Img_EventBG.Add(EventScenes.Filling(folder + board.PopUpBackdrop));
            Img_EventName.Sprite = Sprites.Get(folder + board.PopUpTitle);
            // The countdown attaches itself to TimeParent, and the board locks the event when it
            // runs out.
            WhileOpen.OpenUISubView(
                UISubViewId.CommonTimeView,
                new CommonTimeViewParam(board.EndAt, view => view.AttachToParent(TimeParent), OnCountDownEndFunc: Board.LockPopUpEvent)
            );
        }
    }

    private void RefreshBanners()
    {
        // The list is rebuilt from nothing, so locked banners vanish and the empty state of an
        // earlier refresh goes too.
        m_PopItemAdapter.DestroyChildren();
        foreach (var banner in Board.PopItemGrideModelList.Where(static banner => banner.isUnlock))
        {
            m_PopItemAdapter.Add(new PopItemGrideHolder(banner));
        }

        Board.SetSeen();

        if (m_PopItemAdapter.ChildCount == 0)
        {
            m_PopItemAdapter.Add(Ui.EmptyState(new ElfView(Species.Buttonby, ElfBody.Idle, 200), Texts.Get("UI/Fair/NothingOn")));
        }
    }
}

/// <summary>The banner of an activity, which links to it.</summary>
public sealed class PopItemGrideHolder : Button
{
    /// <param name="showsWay">Whether an arrow shows that the banner links somewhere.</param>
    public PopItemGrideHolder(PopItemGrideModel banner, bool showsWay = true)
        : base("Banner")
    {
        this.Sized(0, 132);
        // Splits only at the first semicolon: "Fair;Win; play" gives the heading "Fair" and the
        // text "Win; play". Without a semicolon the paragraph is left blank.
        string[] content = banner.model.PopUpBannerContent.Split(';', 2);
        var jump = banner.Channel.JumpInterface;
        this.With(
            Ui.Card().Stretched(),
            Ui.Picture("ZarIrIzezaZov/" + banner.model.PopUpBannerImage, 104).AtAnchor(0, 0.5f, 18),
            Ui.Text(content[0], Role.Heading).Stretched(142, 74, 92, 14),
            Ui.Paragraph(content.ElementAtOrDefault(1) ?? "", Role.Soft).Stretched(142, 12, 92, 56),
            Ui.Picture("HUD/layRight", 56).AtAnchor(1, 0.5f, -22).Hidden(!showsWay || jump.Count == 0)
        );
        Clicked += () => OpenBanner(jump);
    }

    /// <summary>
    /// One entry is the form to open; two entries are the form and an argument for it. The second
    /// kind does nothing while a guide runs or on a friend's map, and other lengths do nothing at
    /// all.
    /// </summary>
    private static void OpenBanner(List<int> jump)
    {
        if (jump.Count == 1)
        {
            ChannelListManager.Instance.JumpUIForm((UIFormId)jump[0]);
        }
        else if (jump.Count == 2 && !GuideManager.Instance.IsGuideRunning && !MapMgr.Instance.isFriendMap)
        {
            ChannelListManager.Instance.JumpUIForm((UIFormId)jump[0], jump[1]);
        }
    }
}
