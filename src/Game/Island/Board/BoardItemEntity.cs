namespace Vantry.Game;

/// <summary>What shows a thing on its tiles, on every kind of map: it glides to its place, grows there, and lies in the player's hand.</summary>
public abstract partial class BoardItemEntity : Entity
{
    private BoardItem? m_Ctrl;
    private Fsm<BoardItemEntity>? m_ItemFSM;

    /// <summary>Only while it is shown.</summary>
    public virtual BoardItem Ctrl => m_Ctrl!;
    public virtual IItemRow ItemDef => Ctrl.ItemDef;
    public string ItemId => Ctrl.ItemId;
    public SortingGroup SortingGroup { get; private set; } = null!;
    public ItemEntityInteractive? InteractiveComponent { get; protected set; }
    public ItemEntityAnim AnimComponent { get; private set; } = null!;

    /// <summary>It grows when it is there, or when it has reached its tiles.</summary>
    public bool IsAfterInitPlayAppearAnim { get; set; } = true;
    public bool IsAfterSwoopingToTilePlayAppearAnim { get; set; }

    /// <summary>The same for the shine of what was won.</summary>
    public bool IsAfterInitPlayGetAnim { get; set; }
    public bool IsAfterSwoopingToTilePlayGetAnim { get; set; }

    /// <summary>The elf that sits on it, and the pose that it takes there.</summary>
    public ElfEntity? InteractiveProduceWorker { get; protected set; }
    public virtual string? InteractElfSpine => null;

    public virtual bool IsInADraggableState => Ctrl is { IsMerging: false, IsUnmovable: false } && IsInAIdleState;
    public virtual bool IsInASelectableState => Ctrl is { IsMerging: false } && IsInAIdleState;
    public virtual bool AvailableForGeneralUse => Available && Ctrl is { IsMerging: false } && IsInAIdleState;

    public bool IsInAIdleState => m_ItemFSM?.CurrentState is ItemIdleState;

    public override string ToString() => m_Ctrl?.ToString() ?? "ItemEntity: Ctrl is null";

    public void SetCtrl(BoardItem? item) => m_Ctrl = item;

    /// <param name="isInit">It has just come; otherwise its record has changed.</param>
    public virtual void UpdateInfo(bool isInit)
    {
    }

    /// <summary>What glides can't be had.</summary>
    public virtual bool TryClaimForMerge(BoardItem? requestor) => IsInAIdleState;

    public virtual void OnClick() => m_Ctrl?.OnClick?.Invoke();

    public virtual void OnDoubleClick() => InteractiveComponent?.HideSeletedInteractiveUI(true);

    /// <summary>It shows that it was touched.</summary>
    public virtual void PlayTapped() => AnimComponent.PlaySelectedAnim();

    /// <summary>What is shown over it goes to its layer.</summary>
    public virtual void TryUpdateUILayerFollow(bool isTop)
    {
    }

    /// <summary>It was tapped.</summary>
    public virtual void CheckClickInteractiveShowUI()
    {
    }

    /// <param name="isHide">It leaves; otherwise it is only no longer selected.</param>
    public virtual void EndClickInteractiveShowUI(bool isHide)
    {
    }

    public virtual void SetLoaclPos(Vector3 pos) => Node.LocalPosition = pos;
    public virtual void SetLoaclPosV2(Vector2 pos) => SetLoaclPos(new Vector3(pos, Node.LocalPosition.Z));
    public void SetLoaclPosZ(float z) => SetLoaclPos(Node.LocalPosition with { Z = z });

    /// <summary>Glides to its tiles, if it isn't there.</summary>
    public virtual void BackToMetaTile()
    {
        if (m_Ctrl?.MetaTile is { } metaTile && Vector3.DistanceSquared(Node.LocalPosition, metaTile.Center) >= 1e-10f)
        {
            ToIdle();
            m_Ctrl.SetTargetMetaTile(metaTile);
            ToSwoopingToTile();
        }
    }

    /// <summary>The glide is over, or something else came first.</summary>
    public virtual void OnSwoopingToTileLeave()
    {
        if (IsAfterSwoopingToTilePlayAppearAnim)
        {
            AnimComponent.PlayAppearAnim();
        }
        if (IsAfterSwoopingToTilePlayGetAnim)
        {
            AnimComponent.PlayGetAnim();
        }
        (IsAfterSwoopingToTilePlayAppearAnim, IsAfterSwoopingToTilePlayGetAnim) = (false, false);
    }

