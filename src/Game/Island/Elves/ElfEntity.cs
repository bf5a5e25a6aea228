namespace Vantry.Game;

/// <summary>
/// An elf on the map. Its state says what it is doing. An order puts its parameters into the state machine, and then changes the state.
/// </summary>
public partial class ElfEntity : Entity
{
    private static readonly Dictionary<MapType, Func<ElfStateBase[]>> s_MoreStates = [];

    // A tap on the circle of the elf's face always goes to the elf. In the larger circle of its body, items come first.
    private const float c_FaceRadius = 0.85f;
    private const float c_FaceCenterY = 2.4f;
    private const float c_BodyRadius = 1.8f;
    private const float c_BodyCenterY = 2.3f;
    private const float c_GlowHeight = 2;
    private const float c_BehindDistance = 0.7f;
    private const float c_WalkingMargin = 1.2f;
    private const float c_GoInSeconds = 0.3f;

    // For so long a new elf stays in sight.
    private const int c_WelcomeSeconds = 15;

    private Fsm<ElfEntity>? m_ElfFSM;
    private Collider m_Collider2D = null!;

    public ElfInfo ElfInfo { get; private set; } = null!;
    public ElfEntitySpineAnim SpineAnim { get; private set; } = null!;
    public ElfEntityInteractive InteractiveComponent { get; private set; } = null!;
    public SortingGroup m_SortingGroup { get; private set; } = null!;

    /// <summary>Whether the info bar shows the elf.</summary>
    public bool m_InfoBarShowStatus { get; set; }

    /// <summary>Whether the elf is new, and the player hasn't had the time to see it yet. It stays until then.</summary>
    internal bool IsNewcomer { get; private set; }

    /// <summary>Whether nobody needs the elf outside: it doesn't work, and the player neither holds it nor reads about it.</summary>
    internal bool CanLeave => !IsWorking && !m_InfoBarShowStatus && m_ElfFSM?.CurrentState is not ElfDragState;

    public bool Unmovable { get; set; }
    public bool CanFly { get; private set; }

    /// <summary>
    /// Whether the elf flies over items. In the home street it goes around them, because it would seem to glide down the fronts of houses.
    /// </summary>
    internal bool FliesOver => CanFly && !MapMgr.Instance.IsInHomeMap;
    public bool IsDragging { get; private set; }

    /// <summary>Whether the elf takes part in a merge, and can't harvest any more.</summary>
    public bool IsMerging { get; set; }

    public bool InStageLocation => ElfInfo.IsInStage;
    public bool Dead => Node.Get<FilledWithDeath_Component>() != null;
    public bool IsInASelectableState => true;
    public bool IsInADraggableState => !MapMgr.Instance.isFriendMap && !Dead && !Unmovable;

    /// <summary>The names of the parameters that orders put into the state machine.</summary>
    public static class Order
    {
        public const string IdleTime = "ElfToIdleTime";
        public const string MoveReason = "ElfMoveReason";
        public const string MoveTarget = "ElfMoveTarget";
        public const string WorkingMode = "ElfWorkingMode";
        public const string WorkTarget = "ElfWorkTarget";
        public const string WorkType = "ElfWorkType";
    }

    /// <summary>Adds states for elves on maps of a type.</summary>
    public static void Add(MapType map, Func<ElfStateBase[]> create) => s_MoreStates.Add(map, create);

    public virtual void UpdateInfo(ElfInfo elfInfo) => ElfInfo = elfInfo;

    /// <param name="idleTime">The time in seconds. A negative one stands for one cute animation.</param>
    public void ToIdle(float idleTime) => EnterState<ElfIdleState>((Order.IdleTime, idleTime));

    public void ToMove_Wander()
    {
        if (!InStageLocation && ElfInfo.ElfWorkCapacityLeft == 0)
        {
            ToMove_GoHome();
        }
        else
        {
            EnterState<ElfMoveState>((Order.MoveReason, ElfMoveReason.Wander));
        }
    }

    public void ToMove_GoWork(ItemEntity target, ElfWorkingMode workingMode)
    {
        if (m_ElfFSM != null)
        {
            PutHarvestBubble(null);
            EnterState<ElfMoveState>(
                (Order.MoveReason, ElfMoveReason.GoWork),
                (Order.MoveTarget, target),
                (Order.WorkingMode, workingMode)
            );
        }
    }

    public void ToMove_PutHarvest(MetaTile? putTarget) =>
        EnterState<ElfMoveState>((Order.MoveReason, ElfMoveReason.PlaceItem), (Order.MoveTarget, putTarget));

