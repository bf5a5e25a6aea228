namespace Vantry.Game;

/// <summary>Shows this week's activities, each with a link.</summary>
public sealed class PopUpEventForm : UGuiForm
{
    private const float c_Sheet = 670;
    private const float c_Least = 300;
    private const float c_Behind = 44;

    private UINode Img_EventBG = null!;
    private UINode TimeParent = null!;
    private Image Img_EventName = null!;
    private LinearBox m_PopItemAdapter = null!;

    private static PopUpEventMgr Board => PopUpEventMgr.Instance;

    protected override UINode Build()
    {
        var place = new Place(Texts.Say("岛上这一周"), new UINode("EventBG").As(out Img_EventBG).Over(0, c_Sheet - c_Behind), c_Sheet) { Least = c_Least, Close = Close };
        place.Add(new Image().As(out Img_EventName).Put(24, 104, 130, 130));
        place.Add(new UINode("Time").As(out TimeParent).Put(215, 92, 320, 40));
        var scroll = Ui.Scroll();
        m_PopItemAdapter = (LinearBox)scroll.Content;
        place.Lay(scroll);
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Follow(static it => Board.Changed += it, static it => Board.Changed -= it, Refill);
        Refill();
        if (Board.ACTIVITY_POP_UP is { EndAt: > 0 } board)
        {
            string folder = "ZarIrIzezaZov/";
            Img_EventBG.DestroyChildren();
            Img_EventBG.Add(EventScenes.Filling(folder + board.PopUpBackdrop));
            Img_EventName.Sprite = Sprites.Get(folder + board.PopUpTitle);
            WhileOpen.OpenUISubView(UISubViewId.CommonTimeView, new CommonTimeViewParam(board.EndAt, view => view.PlaceIn(TimeParent), OnCountDownEndFunc: Board.LockPopUpEvent));
        }
    }

    private void Refill()
    {
        m_PopItemAdapter.DestroyChildren();
        foreach (var banner in Board.PopItemGrideModelList.Where(static banner => banner.isUnlock))
        {
            m_PopItemAdapter.Add(new PopItemGrideHolder(banner));
            Board.Seen.Add(PopUpEventMgr.FunctionOf(banner.Channel));
        }

        if (m_PopItemAdapter.ChildCount == 0)
        {
            m_PopItemAdapter.Add(Ui.Nothing(new ElfView("1008", ElfBody.Idle, 200), Texts.Say("今天没有活动。摊主们都在睡觉。")));
        }
    }
}

/// <summary>The banner of an activity, which links to it.</summary>
public sealed class PopItemGrideHolder : Button
{
    /// <param name="showsWay">Whether an arrow shows that the banner links somewhere.</param>
    public PopItemGrideHolder(PopItemGrideModel banner, bool showsWay = true) : base("Banner")
    {
        this.Sized(0, 132);
        string[] content = banner.model.PopUpBannerContent.Split(';', 2);
        var way = banner.Channel.JumpInterface;
        this.With(Ui.Card().Over(), Ui.Picture("ZarIrIzezaZov/" + banner.model.PopUpBannerImage, 104).At(0, 0.5f, 18),
            Ui.Text(content[0], Role.Heading).Over(142, 74, 92, 14), Ui.Paragraph(content.ElementAtOrDefault(1) ?? "", Role.Soft).Over(142, 12, 92, 56),
            Ui.Picture("HUD/layRight", 56).At(1, 0.5f, -22).Hidden(!showsWay || way.Count == 0));
        Clicked += () => Follow(way);
    }

    private static void Follow(List<int> way)
    {
        if (way.Count == 1)
        {
            ChannelListManager.Instance.JumpUIForm((UIFormId)way[0]);
        }
        else if (way.Count == 2 && !GuideManager.Instance.IsGuideRunning && !MapMgr.Instance.isFriendMap)
        {
            ChannelListManager.Instance.JumpUIForm((UIFormId)way[0], way[1]);
        }
    }
}
