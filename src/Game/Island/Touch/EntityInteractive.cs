namespace Vantry.Game;

/// <summary>
/// The touch input of an entity: what a press, a tap and a drag do. It is attached to the entity's node. The entity is found by its
/// collider, or by its tile if it stands on tiles. Each kind of entity overrides some members.
/// </summary>
public abstract class EntityInteractive : Behaviour
{
    private const float c_PressedSize = 1.06f;
    private const float c_PressSeconds = 0.08f;

    private Node? m_PressedPicture;
    private Vector3 m_PictureSize;
    private Tween? m_Growth;
    private SortingGroup? m_SortingGroup;
    private int m_SortingGroupOrderValue;
    private int m_SortingGroupLayer;

    /// <summary>The number of taps since the entity was selected.</summary>
    protected int m_SelectedNum { get; set; }

    /// <summary>How many of these taps don't count, so that the next one can be a first tap again.</summary>
    protected int m_IgnoreSelectNum { get; private set; }

    public bool IsSelectedStatus => m_SelectedNum != 0;

    public virtual bool IsInASelectableState => true;
    public virtual bool IsInADraggableState => true;

    /// <summary>Whether a long press does something, on the home island.</summary>
    public virtual bool IsInALongPressableState => false;

    /// <summary>Whether a tap selects the entity, which ends the selection of any other.</summary>
    public virtual bool IsCanShowSelectedState => true;
    public virtual bool IsCanShowInfoBarPanel => false;

    /// <summary>Whether a drag ends the selection.</summary>
    public virtual bool IsClearSeletedNumAfterDragOver => true;

    private static (Vector2 World, Vector3 Screen) Finger
    {
        get
        {
            var input = GameEntry.InputManager;
            var screen = new Vector2(input.MouseFingerX, input.MouseFingerY);
            return (Camera.Main.ScreenToWorld(screen), screen.ToVector3());
        }
    }

    public virtual void Init(Entity owner) { }

    /// <param name="previousCanShowInfoBarPanel">Whether the info bar is still open for the entity selected before.</param>
    public void SelectStart(bool previousCanShowInfoBarPanel) => OnSelectStart(Finger.World, previousCanShowInfoBarPanel);

    /// <summary>The press has ended, or has become a drag.</summary>
    public void SelectStartFinish() => OnSelectStartFinish();

    /// <summary>The finger left the entity without a drag.</summary>
    public void SelectOver(float selectTime) => OnSelectOver(selectTime);

    public void DeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit)
    {
        ClearSeletedNum();
        OnDeSelect(isNeedHideInfoBar, isNeedSaveEdit);
    }

    public void DragStart() => OnDragStart(Finger.World, Finger.Screen);

    public void Drag() => OnDrag(Finger.World, Finger.Screen);

    /// <param name="isCanceled">Whether the drag was interrupted, and must have no effect.</param>
    public void DragOver(bool isCanceled)
    {
        if (isCanceled)
        {
            OnDragCanceled(Finger.World);
        }
        else
        {
            OnDragOver(Finger.World);
        }

        if (IsClearSeletedNumAfterDragOver)
        {
            ClearSeletedNum();
        }
    }

    public void LongPressStart() => OnLongPressStart();

    public void LongPress() => OnLongPress();

    public void LongPressOver() => OnLongPressOver();

    public void ClearSeletedNum() => m_SelectedNum = m_IgnoreSelectNum = 0;

    /// <summary>Makes the next tap count as a first one again.</summary>
    public void IgnoreThisSelectNum() => m_IgnoreSelectNum = m_SelectedNum;

    /// <summary>Draws the entity above all others while it is dragged.</summary>
    public virtual void OnSortingToTop() => OnSortingToValue("Default", 0);

    public virtual void OnSortingRevert() => SetSorting(m_SortingGroupLayer, m_SortingGroupOrderValue);

    public void OnSortingToValue(string layerName, int order)
    {
        if (m_SortingGroup != null)
        {
            m_SortingGroupLayer = m_SortingGroup.Layer;
            m_SortingGroupOrderValue = m_SortingGroup.Order;
            SetSorting(SortingLayers.IdOf(layerName), order);
        }
    }

    protected override void OnAttach() => m_SortingGroup = Node.Get<SortingGroup>();

    // A hidden entity is no longer selected.
    protected override void OnDisable()
    {
        var mover = GameEntry.GameEntityMoverManager;
        if (mover.ActiveObject == this)
        {
            mover.ClearActiveObject();
        }

        if (mover.PreviousObject == this)
        {
            mover.ClearPreviousObject();
        }

        ClearSeletedNum();
        m_Growth?.End();
        m_PressedPicture?.LocalScale = m_PictureSize;
    }

    /// <summary>Lets the picture grow a little during a press. For what a tap doesn't select.</summary>
    protected void GrowPicture(bool isPressed)
    {
        if (m_PressedPicture == null && (Node.Find("AnimTarget") ?? Node.GetInChildren<Drawable>()) is { } found)
        {
            m_PressedPicture = found;
            m_PictureSize = found.LocalScale;
        }

        m_Growth?.End();
        m_Growth = m_PressedPicture?.ScaleTo(m_PictureSize * (isPressed ? c_PressedSize : 1), c_PressSeconds).SetEase(Eases.OutQuad);
    }

    protected virtual void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) { }

    protected virtual void OnSelectStartFinish() { }

    protected virtual void OnSelectOver(float selectTime) { }

    protected virtual void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit) { }

    protected virtual void OnDragStart(Vector2 worldPos, Vector3 screenPos) { }

    protected virtual void OnDrag(Vector2 worldPos, Vector3 screenPos) { }

    protected virtual void OnDragOver(Vector2 worldPos) { }

    /// <summary>A drag was interrupted. Entities without a fixed place stay where they are.</summary>
    protected virtual void OnDragCanceled(Vector2 worldPos) => OnDragOver(worldPos);

    protected virtual void OnLongPressStart() { }

    protected virtual void OnLongPress() { }

    protected virtual void OnLongPressOver() { }

    /// <summary>Opens the info bar for the entity, or fills the open one.</summary>
    protected void ShowInfoBar(Entity entity, bool isOpen) =>
        GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(isOpen ? InfoBarState.Updated : InfoBarState.Shown, entity));

    protected void HideInfoBar() => GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(InfoBarState.Hidden));

    private void SetSorting(int layer, int order)
    {
        if (m_SortingGroup != null)
        {
            m_SortingGroup.Layer = layer;
            m_SortingGroup.Order = order;
        }
    }
}
