namespace Vantry.Game;

/// <summary>The restaurant and its guests, who walk along the hedge to a table and leave on the other side.</summary>
public sealed class RestaurantBuildItemEntity : BuildItemEntity
{
    private const float c_BoxReach = 2.7f;
    private const float c_TableReach = 0.65f;
    private const float c_TideReach = 2;
    private const float c_WorkerReach = 2.5f;
    private const float c_GuestReach = 4;
    private const float c_GuestBodyReach = 2;
    private const float c_GuestScale = 0.8f;
    private const int c_BehindHouseOrder = -1;
    private const int c_BeforeTablesOrder = 60;
    private const int c_FirstTableOrder = 10;
    private static readonly Vector2 s_Box = new(0.3f, 4.5f);
    private static readonly Vector2 s_Tide = new(-2.08f, -4.3f);
    private static readonly Vector2 s_Worker = new(-6.2f, 2);
    private static readonly Vector2 s_GuestOffset = new(0, 3);

    // The way out, listed from its end to its beginning, and the way in.
    private static readonly Vector2[] s_WayOutReversed = [new(4.27f, 4.1f), new(11.4f, -0.27f), new(0.27f, -6.5f), new(-5.8f, -3.1f)];
    private static readonly Vector2[] s_WayIn = [new(-7.76f, 2.9f), new(-12.1f, -0.48f), new(-6.75f, -2.94f)];

    // The first tables stand in the middle.
    private static readonly Vector2[] s_Tables =
    [
        new(1.1f, -3.9f),
        new(-1.9f, -2.5f),
        new(4.05f, -2.5f),
        new(-4.7f, -1.2f),
        new(6.9f, -1.1f),
        new(9.7f, 0.3f),
    ];

    private readonly List<RestaurantBuildItemEntityDiningTable> m_DiningTables = [];
    private Node m_Behind = null!;
    private Node m_Before = null!;

    /// <summary>The node of walking guests, between the building and its tables.</summary>
    internal Node Aisle { get; private set; } = null!;

    public RestaurantBuildItemCtrl RestaurantBuild => (RestaurantBuildItemCtrl)Ctrl;

    /// <summary>The table where feasts are given; null in a ruin.</summary>
    public RestaurantBuildItemEntityBox? Box { get; private set; }

    public RestaurantBuildItemEntityDiningTable? TableOf(RestaurantOrder order) =>
        m_DiningTables.Find(table => table.OrderId == order.OrderId);

    /// <summary>The order of the first table whose guest waits for food.</summary>
    public RestaurantOrder? FirstWaitingOrder =>
        m_DiningTables.Find(static table => table is { HasSeatedGuest: true, Order.WaitRefreshing: false })?.Order;

    /// <summary>The table at a point of the world, which may also hit its guest or the bubble; null if there is none.</summary>
    public RestaurantBuildItemEntityDiningTable? TableAt(Vector2 world, float reach = c_GuestReach)
    {
        var point = Node.ToLocal(world);
        float DistanceTo(RestaurantBuildItemEntityDiningTable table) =>
            Vector2.Distance(point, (Info.IsFlip ? table.Seat with { X = -table.Seat.X } : table.Seat) + s_GuestOffset);
        return m_DiningTables.Where(table => table.IsOpen && DistanceTo(table) <= reach).MinBy(DistanceTo);
    }

    public void ShowDiningTable(RestaurantOrder order) => TableOf(order)?.OnShow(order);

    /// <summary>Shows all tables that have an order.</summary>
    public void ShowDiningTables()
    {
        foreach (var order in RestaurantBuild.RestaurantInfo.Orders.Values)
        {
            ShowDiningTable(order);
        }
    }

    /// <summary>Called when a table gets its first guest or another one.</summary>
    public void OnRefreshOrder(RestaurantOrder order)
    {
        if (TableOf(order) is { Order: not null } table)
        {
            table.OnRefreshOrder();
        }
        else
        {
            ShowDiningTable(order);
        }
    }

    public override void OnDoubleClick()
    {
        base.OnDoubleClick();
        OnClickBuild();
    }

    /// <summary>Opens the order of the table that was tapped, or the restaurant's form.</summary>
    public override void OnClickBuild()
    {
        var world = Camera.Main.ScreenToWorld(Input.MousePosition);
        var finger = Node.ToLocal(world);
        if (MapMgr.Instance.isFriendMap || Info.IsBuildingToBeRepaired)
        {
            base.OnClickBuild();
        }
        // Until feasts and rushes are unlocked, a tap on their places opens the restaurant's form, too.
        else if (Box != null && IsOpen(GameFunctionType.Feast) && IsNear(s_Box, c_BoxReach))
        {
            Box.OnClick();
        }
        else if (m_DiningTables.Find(table => table.IsOpen && IsNear(table.Seat, c_TableReach)) is { } table)
        {
            table.OnClick();
        }
        else if (TableAt(world, c_GuestBodyReach) is { HasSeatedGuest: true } guest)
        {
            guest.OnClick();
        }
        else if (IsOpen(GameFunctionType.GuestTide) && IsNear(s_Tide, c_TideReach))
        {
            GameEntry.UI.OpenUIForm(UIFormId.GuestTideForm);
        }
        else
        {
            base.OnClickBuild();
            // The first guide points at the restaurant's form, so no other form may cover it.
            if (IsNear(s_Worker, c_WorkerReach) && !GuideManager.Instance.IsDue(GuideID.BuildGuide_CanTing1))
            {
                GameEntry.UI.OpenUIForm(UIFormId.BuildDispatchingElfForm, RestaurantBuild);
            }
        }

        static bool IsOpen(GameFunctionType function) => FunctionUnlockMgr.Instance.IsUnlocked(function);

        bool IsNear(Vector2 place, float reach) => Vector2.Distance(finger, Info.IsFlip ? place with { X = -place.X } : place) <= reach;
    }

