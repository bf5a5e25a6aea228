namespace Vantry.Game;

public sealed class UIStageKeyEntityData(
    int entityId, Vector3 position, Vector2 offset, int sortingLayerID, int sortingOrder, Quaternion? rotation = null)
    : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public int itemID { get; set; }
}

/// <summary>The picture of a key over the fog of the island that hides it.</summary>
public sealed class UIStageKeyEntity : EntityUI
{
    private const int c_FirstKey = 350101, c_LastKey = 350104;

    private int m_ItemID;

    internal static UINode Build() => EntityUITemplates.DesignWidget(
        Ui.Stack(EntityUITemplates.Bubble().Sized(104, 112).At(0.5f, 0), Ui.Box(76, 76).Named("ItemParent").At(0.5f, 0, 0, 24))
            .Named("Show"));

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_ItemID = ((UIStageKeyEntityData)userData!).itemID;
        WhileShown.OpenUIEntity(m_ItemID, new UIEntityItemParam { configID = m_ItemID, parent = Find<UINode>("Show/ItemParent") });
        UpdateUISize();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        base.OnHide(isShutdown, userData);
        if (m_ItemID is >= c_FirstKey and <= c_LastKey)
        {
            StageChapterMgr.Instance.RemoveStageKeyID(m_ItemID);
        }
    }

    protected override void UpdateUISize() => Rescale(0.8f);
}
