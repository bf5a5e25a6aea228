namespace Vantry.Game;

// The rating. A growing score starts at D and fills the bar. A falling one, such as the time left, starts at A and empties it.
public abstract partial class MiniGameFormBase
{
    private List<MiniGameRatingInfo> m_GameRatingInfos = [];
    private Image m_ImgRating = null!;
    private Bar m_ImgRatingProgress = null!;
    private Sequence? m_RatingSequence;
    private bool m_IsNeedRefreshRating;

    /// <summary>Whether the score falls.</summary>
    protected virtual bool m_IsDescRating => false;

    /// <summary>The start value of a falling score.</summary>
    protected int m_StartScore { get; set; }

    /// <summary>The score. Setting it doesn't update the display.</summary>
    protected int m_Score { get; set; }

    protected int Score
    {
        get => m_Score;
        set
        {
            m_Score = value;
            RefreshRating(true);
        }
    }

    /// <summary>The current rating, and at the end the final one.</summary>
    protected MiniGameRating m_CurrGameRating { get; set; }

    /// <summary>Begins with all seconds as the score, for games that count the time left.</summary>
    protected void StartScoreFromTime()
    {
        m_StartScore = m_Score = (int)m_Time;
        RefreshRating(false);
    }

    /// <summary>Updates the score to the seconds that are left.</summary>
    protected void UpdateScoreFromTime()
    {
        int left = (int)MathF.Round(m_Time);
        if (left != m_Score)
        {
            Score = left;
        }
    }

    /// <summary>Shows the points, and how many the next rating needs.</summary>
    protected void ShowProgress()
    {
        int target =
            m_CurrGameRating == MiniGameRating.A ? GetRatingTargetScore(MiniGameRating.A) : GetHigherRatingTargetScore(m_CurrGameRating);
        m_ImgRatingProgress.Caption = Texts.Get("UI/MiniGame/Audio/HitCount", m_Score, target);
    }

    /// <summary>Shows a text and a bar in place of the rating, if the game has none.</summary>
    protected void ShowState(string caption, float value)
    {
        m_ImgRatingProgress.ActiveSelf = true;
        m_ImgRatingProgress.Caption = caption;
        m_ImgRatingProgress.FillAmount = value;
    }

    protected int GetRatingTargetScore(MiniGameRating rating) => m_GameRatingInfos.Find(info => info.Rating == rating)?.TargetScore ?? 0;

    protected int GetHigherRatingTargetScore(MiniGameRating rating) =>
        m_GameRatingInfos.Where(info => info.Rating < rating).MaxBy(static info => info.Rating)?.TargetScore ?? 0;

    /// <summary>Returns the best rating whose target was reached, or the lowest one if the time ran out.</summary>
    protected virtual MiniGameRating CalculateGameRating()
    {
        bool isTooLate = m_MiniGameFormParam.GameTime >= 1 && m_Time <= 0 && !CheckGameOver();
        m_CurrGameRating = isTooLate
            ? MiniGameRating.D
            : m_GameRatingInfos.Find(info => m_Score >= info.TargetScore)?.Rating ?? MiniGameRating.D;
        return m_CurrGameRating;
    }

    protected virtual void RefreshRating(bool isPlayAnim)
    {
        if (m_GameRatingInfos.Count == 0 || m_CurrGameRating == (m_IsDescRating ? MiniGameRating.D : MiniGameRating.A))
        {
            return;
        }

        if (isPlayAnim && m_RatingSequence != null)
        {
            m_IsNeedRefreshRating = true;
            return;
        }

        var before = m_CurrGameRating;
        var rating = CalculateGameRating();
        float fill = FillOf(rating);
        if (!isPlayAnim)
        {
            m_RatingSequence?.End();
            m_RatingSequence = null;
            m_IsNeedRefreshRating = false;
            ShowIcon(rating);
            m_ImgRating.LocalScale = Vector3.One;
            m_ImgRatingProgress.FillAmount = fill;
            return;
        }

        m_RatingSequence = WhileOpen.Sequence();
        if (rating == before)
        {
            m_RatingSequence.Append(FillTo(fill, 0.3f));
        }
        else
        {
            float end = m_IsDescRating ? 0 : 1;
            m_RatingSequence
                .Append(FillTo(end, 0.2f))
                .Append(m_ImgRating.ScaleTo(0, 0.2f))
                .AppendCallback(() =>
                {
                    ShowIcon(rating);
                    m_ImgRatingProgress.FillAmount = 1 - end;
                })
                .Append(m_ImgRating.ScaleTo(1, 0.2f))
                .Append(FillTo(fill, 0.2f));
        }

        m_RatingSequence.OnComplete(() =>
        {
            m_RatingSequence = null;
            if (m_IsNeedRefreshRating)
            {
                m_IsNeedRefreshRating = false;
                RefreshRating(true);
            }
        });
    }

    private float FillOf(MiniGameRating rating)
    {
        if (rating == MiniGameRating.A && !m_IsDescRating)
        {
            return 1;
        }

        float low = GetRatingTargetScore(rating);
        float high = rating == MiniGameRating.A ? m_StartScore : GetHigherRatingTargetScore(rating);
        return high > low ? Math.Clamp((m_Score - low) / (high - low), 0, 1) : 0;
    }

    private Tween FillTo(float value, float seconds) =>
        WhileOpen.Tween(() => m_ImgRatingProgress.FillAmount, to => m_ImgRatingProgress.FillAmount = to, value, seconds);

    private void ShowIcon(MiniGameRating rating) => m_ImgRating.Sprite = Sprites.Get(UIExtension.GetMiniGameRatingIcon(rating));
}