    public override void RefreshBuildEntityUI()
    {
        base.RefreshBuildEntityUI();
        m_DiningTables.ForEach(static table => table.RefreshEntityUI());
        Box?.RefreshEntityUI();
    }

    public override void HideBuildEntityUI(bool isShutdown)
    {
        base.HideBuildEntityUI(isShutdown);
        m_DiningTables.ForEach(table => table.HideEntityUI(isShutdown));
        Box?.HideFeastNumUI(isShutdown);
    }

    public override void TryUpdateUILayerFollow(bool isTop)
    {
        base.TryUpdateUILayerFollow(isTop);
        m_DiningTables.ForEach(static table => table.UpdateUILayer());
        Box?.UpdateUILayer();
    }

    public override void UpdateWorkStatus() => WorkElfEntity?.ToIdle(true);

    /// <summary>Shows a guest on the map.</summary>
    /// <returns>The entity's id.</returns>
    internal int ShowClient(int elfConfigId, Node parent, Vector2 place, Action? onClick, Action<ReataurantBuildWorkElfEntity> onShow)
    {
        int id = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<ReataurantBuildWorkElfEntity>(
            EntityExtension.GetEntityAssetPath(elfConfigId),
            "Item",
            100,
            new BuildWorkElfEntityData(id, Node.LocalPosition)
            {
                ElfDef = GameEntry.ConfigTable.Tables.DTElfConfig[elfConfigId],
                BuildEntity = this,
                OnClick = onClick,
                OnShow = elf =>
                {
                    GameEntry.Entity.AttachEntity(elf, this, parent);
                    elf.Node.LocalPosition = new Vector3(place, 0);
                    elf.Node.LocalRotation = Quaternion.Identity;
                    elf.Node.LocalScale = new Vector3(c_GuestScale);
                    onShow((ReataurantBuildWorkElfEntity)elf);
                },
            }
        );
        return id;
    }

    /// <summary>Shows a guest who walks around the building to a seat.</summary>
    internal int PlayClientSeatingAnim(
        int elfConfigId,
        Node seat,
        Vector2[] path,
        Action? onClick,
        Action<ReataurantBuildWorkElfEntity> onShow,
        Action onSeated,
        Node? aisle = null
    )
    {
        return ShowClient(
            elfConfigId,
            m_Behind,
            s_WayIn[0],
            onClick,
            guest =>
            {
                onShow(guest);
                PassHouse(guest);
            }
        );

        void PassHouse(ReataurantBuildWorkElfEntity guest) => WalkTo(guest, [s_WayIn[1]], m_Before, () => EnterAisle(guest));
        void EnterAisle(ReataurantBuildWorkElfEntity guest) => WalkTo(guest, [s_WayIn[2]], aisle ?? m_Before, () => ReachTable(guest));
        void ReachTable(ReataurantBuildWorkElfEntity guest) => WalkTo(guest, [path[0]], seat, () => guest.MoveTo(path.Skip(1), onSeated));
    }

    /// <summary>Shows a guest who leaves on the other side.</summary>
    internal void PlayClientDepartingAnim(ReataurantBuildWorkElfEntity guest, Vector2[] path, Action onGone, Node? aisle = null)
    {
        WalkTo(guest, [path[0]], aisle ?? m_Before, LeaveAisle);

        void LeaveAisle() => WalkTo(guest, [s_WayOutReversed[3]], m_Before, PassHouse);
        void PassHouse() =>
            WalkTo(guest, [s_WayOutReversed[2], s_WayOutReversed[1]], m_Behind, () => guest.MoveTo([s_WayOutReversed[0]], onGone));
    }

    // Lets a guest walk along some points, and then puts him into another layer for the next part of the way.
    private static void WalkTo(ReataurantBuildWorkElfEntity guest, IEnumerable<Vector2> points, Node nextLayer, Action onArrival) =>
        guest.MoveTo(
            points,
            () =>
            {
                guest.Node.SetParent(nextLayer, keepWorldPose: false);
                onArrival();
            }
        );

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        if (Info.IsNormalStatus)
        {
            if (Box == null)
            {
                CreateParts();
            }

            Box!.RefreshEntityUI();
            ShowDiningTables();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_DiningTables.ForEach(table => table.OnHide(isShutdown));
        Box?.OnHide(isShutdown);
        base.OnHide(isShutdown, userData);
    }

    // Runs once for each node of the building, since nodes are reused.
    private void CreateParts()
    {
        m_Behind = Layer("Behind", c_BehindHouseOrder);
        m_Before = Layer("Before", c_BeforeTablesOrder);
        Aisle = Layer("Aisle", c_FirstTableOrder - 1);
        Box = new RestaurantBuildItemEntityBox(this, Layer("Feast", 2));
        // Tables nearer to the viewer are drawn later.
        var places = s_Tables.OrderByDescending(static place => place.Y).ToList();
        for (int i = 0; i < s_Tables.Length; i++)
        {
            m_DiningTables.Add(
                new RestaurantBuildItemEntityDiningTable(
                    this,
                    i + 1,
                    Layer($"Table{i + 1}", c_FirstTableOrder + places.IndexOf(s_Tables[i])),
                    s_Tables[i]
                )
            );
        }
    }

    private Node Layer(string name, int order)
    {
        var node = AnimComponent.AnimTarget.Add(new Node(name));
        node.Attach(new SortingGroup { Order = order });
        return node;
    }
}
