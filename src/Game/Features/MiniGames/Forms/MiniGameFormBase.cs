namespace Vantry.Game;

/// <summary>
/// The base class of all minigames: the countdown, the clock, pauses, and an end that happens once. A game builds its board into a <see
/// cref="AddGameFrame"/>, updates the score, and does nothing while <see cref="m_IsPause"/> is set.
/// </summary>
public abstract partial class MiniGameFormBase : UGuiForm
{
    private const float c_StartDelay = 0.2f;

    private MiniGameFormParam m_MiniGameFormParam;
    private Routine? m_Countdown;
    private Text m_TxtTime = null!;
    private Text TxtStartCountdown = null!;
    private Text m_TxtHowTo = null!;
    private UINode m_Mask = null!;
    private int m_LastMusic;
    private int m_ShownSeconds;
    private bool m_IsStarted;
    private bool m_IsOver;

    protected int m_ConfigId { get; private set; }
    protected DRMiniGameInfo m_DRMiniGameInfo => m_MiniGameFormParam.DRMiniGameInfo;

    /// <summary>The seconds that are left; also 0 if there is no limit.</summary>
    protected float m_Time { get; private set; }

    /// <summary>Whether the game stands still: before the start, during a pause, and after the end.</summary>
    protected bool m_IsPause { get; private set; } = true;

    /// <summary>Whether a notice about the connection lies above the game, so that nobody can play.</summary>
    protected static bool IsConnectionLost => !GameEntry.WebSocket.IsConnected || GameEntry.UI.HasUIForm(UIFormId.LoadingForm);

    protected static DRGlobalConstant Constants => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;

    public override void UIMaskClose() => OnBtnPauseGame();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_MiniGameFormParam = (MiniGameFormParam)userData!;
        m_ConfigId = m_MiniGameFormParam.ConfigId;
        m_IsPause = true;
        m_IsStarted = false;
        m_IsOver = false;
        m_Time = 0;
        m_ShownSeconds = -1;
        m_CurrGameRating = m_IsDescRating ? MiniGameRating.A : MiniGameRating.D;
        // Journeys pass their own list of ratings.
        m_GameRatingInfos = [.. m_MiniGameFormParam.GameRatingInfos.OrderBy(static info => info.Rating)];
        m_ImgRating.ActiveSelf = m_ImgRatingProgress.ActiveSelf = m_GameRatingInfos.Count > 0;
        m_TxtTime.ActiveSelf = m_MiniGameFormParam.GameTime >= 1;
        if (m_MiniGameFormParam.GameTime >= 1)
        {
            RefreshTime(m_MiniGameFormParam.GameTime);
        }

        m_TxtHowTo.Value = Texts.Get(GameEntry.ConfigTable.Tables.DTMiniGameHouse.GetOrDefault(m_DRMiniGameInfo.GameType)?.KeyDesc);
        m_LastMusic = SoundExtension.MusicConfigId;
        PlayMusic(m_DRMiniGameInfo.Music);
        CountDown(OnGameStart);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (!m_IsPause && IsConnectionLost)
        {
            OnGamePause();
            CountDown(OnGameResume);
        }

        if (!m_IsPause && m_Time > 0)
        {
            RefreshTime(m_Time - elapseSeconds);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_IsPause = true;
        m_Time = 0;
        m_StartScore = 0;
        m_Score = 0;
        m_IsNeedRefreshRating = false;
        m_RatingSequence = null;
        if (!isShutdown && m_DRMiniGameInfo.Music != 0)
        {
            GameEntry.Sound.ResumeMusic();
            PlayMusic(m_LastMusic);
        }

        base.OnClose(isShutdown, userData);
    }

