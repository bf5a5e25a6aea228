namespace Vantry.Game;

/// <summary>The table in the house itself, where feasts are given, with their number above it.</summary>
public sealed class RestaurantBuildItemEntityBox
{
    private const int c_Nobody = 0, c_Eating = 1, c_Coming = 2, c_Leaving = 3;
    private static readonly Vector2[] s_MovePath = [new(0.3f, -0.9f), new(0.3f, 0.8f)];
    private static readonly Vector2 s_Number = new(0, 7);

    private readonly EntityWidget<UINumberEntity> m_UINumber = new();
    private readonly RestaurantBuildItemEntity m_RestaurantEntity;
    private readonly Node m_Node;
    private int m_ClientStatus, m_ClientEntityId, m_Number;

    public RestaurantBuildItemEntityBox(RestaurantBuildItemEntity restaurant, Node node)
    {
        (m_RestaurantEntity, m_Node) = (restaurant, node);
        node.Add(new SpriteNode(Sprites.Get("House/600003/feast")) { Order = 1, LocalPosition = new Vector3(0.3f, 0.2f, 0) });
    }

    /// <summary>Shows how many feasts are left, while nobody eats.</summary>
    public void RefreshFeastNumUI(int num)
    {
        if (num == 0 || m_ClientStatus != c_Nobody || BuildingMgr.Instance.IsProhibitShowAllBuildEntityUI)
        {
            HideFeastNumUI(false);
        }
        else if (m_UINumber.Entity is { } widget)
        {
            if (num != m_Number)
            {
                widget.UpdateCount(num);
            }
        }
        else if (!m_UINumber.IsLoading)
        {
            m_UINumber.Show("EntityUI/UINumber_Feast", id => new UINumberEntityData(id, m_RestaurantEntity.Node.LocalPosition, s_Number,
                m_RestaurantEntity.SortingGroup.Layer, 9) { Number = num });
        }
        m_Number = num;
    }

    public void HideFeastNumUI(bool isShutdown) => m_UINumber.Hide(isShutdown);

    public void RefreshEntityUI() => RefreshFeastNumUI(m_RestaurantEntity.RestaurantBuild.RestaurantInfo is { FeastOrders.Count: > 0 } info ? info.RemainingFeastNum : 0);

    public void UpdateUILayer() => m_UINumber.Entity?.UpdateLayer(m_RestaurantEntity.SortingGroup);

    /// <summary>A guest comes in, eats and leaves.</summary>
    public void ReceivingLheClient(int elfConfigId)
    {
        if (elfConfigId == 0 || m_ClientStatus != c_Nobody)
        {
            return;
        }
        HideFeastNumUI(false);
        m_ClientStatus = c_Coming;
        ReataurantBuildWorkElfEntity? guest = null;
        m_ClientEntityId = m_RestaurantEntity.PlayClientSeatingAnim(elfConfigId, m_Node, s_MovePath, null, elf => guest = elf, () =>
        {
            m_ClientStatus = c_Eating;
            guest!.Play(ElfBody.Gather, () =>
            {
                m_ClientStatus = c_Leaving;
                m_RestaurantEntity.PlayClientDepartingAnim(guest, s_MovePath, () =>
                {
                    HideClient(false);
                    RefreshEntityUI();
                }, m_RestaurantEntity.Aisle);
            });
        }, m_RestaurantEntity.Aisle);
    }

    public void OnClick()
    {
        if (m_ClientStatus != c_Nobody)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Feast/OnServingTip"));
        }
        else
        {
            EntranceMgr.Instance.OpenUIForm(GameFunctionType.Feast);
        }
    }

    public void OnHide(bool isShutdown)
    {
        HideClient(isShutdown);
        HideFeastNumUI(isShutdown);
    }

    private void HideClient(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_ClientEntityId, null, isShutdown);
        (m_ClientEntityId, m_ClientStatus) = (0, c_Nobody);
    }
}
