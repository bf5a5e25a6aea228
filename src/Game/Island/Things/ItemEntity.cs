namespace Vantry.Game;

/// <summary>What shows a thing that stands on tiles. Each kind of map has its own.</summary>
public abstract partial class ItemEntity : Entity
{
    private Fsm<ItemEntity>? m_ItemFSM;

    /// <summary>Only while it is shown.</summary>
    public ItemCtrl Ctrl { get; set; } = null!;
    public ItemInfo Info => Ctrl.Info;
    public string ItemId => Info.ItemId;
    public DRItemDef ItemDef => Info.ItemDef;
    public MergeItemEntity? AsMergeItem => this as MergeItemEntity;
    public SortingGroup SortingGroup { get; private set; } = null!;
    public ItemEntityInteractive? InteractiveComponent { get; protected set; }
    public ItemEntityAnim AnimComponent { get; private set; } = null!;

    /// <summary>The info bar shows it.</summary>
    public bool m_InfoBarShowStatus { get; private set; }

    public virtual bool IsInADraggableState =>
        !MapMgr.Instance.isFriendMap && Ctrl is { IsMerging: false, Info.Unmovable: false } && IsInAIdleState;
    public virtual bool IsInASelectableState => Ctrl is { IsMerging: false } && IsInAIdleState;
    public virtual bool AvailableForGeneralUse => Available && Ctrl is { IsMerging: false } && IsInAIdleState;
    public virtual bool CanShowMountEffect => true;

    public bool IsInAIdleState => m_ItemFSM?.CurrentState is ItemIdleState;

    public override string ToString() => Ctrl?.ToString() ?? "ItemEntity: Ctrl is null";

    public void SetInfoBarShowStatus(bool isShowing) => m_InfoBarShowStatus = isShowing;

    /// <param name="isInit">It has just come; otherwise its record has changed.</param>
    public virtual void UpdateInfo(bool isInit)
    {
    }

    public virtual bool TryClaimForMerge(ItemCtrl? requestor) => true;

    public virtual void OnClick() => Ctrl?.OnClick?.Invoke();

    public virtual void OnDoubleClick()
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            InteractiveComponent?.HideSeletedInteractiveUI(true);
            ElfMgr.Instance.ClickTryAssignedElfGoWork(this);
        }
    }

    public virtual void SetLoaclPos(Vector3 pos) => Node.LocalPosition = pos;
    public virtual void SetLoaclPosV2(Vector2 pos) => SetLoaclPos(new Vector3(pos, Node.LocalPosition.Z));
    public void SetLoaclPosZ(float z) => SetLoaclPos(Node.LocalPosition with { Z = z });

    /// <summary>Glides to its tiles, if it isn't there.</summary>
    public virtual void BackToMetaTile()
    {
        if (Ctrl?.MetaTile is { } metaTile && Vector3.DistanceSquared(Node.LocalPosition, metaTile.Center) >= 1e-10f)
        {
            ToIdle();
            Ctrl.SetTargetMetaTile(metaTile);
            ToSwoopingToTile();
        }
    }

    /// <summary>The glide is over, or something else came first.</summary>
    public virtual void OnSwoopingToTileLeave()
    {
    }

    public void ToIdle()
    {
        if (CanChangeState<ItemIdleState>())
        {
            ChangeState<ItemIdleState>(false);
            SetLoaclPosZ(Ctrl?.MetaTile?.Center.Z ?? Node.LocalPosition.Z);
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
        m_ItemFSM = new Fsm<ItemEntity>(this, ItemIdleState.Create(), ItemSwoopingToTileState.Create());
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
        Name = $"{Name}_{data.ItemCtrl.Info.DefId}";
        OnItemInit(data);
        if (Info.MapId != MapMgr.StageMapId && CanShowMountEffect)
        {
            ShowMountEffect();
        }
        Ctrl.OnEntityShow?.Invoke();
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        if (!isShutdown && m_InfoBarShowStatus)
        {
            GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(2, true));
        }
        InteractiveProduceWorker = null;
        EndClickInteractiveShowUI(true);
        m_InfoBarShowStatus = false;
        DestroyFSM();
        HideMergerNumberUI();
        // What made room for it in the player's hand comes back.
        ClearOverlapPushItemList();
        Motions.EndAll(Node);
        AnimComponent?.Close();
        HideHighlight(isShutdown);
        HideMergableItemHighlight(isShutdown);
        Ctrl = null!;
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
        Ctrl = data.ItemCtrl;
        InitAnimComponent();
        AnimComponent.PlayIdleAnim();
        (SortingGroup.Layer, SortingGroup.Order) = (SortingLayers.ItemAndElf, 0);
        TryAddInteractiveComponent();
        UpdateInfo(true);
        InitInteractiveElf();
        CreateFSM();
        Ctrl.SetEntity(this);
    }

    protected virtual void OnItemUpdate(float elapseSeconds, float realElapseSeconds)
    {
    }

    protected virtual void TryAddInteractiveComponent()
    {
    }

    /// <summary>What always plays on it.</summary>
    protected void ShowMountEffect() => EntityAnim.ShowMountEffect("Item/{0}", ItemDef.MountEffects, this, AnimComponent.AnimTarget);
}
