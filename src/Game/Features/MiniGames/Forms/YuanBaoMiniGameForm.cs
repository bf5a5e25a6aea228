namespace Vantry.Game;

public enum FallObjectType
{
    Rare,
    Normal,
    Bad,
}

/// <summary>Things fall from above. An elf with a basket runs to the finger, catches the good ones and avoids the others.</summary>
public sealed class YuanBaoMiniGameForm : MiniGameFormBase
{
    private const float c_StartY = 430;
    private const float c_MaxStartX = 300;
    private const float c_MaxBasinX = 310;
    private const float c_BasinSpeed = 600;
    private const float c_BasinWidth = 150;
    private const float c_TextTime = 0.5f;

    private readonly List<YuanBaoMiniGameFormFallObject> m_FallObjects = [];
    private readonly int[] m_RemainingFallObjects = new int[3];
    private DRYuanBaoMiniGame m_DRYuanBaoMiniGame = null!;
    private UINode m_FallObjectContainer = null!;
    private UINode m_FloatingTextContainer = null!;
    private UINode m_Basin = null!;
    private UINode m_LeftElf = null!;
    private UINode m_RightElf = null!;
    private Image m_ImgTitle = null!;
    private ElfView m_SkeletonGraphic = null!;
    private float m_FallCountdown;
    private float? m_FingerPos;
    private int m_FallObjectCount;
    private int m_FallObjectRecycleNum;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/MiniGameHouse/YuanBao"), Scenery.Shore with { HorizonHeight = 330 });
        page.Scene.With(
            Ui.Box(150, 150).As(out m_LeftElf).FromCenter(-290, -410),
            Ui.Box(150, 150).As(out m_RightElf).FromCenter(290, -410),
            new Image().As(out m_ImgTitle).Sized(130).CenteredAt(375, 240)
        );
        m_FallObjectContainer = page.Scene.Add(Ui.Box(10, 10).AtAnchor(0.5f, 0.5f));
        m_Basin = page.Scene.Add(Ui.Box(c_BasinWidth, 110).Named("m_Basin").FromCenter(0, 353));
        m_Basin.With(
            new ElfView(Species.Hammerbob, ElfBody.Walk, 210).As(out m_SkeletonGraphic).FromCenter(0, 130),
            Ui.Picture("MiniGame/basin", c_BasinWidth).AtAnchor(0.5f, 0.5f)
        );
        m_FloatingTextContainer = page.Scene.Add(Ui.Box(10, 10).AtAnchor(0.5f, 0.5f));
        var pad = page.Overlay.Add(new TouchPad("m_TouchpadRect").Stretched());
        pad.Pressed += OnFinger;
        pad.Moved += OnFinger;
        pad.Released += () => OnFinger(null);
        return AddGameFrame(page);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var row = GameEntry.ConfigTable.Tables.DTYuanBaoMiniGame[m_ConfigId];
        m_DRYuanBaoMiniGame = row;
        m_ImgTitle.Sprite = Sprites.Get("PackageMiniGameBig/" + row.TitleIcon);
        row.FallObjects.CopyTo(m_RemainingFallObjects);
        m_FallObjectCount = row.FallObjects.Sum();
        WhileOpen.OpenUIEntity(
            Elf.Hammerbob5,
            new UIEntityItemParam { parent = m_LeftElf, OnOpen = _ => m_LeftElf.LocalScale = new Vector3(-1, 1, 1) }
        );
        WhileOpen.OpenUIEntity(Elf.Hammerbob5, m_RightElf);
        RefreshRating(false);
        OnFinger(null);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (IsConnectionLost)
        {
            return;
        }

        // Things go on falling during a pause.
        for (int i = m_FallObjects.Count - 1; i >= 0; i--)
        {
            m_FallObjects[i].UpdateFall(elapseSeconds, m_Basin.AnchoredPosition.X, c_BasinWidth);
        }

        if (m_IsPause)
        {
            return;
        }

        if (m_FingerPos is { } finger)
        {
            BasinMove(finger, elapseSeconds);
        }

        if (m_FallCountdown > 0)
        {
            m_FallCountdown -= elapseSeconds;
            if (m_FallCountdown <= 0)
            {
                GenerateNextFallObject();
            }
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_FallObjectContainer.DestroyChildren();
        m_FloatingTextContainer.DestroyChildren();
        m_FallObjects.Clear();
        m_FallObjectCount = 0;
        m_FallObjectRecycleNum = 0;
        m_FallCountdown = 0;
        m_FingerPos = null;
        m_LeftElf.LocalScale = Vector3.One;
        base.OnClose(isShutdown, userData);
    }

    protected override void OnGameStart()
    {
        base.OnGameStart();
        GenerateNextFallObject();
    }

    protected override bool CheckGameOver() => m_FallObjectRecycleNum >= m_FallObjectCount;

    protected override void RefreshRating(bool isPlayAnim)
    {
        base.RefreshRating(isPlayAnim);
        ShowProgress();
    }

    private void GenerateNextFallObject()
    {
        int sum = m_RemainingFallObjects.Sum();
        int place = Random.Shared.Next(sum);
        int type = 0;
        while (place >= m_RemainingFallObjects[type])
        {
            place -= m_RemainingFallObjects[type];
            type++;
        }

        m_RemainingFallObjects[type]--;
        var thing = m_FallObjectContainer.Add(
            new YuanBaoMiniGameFormFallObject(
                (FallObjectType)type,
                "MiniGame/" + m_DRYuanBaoMiniGame.FallIcon[type],
                m_DRYuanBaoMiniGame.Speed,
                OnCatch,
                OnFallObjectRecycle
            )
        );
        thing.AnchoredPosition = new Vector2(Random.Shared.NextSingle() * c_MaxStartX * 2 - c_MaxStartX, c_StartY);
        m_FallObjects.Add(thing);
        m_FallCountdown = sum > 1 ? m_DRYuanBaoMiniGame.Interval : 0;
    }

    private void OnCatch(YuanBaoMiniGameFormFallObject thing)
    {
        var (sound, points) = thing.Type switch
        {
            FallObjectType.Rare => (SoundId.TreasureRare, Constants.RareItemScore),
            FallObjectType.Normal => (SoundId.Treasure, Constants.NormalItemScore),
            _ => (SoundId.TreasureBad, Constants.BadItemScore),
        };
        PlayUISound(sound);
        MiniGameFloatingText.Show(m_FloatingTextContainer, points, thing.AnchoredPosition, c_TextTime, Eases.OutQuad);
        Effects.PlayInForm(points > 0 ? "ObtainEff" : "DisappearEff", m_FloatingTextContainer, thing.AnchoredPosition);
        Score += points;
    }

    private void OnFallObjectRecycle(YuanBaoMiniGameFormFallObject thing)
    {
        m_FallObjects.Remove(thing);
        thing.Destroy();
        m_FallObjectRecycleNum++;
        if (CheckGameOver())
        {
            GameOver();
        }
    }

    private void OnFinger(Vector2 place) => OnFinger((float?)place.X);

    private void OnFinger(float? x)
    {
        m_FingerPos = x;
        m_SkeletonGraphic.Figure.TimeScale = x == null ? 0 : 1.6f;
    }

    private void BasinMove(float finger, float seconds)
    {
        var place = m_Basin.AnchoredPosition;
        float direction = finger < 0 ? -1 : 1;
        m_Basin.AnchoredPosition = place with { X = Math.Clamp(place.X + direction * c_BasinSpeed * seconds, -c_MaxBasinX, c_MaxBasinX) };
        m_Basin.LocalScale = new Vector3(direction, 1, 1);
    }
}
