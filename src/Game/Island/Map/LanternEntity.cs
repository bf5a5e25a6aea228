namespace Vantry.Game;

public sealed class LanternEntityData : EntityData
{
    internal const float c_Size = 0.42f;

    public LanternEntityData(int entityId, Vector3 position)
        : base(entityId, position) => Scale = new Vector3(c_Size);

    /// <summary>The player who released the lantern, and its id; 0 for one that only rises.</summary>
    public int userId { get; init; }
    public string releaseId { get; init; } = "";
    public Action<LanternEntity>? OnShow { get; init; }
    public Action<LanternEntityData>? OnTapped { get; init; }
}

/// <summary>A lantern that a player has released. It floats in the air, and gives light at night.</summary>
public sealed class LanternEntity : Entity
{
    private const float c_FadeSeconds = 1;
    private const float c_BobSeconds = 0.5f;
    private const float c_LowestY = -0.06f;
    private const float c_SwayRadians = 2 * MathF.PI / 180;
    private const float c_LightRadius = 9;

    private static readonly Vector2 s_BubbleOffset = new(0, 3);

    private readonly Scope m_Idle = new("Lantern");
    private readonly EntityWidget<UIInteractiveEntity> m_UIInteractive = new();
    private SpriteNode? lanternRenderer;
    private LanternEntityData _lanternEntityData = null!;
    private int m_LightEntityId;
    private bool isHiding;

    public bool IsInASelectableState => true;

    public LanternEntityInterative InteractiveComponent { get; private set; } = null!;

    /// <summary>The light of the lantern at night.</summary>
    public LightEntity? FollowLightEntity { get; private set; }

    public void OnClick()
    {
        if (!isHiding)
        {
            _lanternEntityData.OnTapped?.Invoke(_lanternEntityData);
        }
    }

    /// <summary>Shows a button over the lantern, which opens it too.</summary>
    public void TryShowUIEntity()
    {
        if (m_UIInteractive.Entity == null && !m_UIInteractive.IsLoading)
        {
            m_UIInteractive.Show(
                "EntityUI/UIInteractive",
                id => new UIInteractiveEntityData(id, Node.LocalPosition, s_BubbleOffset, SortingLayers.ItemAndElf, 9)
                {
                    IsShowRoleInteractiveUI = true,
                    ClickToUse = OnClick,
                }
            );
        }
    }

    public void ShowRebdererAnima(Action callback) => Fade(0, 1, c_FadeSeconds, callback);

    public void HideRebdererAnima(int sid, Action<int> callback)
    {
        isHiding = true;
        m_Idle.End();
        Fade(
            1,
            0,
            c_FadeSeconds,
            () =>
            {
                isHiding = false;
                callback(sid);
            }
        );
    }

    public void Fade(float from, float to, float seconds, Action? then = null) =>
        WhileShown.Tween(from, to, seconds, alpha => lanternRenderer?.Color = SKColors.White.Fade(alpha)).OnComplete(() => then?.Invoke());

    public void UpdateLight()
    {
        if (WeatherMgr.Instance.CurrDRWeather is not { DayNight: false })
        {
            LightHide();
        }
        else if (m_LightEntityId == 0)
        {
            m_LightEntityId = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<LightEntity>(
                "Effect/LanternLight",
                "Effect",
                100,
                new LightEntityData(m_LightEntityId, Node.LocalPosition)
                {
                    OnShow = light =>
                    {
                        FollowLightEntity = light;
                        GameEntry.Entity.AttachEntity(light, this);
                    },
                }
            );
        }
    }

    public void LightHide()
    {
        GameEntry.Entity.TryHideEntity(m_LightEntityId);
        m_LightEntityId = 0;
        FollowLightEntity = null;
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        lanternRenderer = Node.GetInChildren<SpriteNode>(true);
        if (lanternRenderer is { LocalBounds: var reach } && Node.Get<BoxCollider>() == null)
        {
            // Drawn over everything that stands on the ground.
            Node.GetOrAdd<SortingGroup>().Layer = SortingLayers.Fly;
            Node.Attach(new Glow(reach.MidY * LanternEntityData.c_Size, c_LightRadius, Theme.Lamp).ToLight());
            Node.Attach(new BoxCollider { Size = new Vector2(reach.Width, reach.Height), Offset = new Vector2(reach.MidX, reach.MidY) });
        }

        InteractiveComponent = Node.Get<LanternEntityInterative>() ?? Node.Attach(new LanternEntityInterative());
        InteractiveComponent.Init(this);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        _lanternEntityData = (LanternEntityData)userData!;
        isHiding = false;
        m_Idle.Restart();
        WhileShown.Subscribe<WeatherUpdateEventArgs>(_ => UpdateLight());
        UpdateLight();
        _lanternEntityData.OnShow?.Invoke(this);
        ShowRebdererAnima(Bob);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds) => m_UIInteractive.Entity?.UpdatePos(Node.LocalPosition);

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Idle.End();
        m_UIInteractive.Hide(isShutdown);
        if (!isShutdown)
        {
            LightHide();
        }

        base.OnHide(isShutdown, userData);
    }

    private void Bob()
    {
        if (lanternRenderer is { } lantern && !isHiding)
        {
            m_Idle
                .Tween(0, c_LowestY, c_BobSeconds, y => lantern.LocalPosition = lantern.LocalPosition with { Y = y })
                .SetLoops(-1, LoopType.Yoyo);
            m_Idle
                .Tween(
                    -c_SwayRadians,
                    c_SwayRadians,
                    2 * c_BobSeconds,
                    turn => lantern.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, turn)
                )
                .SetEase(Eases.InOutSine)
                .SetLoops(-1, LoopType.Yoyo);
        }
    }
}
