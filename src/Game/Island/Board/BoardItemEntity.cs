namespace Vantry.Game;

/// <summary>
/// The entity of an item, on every kind of map. It glides to the item's tiles, appears there, and follows the finger in a drag.
/// </summary>
public abstract partial class BoardItemEntity : Entity
{
    private BoardItem? m_Ctrl;
    private Fsm<BoardItemEntity>? m_ItemFSM;
    private Motion? m_Flight;

    /// <summary>The item. Use it only while the entity is shown.</summary>
    public virtual BoardItem Ctrl => m_Ctrl!;
    public virtual IItemRow ItemDef => Ctrl.ItemDef;
    public string ItemId => Ctrl.ItemId;
    public SortingGroup SortingGroup { get; private set; } = null!;
    public ItemEntityInteractive? InteractiveComponent { get; protected set; }
    public ItemEntityAnim AnimComponent { get; private set; } = null!;

    /// <summary>Whether the item appears with an animation, at once or after it has glided to its tiles.</summary>
    public bool IsAfterInitPlayAppearAnim { get; set; } = true;
    public bool IsAfterSwoopingToTilePlayAppearAnim { get; set; }

    /// <summary>Whether it plays the effect for something that was won, at once or after it has glided to its tiles.</summary>
    public bool IsAfterInitPlayGetAnim { get; set; }
    public bool IsAfterSwoopingToTilePlayGetAnim { get; set; }

    /// <summary>The elf that plays with the item, and the animation that the elf plays; null for the usual one.</summary>
    public ElfEntity? InteractiveProduceWorker { get; protected set; }
    public virtual string? InteractElfSpine => null;

    public virtual bool IsInADraggableState => Ctrl is { IsMerging: false, IsUnmovable: false } && IsInAIdleState;
    public virtual bool IsInASelectableState => Ctrl is { IsMerging: false } && IsInAIdleState;
    public virtual bool AvailableForGeneralUse => Available && Ctrl is { IsMerging: false } && IsInAIdleState;

    public bool IsInAIdleState => m_ItemFSM?.CurrentState is ItemIdleState;

    public override string ToString() => m_Ctrl?.ToString() ?? "ItemEntity: Ctrl is null";

    public void SetCtrl(BoardItem? item) => m_Ctrl = item;

    /// <param name="isInit">Whether the entity has just been shown; otherwise the item's data has changed.</param>
    public virtual void UpdateInfo(bool isInit) { }

    /// <summary>Items that are gliding to their tiles can't be reserved for a merge.</summary>
    public virtual bool TryClaimForMerge(BoardItem? requestor) => IsInAIdleState;

    public virtual void OnClick() => m_Ctrl?.OnClick?.Invoke();

    public virtual void OnDoubleClick() => InteractiveComponent?.HideSeletedInteractiveUI(true);

    /// <summary>Plays the animation for a tap.</summary>
    public virtual void PlayTapped() => AnimComponent.PlaySelectedAnim();

    /// <summary>Moves the widgets over the item to the item's sorting layer.</summary>
    public virtual void TryUpdateUILayerFollow(bool isTop) { }

    /// <summary>Shows the widgets for a selected item.</summary>
    public virtual void CheckClickInteractiveShowUI() { }

    /// <param name="isHide">Whether the item leaves the map; otherwise it is only no longer selected.</param>
    public virtual void EndClickInteractiveShowUI(bool isHide) { }

    public virtual void SetLoaclPos(Vector3 pos) => Node.LocalPosition = pos;

    public virtual void SetLoaclPosV2(Vector2 pos) => SetLoaclPos(new Vector3(pos, Node.LocalPosition.Z));

    public void SetLoaclPosZ(float z) => SetLoaclPos(Node.LocalPosition with { Z = z });

    /// <summary>Glides to the item's tiles, if it isn't there.</summary>
    public virtual void BackToMetaTile()
    {
        if (m_Ctrl?.MetaTile is { } metaTile && Vector3.DistanceSquared(Node.LocalPosition, metaTile.Center) >= 1e-10f)
        {
            ToIdle();
            m_Ctrl.SetTargetMetaTile(metaTile);
            ToSwoopingToTile();
        }
    }

    /// <summary>Called when the glide is over, even if something else has ended it.</summary>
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

        IsAfterSwoopingToTilePlayAppearAnim = false;
        IsAfterSwoopingToTilePlayGetAnim = false;
    }

    /// <summary>Flies to the place of a merge.</summary>
    public void FlyTo(Vector3 place)
    {
        ToIdle();
        m_Flight = Node.MoveTo(place, 0.1f);
    }

    /// <summary>Ends that flight, because the merge was taken back. Otherwise it would end where the item isn't.</summary>
    internal void EndFlight() => m_Flight?.End();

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

    public bool CanChangeState<T>()
        where T : ItemStateBase =>
        m_ItemFSM is { CurrentState: ItemStateBase current } fsm && fsm.HasState(typeof(T)) && current.CanChangeState<T>();

    public void ChangeState<T>(bool isForced)
        where T : ItemStateBase
    {
        if (
            m_ItemFSM is { CurrentState: ItemStateBase current } fsm
            && (isForced || current.GetType() != typeof(T))
            && fsm.HasState(typeof(T))
        )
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

        // The item may have been removed while it was initialized.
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

        // An item that is hidden during its glide must not appear.
        IsAfterSwoopingToTilePlayAppearAnim = false;
        IsAfterSwoopingToTilePlayGetAnim = false;
        EndClickInteractiveShowUI(true);
        DestroyFSM();
        HideMergerNumberUI();

        // Items that were shifted aside for this one return to their tiles.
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

        SortingGroup.Layer = SortingLayers.ItemAndElf;
        SortingGroup.Order = 0;

        TryAddInteractiveComponent();
        UpdateInfo(true);
        CreateFSM();

        IsAfterInitPlayAppearAnim = true;
        IsAfterInitPlayGetAnim = data.IsAfterInitPlayGetAnim;
        IsAfterSwoopingToTilePlayAppearAnim = false;
        IsAfterSwoopingToTilePlayGetAnim = false;

        m_Ctrl.SetEntity(this);
    }

    /// <summary>Called when the entity is complete, before others are told that it is shown.</summary>
    protected virtual void OnReady() { }

    protected virtual void OnItemUpdate(float elapseSeconds, float realElapseSeconds) { }

    protected virtual void TryAddInteractiveComponent()
    {
        InteractiveComponent ??= Node.GetOrAdd<BoardItemInteractive>();
        InteractiveComponent.Init(this);
    }
}
