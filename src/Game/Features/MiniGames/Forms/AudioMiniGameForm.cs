namespace Vantry.Game;

/// <summary>How well a ring was hit. The names are also those of effects.</summary>
public enum MiniGameOperationRating : byte
{
    Miss,
    Good,
    Perfect,
}

/// <summary>Rings shrink on a drum. The player taps when they lie on its bright band.</summary>
public sealed class AudioMiniGameForm : MiniGameFormBase
{
    private const float c_FirstCircleDelay = 0.5f;
    private const float c_EndDelay = 1;
    private const float c_EffectTime = 1.5f;

    private readonly List<AudioMiniGameFormCircle> m_CircleList = [];
    private DRAudioMiniGames m_DRAudioMiniGame = null!;
    private ElfView m_SkeletonGraphic = null!;
    private UINode m_CircleContainer = null!;
    private UINode m_Drum = null!;
    private Text m_TxtWord = null!;
    private float m_NextGenerationTimer;
    private int m_GeneratedCount;
    private int m_DestroyedCount;
    private int m_UIEffectId;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/MiniGameHouse/Audio"), Scenery.Evening with { HorizonHeight = 420 });
        page.Scene.Add(new ElfView(Species.Honeybop, ElfBody.Idle, 260).As(out m_SkeletonGraphic).StandingAt(375, 634));
        page.Scene.Add(new Surface("Drum", AudioMiniGameFormCircle.Drum, 20).Sized(AudioMiniGameFormCircle.Diameter).As(out m_Drum))
            .FromCenter(0, 800 - Screen.DesignSize.Y / 2);
        page.Scene.Add(Ui.Box(10, 10).As(out m_CircleContainer).CenteredAt(375, 800));
        page.Scene.Add(
            Ui.OutlinedText("", 54, Theme.Title.Darken(0.55f))
                .As(out m_TxtWord)
                .Sized(500, 80)
                .FromCenter(0, 800 + 320 - Screen.DesignSize.Y / 2)
        );
        // A hit counts when the finger touches the screen, at any place.
        var pad = page.Overlay.Add(new TouchPad("BtnHit").Stretched());
        pad.Pressed += _ => OnBtnHit();
        return AddGameFrame(page);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_DRAudioMiniGame = GameEntry.ConfigTable.Tables.DTAudioMiniGames[m_ConfigId];
        m_SkeletonGraphic.Figure.SetAnimation(ElfBody.Idle, loops: true, 0);
        m_TxtWord.Value = "";
        RefreshRating(false);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (!m_IsPause && m_NextGenerationTimer > 0)
        {
            m_NextGenerationTimer -= elapseSeconds;
            if (m_NextGenerationTimer <= 0)
            {
                GenerateCircle();
            }
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_CircleList.Clear();
        m_GeneratedCount = 0;
        m_DestroyedCount = 0;
        m_NextGenerationTimer = 0;
        base.OnClose(isShutdown, userData);
    }

    protected override void OnGameStart()
    {
        base.OnGameStart();
        m_NextGenerationTimer = c_FirstCircleDelay;
    }

    protected override void OnGamePause()
    {
        base.OnGamePause();
        m_CircleList.ForEach(static circle => circle.SetPause(true));
    }

    protected override void OnGameResume()
    {
        base.OnGameResume();
        m_CircleList.ForEach(static circle => circle.SetPause(false));
    }

    protected override bool CheckGameOver() => m_DestroyedCount >= m_DRAudioMiniGame.AudioNum;

    protected override void RefreshRating(bool isPlayAnim)
    {
        base.RefreshRating(isPlayAnim);
        ShowProgress();
    }

    private void GenerateCircle()
    {
        m_GeneratedCount++;
        int speed = m_DRAudioMiniGame.AudioSpeed[Random.Shared.Next(m_DRAudioMiniGame.AudioSpeed.Count)];
        WhileOpen.OpenUISubView(
            UISubViewId.AudioMiniGameFormCircle,
            new AudioMiniGameFormCircleParam(
                speed,
                OnHit,
                circle =>
                {
                    circle.AttachToParent(m_CircleContainer);
                    circle.SetPause(m_IsPause);
                    m_CircleList.Add(circle);
                }
            )
        );
    }

    private void OnBtnHit()
    {
        if (m_IsPause)
        {
            return;
        }

        Motions.EndAll(m_Drum);
        m_Drum.LocalScale = new Vector3(0.94f, 0.94f, 1);
        m_Drum.ScaleTo(1, 0.2f).SetEase(Eases.OutBack);
        if (m_CircleList.Count > 0)
        {
            OnHit(m_CircleList[0]);
        }
    }

    private void OnHit(AudioMiniGameFormCircle circle)
    {
        circle.StopCircleScale();
        var (rating, points, sound, animation) = circle.GetCircleScale() switch
        {
            >= 0.44f and <= 0.62f => (MiniGameOperationRating.Perfect, Constants.AudioSRate, SoundId.HitPerfect, ElfBody.Cute),
            >= 0.3f and <= 0.75f => (MiniGameOperationRating.Good, Constants.AudioARate, SoundId.HitGood, ElfBody.Interact),
            _ => (MiniGameOperationRating.Miss, 0, SoundId.HitMissed, ElfBody.Disappear),
        };
        if (points > 0)
        {
            Score += points;
        }

        PlayUISound(sound);
        GameEntry.UIEntity.TryCloseUIEntity(m_UIEffectId);
        m_UIEffectId = WhileOpen.OpenUIEffect(
            $"Effect/MiniGame/AudioMiniGameEff{rating}",
            new UIEffectItemParam { parent = m_CircleContainer, TimeDestroy = c_EffectTime }
        );
        ShowWord(rating);
        m_SkeletonGraphic.Figure.SetAnimation(animation, loops: false);
        m_SkeletonGraphic.Figure.AddAnimation(ElfBody.Idle, loops: true);
        m_CircleList.Remove(circle);
        GameEntry.UISubView.TryCloseUISubView(circle.SerialId);
        m_DestroyedCount++;
        if (m_GeneratedCount < m_DRAudioMiniGame.AudioNum)
        {
            m_NextGenerationTimer = m_DRAudioMiniGame.AudioIntervalTime;
        }

        if (CheckGameOver())
        {
            WhileOpen.Delay(c_EndDelay, GameOver);
        }
    }

    private void ShowWord(MiniGameOperationRating rating)
    {
        m_TxtWord.Value = Texts.Get(
            rating switch
            {
                MiniGameOperationRating.Perfect => "UI/MiniGame/Audio/Perfect",
                MiniGameOperationRating.Good => "UI/MiniGame/Audio/Good",
                _ => "UI/MiniGame/Audio/Missed",
            }
        );
        Motions.EndAll(m_TxtWord);
        m_TxtWord.Alpha = 1;
        m_TxtWord.LocalScale = new Vector3(0.5f, 0.5f, 1);
        m_TxtWord.ScaleTo(1, 0.25f).SetEase(Eases.OutBack);
        m_TxtWord.FadeTo(0, 0.4f).SetDelay(0.6f);
    }
}