    public void ToIdle()
    {
        if (CanChangeState<ItemIdleState>())
        {
            ChangeState<ItemIdleState>(false);
            SetLoaclPosZ(m_Ctrl?.MetaTile?.Center.Z ?? Node.LocalPosition.Z);
        }
    }

    public void ToSwoopingToTile()
    {
        if (CanChangeState<ItemSwoopingToTileState>())
        {
            ChangeState<ItemSwoopingToTileState>(false);
        }
    }

    public bool CanChangeState<T>() where T : ItemStateBase =>
        m_ItemFSM is { CurrentState: ItemStateBase current } fsm && fsm.HasState(typeof(T)) && current.CanChangeState<T>();

    public void ChangeState<T>(bool isForced) where T : ItemStateBase
    {
        if (m_ItemFSM is { CurrentState: ItemStateBase current } fsm && (isForced || current.GetType() != typeof(T))
            && fsm.HasState(typeof(T)))
        {
            current.ExternalChangeState<T>(fsm);
        }
    }

    public void CreateFSM()
    {
        m_ItemFSM = new Fsm<BoardItemEntity>(this, ItemIdleState.Create(), ItemSwoopingToTileState.Create());
        m_ItemFSM.Start<ItemIdleState>();
    }

    public void DestroyFSM()
    {
        if (m_ItemFSM is { } fsm)
        {
            ItemStateBase[] states = [.. fsm.States.OfType<ItemStateBase>()];
            fsm.Destroy();
            m_ItemFSM = null;
            Array.ForEach(states, static state => state.Release());
        }
    }

    public void InitAnimComponent()
    {
        AnimComponent ??= Node.GetOrAdd<ItemEntityAnim>();
        AnimComponent.Init(this);
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        SortingGroup = Node.GetOrAdd<SortingGroup>();
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        if (userData is not ItemEntityData data)
        {
            return;
        }
        Name = $"{Name}_{data.ItemCtrl.ItemDef.ID}";
        OnItemInit(data);
        // Its time may be over as it comes up.
        if (m_Ctrl == null)
        {
            return;
        }
        OnReady();
        Ctrl.OnEntityShow?.Invoke();
        data.OnShow?.Invoke(this);
        if (m_Ctrl == null)
        {
            return;
        }
        if (IsAfterInitPlayAppearAnim)
        {
            AnimComponent.PlayAppearAnim();
        }
        if (IsAfterInitPlayGetAnim)
        {
            AnimComponent.PlayGetAnim();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        InteractiveProduceWorker = null;
        // A glide that is cut short arrives nowhere.
        (IsAfterSwoopingToTilePlayAppearAnim, IsAfterSwoopingToTilePlayGetAnim) = (false, false);
        EndClickInteractiveShowUI(true);
        DestroyFSM();
        HideMergerNumberUI();
        // What made room for it in the player's hand comes back.
        ClearOverlapPushItemList();
        Motions.EndAll(Node);
        AnimComponent?.Close();
        HideHighlight(isShutdown);
        HideMergableItemHighlight(isShutdown);
        m_Ctrl = null;
        base.OnHide(isShutdown, userData);
    }

    protected sealed override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        m_ItemFSM?.Update(elapseSeconds, realElapseSeconds);
        OnItemUpdate(elapseSeconds, realElapseSeconds);
    }

    protected virtual void OnItemInit(ItemEntityData data)
    {
        m_Ctrl = data.ItemCtrl;
        InitAnimComponent();
        AnimComponent.PlayIdleAnim();
        (SortingGroup.Layer, SortingGroup.Order) = (SortingLayers.ItemAndElf, 0);
        TryAddInteractiveComponent();
        UpdateInfo(true);
        CreateFSM();
        (IsAfterInitPlayAppearAnim, IsAfterInitPlayGetAnim) = (true, data.IsAfterInitPlayGetAnim);
        (IsAfterSwoopingToTilePlayAppearAnim, IsAfterSwoopingToTilePlayGetAnim) = (false, false);
        m_Ctrl.SetEntity(this);
    }

    /// <summary>It is all there; whoever waits for it hears of it next.</summary>
    protected virtual void OnReady()
    {
    }

    protected virtual void OnItemUpdate(float elapseSeconds, float realElapseSeconds)
    {
    }

    protected virtual void TryAddInteractiveComponent()
    {
        InteractiveComponent ??= Node.GetOrAdd<BoardItemInteractive>();
        InteractiveComponent.Init(this);
    }
}
