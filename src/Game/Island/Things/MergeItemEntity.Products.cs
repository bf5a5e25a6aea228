namespace Vantry.Game;

// What it has ready to give shows on it.
public partial class MergeItemEntity
{
    private const int c_ProductPriority = 110;

    private readonly List<int> m_ItemMountProducts = [];
    private MountPoint[] m_ProductMountPoints = [];

    /// <param name="num">As many as there is room for.</param>
    /// <param name="productConfigId">A thing, or one that flies; nothing else shows.</param>
    public void SetMountProductNum(int num, int productConfigId)
    {
        if (m_ProductMountPoints.Length == 0
            || GameEntry.ConfigTable.Tables.GetConfigIdType(productConfigId) is not (ConfigIdType.ItemId or ConfigIdType.FlyItemId))
        {
            return;
        }
        num = Math.Clamp(num, 0, m_ProductMountPoints.Length);
        if (num < 1)
        {
            AnimComponent.PlayIdleAnim();
        }
        else
        {
            AnimComponent.PlayHarvestAnim();
        }
        while (m_ItemMountProducts.Count < num && AddMountProduct(productConfigId))
        {
        }
        while (m_ItemMountProducts.Count > num)
        {
            GameEntry.Entity.TryHideEntity(m_ItemMountProducts[^1]);
            m_ItemMountProducts.RemoveAt(m_ItemMountProducts.Count - 1);
        }
    }

    /// <summary>False when there is no room, or no such thing.</summary>
    public bool AddMountProduct(int productConfigId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        var (prefab, scale) = tables.DTItemDef.GetOrDefault(productConfigId) is { } item ? (item.Prefab, item.UIScale)
            : tables.DTFlyItemDef.GetOrDefault(productConfigId) is { } flyItem ? (flyItem.Prefab, flyItem.UIScale) : ("", 0);
        if (prefab == "" || m_ItemMountProducts.Count >= m_ProductMountPoints.Length)
        {
            return false;
        }
        var mount = m_ProductMountPoints[m_ItemMountProducts.Count];
        int id = GameEntry.Entity.GenerateSerialId();
        m_ItemMountProducts.Add(id);
        GameEntry.Entity.ShowEntity<CommonContentEntity>("Item/" + prefab, "Item", c_ProductPriority,
            new CommonContentEntityData(id, mount.Node.Position)
            {
                SortingLayerID = SortingLayers.Default, SortingOrder = SortingGroup.Order + 1, ParentEntity = this, Parent = mount.Node,
                LimitingBounds = mount.Bounds, ScaleFactor = scale, IsPlayMountProduct = true
            });
        return true;
    }

    /// <summary>The last one, if it is seen already.</summary>
    public Entity? GetMountProduct() => m_ItemMountProducts.Count > 0 ? GameEntry.Entity.GetGameEntity(m_ItemMountProducts[^1]) : null;

    public void RemoveAllMountProduct()
    {
        m_ItemMountProducts.ForEach(static id => GameEntry.Entity.TryHideEntity(id));
        m_ItemMountProducts.Clear();
    }

    private void FindMountPoints()
    {
        List<MountPoint> mounts = [];
        Node.GetAllBelow(mounts, true);
        m_ProductMountPoints = [.. mounts.OrderBy(static mount => mount.Node.Name, StringComparer.Ordinal)];
    }
}
