/*
 * Gives the visual feedback of a drag: merge partners lean towards the held item, highlights and a
 * merge count appear, and whatever occupies the target tile slides aside. The empty virtual
 * methods leave the showing of highlights to derived classes, while hiding and clearing are done
 * here. The entity remembers which others it has pushed aside or highlighted, so these lists must
 * be cleared through their methods for the others to return to normal.
 */
namespace Vantry.Game;

// What shows while things are dragged about.
public abstract partial class ItemEntity
{
    private const int c_ShownNumber = 5;
    private const float c_PushTime = 0.2f;
    private static readonly Vector2 s_PushedAside = new(-2, 0);

    private readonly List<ItemEntity> m_OverlapPushItemList = [];
    private readonly EntityWidget<UINumberEntity> m_UINumber_Merge = new();

    protected int m_HighlightEntityId { get; set; }
    protected HighlightEntity? m_HighlightEntity { get; set; }

    /// <summary>Its like, while they show that they could merge with it.</summary>
    protected List<ItemEntity> m_HighlightMergableItems { get; } = [];

    /// <summary>It is held over other tiles.</summary>
    public virtual void OnUpdateDrag(MetaTile? newTargetTile, bool isNeedCheck)
    {
    }

    /// <summary>It would merge where the requestor is held: it leans towards that place.</summary>
    public virtual void AddVisualsAsAMergePartner(ItemCtrl requestor, MetaTile? targetMetaTile)
    {
        // Without a target tile, the requestor's own tile is the place to lean to. With neither,
        // nothing plays.
        if ((targetMetaTile ?? requestor.MetaTile) is { } place)
        {
            // The animation gets the offset from this item to the place: from (1, 1) to (3, 1) it
            // is (2, 0).
            AnimComponent.PlayPreMergeAnim((place.Center - Node.LocalPosition).ToVector2());
        }
    }

    public virtual void ShowHighlight(bool isShowToQuality, bool isForcedSetColor, SKColor forcedColor)
    {
    }

    public virtual void RefreshHighlight()
    {
    }

    public virtual void HideHighlight(bool isShutdown)
    {
        // The id and the entity are reset together afterwards, so that a later SetHighlightColor
        // doesn't reach a hidden highlight.
        GameEntry.Entity.TryHideEntity(m_HighlightEntityId, null, isShutdown);
        (m_HighlightEntityId, m_HighlightEntity) = (0, null);
    }

    public void SetHighlightColor(SKColor color) => m_HighlightEntity?.SetColor(color);

    public virtual void SetHighlightPos(Vector2 pos)
    {
    }

    public virtual void ShowMergableItemHighlight()
    {
    }

    public void HideMergableItemHighlight(bool isShutdown)
    {
        m_HighlightMergableItems.ForEach(item => item.HideHighlight(isShutdown));
        m_HighlightMergableItems.Clear();
    }

    /// <param name="num">All that would merge, itself too.</param>
    public void ShowMergerNumberUI(int num)
    {
        // A count of 4 hides the label and 5 shows it, provided that the player's setting allows
        // it.
        if (num < c_ShownNumber || !SettingManager.Instance.Merger_NumSetting)
        {
            HideMergerNumberUI();
            return;
        }
        if (m_UINumber_Merge.Entity is { } label)
        {
            // A label that already exists only gets the new count; its anchor isn't computed
            // again.
            label.UpdateCount(num);
        }
        else if ((Ctrl.TargetMetaTile ?? Ctrl.MetaTile) is { } anchor)
        {
            m_UINumber_Merge.Show("EntityUI/UINumber_Merge",
                id => new UINumberEntityData(id, anchor.TopPoint, Vector2.Zero, SortingLayers.Default, 1) { Number = num });
        }
    }

    public void HideMergerNumberUI() => m_UINumber_Merge.Hide();

    /// <summary>Whatever stands where it is held slides aside; what no longer does slides back.</summary>
    public void UpdateOverlapPushItemList()
    {
        // Needs a target tile, so call it only while Ctrl.TargetMetaTile is set.
        var occupants = Ctrl.TargetMetaTile!.GetOccupants();
        // Runs backwards, because removing an entry shifts those behind it.
        for (int i = m_OverlapPushItemList.Count - 1; i >= 0; i--)
        {
            if (m_OverlapPushItemList[i].Ctrl is not { } pushed || !occupants.Contains(pushed))
            {
                RemoveFromOverlapPushItemList(i);
            }
        }
        // The held item may itself be among the occupants, and those already in the list must not
        // be added twice.
        m_OverlapPushItemList.AddRange(occupants.Select(static item => item.Entity).OfType<ItemEntity>()
            .Where(entity => entity != this && !m_OverlapPushItemList.Contains(entity)));
        PushOverlapPushItem();
    }

    public void PushOverlapPushItem()
    {
        foreach (var entity in m_OverlapPushItemList.Where(static entity => entity.Available))
        {
            entity.AnimComponent.PlayPushItemAnim(s_PushedAside);
        }
    }

    public void RemoveFromOverlapPushItemList(int index)
    {
        var entity = m_OverlapPushItemList[index];
        m_OverlapPushItemList.RemoveAt(index);
        // An entity that is no longer available is only dropped from the list, without an
        // animation.
        if (entity.Available)
        {
            entity.AnimComponent.ReformedAnim(c_PushTime);
        }
    }

    public void ClearOverlapPushItemList()
    {
        for (int i = m_OverlapPushItemList.Count - 1; i >= 0; i--)
        {
            RemoveFromOverlapPushItemList(i);
        }
    }
}
