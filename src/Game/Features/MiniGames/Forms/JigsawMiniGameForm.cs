namespace Vantry.Game;

/// <summary>A jigsaw puzzle. The player drags pieces from the tray to their places. Anywhere else they go back.</summary>
public sealed class JigsawMiniGameForm : MiniGameFormBase
{
    private const float c_TrayPieceWidth = 85;
    private const float c_TrayHeight = 226;

    private static readonly Vector2 s_BoardSize = new(375, 870);

    private readonly List<JigsawMiniGameFormItem> m_Models = [];
    private ScrollView m_Adapter = null!;
    private JigsawMiniGameFormBoard m_ImgOriginal = null!;
    private UINode m_PieceContainer = null!;
    private JigsawMiniGameFormPiece? m_CurrPiece;
    private JigsawMiniGameFormItem? m_SelectedItem;
    private Vector2 m_PieceSize;
    private int m_Placed;

    protected override bool m_IsDescRating => true;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/MiniGameHouse/Jigsaw"), JigsawMiniGameFormBoard.Table(), c_TrayHeight, SheetStyle.Wood);
        page.Scene.Add(new JigsawMiniGameFormBoard(s_BoardSize).As(out m_ImgOriginal)).FromCenter(0, -24);
        m_Adapter = page.SetContent(new ScrollView(false) { Name = "m_Adapter", ShowsBar = false });
        var row = (LinearBox)m_Adapter.Content;
        // The pieces lie askew.
        row.Gap = 14;
        row.CrossAlign = Align.Center;
        row.Padding = new Padding(14, 0);
        page.Overlay.Add(Ui.Box(10, 10).As(out m_PieceContainer).FromCenter(0, -24));
        return AddGameFrame(page);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var row = GameEntry.ConfigTable.Tables.DTJigsawMiniGame[m_ConfigId];
        int columns = (int)row.Segment.X;
        int rows = (int)row.Segment.Y;
        m_PieceSize = s_BoardSize / new Vector2(columns, rows);
        var picture = Sprites.Get("PackageMiniGameBig/" + row.Icon);
        m_ImgOriginal.Show(picture, columns, rows);
        m_Models.AddRange(
            Enumerable
                .Range(0, columns * rows)
                .Select(id => new JigsawMiniGameFormItem(
                    new JigsawMiniGameFormPiece(id, picture, columns, rows),
                    c_TrayPieceWidth,
                    m_PieceSize,
                    OnAdapterItemPointerDown,
                    OnDrag,
                    Drop
                ))
        );
        RandomUtility.Shuffle(m_Models);
        m_Models.ForEach(item => m_Adapter.Content.Add(item));
        m_Adapter.Offset = 0;
        StartScoreFromTime();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_ImgOriginal.DestroyChildren();
        m_PieceContainer.DestroyChildren();
        m_Adapter.Content.DestroyChildren();
        m_Models.Clear();
        m_CurrPiece = null;
        m_SelectedItem = null;
        m_Placed = 0;
        base.OnClose(isShutdown, userData);
    }

    protected override void RefreshTime(float time)
    {
        base.RefreshTime(time);
        UpdateScoreFromTime();
    }

    protected override bool CheckGameOver() => m_Models.Count > 0 && m_Placed >= m_Models.Count;

    // Unlike in other games, the music continues while the result is shown.
    protected override void GameOver()
    {
        if (!TryEndGame())
        {
            return;
        }

        PutBack();
        if (CheckGameOver())
        {
            CalculateGameRating();
        }
        else
        {
            m_CurrGameRating = MiniGameRating.D;
        }

        ShowSettlementAfterLook(true);
    }

    protected override void OnGamePause()
    {
        base.OnGamePause();
        PutBack();
    }

    private void OnAdapterItemPointerDown(JigsawMiniGameFormItem item, Vector2 finger)
    {
        if (m_IsPause)
        {
            return;
        }

        PutBack();
        m_SelectedItem = item;
        m_CurrPiece = m_PieceContainer.Add(item.Piece.Copy());
        m_CurrPiece.Sized(m_PieceSize.X, m_PieceSize.Y).FromCenter(0, 0);
        m_CurrPiece.ShowBorder(true);
        item.SetHide(true);
        OnDrag(finger);
        m_CurrPiece.LocalScale = new Vector3(0.7f, 0.7f, 1);
        m_CurrPiece.ScaleTo(1.06f, 0.12f);
        PlayUISound(SoundId.PieceTaken);
    }

    private void OnDrag(Vector2 finger)
    {
        if (m_CurrPiece is { } piece)
        {
            piece.AnchoredPosition = m_PieceContainer.ToLocal(finger);
        }
    }

    private void Drop()
    {
        if (m_CurrPiece is not { } piece)
        {
            return;
        }

        var target = GetPieceCorrespondingPos(piece.Id);
        var place = piece.AnchoredPosition;
        if (MathF.Abs(place.X - target.X) >= m_PieceSize.X / 2 || MathF.Abs(place.Y - target.Y) >= m_PieceSize.Y / 2)
        {
            PutBack();
            return;
        }

        // The tray closes up.
        m_SelectedItem!.ActiveSelf = false;
        m_CurrPiece = null;
        m_SelectedItem = null;
        m_Placed++;
        PlayUISound(SoundId.PieceFits);
        piece.SetParent(m_ImgOriginal);
        piece.ShowBorder(false);
        Motions.EndAll(piece);
        piece.ScaleTo(1, 0.15f);
        piece.MoveTo(new Vector3(target, 0), 0.12f);
        Effects.PlayInForm("MiniGame/FindDiffMiniGameEff", m_ImgOriginal, target);
        if (CheckGameOver())
        {
            GameOver();
        }
    }

    private void PutBack()
    {
        m_CurrPiece?.Destroy();
        m_SelectedItem?.SetHide(false);
        m_CurrPiece = null;
        m_SelectedItem = null;
    }

    /// <summary>The place of a piece, measured from the middle of the picture. Pieces are numbered from the lower left.</summary>
    private Vector2 GetPieceCorrespondingPos(int id)
    {
        int columns = (int)MathF.Round(s_BoardSize.X / m_PieceSize.X);
        return new Vector2(id % columns + 0.5f, id / columns + 0.5f) * m_PieceSize - s_BoardSize / 2;
    }
}
