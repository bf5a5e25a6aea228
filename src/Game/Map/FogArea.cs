namespace Vantry.Game;

/// <summary>One part of the map in fog, with the sign that says how to clear it.</summary>
public sealed class FogArea(DRFogArea row)
{
    private readonly List<SpriteNode> m_Fogs = [];
    private readonly List<Owned> m_Shapes = [];
    private FogUnlockSign? m_Sign;
    private Vector3? m_SignPos;

    public int Id => row.Id;
    public DRFogArea DRFogArea => row;
    public List<TileCtrl> Tiles { get; } = [];
    public int DefConditionParam => int.Parse(row.ConditionParam, CultureInfo.InvariantCulture);

    /// <summary>What the player has of what the area asks for.</summary>
    public int GetUnlockProgress() => row.UnlockCondition switch
    {
        Condition.Power => UserDataManager.Instance.GetElfPower(),
        Condition.Comfort1 => UserDataManager.Instance.GetComfort(),
        _ => 0
    };

    public bool FitsUnlockCondition => row.UnlockCondition is Condition.Power or Condition.Comfort1 && GetUnlockProgress() >= DefConditionParam;

    /// <summary>On the cell that is marked for it, else in the middle.</summary>
    public Vector3 UIFogUnlockSignPos => m_SignPos ??= Tiles.Count == 0 ? default : GameUtility.GetTileV3PosByCoord(
        (Tiles.Min(static tile => tile.X) + Tiles.Max(static tile => tile.X)) / 2f, (Tiles.Min(static tile => tile.Y) + Tiles.Max(static tile => tile.Y)) / 2f, true);

    public void Add(TileCtrl tile)
    {
        if (tile.DRMap.FogAreaTarget)
        {
            m_SignPos = tile.Pos;
        }
        if (tile.IsLocation)
        {
            Tiles.Add(tile);
        }
    }

    /// <summary>A bank of fog, and the shape of what it hides.</summary>
    public void CreateFog(DRMap cell)
    {
        Add("Fog/" + cell.Fog, SKColors.White, 1);
        if (cell.ItemId != 0)
        {
            var shape = Add(UIExtension.GetUIEntityAssetName(cell.ItemId), Colors.Rgb(0xC4BEF2).Fade(0.45f), 1);
            shape.DeadGray = 1;
            // From afar one sees better what the fog hides.
            m_Shapes.Add(shape.Scope.EachFrame(() => shape.Color = Colors.Rgb(0xC4BEF2).Fade(0.3f + 0.4f * GameEntry.CameraManager.GetZoomRatio())));
        }
        SpriteNode Add(string picture, SKColor color, int order)
        {
            var fog = MapMgr.Instance.Root.Add(new SpriteNode(Sprites.Get(picture), "Fog")
            {
                Layer = SortingLayers.Tile, Order = order, Color = color, LocalPosition = GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, true)
            });
            m_Fogs.Add(fog);
            return fog;
        }
    }

    public void ShowUIUnlockSign() => m_Sign ??= MapMgr.Instance.Root.Add(new FogUnlockSign(this));

    /// <summary>The fog drifts away from the sign.</summary>
    public void UnlockFogArea()
    {
        m_Shapes.ForEach(static shape => shape.End());
        Effects.Play("FieldUnlockEff", MapMgr.Instance.Root, UIFogUnlockSignPos);
        foreach (var fog in m_Fogs)
        {
            float far = (fog.LocalPosition - UIFogUnlockSignPos).Length() / 30;
            fog.MoveTo(fog.LocalPosition + new Vector3(0, 4, 0), 0.9f + far).SetEase(Eases.InQuad);
            var color = fog.Color;
            fog.Scope.Tween(1, 0, 0.9f + far, value => fog.Color = color.Fade(value)).OnComplete(fog.Destroy);
        }
        m_Sign?.Destroy();
        m_Sign = null;
    }
}
