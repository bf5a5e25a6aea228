namespace Vantry.Game;

/// <summary>The current journey so far: its events pass by once more, above the attributes of the travellers.</summary>
public sealed class TravelSettlementForm : UGuiForm
{
    private const float c_Speed = 34, c_Fill = 0.6f;

    private readonly TravelListBank m_Bank = new();
    private readonly TravelResult[] m_Results = [.. TravelLooks.Attributes.Select(static type => new TravelResult(type))];
    private readonly Bar[] m_Next = [.. TravelLooks.Attributes.Select(static _ => new Bar(Theme.Buy))];
    private InitTravelOnStartMulti m_Strip = null!;
    private Surface m_Way = null!;
    private Text m_Nothing = null!;

    protected override UINode Build()
    {
        m_Strip = new InitTravelOnStartMulti(m_Bank, Cell, Cell);
        m_Strip.Clicked += static id => TipsForm.ShowMessage(NameOf(id));
        var results = Ui.Row();
        for (int i = 0; i < m_Results.Length; i++)
        {
            results.Add(Ui.Column(m_Results[i].Sized(0, 290), m_Next[i].Sized(0, 34)).Growing());
        }
        var way = Ui.Stack(new Surface("Way", TravelSurfaces.Way).As(out m_Way).Over(), m_Strip.Over(10, 0, 10),
            Ui.Text(Texts.Get("UI/Travel/NothingYet"), Role.Soft, 0.5f).As(out m_Nothing).Over());
        return PopUp(Ui.Window(Texts.Get("UI/Travel/SoFar"), 690, 660, Ui.Column(way.Sized(0, 150), results.Sized(0, 336)), Close).Fit(300).At(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Follow<ShowTravelSettleEventArgs>(ShowWay);
        WhileOpen.EachFrame(() => m_Strip.Move(-c_Speed * Clock.Delta));
        ShowWay();
    }

    private void ShowWay()
    {
        m_Bank.SetContents(TravelMgr.Instance.TravelLogList.Select(static log => log.EventId));
        m_Nothing.ActiveSelf = m_Bank.GetListLength() == 0;
        var place = TravelLooks.PlaceOf(TravelMgr.Instance.DestinationId);
        m_Way.Color = TravelLooks.ColorOf(TravelLooks.CountryOf(place));
        for (int i = 0; i < m_Results.Length; i++)
        {
            m_Results[i].Refresh();
            ShowNext(m_Next[i], TravelMgr.Instance.ValueOf(TravelLooks.Attributes[i]), TravelLooks.StepsOf(place, TravelLooks.Attributes[i]));
        }
        // The strip knows its width only after the layout.
        LayoutBox.Refresh(this);
        m_Strip.RefillCells();
        FillNext(0);
    }

    private static string NameOf(int eventId) => GameEntry.ConfigTable.Tables.DTTravelEvent.GetOrDefault(eventId) is { } row ? Texts.Get(row.KeyName) : "";

    // Shows the progress to the next rating.
    private static void ShowNext(Bar bar, int value, List<TravelRatingReward> steps)
    {
        int next = steps.Where(step => step.Num > value).Select(static step => step.Num).DefaultIfEmpty(value).Min();
        (bar.Value, bar.Caption) = (value >= next ? 1 : (float)value / next, $"{value}/{next}");
    }

    // An event on the strip, with a bar below it that fills when its turn comes.
    private static TravelingCallback_Custom Cell() => new TravelingCallback_Custom(Show).With(
        new Image { Name = "Icon" }.Over(12, 26, 12, 4), new Bar(Theme.Buy) { Name = "check" }.Sized(96, 16).At(0.5f, 0, 0, 4));

    private static void Show(TravelingCallback_Custom cell, int eventId)
    {
        var row = GameEntry.ConfigTable.Tables.DTTravelEvent.GetOrDefault(eventId);
        ((Image)cell.Find("Icon")!).Sprite = row == null ? null : !string.IsNullOrEmpty(row.EventIcon) ? Sprites.Get(UIExtension.GetTravelEventIcon(row.EventIcon))
            : Sprites.Find(UIExtension.GetUIEntityAssetName(row.EventPerf));
        ((Bar)cell.Find("check")!).Value = 1;
    }

    // Fills the bars one after another, in the order of the events.
    private void FillNext(int index)
    {
        if (index < m_Bank.GetListLength() && m_Strip.GetScrollIndexCallbackByIndex(index) is { } cell)
        {
            cell.SetProgress(1, () => FillNext(index + 1), c_Fill);
        }
    }
}
