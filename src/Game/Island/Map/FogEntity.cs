namespace Vantry.Game;

/// <summary>The fog over one tile, and the shape of the item that it hides.</summary>
public sealed class FogEntity : Entity
{
    // The colours of hidden items are nearly lost.
    private static readonly SKColor s_ShapeColor = Colors.Rgb(0xF2ECFF);
    private const float c_ShapeAlpha = 0.62f;
    private const float c_ShapeDesaturation = 0.3f;
    private const float c_DriftDistance = 0.3f;
    private const float c_ViewMargin = 4;

    // The colours of morning light, which change slowly from place to place.
    private static readonly SKColor[] s_Lights = [Colors.Rgb(0xFFE6F0), Colors.Rgb(0xFFF6E2), Colors.Rgb(0xE6F4FF), Colors.Rgb(0xF3ECFF)];

    private SpriteNode m_FogMist = null!;
    private SpriteNode m_FogItem = null!;
    private float m_Alpha;
    private int m_UIEntityId;

    public int CoordX { get; private set; }
    public int CoordY { get; private set; }
    public int FogAreaId { get; private set; }
    public int ItemId { get; private set; }

    /// <summary>Called with the id of a key when the fog hides it, and when the fog has gone. The feature for stages sets this.</summary>
    public static Action<int, bool> SetKeyHidden { get; set; } = static (_, _) => { };

    public static Node Build(Sprite fog)
    {
        var root = new Node();
        root.Add(new SpriteNode(fog, "fog") { Layer = SortingLayers.Tile, Order = 1 });
        root.Add(
            new SpriteNode(null, "Item")
            {
                Layer = SortingLayers.Tile,
                Order = 1,
                Desaturation = c_ShapeDesaturation,
                LocalPosition = new Vector3(0, 0, -0.00001f),
            }
        );

        return root;
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_FogMist = (SpriteNode)Node.Find("fog")!;
        m_FogItem = (SpriteNode)Node.Find("Item")!;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (FogEntityData)userData!;
        CoordX = data.CoordX;
        CoordY = data.CoordY;
        FogAreaId = data.FogAreaId;
        ItemId = data.ItemId;
        m_Alpha = 0;
        m_FogMist.Color = LightAt(Node.LocalPosition);
        m_FogItem.Sprite = ItemId == 0 ? null : Sprites.Get(UIExtension.GetUIEntityAssetName(ItemId));
        WhileShown.Subscribe<ShowStageKeyUIEventArgs>(OnShowStageKeyUI);
        if (StageRules.Keys.Contains(ItemId))
        {
            SetKeyHidden(ItemId, true);
        }

        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        GameEntry.Entity.TryHideEntity(m_UIEntityId, null, isShutdown);
        m_UIEntityId = 0;
        base.OnHide(isShutdown, userData);

        // Reported even if the key's picture was never shown over the fog.
        if (!isShutdown && StageRules.Keys.Contains(ItemId))
        {
            SetKeyHidden(ItemId, false);
        }
    }

    /// <summary>The further away the camera is, the clearer the hidden shapes are.</summary>
    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        Drift();
        float alpha = GameEntry.CameraManager.GetZoomRatio() * 0.6f + 0.4f;
        if (ItemId != 0 && alpha != m_Alpha)
        {
            m_Alpha = alpha;
            m_FogItem.Color = s_ShapeColor.Fade(alpha * c_ShapeAlpha);
        }
    }

    private static SKColor LightAt(Vector3 place)
    {
        float position = (MathF.Sin(place.X * 0.045f) + MathF.Sin(place.Y * 0.08f + place.X * 0.02f) + 2) * s_Lights.Length / 4;
        int index = (int)position;

        // Rounded, so that many pieces of fog have the same colour and can be drawn together.
        return s_Lights[index % s_Lights.Length].Blend(s_Lights[(index + 1) % s_Lights.Length], MathF.Round((position - index) * 4) / 4);
    }

    // Moves the fog slowly to and fro while it is in view.
    private void Drift()
    {
        var place = Node.LocalPosition;
        var view = Camera.Main.View;
        view.Inflate(c_ViewMargin, c_ViewMargin);
        if (view.Contains(place.X, place.Y))
        {
            var (sin, cos) = MathF.SinCos((float)(Clock.Now % 3600) * MathF.Tau / 8 + place.X * 0.13f + place.Y * 0.21f);
            m_FogMist.LocalPosition = new Vector3(c_DriftDistance * sin, c_DriftDistance * 0.5f * cos, 0);
        }
    }

    /// <summary>Lets the fog rise and fade. The pieces nearest to the sign are the first to disappear.</summary>
    public void PlayUnlockAnim(Vector3 sign, Action onComplete)
    {
        m_FogItem.Sprite = null;
        float seconds = 0.9f + (Node.LocalPosition - sign).Length() / 30;
        WhileShown.Own(Node.MoveTo(Node.LocalPosition + new Vector3(0, 4, 0), seconds).SetEase(Eases.InQuad));
        WhileShown.Tween(1, 0, seconds, value => m_FogMist.Color = m_FogMist.Color.WithAlpha((byte)(value * 255))).OnComplete(onComplete);
    }

    private void OnShowStageKeyUI(ShowStageKeyUIEventArgs args)
    {
        if (args.itemId != ItemId || m_UIEntityId != 0 || !FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Stage))
        {
            return;
        }

        m_UIEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<UIStageKeyEntity>(
            "EntityUI/UIStageKeyUI",
            "ItemUI",
            90,
            new UIStageKeyEntityData(m_UIEntityId, Node.LocalPosition, Vector2.Zero, SortingLayers.Effect, 8) { itemID = ItemId }
        );
    }
}

public sealed class FogEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public int CoordX { get; init; }
    public int CoordY { get; init; }
    public int FogAreaId { get; init; }
    public int ItemId { get; init; }
    public Action<FogEntity>? OnShow { get; init; }
}
