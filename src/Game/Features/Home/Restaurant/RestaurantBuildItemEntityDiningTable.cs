/*
 * Keeps one table in step with its order through ClientStatus: nobody, coming, seated, leaving.
 * OnShow opens the table and puts a guest straight on the seat, while TryInvite lets one walk in.
 * OnSubmitOrder and OnRefreshOrder both detach the guest with ReleaseGuest, so that he can walk
 * off on his own while the fields already serve the next one. Entities arrive through callbacks,
 * so m_ClientEntity can be null although an id and a status are set. OnHide closes the table and
 * drops its guests.
 */
namespace Vantry.Game;

/// <summary>A table of the restaurant. Its guest waits there, and leaves when served or sent away; then the next one comes.</summary>
public sealed class RestaurantBuildItemEntityDiningTable
{
    private const int c_Nobody = 0;
    private const int c_Seated = 1;
    private const int c_Coming = 2;
    /// <summary>
    /// The last guest was released and the next is not invited yet. TryInvite accepts this state
    /// just like c_Nobody, but OnShow with an unchanged guest leaves it alone.
    /// </summary>
    private const int c_Leaving = 3;
    private const float c_NextGuestSeconds = 0.5f;
    private const float c_FarewellSeconds = 1.2f;
    private const float c_DishScale = 0.45f;
    private static readonly Vector2 s_DishOffset = new(0, 0.35f);

    private readonly List<int> m_DepartingClientEntityIds = [];
    private readonly RestaurantBuildItemEntity m_RestaurantEntity;
    private readonly Node m_Node;
    private readonly Vector2[] m_MovePath;
    private ReataurantBuildWorkElfEntity? m_ClientEntity;
    private SpriteNode? m_Dish;
    private int m_ClientEntityId;
    /// <summary>
    /// The first dish of the order, read when the guest is shown or invited. OnSubmitOrder puts
    /// this one on the table, whatever Order holds by then.
    /// </summary>
    private int m_Wish;

    public RestaurantBuildItemEntityDiningTable(RestaurantBuildItemEntity restaurant, int orderId, Node node, Vector2 seat)
    {
        m_RestaurantEntity = restaurant;
        OrderId = orderId;
        m_Node = node;
        Seat = seat;
        // Guests come in and go out through the first point, where they also change layers. A seat
        // at (1.1, -3.9) gives the points (-0.5, -4.8) and (1.1, -3.9).
        m_MovePath = [seat - new Vector2(1.6f, 0.9f), seat];
        node.Add(new SpriteNode(Sprites.Get("House/600003/chair")) { Order = -1, LocalPosition = new Vector3(seat, 0) });
        node.Add(new SpriteNode(Sprites.Get("House/600003/table")) { Order = 1, LocalPosition = new Vector3(seat, 0) });
        node.ActiveSelf = false;
    }

    public int OrderId { get; }
    public Vector2 Seat { get; }

    /// <summary>The order of the table; null while the table is closed.</summary>
    public RestaurantOrder? Order { get; private set; }
    public int ClientStatus { get; private set; }
    public bool IsOpen => Order != null;
    public bool HasSeatedGuest => ClientStatus == c_Seated;

    public void OnShow(RestaurantOrder order)
    {
        // Has to be compared before Order is replaced. With the same elf and no wait, a guest who
        // is coming or seated is kept and just gets his bubble refreshed, instead of vanishing and
        // being shown anew.
        bool isSame = order.ElfConfigId == Order?.ElfConfigId && !order.WaitRefreshing;
        Order = order;
        m_Node.ActiveSelf = true;
        if (isSame && ClientStatus != c_Nobody)
        {
            RefreshEntityUI();
            return;
        }

        HideClient(false);
        if (!order.WaitRefreshing)
        {
            // The status is set before the entity has arrived, so the bubble can't be shown yet;
            // the callback does that once m_ClientEntity is known.
            ClientStatus = c_Seated;
            m_Wish = WishOf(order);
            m_ClientEntityId = m_RestaurantEntity.ShowClient(
                order.ElfConfigId,
                m_Node,
                Seat,
                OnClick,
                guest =>
                {
                    m_ClientEntity = guest;
                    RefreshEntityUI();
                }
            );
        }
    }

    public void OnHide(bool isShutdown)
    {
        HideClient(isShutdown);
        m_DepartingClientEntityIds.ForEach(id => GameEntry.Entity.TryHideEntity(id, null, isShutdown));
        m_DepartingClientEntityIds.Clear();
        SetDish(0);
        Order = null;
        m_Node.ActiveSelf = false;
    }

    /// <summary>Called when the guest was served. The guest says thanks and leaves.</summary>
    public void OnSubmitOrder()
    {
        var guest = ReleaseGuest();
        if (guest == null)
        {
            TryInvite();
            return;
        }

        SetDish(m_Wish);
        guest.Play(
            ElfBody.Cute,
            () =>
            {
                SetDish(0);
                // The status stays c_Leaving during this delay. If something else invites a guest
                // meanwhile, the status is c_Coming or c_Seated and the delayed call does nothing;
                // after OnHide it stops at the null Order.
                m_RestaurantEntity.WhileShown.Delay(c_NextGuestSeconds, TryInvite);
                guest.PlayEmoji(PickRandom(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FeastSuccessEmoji));
                Leave(guest);
            }
        );
    }