    /// <summary>Adds the time, the rating and the countdown to the game's place. Its close button first opens the pause.</summary>
    protected ScenePage AddGameFrame(ScenePage page)
    {
        page.CloseButton.Named("BtnPauseGame").Clicked += OnBtnPauseGame;
        var row = Ui.Row(
            new Image().As(out m_ImgRating).Sized(56),
            Ui.Bar(Theme.Buy, 0, 34).As(out m_ImgRatingProgress).Flexible(),
            Ui.Text("", Role.Note, 0.5f).As(out m_TxtTime).Sized(230, 40)
        );
        row.MainAlign = Align.Center;
        page.Add(new Surface("Pill", PageSurfaces.Pill).Named("State").Sized(600, 60).AtAnchor(0.5f, 1, 0, -94))
            .Add(row.Stretched(16, 0, 16));
        page.Add(new Veil().As(out m_Mask).Stretched())
            .With(
                Ui.OutlinedText("", 220, Theme.Title.Darken(0.55f)).As(out TxtStartCountdown).Sized(400, 280).AtAnchor(0.5f, 0, 0, 377),
                Ui.Card()
                    .Sized(560, 116)
                    .AtAnchor(0.5f, 0, 0, 237)
                    .With(Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtHowTo).Stretched(24, 10, 24, 10))
            );
        page.CloseButton.SetAsLastSibling();
        return page;
    }

    protected virtual void RefreshTime(float time)
    {
        time = MathF.Max(0, time);
        if (time != m_Time)
        {
            m_Time = time;
            int seconds = (int)MathF.Round(time);
            if (seconds != m_ShownSeconds)
            {
                m_ShownSeconds = seconds;
                m_TxtTime.Value = Texts.Get("Common/RemainTime") + TimeUtility.SecondToHHMMSS(seconds);
            }
        }

        if (m_Time <= 0)
        {
            GameOver();
        }
    }

    protected virtual void OnGameStart()
    {
        m_IsStarted = true;
        m_IsPause = false;
        SwitchMusic(true);
    }

    protected virtual void OnGamePause()
    {
        m_IsPause = true;
        SwitchMusic(false);
    }

    protected virtual void OnGameResume()
    {
        m_IsPause = false;
        SwitchMusic(true);
    }

    protected void OnBtnPauseGame()
    {
        if (m_IsOver)
        {
            return;
        }

        m_Countdown?.End();
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("UI/MiniGame/Pause"),
                Message = Texts.Get("UI/MiniGame/ContinueTip"),
                CancelText = Texts.Get("UI/MiniGame/Exit"),
                ConfirmText = Texts.Get("UI/MiniGame/Continue"),
                OnClickConfirm = OnBtnResumeGame,
                OnBtnClickClose = OnBtnResumeGame,
                OnClickCancel = OnBtnQuitGame,
            }
        );
        OnGamePause();
    }

    protected void OnBtnResumeGame(object? data)
    {
        if (!m_IsOver)
        {
            CountDown(m_IsStarted ? OnGameResume : OnGameStart);
        }
    }

    /// <summary>Called when the player gives up.</summary>
    protected virtual void OnBtnQuitGame(object? data)
    {
        if (TryEndGame())
        {
            m_CurrGameRating = MiniGameRating.D;
            ShowSettlement();
        }
    }

    /// <summary>Whether the player has finished the whole task.</summary>
    protected virtual bool CheckGameOver() => true;

    protected virtual void GameOver()
    {
        if (TryEndGame())
        {
            SwitchMusic(false);
            CalculateGameRating();
            ShowSettlementAfterLook();
        }
    }

    /// <summary>Ends the game. Returns false if it has already ended.</summary>
    protected bool TryEndGame()
    {
        if (m_IsOver)
        {
            return false;
        }

        m_IsOver = m_IsPause = true;
        m_Countdown?.End();
        GameEntry.UI.CloseUIForm(UIFormId.DialogForm);
        return true;
    }

    /// <summary>Waits a moment before the result if the score is the time left, so that the player sees the last move.</summary>
    protected void ShowSettlementAfterLook(bool isClosedFirst = false)
    {
        if (m_IsDescRating)
        {
            WhileOpen.Delay(MiniGameRules.ResultSeconds, () => ShowSettlement(isClosedFirst));
        }
        else
        {
            ShowSettlement(isClosedFirst);
        }
    }

    /// Calls <c>OnRated</c>, shows the rating, and then calls <c>OnGameOver</c>.
    protected void ShowSettlement(bool isClosedFirst = false)
    {
        var rating = m_CurrGameRating;
        var onGameOver = m_MiniGameFormParam.OnGameOver;
        m_MiniGameFormParam.OnRated?.Invoke(rating);
        GameEntry.UI.OpenUIForm(
            UIFormId.MiniGameSettlementForm,
            new MiniGameSettlementFormParam(
                m_ConfigId,
                rating,
                () =>
                {
                    if (isClosedFirst)
                    {
                        Close();
                        onGameOver?.Invoke(rating);
                        return;
                    }

                    onGameOver?.Invoke(rating);
                    Close();
                }
            )
        );
    }

    private void CountDown(Action onComplete)
    {
        m_Countdown?.End();
        m_Countdown = WhileOpen.Run(PlayStartCountdown(onComplete));
    }

    private IEnumerator<Wait> PlayStartCountdown(Action onComplete)
    {
        float timer = MiniGameRules.CountdownSeconds;
        int shown = 0;
        m_Mask.ActiveSelf = true;
        while (timer > 0)
        {
            int number = Math.Min((int)timer + 1, (int)MiniGameRules.CountdownSeconds);
            if (number != shown)
            {
                shown = number;
                TxtStartCountdown.Value = number.ToString(CultureInfo.InvariantCulture);
                TxtStartCountdown.LocalScale = new Vector3(1.5f, 1.5f, 1);
                TxtStartCountdown.ScaleTo(1, 0.35f).SetEase(Eases.OutBack);
            }

            yield return Wait.Frame;
            // It begins once the connection is back, and doesn't show below the notice.
            TxtStartCountdown.ActiveSelf = !IsConnectionLost;
            timer = IsConnectionLost ? MiniGameRules.CountdownSeconds : timer - Clock.Delta;
        }

        yield return Wait.Seconds(c_StartDelay);
        m_Mask.ActiveSelf = false;
        onComplete();
    }

    private void SwitchMusic(bool isOn)
    {
        if (m_DRMiniGameInfo.Music == 0)
        {
            return;
        }

        if (isOn)
        {
            GameEntry.Sound.ResumeMusic();
        }
        else
        {
            GameEntry.Sound.PauseMusic();
        }
    }

    /// <summary>Darkens the board. Touches pass through, and the games ignore them during a pause.</summary>
    private sealed class Veil : UINode
    {
        protected override void OnDraw(SKCanvas canvas, float alpha) =>
            canvas.DrawRect(Screen.WidenToWindow(Rect), Pen.Fill(Theme.Veil.Fade(0.35f * alpha)));
    }
}
