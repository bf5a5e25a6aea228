using Activity;

namespace Vantry.Game;

/// <summary>The base class of stores that exist only during a season.</summary>
/// <param name="keeper">The elf in the store.</param>
public abstract class PassStoreForm(string title, string keeper) : UGuiForm
{
    private UINode m_Behind = null!;
    private Text m_Time = null!;
    private ListView m_Goods = null!;

    protected static ACTIVITY_BP1? Season => BattlePassMgr.Instance.BPData;

    protected abstract int Count { get; }

    protected override UINode Build()
    {
        var page = new ScenePage(title, new UINode("Behind").As(out m_Behind).Stretched(), 820) { MinHeight = 430, Close = Close };
        page.Scene.Add(Ui.Hero(new ElfView(keeper, ElfBody.Cute, 300), 2, 240).StandingAt(375, 466));
        page.SetContent(Ui.Column(Ui.Text("", Role.Soft, 0.5f).As(out m_Time).Sized(0, 30), CreateGoods().As(out m_Goods).Flexible()));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Behind.DestroyChildren();
        m_Behind.Add(SeasonLook.Create(Season?.Bp1EntranceStyle));
        m_Goods.SetCount(Count);
        // The player's currencies decide what can be bought.
        Follow<GainsAppliedEventArgs>(Refresh);
        Follow<BattlePassUpdateEventArgs>(Refresh);
        Follow<BPExchangeStoreUpdatePureEventArgs>(Refresh);
        SetTicking();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => SetTicking());
    }

    protected abstract ListView CreateGoods();

    private void Refresh() => m_Goods.SetCount(Count, keepsPlace: true);

    private void SetTicking()
    {
        int end = Season?.Bp1EndAt ?? 0;
        m_Time.Value = TimeUtility.FormatTimeLeft(end);
        if (end <= TimeUtility.GetClientEpochTimestamp())
        {
            Close();
        }
    }
}