    /// <summary>Called when the guest was sent away.</summary>
    public void OnRefreshOrder()
    {
        if (ReleaseGuest() is { } guest)
        {
            guest.PlayEmoji(PickRandom(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FeastRefreshEmoji));
            m_RestaurantEntity.WhileShown.Delay(c_FarewellSeconds, () => Leave(guest));
        }

        // Doesn't wait for the farewell, so the next guest can set out while the last one still
        // stands at the table. If the order is waiting for a refresh, nobody comes until
        // OnRefreshWaitEnd.
        TryInvite();
    }

    /// <summary>Called when the wait for the next guest is over.</summary>
    public void OnRefreshWaitEnd() => TryInvite();

    /// <summary>Updates the bubble after the number of the wanted dishes has changed.</summary>
    public void RefreshBubbleStatus() => m_ClientEntity?.SetBubbleUIStatus(Order?.IsMeet == true);

    public void RefreshEntityUI()
    {
        if (
            HasSeatedGuest
            && Order is { OrderItemInfos.Count: > 0 } order
            && !MapMgr.Instance.isFriendMap
            && m_RestaurantEntity.CanShowEntityUI
        )
        {
            m_ClientEntity?.ShowBubbleUI(order.OrderItemInfos[0].ConfigId, order.IsMeet, OnClick);
        }
    }

    public void HideEntityUI(bool isShutdown) => m_ClientEntity?.HideEntityUI(isShutdown);

    public void UpdateUILayer() => m_ClientEntity?.UpdateUILayer(m_RestaurantEntity.SortingGroup);

    /// <summary>Shows the order in the restaurant's form.</summary>
    public void OnClick()
    {
        // A tap counts when a guest is seated or the order is waiting for a refresh. It is ignored
        // on a closed table and while a guest is still coming or has just been released.
        if (Order is not { } order || !HasSeatedGuest && !order.WaitRefreshing)
        {
            return;
        }

        var restaurant = m_RestaurantEntity.RestaurantBuild;
        if (restaurant.RestaurantForm is { } form)
        {
            form.OpenOrder(order, playAnim: true);
            return;
        }

        // No form is open to take the order directly, so the building's id and the order's id go
        // into the jump list, in this sequence and before the form opens. Clearing it first drops
        // earlier entries.
        var jump = ChannelListManager.Instance.CurrentListJump;
        jump.Clear();
        jump.AddRange([restaurant.BuildDef.BuildID, OrderId]);
        restaurant.OpenBuildForm();
    }

    private static int WishOf(RestaurantOrder order) => order.OrderItemInfos.FirstOrDefault()?.ConfigId ?? 0;

    /// <summary>Puts a dish on the table, or clears the table.</summary>
    private void SetDish(int dish)
    {
        // The old sprite goes first, so dishes never pile up; 0, which WishOf also returns for an
        // order without items, leaves the table empty.
        m_Dish?.Destroy();
        m_Dish =
            dish == 0
                ? null
                : m_Node.Add(
                    new SpriteNode(Sprites.Get(UIExtension.GetUIEntityAssetName(dish)))
                    {
                        Order = 2,
                        LocalPosition = new Vector3(Seat + s_DishOffset, 0),
                        LocalScale = new Vector3(c_DishScale),
                    }
                );
    }

    private static string PickRandom(List<string> emojis) => emojis.Count == 0 ? "" : emojis[Random.Shared.Next(emojis.Count)];

    private void TryInvite()
    {
        // The "or" belongs to the pattern, so both states still need an open order that isn't
        // waiting. Repeated calls are harmless, since c_Coming and c_Seated are turned down.
        if (Order is { WaitRefreshing: false } order && ClientStatus is c_Nobody or c_Leaving)
        {
            ClientStatus = c_Coming;
            m_Wish = WishOf(order);
            m_ClientEntityId = m_RestaurantEntity.PlayClientSeatingAnim(
                order.ElfConfigId,
                m_Node,
                m_MovePath,
                OnClick,
                guest => m_ClientEntity = guest,
                () =>
                {
                    ClientStatus = c_Seated;
                    m_ClientEntity?.Turn(true);
                    RefreshEntityUI();
                }
            );
        }
    }

    // Clears the table's guest, who may still be on the way out.
    private ReataurantBuildWorkElfEntity? ReleaseGuest()
    {
        var guest = m_ClientEntity;
        if (guest == null)
        {
            // The entity hasn't arrived or there is no guest, so nobody can walk out; a pending
            // one is hidden by its id. Otherwise the id moves to the departing list, where OnHide
            // still finds it.
            HideClient(false);
        }
        else
        {
            guest.HideBubbleUI(false);
            m_DepartingClientEntityIds.Add(m_ClientEntityId);
        }

        m_ClientEntityId = 0;
        m_ClientEntity = null;
        ClientStatus = c_Leaving;
        return guest;
    }

    private void Leave(ReataurantBuildWorkElfEntity guest)
    {
        int id = guest.Id;
        m_RestaurantEntity.PlayClientDepartingAnim(
            guest,
            m_MovePath,
            () =>
            {
                m_DepartingClientEntityIds.Remove(id);
                GameEntry.Entity.TryHideEntity(id);
            }
        );
    }

    private void HideClient(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_ClientEntityId, null, isShutdown);
        m_ClientEntityId = 0;
        m_ClientEntity = null;
        ClientStatus = c_Nobody;
    }
}
