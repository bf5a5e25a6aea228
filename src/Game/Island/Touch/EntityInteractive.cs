namespace Vantry.Game;

/// <summary>
/// What a press, a tap and a drag do to a thing of the map. It sits on the thing's node; a thing is found under the finger by its collider,
/// and what stands on tiles by its tile. Each kind overrides what matters to it.
/// </summary>
public abstract class EntityInteractive : Behaviour
{
    private SortingGroup? m_SortingGroup;
    private int m_SortingGroupOrderValue, m_SortingGroupLayer;

    /// <summary>Taps on it since it was selected.</summary>
    protected int m_SelectedNum { get; set; }

    /// <summary>Those of them after which the next one is a first tap again.</summary>
    protected int m_IgnoreSelectNum { get; private set; }

    public bool IsSelectedStatus => m_SelectedNum != 0;

    public virtual bool IsInASelectableState => true;
    public virtual bool IsInADraggableState => true;

    /// <summary>On the home island: it has something to say to a finger that stays.</summary>
    public virtual bool IsInALongPressableState => false;

    /// <summary>It stays selected after the tap, and whatever was selected before no longer is.</summary>
    public virtual bool IsCanShowSelectedState => true;
    public virtual bool IsCanShowInfoBarPanel => false;

    /// <summary>A drag ends its selection.</summary>
    public virtual bool IsClearSeletedNumAfterDragOver => true;

    /// <summary>Of somebody who walks about: the face, where the player aims at to take it.</summary>
    public virtual Vector2? Face => null;

    private static (Vector2 World, Vector3 Screen) Finger
    {
        get
        {
            var input = GameEntry.InputManager;
            var screen = new Vector2(input.MouseFingerX, input.MouseFingerY);
            return (Camera.Main.ScreenToWorld(screen), screen.ToVector3());
        }
    }

    public virtual void Init(Entity owner)
    {
    }

    /// <param name="previousCanShowInfoBarPanel">The info bar is open, for what was selected before.</param>
    public void SelectStart(bool previousCanShowInfoBarPanel) => OnSelectStart(Finger.World, previousCanShowInfoBarPanel);

    /// <summary>The press is over, or has become a drag.</summary>
    public void SelectStartFinish() => OnSelectStartFinish();

    /// <summary>The finger left it without dragging.</summary>
    public void SelectOver(float selectTime) => OnSelectOver(selectTime);

    public void DeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit)
    {
        ClearSeletedNum();
        OnDeSelect(isNeedHideInfoBar, isNeedSaveEdit);
    }

    public void DragStart() => OnDragStart(Finger.World, Finger.Screen);
    public void Drag() => OnDrag(Finger.World, Finger.Screen);

    /// <param name="isCanceled">The player didn't put it down: nothing comes of the drag.</param>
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

    /// <summary>The next tap counts as a first one again.</summary>
    public void IgnoreThisSelectNum() => m_IgnoreSelectNum++;

    /// <summary>In the player's hand it lies above everything.</summary>
    public virtual void OnSortingToTop() => OnSortingToValue("Default", 0);

    public virtual void OnSortingRevert() => Sort(m_SortingGroupLayer, m_SortingGroupOrderValue);

    public void OnSortingToValue(string layerName, int order)
    {
        if (m_SortingGroup != null)
        {
            (m_SortingGroupLayer, m_SortingGroupOrderValue) = (m_SortingGroup.Layer, m_SortingGroup.Order);
            Sort(SortingLayers.IdOf(layerName), order);
        }
    }

    protected override void OnAttach() => m_SortingGroup = Node.Get<SortingGroup>();

    // What is gone from sight is no longer selected.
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
    }

    protected virtual void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
    }

    protected virtual void OnSelectStartFinish()
    {
    }

    protected virtual void OnSelectOver(float selectTime)
    {
    }

    protected virtual void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit)
    {
    }

    protected virtual void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
    }

    protected virtual void OnDrag(Vector2 worldPos, Vector3 screenPos)
    {
    }

    protected virtual void OnDragOver(Vector2 worldPos)
    {
    }

    /// <summary>What has no place of its own stays where it is.</summary>
    protected virtual void OnDragCanceled(Vector2 worldPos) => OnDragOver(worldPos);

    protected virtual void OnLongPressStart()
    {
    }

    protected virtual void OnLongPress()
    {
    }

    protected virtual void OnLongPressOver()
    {
    }

    /// <summary>Opens the info bar for the entity, or fills an open one.</summary>
    protected void ShowInfoBar(Entity entity, bool isOpen) =>
        GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(isOpen ? 1 : 0, entity));

    protected void HideInfoBar() => GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(2));

    private void Sort(int layer, int order)
    {
        if (m_SortingGroup != null)
        {
            (m_SortingGroup.Layer, m_SortingGroup.Order) = (layer, order);
        }
    }
}