    public void ToMove_GoHome()
    {
        var elves = ElfMgr.Instance;
        if (InStageLocation)
        {
            // Elves have no home on a stage, so this one stays outside.
            elves.SetElfNextState(this, ElfState.Work);
            return;
        }

        PutHarvestBubble(null);
        var home = MapMgr.Instance.MapDef?.MapType == MapType.Mock ? ElfMgr.PlayerHut()?.Entity : elves.GetElfHouse(ElfInfo);
        if (home is not { Available: true })
        {
            Log.Warning("无家可归的孩子");
            ToIdle(2);
            return;
        }

        if (!elves.GoHomeElfDic.Contains(ElfInfo.ElfServerId))
        {
            elves.GoHomeElfDic.Add(ElfInfo.ElfServerId);
        }

        EnterState<ElfMoveState>((Order.MoveReason, ElfMoveReason.GoHome), (Order.MoveTarget, home));
    }

    /// <summary>Sends the elf to a place near by where it hides less, if there is one.</summary>
    internal void StepAside()
    {
        if (!MapMgr.Instance.isFriendMap && !MapMgr.Instance.IsInHomeMap && GameEntry.InputManager.Board.FindPlaceAside(Node) is { } place)
        {
            // Without a harvest to put down, the elf only goes there and stands.
            ToMove_PutHarvest(place);
        }
    }

    /// <summary>Makes the elf follow the finger.</summary>
    public void ToDrag()
    {
        PutHarvestBubble(null);
        PlayClickEmojiBySelectedSelf();
        EnterState<ElfDragState>();
    }

    public void ToWork(ItemEntity target, int elfWorkingModeValue)
    {
        var type = ElfMgr.Instance.GetElfWorkTypeByItem(target);
        EnterState<ElfWorkState>(
            (Order.WorkTarget, target),
            (Order.WorkingMode, (ElfWorkingMode)elfWorkingModeValue),
            (Order.WorkType, type)
        );
        if (type is ElfWorkType.Harvest or ElfWorkType.Build)
        {
            PlayWorkEmojiByHarvest();
        }
    }

    public bool CanChangeState<T>()
        where T : ElfStateBase =>
        m_ElfFSM is { CurrentState: ElfStateBase current } fsm && fsm.HasState(typeof(T)) && current.CanChangeState<T>();

    public void ChangeState<T>(bool isForced)
        where T : ElfStateBase
    {
        if (m_ElfFSM is { CurrentState: ElfStateBase current } fsm && (isForced || current is not T) && fsm.HasState(typeof(T)))
        {
            current.ExternalChangeState<T>(fsm);
        }
    }

    /// <summary>Lets the elf disappear through a door.</summary>
    internal void DisappearThroughDoor()
    {
        DestroyFSM();
        SetColliderStatus(true);
        WhileShown.Own(Node.ScaleTo(0, c_GoInSeconds).SetEase(Eases.InQuad).OnComplete(() => GameEntry.Entity.TryHideEntity(this)));
    }

    public void SetBeingDrag(bool isBeingDrag) => IsDragging = isBeingDrag;

    public void SetColliderStatus(bool isClose) => m_Collider2D.IsEnabled = !isClose;

    public void SetInfoBarShowStatus(bool isShowing) => m_InfoBarShowStatus = isShowing;

    /// <summary>
    /// Whether a tap at this place can be meant for the elf. For a walking elf the area is larger, because it has moved since the player
    /// aimed at it.
    /// </summary>
    public bool IsAt(Vector2 place) =>
        m_Collider2D is { IsEnabled: true, LetsTouchesThrough: false }
        && Vector2.Distance(place, Node.Position.ToVector2() + new Vector2(0, c_BodyCenterY))
            < c_BodyRadius + (m_ElfFSM?.CurrentState is ElfWalkState ? c_WalkingMargin : 0);

    /// <summary>Whether the elf hides this place of an entity behind it.</summary>
    public bool Covers(Entity entity, Vector2 place) =>
        entity.Node.Position.Y > Node.Position.Y + c_BehindDistance && SpineAnim.skeletonAnimation?.IsPaintedAt(place) == true;

    /// <summary>Sets the elf's depth to that of the land below it.</summary>
    public void CheckPos()
    {
        var (x, y) = GameUtility.FindCoordByTilePos(Node.LocalPosition.ToVector2());
        Node.LocalPosition = Node.LocalPosition with { Z = GameUtility.GetTileV3PosByCoord(x, y).Z };
    }

    /// <summary>Sets the elf's depth to just before an item at which it works.</summary>
    public void SetPosZ(Vector3 targetPos) => Node.LocalPosition = Node.LocalPosition with { Z = targetPos.Z - 0.0005f };

