using Activity;

namespace Vantry.Game;

// The saved games, one for each rate.
public sealed partial class MatchSuperElevenActivity
{
    private SyntheticBigWatermelonSettlementFormParam? m_SettlementFormParam;

    // The request for the last move, or for the end of a game. Until it is answered, the server may describe the games as they were before.
    private Request? m_LastMove;

    /// <summary>The saved games by rate. The form changes them during the game.</summary>
    public Dictionary<int, MERGE_WATERMELON_ARCHIVE_LIST> Archives { get; } = [];

    /// <summary>The rate of the last game.</summary>
    public int CurrModeId { get; private set; }

    /// <summary>Fired when a move was answered, which may have brought points, or has failed.</summary>
    public event Action? Scored;

    public void SelectMode(int modeId) => CurrModeId = modeId;

    public void GameSave(
        int modeId,
        int actionType,
        IEnumerable<MERGE_WATERMELON_COORD_LIST> fruitsPos,
        int fruitId,
        ItemNumGroup? price
    ) =>
        m_LastMove = Scope.Ask(
            new C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE
            {
                MultiplierId = modeId,
                Type = actionType,
                CoordList = { fruitsPos },
                ElevenBallId = fruitId,
            },
            (S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE reply) =>
            {
                if (Archives.TryGetValue(reply.MultiplierId, out var game))
                {
                    game.Points +=
                        reply
                            .Resource?.ChangeProps.Where(static prop => prop.PropId == (int)CurrencyType.MatchSuperElevenPoints)
                            .Sum(static prop => prop.Quantity)
                        ?? 0;
                }

                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, 0);
                Scored?.Invoke();
                OnMoved();
            },
            () =>
            {
                Scored?.Invoke();
                // The game continues from the server's state. After a lost connection that is loaded anyway.
                if (Request.IsRefused)
                {
                    m_HasLostMoves = true;
                    Refresh();
                }
            },
            price: price
        );

    /// <param name="lastFruitId">The elf that was still held when the game ended; 0 if the player has ended it.</param>
    public void GameOver(int modeId, int lastFruitId)
    {
        if (Archives.Remove(modeId, out var game))
        {
            m_SettlementFormParam = new SyntheticBigWatermelonSettlementFormParam(
                BallRules.ScoreFactor(Tables.DTGlobalConstant.Data, game.StepCount),
                game.Points,
                game.StepCount
            );
        }

        m_LastMove = Scope.Ask(
            new C_ACTIVITY_MERGE_WATERMELON_GAME_END { MultiplierId = modeId, ReturnElevenBallId = lastFruitId },
            (S_ACTIVITY_MERGE_WATERMELON_GAME_END reply) =>
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, 0);
                if (m_SettlementFormParam != null)
                {
                    GameEntry.UI.OpenUIForm(UIFormId.SyntheticBigWatermelonSettlementForm, m_SettlementFormParam);
                }

                OnMoved();
            }
        );
    }

    private void OnMoved()
    {
        if (m_HasLostMoves && m_LastMove is not { IsAlive: true })
        {
            Refresh();
        }
    }

    private void ReadGames(S_ACTIVITY_MERGE_WATERMELON_INFO reply)
    {
        Archives.Clear();
        foreach (var game in reply.ArchiveList)
        {
            Archives[game.MultiplierId] = game;
        }

        CurrModeId = Tables.DTSuperElevenRate.GetOrDefault(reply.LastMultiplierId)?.ID ?? Tables.DTSuperElevenRate.DataList[0].ID;
    }
}
