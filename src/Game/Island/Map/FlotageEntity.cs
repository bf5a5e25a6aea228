using GameExpand;

namespace Vantry.Game;

public sealed class FlotageEntityData(int entityId, Vector3 position) : EntityData(entityId, position)
{
    public required string FlotageId { get; init; }
    public required DRFlotage DRFlotage { get; init; }
    public Vector2 EndPos { get; init; }
    public int DestroyTime { get; init; }
    public required Action<FlotageEntity> OnShow { get; init; }
}

/// <summary>Something that drifts over the map. A press stops it, and a tap collects its content.</summary>
public sealed class FlotageEntity : FloatingEntity
{
    private const float c_ArrivalDistance = 0.5f;
    private const float c_LoopSize = 20;
    private const float c_BobHeight = 15;
    private const float c_MaxTilt = MathF.PI / 9;

    // Removed a minute before the server forgets it, so that the player has time to watch the advert.
    private const int c_AdvertSeconds = 60;

    private Node m_AnimTarget = null!;
    private SpriteNode m_Highlight = null!;
    private SpriteNode m_Shadow = null!;
    private Vector2 m_StartPos;
    private Vector2 m_ControlPos;
    private Vector2 m_EndPos;
    private float m_Duration;
    private float m_Timer;
    private int m_DestroyTime;

    public string FlotageId { get; private set; } = "";
    public DRFlotage DRFlotage { get; private set; } = null!;
    public bool IsLock { get; private set; }

    /// <summary>Whether it stands still, because a finger is on it or its form is open.</summary>
    public bool m_IsStopMotion { get; set; }

    private Vector2 Pos
    {
        get => Node.LocalPosition.ToVector2();
        set => Node.LocalPosition = value.ToVector3();
    }

    public void SetIsLock(bool isLock) => IsLock = isLock;

    public void ShowHighlight() => m_Highlight.ActiveSelf = true;

    public void HideHighlight() => m_Highlight.ActiveSelf = false;

    /// <summary>Plans a new path over the map from its present position.</summary>
    public void CalculatedTrajectory()
    {
        m_StartPos = Pos;
        m_Timer = 0;
        var path = m_EndPos - m_StartPos;
        m_ControlPos = new Vector2(
            m_StartPos.X + path.X * (0.3f + Random.Shared.NextSingle() * 0.1f),
            path.Y * (0.6f + Random.Shared.NextSingle() * 0.1f)
        );
        m_Duration = path.Length() / DRFlotage.WindLootSpeed;
    }

    /// <summary>Collects the content. Returns false if there is no room for it.</summary>
    public bool NotifyServerClickFlotage()
    {
        if (IsLock)
        {
            return true;
        }

        var flotages = FlotageMgr.Instance;
        if (MapMgr.Instance.isFriendMap)
        {
            flotages.NotifyServerClickFriendFlotage(FlotageId, Node.LocalPosition);
            flotages.RemoveCollected(FlotageId);
            return true;
        }

        if (!MapMgr.Instance.HasSpaceOnMapByRewardGroupId(DRFlotage.ClickOutput, isShowErrorCode: true))
        {
            return false;
        }

        if (DRFlotage.ID == Flotage.Advert)
        {
            GameEntry.UI.OpenUIForm(UIFormId.AdChestForm, new AdChestFormParam(null, this, OnAdvertClosed));
            return true;
        }

        Collect(FlotageId);
        return true;
    }