    /// <summary>Puts the elf into the sorting layer of those that walk, or of those that fly.</summary>
    public void InitSortingLayer()
    {
        m_SortingGroup.Layer = FliesOver ? SortingLayers.FlyElf : SortingLayers.ItemAndElf;
        m_SortingGroup.Order = 0;
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_SortingGroup = Node.GetOrAdd<SortingGroup>();
        m_Collider2D = Node.Attach(new CircleCollider { Radius = c_FaceRadius, Offset = new Vector2(0, c_FaceCenterY) });
        InteractiveComponent = Node.GetOrAdd<ElfEntityInteractive>();
        SpineAnim = Node.GetOrAdd<ElfEntitySpineAnim>();
        Node.Attach(Glow.Shimmer(c_GlowHeight));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (ElfEntityData)userData!;
        UpdateInfo(data.ElfInfo);

        Unmovable = false;
        IsDragging = false;
        CanFly = ElfInfo.DRElf.MoveType == "Fly";

        SetColliderStatus(false);
        InitSortingLayer();

        InteractiveComponent.Init(this);
        SpineAnim.Init(this);
        EntityAnim.ShowMountEffect("Effect/Elf/{0}", ElfInfo.DRElf.MountEffects, this, Node);

        m_ElfFSM = new Fsm<ElfEntity>(
            this,
            [
                ElfIdleState.Create(),
                ElfMoveState.Create(),
                ElfDragState.Create(),
                ElfWorkState.Create(),
                .. s_MoreStates.GetValueOrDefault(MapMgr.Instance.MapDef?.MapType ?? default)?.Invoke() ?? [],
            ]
        );

        StartStateMachine(data.CreatReason);
        IsNewcomer = data.CreatReason == ElfEntityData.New;
        if (IsNewcomer)
        {
            WhileShown.Run(StayUntilSeen());
        }

        data.OnShow?.Invoke(this, data.onComplete);
        Node.GetOrAdd<SpineItem>().OnRegisterItem(ElfInfo.DRElf.ID, forceIndependent: true, "");
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        m_ElfFSM?.Update(elapseSeconds, realElapseSeconds);
        FollowElf();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        IsMerging = false;
        DestroyFSM();
        if (!isShutdown)
        {
            TryUnTagWorkTarget();
            if (m_InfoBarShowStatus)
            {
                GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(InfoBarState.Hidden, isForced: true));
            }

            var (x, y) = GameUtility.GetCoordByTilePos(Node.LocalPosition.ToVector2());
            PutHarvestBubble(TileMgr.Instance.GetMetaTile(x, y, 1, 1));
        }

        HideLooks(isShutdown);
        base.OnHide(isShutdown, userData);
        if (!isShutdown && MapMgr.Instance.MapDataLoadComplete)
        {
            ElfMgr.Instance.TryCreateELf(false);
            RunHideChecks();
        }
    }

    // Somebody goes home for the new elf, but never behind a page.
    private IEnumerator<Wait> StayUntilSeen()
    {
        for (int seconds = 0; seconds < c_WelcomeSeconds || !CanLeave; seconds++)
        {
            yield return Wait.Seconds(1);
            yield return Wait.Until(static () =>
                GameEntry.UI.IsIdle(UIGroupId.Default) && !GameEntry.UIPopupMgr.HasNext && !MapGuides.Instance.IsGuideRunning
            );
        }

        IsNewcomer = false;
        ElfMgr.Instance.ElfWorkerLimitCheck();
    }

    private void StartStateMachine(int reason)
    {
        if (reason is ElfEntityData.New or ElfEntityData.AtThing)
        {
            m_ElfFSM!.SetData(Order.IdleTime, -1f);
            m_ElfFSM.Start<ElfIdleState>();
        }
        else
        {
            m_ElfFSM!.SetData(Order.MoveReason, ElfMoveReason.Wander);
            m_ElfFSM.Start<ElfMoveState>();
        }

        if (reason != ElfEntityData.AtThing)
        {
            SpineAnim.OnAnim_Appear();
        }

        if (reason == ElfEntityData.New)
        {
            PlayEmoji(ElfInfo.DRElf.RandomClickEmojiName);
        }
        else if (reason == ElfEntityData.FromHome)
        {
            PlayRestEmojiBySleepComplete();
        }
    }

    // The order also restarts a state in which the elf is already.
    public void EnterState<T>(params ReadOnlySpan<(string Name, object? Value)> order)
        where T : ElfStateBase
    {
        foreach (var (name, value) in order)
        {
            m_ElfFSM?.SetData(name, value);
        }

        ChangeState<T>(true);
    }

    private void DestroyFSM()
    {
        if (m_ElfFSM is { } fsm)
        {
            ElfStateBase[] states = [.. fsm.States.OfType<ElfStateBase>()];
            fsm.Destroy();
            m_ElfFSM = null;
            Array.ForEach(states, static state => state.Release());
        }
    }
}
