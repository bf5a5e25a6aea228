namespace Vantry.Game;

/// <summary>A crane swings a crate from side to side. A tap drops it onto the tower, which may sway, but must not fall.</summary>
public sealed class BuildMiniGameForm : MiniGameFormBase
{
    private const float m_RopeMaxRotateAngle = 15.5f;
    private const float c_RopeLength = 330;
    private const float c_HintDelay = 3;
    private const float c_ScrollTime = 0.2f;
    private const float c_SlowSpeed = 10;

    private static readonly int[] PaPaConfigIds =
    [
        ThingId.CrumbkinEgg,
        ThingId.PuddlepipEgg,
        ThingId.HammerbobEgg,
        ThingId.PetalpipEgg,
        ThingId.AcornbyEgg,
    ];

    private readonly List<BuildMiniGameFormPaPa> m_FoldedPaPas = [];
    private PhysicsBoard m_Physics = new();
    private PhysicsBoard.PhysicsBody m_Ground = null!;
    private UINode m_Map = null!;
    private UINode m_Rope = null!;
    private UINode m_MountPoint = null!;
    private UINode m_PaPaContainer = null!;
    private UINode m_FingerParent = null!;
    private Tween? m_RopeSequence;
    private BuildMiniGameFormPaPa? m_MountedPaPa;
    private bool m_PaPaFalling;
    private float m_ShowFingerTimer;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/MiniGameHouse/Build"), BuildMiniGameFormGround.Sky());
        m_Map = page.Scene.Add(Ui.Box(10, 10).Named("m_Map").AtAnchor(0.5f, 0.5f));
        m_Map.Add(new BuildMiniGameFormGround().AtAnchor(0.5f, 0.5f, 0, BuildMiniGameFormGround.Base));
        m_PaPaContainer = m_Map.Add(Ui.Box(10, 10).Named("m_PaPaContainer").AtAnchor(0.5f, 0.5f, 0, BuildMiniGameFormGround.Base));
        // The rope continues above the screen, however tall it is.
        page.Scene.Add(new Surface("Rope", BuildMiniGameFormGround.Rope).Sized(12, 800)).FromCenter(0, -900);
        m_Rope = page.Scene.Add(new Surface("Rope", BuildMiniGameFormGround.Rope).Named("m_Rope").Sized(12, c_RopeLength));
        m_Rope.AnchorMin = new(0.5f);
        m_Rope.AnchorMax = new(0.5f);
        m_Rope.Pivot = new(0.5f, 1);
        m_Rope.AnchoredPosition = new(0, 500);
        page.Scene.Add(new Surface("Pulley", Surfaces.Knob).Sized(40).FromCenter(0, -500));
        m_MountPoint = m_Rope.Add(Ui.Box(10, 10).AtAnchor(0.5f, 0));
        m_MountPoint.Pivot = new Vector2(0.5f);
        m_FingerParent = page.Scene.Add(Ui.Picture("EntityUI/finger", 110).Named("m_FingerParent").FromCenter(0, 60));
        m_FingerParent.Bobbing(24, 0.6f);
        page.Overlay.Add(new TouchPad("BtnThrowPaPa").Stretched()).Pressed += _ => OnBtnThrowPaPa();
        return AddGameFrame(page);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Physics = new PhysicsBoard();
        m_Physics.Stepped += OnStepped;
        m_Physics.AddGround(new Vector2(0, -40), new Vector2(BuildMiniGameFormGround.BaseWidth, 80));
        m_Ground = m_Physics.AddGround(new Vector2(0, -130), new Vector2(4000, 100));
        m_Rope.Rotated(-m_RopeMaxRotateAngle);
        m_Map.AnchoredPosition = Vector2.Zero;
        m_FingerParent.ActiveSelf = false;
        RefreshRating(false);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (m_IsPause)
        {
            return;
        }