    /// <summary>Asks the server for the content, and removes the entity from the map.</summary>
    /// <param name="id">The id of what the player has tapped. It may have disappeared during the advert, so that the entity shows another
    /// one now.</param>
    public void Collect(string id, ProtoCheckType check = ProtoCheckType.None)
    {
        var request = new C_CLICK_FLOTAGE { FlotageID = id };
        if (Available && FlotageId == id)
        {
            SetIsLock(true);
            request.OperationCode = GameEntry.Operation.Store(
                new OperationResourceParams
                {
                    UnoccupiedItemSearchAnchor = TileMgr.Instance.GetNearbyEmptyMetaTile(Pos, 1, 1, -1, 1, 1),
                    ItemStartPos = Node.LocalPosition,
                }
            );
        }

        FlotageMgr.Instance.Collect(request, check);
        FlotageMgr.Instance.RemoveCollected(id);
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_AnimTarget = Node.Find("AnimTarget")!;
        var group = Node.GetOrAdd<SortingGroup>();
        group.Layer = SortingLayers.Fly;
        group.Order = 2;
        m_Shadow = Node.Add(new SpriteNode(Sprites.Get("Map/shadow"), "Shadow") { Order = -2 });
        m_Highlight = Node.Add(new SpriteNode(Sprites.Get("Map/aura"), "Highlight") { Order = -1 });
        Node.GetOrAdd<FlotageEntityInteractive>().Init(this);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (FlotageEntityData)userData!;
        FlotageId = data.FlotageId;
        DRFlotage = data.DRFlotage;
        m_EndPos = data.EndPos;
        m_DestroyTime = DRFlotage.ID == Flotage.Advert ? data.DestroyTime - c_AdvertSeconds : data.DestroyTime;

        m_IsStopMotion = false;
        IsLock = false;

        // Measured here, because a node has no bounds before it is active.
        var seen = GameUtility.GetTotalBounds(m_AnimTarget);
        Collider.Size = new Vector2(seen.Width, seen.Height);
        Collider.Offset = new Vector2(seen.MidX, seen.MidY);
        m_Shadow.LocalPosition = new Vector3(0, -seen.Height, 0);
        m_Highlight.LocalPosition = new Vector3(0, seen.MidY, 0);

        HideHighlight();
        CalculatedTrajectory();

        // Swings like something that hangs on a thread.
        m_AnimTarget.LocalPosition = new Vector3(0, 0.12f, 0);
        m_AnimTarget.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -c_MaxTilt);
        WhileShown
            .Tween(
                -1,
                1,
                2,
                side =>
                {
                    m_AnimTarget.LocalPosition = new Vector3(
                        -0.23f * MathF.Sin(side * MathF.PI),
                        0.06f + 0.06f * MathF.Cos(side * MathF.PI),
                        0
                    );
                    m_AnimTarget.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, side * c_MaxTilt);
                }
            )
            .SetEase(Eases.InOutSine)
            .SetLoops(-1, LoopType.Yoyo);

        data.OnShow(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // Hidden without having been collected.
        if (!isShutdown)
        {
            FlotageMgr.Instance.RemoveFlotage(FlotageId);
        }

        base.OnHide(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (m_DestroyTime > 0 && TimeUtility.GetClientEpochTimestamp() >= m_DestroyTime)
        {
            m_DestroyTime = 0;
            RemoveFlotageAnim();
        }

        if (m_IsStopMotion)
        {
            return;
        }

        switch (DRFlotage.FlyType)
        {
            case 3:
                m_Timer += DRFlotage.WindLootSpeed * 0.1f * elapseSeconds;
                Pos = CommonUtility.GetLemniscate(m_StartPos.ToVector3(), m_Timer, c_LoopSize).ToVector2();
                break;
            case 4:
                m_Timer += DRFlotage.WindLootSpeed * 0.1f * elapseSeconds;
                Pos = m_StartPos + new Vector2(0, c_BobHeight * MathF.Sin(m_Timer));
                break;
            case 1 or 2 when Vector2.Distance(Pos, m_EndPos) <= c_ArrivalDistance:
                FlotageMgr.Instance.RemoveFlotage(FlotageId);
                break;
            case 1 or 2:
                // Limited, so that it doesn't move past the end in a long frame.
                m_Timer = Math.Min(m_Timer + elapseSeconds, m_Duration);
                float t = m_Timer / m_Duration;
                Pos =
                    DRFlotage.FlyType == 2
                        ? Vector2.Lerp(m_StartPos, m_EndPos, t)
                        : CommonUtility.Bezier2(m_StartPos.ToVector3(), m_ControlPos.ToVector3(), m_EndPos.ToVector3(), t).ToVector2();
                break;
        }
    }

    private void RemoveFlotageAnim()
    {
        // Locked, because the server doesn't know it any more.
        IsLock = true;
        WhileShown.Own(Node.ScaleTo(0, 0.3f).SetEase(Eases.InOutBack).OnComplete(() => FlotageMgr.Instance.RemoveFlotage(FlotageId)));
    }

    private void OnAdvertClosed(bool isWatched)
    {
        if (!isWatched && Available)
        {
            CalculatedTrajectory();
            m_IsStopMotion = false;
        }
    }
}
