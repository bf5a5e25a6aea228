/*
 * Deals a shuffled deck of pairs and decides which cards match. Each card is a view of its own
 * that reports back through three callbacks: OnCardOpen places it in the grid, OnBtnFlop allows or
 * refuses a tapped turn, and OnFlopComplete compares it with the card that was turned before. The
 * game ends when each place in m_Cards holds a completed card.
 */
namespace Vantry.Game;

/// <summary>Pairs of cards lie face down. The faster they are found, the better the rating.</summary>
public sealed class FlopMiniGameForm : MiniGameFormBase
{
    private const int c_MostOpen = 3;
    private const float c_Gap = 12;

    private static readonly Vector2 m_InitCardSize = new(124, 146);

    private UINode m_CardContainer = null!;
    private FlopMiniGameFormCard?[,] m_Cards = new FlopMiniGameFormCard[0, 0];
    /// <summary>
    /// The first card of an unfinished pair, or null if the next card starts a new one.
    /// </summary>
    private FlopMiniGameFormCard? m_LastClickCard;

    protected override bool m_IsDescRating => true;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/MiniGameHouse/Flop"), Backdrops.Ground("Picnic"));
        page.Scene.With(
            new ElfView(Species.Moonpip, ElfBody.Cute, 184, isTurned: true).StandingAt(125, 1321),
            Ui.Box(10, 10).As(out m_CardContainer).CenteredAt(375, 650)
        );
        return AddGameFrame(page);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var row = GameEntry.ConfigTable.Tables.DTFlopMiniGame[m_ConfigId];
        int x = (int)row.FlopNum.X;
        int y = (int)row.FlopNum.Y;
        // Must have its size before the cards are opened, since OnCardOpen writes into it and
        // computes the layout from its dimensions.
        m_Cards = new FlopMiniGameFormCard?[x, y];
        m_LastClickCard = null;
        if (x * y % 2 == 1)
        {
            Log.Error("翻牌小游戏的卡牌数量不能是奇数，奇数怎么两两配对，建议策划看看配置表有没有配错");
            return;
        }

        List<int> deck = [];
        while (deck.Count < x * y)
        {
            int item = row.FlopType[Random.Shared.Next(row.FlopType.Count)];
            // Cards are added in twos, so an even number of places is filled exactly. A type may
            // be drawn again, and then any two of its cards match.
            deck.AddRange([item, item]);
        }

        RandomUtility.Shuffle(deck);
        for (int i = 0; i < x * y; i++)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.FlopMiniGameFormCard,
                new FlopMiniGameFormCardParam(i / y, i % y, deck[i], OnCardOpen, OnBtnFlop, OnFlopComplete)
            );
        }

        StartScoreFromTime();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Cards = new FlopMiniGameFormCard?[0, 0];
        m_LastClickCard = null;
        base.OnClose(isShutdown, userData);
    }

    protected override void RefreshTime(float time)
    {
        base.RefreshTime(time);
        UpdateScoreFromTime();
    }

    /// <summary>
    /// A place whose card hasn't opened yet is null and counts as not complete.
    /// </summary>
    protected override bool CheckGameOver() => m_Cards.Cast<FlopMiniGameFormCard?>().All(static card => card?.IsComplete == true);

    private void OnCardOpen(FlopMiniGameFormCard card)
    {
        int columns = m_Cards.GetLength(0);
        int rows = m_Cards.GetLength(1);
        float scale = columns switch
        {
            2 => 1.4f,
            3 => 1.3f,
            4 => 1.2f,
            _ => 1,
        };
        m_Cards[card.X, card.Y] = card;
        card.AttachToParent(m_CardContainer);
        // Centers the grid, with row 0 at the top. For 4 columns the scale is 1.2, so cards are
        // 124 * 1.2 + 12 = 160.8 apart sideways.
        card.AnchoredPosition =
            new Vector2(card.X - (columns - 1) / 2f, (rows - 1) / 2f - card.Y) * (m_InitCardSize * scale + new Vector2(c_Gap));
        card.LocalScale = Vector3.Zero;
        card.ScaleTo(scale, 0.3f).SetEase(Eases.OutBack).SetDelay((card.X + card.Y) * 0.06f);
    }

    private void OnBtnFlop(FlopMiniGameFormCard card)
    {
        if (
            !m_IsPause
            && m_Cards.Cast<FlopMiniGameFormCard?>().Count(static each => each is { IsFace: true, IsComplete: false }) <= c_MostOpen
        )
        {
            card.Flop();
        }
    }

    private void OnFlopComplete(FlopMiniGameFormCard card)
    {
        if (m_LastClickCard is not { } first)
        {
            m_LastClickCard = card;
            return;
        }

        // Cleared before the comparison, so after a match or a mismatch the next card starts a new
        // pair.
        m_LastClickCard = null;
        if (first.ConfigId != card.ConfigId)
        {
            PlayUISound(SoundId.CardsDiffer);
            first.Error();
            card.Error();
            return;
        }

        first.SetIsComplete(isComplete: true, isPlaySound: false);
        // Only one of the two plays the sound, so a pair is heard once.
        card.SetIsComplete(isComplete: true, isPlaySound: true);
        if (CheckGameOver())
        {
            GameOver();
        }
    }
}