        m_Physics.Simulate(elapseSeconds);
        m_FoldedPaPas.ForEach(static piece => piece.SyncWithBody());
        if (!m_FingerParent.ActiveSelf && !m_PaPaFalling && m_MountedPaPa != null)
        {
            m_ShowFingerTimer += elapseSeconds;
            if (m_ShowFingerTimer >= c_HintDelay)
            {
                m_FingerParent.ActiveSelf = true;
            }
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_PaPaFalling = false;
        m_RopeSequence?.End();
        m_RopeSequence = null;
        m_MountPoint.DestroyChildren();
        m_PaPaContainer.DestroyChildren();
        m_FoldedPaPas.Clear();
        m_MountedPaPa = null;
        base.OnClose(isShutdown, userData);
    }

    protected override void OnGameStart()
    {
        base.OnGameStart();
        m_RopeSequence = WhileOpen
            .Tween(
                -m_RopeMaxRotateAngle,
                m_RopeMaxRotateAngle,
                10f / GameEntry.ConfigTable.Tables.DTBuildMiniGame[m_ConfigId].Speed,
                degrees =>
                {
                    m_Rope.Rotated(degrees);
                    m_MountedPaPa?.Rotated(-degrees);
                }
            )
            .SetEase(Eases.InOutQuad)
            .SetLoops(-1, LoopType.Yoyo);
        CreateMountedPaPa();
    }

    protected override void OnGamePause()
    {
        base.OnGamePause();
        SetSwinging(false);
    }

    protected override void OnGameResume()
    {
        base.OnGameResume();
        SetSwinging(true);
    }

    protected override void RefreshRating(bool isPlayAnim)
    {
        base.RefreshRating(isPlayAnim);
        ShowProgress();
    }

    // The crates that were placed so far count.
    protected override void OnBtnQuitGame(object? data)
    {
        if (TryEndGame())
        {
            CalculateGameRating();
            ShowSettlement(true);
        }
    }

    protected override void GameOver()
    {
        SetSwinging(false);
        base.GameOver();
    }

    private void SetSwinging(bool isOn)
    {
        if (m_RopeSequence != null)
        {
            m_RopeSequence.IsPaused = !isOn;
        }
    }

    private void CreateMountedPaPa()
    {
        m_MountedPaPa = m_MountPoint.Add(
            new BuildMiniGameFormPaPa(PaPaConfigIds[Random.Shared.Next(PaPaConfigIds.Length)], m_FoldedPaPas.Count + 1)
        );
        m_MountedPaPa.LocalScale = Vector3.Zero;
        m_MountedPaPa.ScaleTo(1, 0.2f).SetEase(Eases.OutBack);
        m_ShowFingerTimer = 0;
    }

    private void OnBtnThrowPaPa()
    {
        if (m_IsPause || m_MountedPaPa is not { } piece)
        {
            return;
        }

        m_FingerParent.ActiveSelf = false;
        Motions.EndAll(piece);
        var place = m_PaPaContainer.ToLocal(piece.ToWorld(Vector2.Zero));
        piece.SetParent(m_PaPaContainer, keepWorldPose: false);
        piece.LocalScale = Vector3.One;
        piece.StartFall(m_Physics.AddBox(place, BuildMiniGameFormPaPa.BoxSize, new Vector2(0, -50)));
        m_FoldedPaPas.Add(piece);
        m_PaPaFalling = true;
        m_MountedPaPa = null;
        PlayUISound(SoundId.TowerDrop);
    }

    private void OnStepped()
    {
        for (int i = 0; i < m_FoldedPaPas.Count && !m_IsPause; i++)
        {
            var piece = m_FoldedPaPas[i];
            piece.Body.Drag = piece.Body.Speed < c_SlowSpeed ? 10 : 0;
            if (piece.HasSunk || piece.UpdateContacts(m_Ground))
            {
                GameOver();
            }
            else if (piece.TryComeToRest())
            {
                OneFoldedPaPa();
            }
        }
    }

    private void OneFoldedPaPa()
    {
        m_PaPaFalling = false;
        Score += Constants.BuildPaPaScore;
        CreateMountedPaPa();
        if (m_FoldedPaPas.Count > 1)
        {
            WhileOpen
                .Tween(
                    () => m_Map.AnchoredPosition,
                    to => m_Map.AnchoredPosition = to,
                    new Vector2(0, (2 - m_FoldedPaPas.Count) * BuildMiniGameFormPaPa.BoxSize.Y),
                    c_ScrollTime
                )
                .SetEase(Eases.InOutQuad);
        }
    }
}
