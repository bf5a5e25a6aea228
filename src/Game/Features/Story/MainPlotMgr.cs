using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>
/// The player's progress in the main plot. Chapters consist of sessions, which are unlocked one by one with coins from the game.
/// </summary>
public sealed class MainPlotMgr : MonoSingLeton<MainPlotMgr>
{
    private int m_CoinCount;

    /// <summary>The next session to unlock. It has no row if all were unlocked.</summary>
    public int CurPlotID { get; private set; }
    public int CurChapterId => Row?.Chapter ?? 0;
    public int TodayGetCoinCount { get; private set; }

    /// <summary>The sessions of each chapter, in their order.</summary>
    public Dictionary<int, List<int>> MainPlotDic { get; } = [];
    public RedDotNode? StartNode { get; private set; }

    private DRMainPlot? Row => GameEntry.ConfigTable.Tables.DTMainPlot.GetOrDefault(CurPlotID);
    private static int Coins => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.MainPlotCoin);

    public override void Init()
    {
        Scope.Subscribe<CurrencyUpdateEventArgs>(OnCurrencyUpdate);
        Scope.Subscribe<GameTimerNewDayEventArgs>(_ => TodayGetCoinCount = 0);
    }

    public void Initialization(Action onComplete) => Scope.KeepUpToDate(RequestSync, onComplete, GameFunctionType.MainPlot);

    public void RequestSync(Action? onComplete = null) =>
        Scope.Ask(
            new C_PLOT_INFO(),
            (S_PLOT_INFO reply) =>
            {
                CurPlotID = reply.PlotId;
                m_CoinCount = Coins;
                TodayGetCoinCount = reply.DayCurrencyCount;
                MainPlotDic.Clear();
                foreach (var chapter in GameEntry.ConfigTable.Tables.DTMainPlot.DataList.GroupBy(static row => row.Chapter))
                {
                    MainPlotDic.Add(chapter.Key, [.. chapter.Select(static row => row.ID).Order()]);
                }

                onComplete?.Invoke();
                StartNode = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.MainPlot));
                CheckRedDot();
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.MainPlot);
            },
            onComplete
        );

    /// <summary>Buys the next session. A second tap is ignored until the first is answered.</summary>
    /// <param name="onUnlocked">Called with the rewards, while the session is still the current one.</param>
    public void C_PLOT_UNLOCK(Action<RESOURCE> onUnlocked) =>
        Scope.Claim(
            new C_PLOT_UNLOCK(),
            (S_PLOT_UNLOCK reply) =>
            {
                onUnlocked(reply.Resource);
                ThinkingAnalyticsMgr.MainPlotResult(CurPlotID);
                ThinkingAnalyticsMgr.SetMainPlotProgress(CurPlotID);
                CurPlotID = reply.PlotId;
                CheckRedDot();
            },
            isShown: false
        );

    /// <summary>The number of a session in its chapter, from 1 on; -1 if it belongs to another chapter.</summary>
    public int GetSessionIndex(int sessionId, int chapterId)
    {
        int index = MainPlotDic.GetValueOrDefault(chapterId, []).IndexOf(sessionId);
        return index < 0 ? -1 : index + 1;
    }

    // Only increases count as found today. Spending doesn't reduce the number.
    private void OnCurrencyUpdate(CurrencyUpdateEventArgs e)
    {
        if (e.CurrencyType == CurrencyType.MainPlotCoin && e.Count >= 0)
        {
            TodayGetCoinCount += Math.Max(0, e.Count - m_CoinCount);
            m_CoinCount = e.Count;
            CheckRedDot();
        }
    }

    private void CheckRedDot() => StartNode?.ChangeValue(Row is { } row && Coins >= row.Cost ? 1 : 0);
}
