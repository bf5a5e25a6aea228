namespace Vantry.Game;

/// <summary>Builds the nodes of items that stand on tiles, by names like "Item/210101".</summary>
internal static class ItemTemplates
{
    private const string c_Item = "Item/";
    private const string c_HealingPower = "Item/Other/HealingPower";
    private const float c_MountScale = 0.46f;
    private const float c_MountRoom = 5.6f;

    // Finished products are shown between the two tiles behind the item, so that both stay visible.
    private static readonly Vector3 s_MountPlace = new(1.4f, 3.4f, 0);

    // The space inside a glass pot.
    private static readonly SKRect s_Glass = new(-1.5f, -0.7f, 1.5f, 2.1f);

    public static Node? Create(string name)
    {
        if (name == "BubbleEntity")
        {
            return BubbleEntity.Build();
        }

        if (
            !name.StartsWith(c_Item, StringComparison.Ordinal)
            || Sprites.Find(name == c_HealingPower ? CurrencyType.HealPower.Picture : name) is not { } picture
        )
        {
            return null;
        }

        var root = new Node();

        // Animations move the child node and leave the item's own node alone.
        var animTarget = root.Add(new Node("AnimTarget"));
        var row = GameEntry.ConfigTable.Tables.DTItemDef.DataList.FirstOrDefault(row => row.Prefab == name[c_Item.Length..]);
        var body = animTarget.Add(new SpriteNode(picture, "Body") { Mover = row is { IsSpine: true } ? ThingBody.Create(row) : null });
        if (row?.CustomFunction == Categories.GlassPot)
        {
            body.Attach(new MountPoint { Bounds = s_Glass });
        }
        else if (row is { ClickableGeneration: true, TapDouble: false } or { HaveInteractiveProduce: true })
        {
            animTarget.Add(new ProductBubble());
        }

        return root;
    }

    // The picture of a finished product over an item. A tap on it counts as a tap on the item.
    private sealed class ProductBubble : SpriteNode
    {
        private readonly CircleCollider m_Collider = new() { Radius = c_MountRoom / 2, IsEnabled = false };

        public ProductBubble()
            : base(Sprites.Get("Map/bubble"), "Mount")
        {
            LocalPosition = s_MountPlace;
            LocalScale = new Vector3(c_MountScale);
            Color = SKColors.Transparent;
            Order = 5;
            Attach(new MountPoint { Bounds = new SKRect(-c_MountRoom / 2, -c_MountRoom / 2, c_MountRoom / 2, c_MountRoom / 2) });
            Attach(m_Collider);
        }

        protected override void OnChildrenChanged()
        {
            m_Collider.IsEnabled = ChildCount > 0;
            Color = m_Collider.IsEnabled ? SKColors.White : SKColors.Transparent;
        }
    }
}
