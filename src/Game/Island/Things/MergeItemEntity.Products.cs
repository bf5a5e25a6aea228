namespace Vantry.Game;

// Shows finished products over the item.
public partial class MergeItemEntity
{
    private const int c_ProductPriority = 110;

    private readonly List<int> m_ItemMountProducts = [];
    private MountPoint[] m_ProductMountPoints = [];

    /// <param name="num">The number of products. As many are shown as there is space for.</param>
    /// <param name="productConfigId">The kind of the products. Only items and flying items are shown.</param>
    public void SetMountProductNum(int num, int productConfigId)
    {
        if (
            m_ProductMountPoints.Length == 0
            || GameEntry.ConfigTable.Tables.GetConfigIdType(productConfigId) is not (ConfigIdType.ItemId or ConfigIdType.FlyItemId)
        )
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

        while (m_ItemMountProducts.Count < num && AddMountProduct(productConfigId)) { }

        while (m_ItemMountProducts.Count > num)
        {
            GameEntry.Entity.TryHideEntity(m_ItemMountProducts[^1]);
            m_ItemMountProducts.RemoveAt(m_ItemMountProducts.Count - 1);
        }
    }

    /// <summary>Returns false if there is no space, or if the product can't be shown.</summary>
    public bool AddMountProduct(int productConfigId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        var item = tables.DTItemDef.GetOrDefault(productConfigId);
        var flyItem = item == null ? tables.DTFlyItemDef.GetOrDefault(productConfigId) : null;
        string prefab = item?.Prefab ?? flyItem?.Prefab ?? "";
        float scale = item?.UIScale ?? flyItem?.UIScale ?? 0;
        if (prefab == "" || m_ItemMountProducts.Count >= m_ProductMountPoints.Length)
        {
            return false;
        }

        var mount = m_ProductMountPoints[m_ItemMountProducts.Count];
        int id = GameEntry.Entity.GenerateSerialId();
        m_ItemMountProducts.Add(id);
        GameEntry.Entity.ShowEntity<CommonContentEntity>(
            "Item/" + prefab,
            "Item",
            c_ProductPriority,
            new CommonContentEntityData(id, mount.Node.Position)
            {
                SortingLayerID = SortingLayers.Default,
                SortingOrder = SortingGroup.Order + 1,
                ParentEntity = this,
                Parent = mount.Node,
                LimitingBounds = mount.Bounds,
                ScaleFactor = scale,
                IsPlayMountProduct = true,
            }
        );

        return true;
    }

    /// <summary>The last product; null if it isn't visible yet.</summary>
    public Entity? GetMountProduct() => m_ItemMountProducts.Count > 0 ? GameEntry.Entity.GetGameEntity(m_ItemMountProducts[^1]) : null;

    public void RemoveAllMountProduct()
    {
        m_ItemMountProducts.ForEach(static id => GameEntry.Entity.TryHideEntity(id));
        m_ItemMountProducts.Clear();
    }

    private void FindMountPoints()
    {
        List<MountPoint> mounts = [];
        Node.GetAllInChildren(mounts, alsoInactive: true);
        m_ProductMountPoints = [.. mounts.OrderBy(static mount => mount.Node.Name, StringComparer.Ordinal)];
    }
}
