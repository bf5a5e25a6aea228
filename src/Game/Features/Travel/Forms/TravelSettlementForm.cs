namespace Vantry.Game;

/// <summary>What the journey under way has come to so far: all that was met goes by again, above what the travellers have learned.</summary>
public sealed class TravelSettlementForm : UGuiForm
{
    private const float c_Speed = 34, c_Fill = 0.6f;

    private readonly TravelListBank m_Bank = new();
    private readonly TravelResult[] m_Results = [.. TravelLooks.Attributes.Select(static type => new TravelResult(type))];
    private InitTravelOnStartMulti m_Strip = null!;
    private Text m_Nothing = null!;

    protected override UINode Build()
    {
        m_Strip = new InitTravelOnStartMulti(m_Bank, Cell(false), Cell(true));
        m_Strip.Clicked += static id => TipsForm.ShowMessage(NameOf(id));
        var results = Ui.Row();
        foreach (var result in m_Results)
        {
            results.Add(result.Growing().Sized(0, 290));
        }
        return PopUp(Ui.Window(Texts.Get("UI/Travel/SoFar"), 690, 620, Ui.Column(
            Ui.Stack(m_Strip.Over(), Ui.Text(Texts.Get("UI/Travel/NothingYet"), Role.Soft, 0.5f).As(out m_Nothing).Over()).Sized(0, 150), results.Sized(0, 290)), Close)
            .Fit(300).At(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Bank.SetContents(TravelMgr.Instance.TravelLogList.Select(static log => log.EventId));
        m_Nothing.ActiveSelf = m_Bank.GetListLength() == 0;
        Array.ForEach(m_Results, static result => result.Refresh());
        // Its width is known once it is laid out.
        LayoutBox.Refresh(this);
        m_Strip.RefillCells();
        WhileOpen.EachFrame(() => m_Strip.Move(-c_Speed * Clock.Delta));
        FillNext(0);
    }

    private static string NameOf(int eventId) => GameEntry.ConfigTable.Tables.DTTravelEvent.GetOrDefault(eventId) is { } row ? Texts.Get(row.KeyName) : "";

    private static Func<TravelingCallback_Custom> Cell(bool isLit) => () => new TravelingCallback_Custom(Show).With(Ui.Card(isLit).Over(4, 4, 4, 4),
        new Image { Name = "Icon", PreserveAspect = true }.Over(16, 30, 16, 10), new Bar(Theme.Buy) { Name = "check" }.Sized(84, 14).At(0.5f, 0, 0, 12));

    private static void Show(TravelingCallback_Custom cell, int eventId)
    {
        var row = GameEntry.ConfigTable.Tables.DTTravelEvent.GetOrDefault(eventId);
        ((Image)cell.Find("Icon")!).Sprite = row == null ? null : !string.IsNullOrEmpty(row.EventIcon) ? Sprites.Get(UIExtension.GetTravelEventIcon(row.EventIcon))
            : Sprites.Find(UIExtension.GetUIEntityAssetName(row.EventPerf));
        ((Bar)cell.Find("check")!).Value = 1;
    }

    // One after the other, as it was.
    private void FillNext(int index)
    {
        if (index < m_Bank.GetListLength() && m_Strip.GetScrollIndexCallbackByIndex(index) is { } cell)
        {
            cell.SetProgress(1, () => FillNext(index + 1), c_Fill);
        }
    }
}
