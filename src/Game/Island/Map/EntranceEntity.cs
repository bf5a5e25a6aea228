namespace Vantry.Game;

/// <summary>An object on the map that opens a function of the game.</summary>
public sealed class EntranceEntity : Entity
{
    private const float c_CameraSeconds = 0.8f;
    private const float c_MaxWaitSeconds = 4;

    private readonly EntityWidget<UIEntityGuideEntity> m_Hand = new();
    private bool m_WasSeen;

    public GameFunctionType GameFunctionType { get; private set; }
    public EntranceEntityInteractive InteractiveComponent { get; private set; } = null!;

    /// <summary>Lets a hand point here, and shows once where that is.</summary>
    /// <param name="isNeeded">How long the hand stays; by default until the next touch.</param>
    public void PointOut(Func<bool>? isNeeded = null)
    {
        if (m_Hand.Entity == null && !m_Hand.IsLoading)
        {
            m_Hand.Show(
                "EntityUI/UIEntityGuide",
                id => new UIEntityGuideData(id, Node.LocalPosition, Vector2.Zero, SortingLayers.Effect, 9)
                {
                    showType = 1,
                    showTime = isNeeded == null ? 0 : -1,
                }
            );
            if (isNeeded != null)
            {
                WhileShown.Run(HideHandWhenDone(isNeeded));
            }
        }

        if (!m_WasSeen)
        {
            m_WasSeen = true;
            WhileShown.Run(ShowPlaceAtRest());
        }
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        InteractiveComponent = Node.Get<EntranceEntityInteractive>() ?? Node.Attach(new EntranceEntityInteractive());
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (EntranceEntityData)userData!;
        GameFunctionType = data.GameFunctionType;
        m_WasSeen = false;
        InteractiveComponent.Init(this);
        if (Node.Find("AnimTarget")?.GetInChildren<FigureNode>() == null)
        {
            Log.Error($"{Name} doesn't move: it has no figure.");
        }

        data.OnShow?.Invoke(this);
    }

    private IEnumerator<Wait> HideHandWhenDone(Func<bool> isNeeded)
    {
        yield return Wait.Until(() => !isNeeded());
        m_Hand.Hide();
    }

    // Moves the camera here as soon as the player touches nothing any more, for instance after the tap that has led to this map. After some
    // seconds the player is doing something else here, and isn't interrupted.
    private IEnumerator<Wait> ShowPlaceAtRest()
    {
        double end = Clock.Now + c_MaxWaitSeconds;
        yield return Wait.Until(() => Clock.Now > end || GameEntry.CameraManager.TryShowPlace(Node.Position.ToVector2(), c_CameraSeconds));
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Hand.Hide(isShutdown);
        base.OnHide(isShutdown, userData);
    }
}

public sealed class EntranceEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public GameFunctionType GameFunctionType { get; init; }
    public Action<EntranceEntity>? OnShow { get; init; }
}
