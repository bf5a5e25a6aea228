/*
 * Runs a search game on a board that is built anew at each opening. OnOpen turns the configured
 * rewards into targets, fills a list of item ids with enough copies of them and with random
 * others, shuffles it, and LayOut makes the cells. Each cell reports its tap to OnCellClick, which
 * either raises a target's count or takes time away. The game ends when all targets are complete,
 * and OnClose empties the containers for the next opening.
 */
namespace Vantry.Game;

/// <summary>The player finds the wanted items among many others. A wrong one costs time.</summary>
public sealed class FindDiffMiniGameForm : MiniGameFormBase
{
    private const float c_Width = 690;
    private const float c_Gap = 6;
    private const float c_Top = 176;
    private const float c_TextTime = 1;

    /// <summary>
    /// Starts slowly and ends fast: half of the time gives 1 - sqrt(0.75), about 0.13. It is
    /// defined for t up to 1.
    /// </summary>
    private static readonly Ease s_InCirc = static t => 1 - MathF.Sqrt(1 - t * t);

    private readonly List<FindDiffMiniGameFormGridItem> m_GridItems = [];
    private readonly List<FindDiffMiniGameFormListItem> m_ListItems = [];
    private DRFindDiffMiniGame m_DRFindDiffMiniGame = null!;
    private UINode m_Grid = null!;
    private UINode m_FloatingTextContainer = null!;
    private LinearBox m_List = null!;

    protected override bool m_IsDescRating => true;

    protected override UINode Build()
    {
        var page = new ScenePage(
            Texts.Get("UI/MiniGameHouse/FindDiff"),
            Backdrops.Country("drawer", 2.1f, -60, hasRoad: false, hasThings: false),
            196,
            SheetStyle.Wood
        );
        m_Grid = page.Scene.Add(new Surface("Board", Surfaces.Panel, 36)).Named("m_Grid");
        page.Overlay.Add(Ui.Box(10, 10).As(out m_FloatingTextContainer).AtAnchor(0.5f, 0.5f));
        (m_List = page.SetContent(Ui.Row())).Gap = 14;
        return AddGameFrame(page);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_DRFindDiffMiniGame = GameEntry.ConfigTable.Tables.DTFindDiffMiniGame[m_ConfigId];
        int columns = (int)m_DRFindDiffMiniGame.ItemNum.X;
        int all = columns * (int)m_DRFindDiffMiniGame.ItemNum.Y;
        List<int> board = [];
        foreach (var wanted in RewardInfoManager.GetRewardInfoByRewardGroupId(m_DRFindDiffMiniGame.ItemList))
        {
            int copies = wanted.Count;
            // A group may list an item twice. Its counts are then added up in one target, and the
            // extra copies are added only the first time: 2 and 3 of an item give a need of 5 and
            // 6 or 7 copies.
            if (m_ListItems.Find(target => target.ConfigId == wanted.configId) is { } known)
            {
                known.NeedNum += wanted.Count;
            }
            else
            {
                m_ListItems.Add(m_List.Add(new FindDiffMiniGameFormListItem(wanted.configId, wanted.Count)));
                // A few more copies lie on the board than are wanted.
                copies += Random.Shared.Next(1, 3);
            }

            board.AddRange(Enumerable.Repeat(wanted.configId, copies));
        }

        // The pool may contain wanted items as well, and such a copy counts like any other. It
        // must not be empty when places are left to fill.
        var others = m_DRFindDiffMiniGame.ItemPools;
        while (board.Count < all)
        {
            board.Add(others[Random.Shared.Next(others.Count)]);
        }

        RandomUtility.Shuffle(board);
        LayOut(board, columns);
        StartScoreFromTime();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // OnOpen only adds to these containers and lists, so what is left here would appear again
        // in the next game.
        m_Grid.DestroyChildren();
        m_List.DestroyChildren();
        m_FloatingTextContainer.DestroyChildren();
        m_GridItems.Clear();
        m_ListItems.Clear();
        base.OnClose(isShutdown, userData);
    }

    protected override void RefreshTime(float time)
    {
        // The penalty in OnCellClick comes through here too, so a wrong choice changes the score
        // together with the time.
        base.RefreshTime(time);
        UpdateScoreFromTime();
    }

    protected override bool CheckGameOver() => m_ListItems.TrueForAll(static target => target.IsComplete);

    private void LayOut(List<int> board, int columns)
    {
        // Rounds up, so a last row that is only partly filled gets its space: 23 items in 5
        // columns need 5 rows.
        int rows = (board.Count + columns - 1) / columns;
        // Cells are square, so the tighter direction decides. With 5 columns the width allows 650
        // / 5 - 6 = 124. The 40 is the board's margin, 20 on each side, and is added again below.
        float size = MathF.Min((c_Width - 40) / columns, (Screen.DesignSize.Y - 196 - c_Top - 70) / rows) - c_Gap;
        m_Grid.FromTopLeft(
            (Screen.DesignSize.X - columns * (size + c_Gap) - 40) / 2,
            c_Top,
            columns * (size + c_Gap) + 40,
            rows * (size + c_Gap) + 40
        );
        for (int i = 0; i < board.Count; i++)
        {
            var cell = m_Grid.Add(new FindDiffMiniGameFormGridItem(board[i], 90 * Random.Shared.Next(4), size, OnCellClick));
            // Offsets are counted in cells from the middle: 4 columns give -1.5 to 1.5, and 5 give
            // -2 to 2.
            cell.FromCenter((i % columns - (columns - 1) / 2f) * (size + c_Gap), (i / columns - (rows - 1) / 2f) * (size + c_Gap));
            m_GridItems.Add(cell);
        }
    }

    private void OnCellClick(FindDiffMiniGameFormGridItem cell)
    {
        if (m_IsPause)
        {
            return;
        }

        // Completed targets are passed over, so a surplus copy of an item that is already complete
        // counts as wrong.
        if (m_ListItems.Find(target => !target.IsComplete && target.ConfigId == cell.ConfigId) is { } found)
        {
            found.FindNum++;
            cell.ShowRightChoice();
            PlayUISound(SoundId.Right);
            if (CheckGameOver())
            {
                GameOver();
            }

            return;
        }

        cell.ShowWrongChoice();
        PlayUISound(SoundId.Wrong);
        // The text isn't a child of the board, so the cell's middle has to be converted to the
        // text container's coordinates.
        var place = m_FloatingTextContainer.ToLocal(cell.ToWorld(Vector2.Zero)) + new Vector2(0, c_Gap + 44);
        MiniGameFloatingText.Show(m_FloatingTextContainer, -m_DRFindDiffMiniGame.ErrorReduceTime, place, c_TextTime, s_InCirc);
        RefreshTime(m_Time - m_DRFindDiffMiniGame.ErrorReduceTime);
    }
}
