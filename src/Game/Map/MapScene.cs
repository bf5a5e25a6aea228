namespace Vantry.Game;

/// <summary>What lies under the tiles: the painted island in its sea.</summary>
public sealed class MapScene : WorldPainter
{
    /// <summary>Painted by the build at this many pixels for a world unit.</summary>
    private const float c_Density = 14;

    private static SKImage? s_Image;
    private readonly SKRect m_Area;

    public MapScene() : base("Ground")
    {
        (Layer, Order) = (SortingLayers.Ground, 0);
        s_Image ??= SKImage.FromEncodedData(GameEntry.Resource.Read("Pictures/GardenMap.webp")).ToRasterImage(true);
        var tiles = GameEntry.ConfigTable.Tables.DTMap.DataList.Select(static cell => GameUtility.GetTileV2PosByCoord(cell.CoordX, cell.CoordY)).ToArray();
        float x = (tiles.Min(static tile => tile.X) + tiles.Max(static tile => tile.X)) / 2, y = (tiles.Min(static tile => tile.Y) + tiles.Max(static tile => tile.Y)) / 2;
        float width = s_Image.Width / c_Density, height = s_Image.Height / c_Density;
        m_Area = SKRect.Create(x - width / 2, y - height / 2, width, height);
        GameEntry.CameraManager.SetBounds(m_Area);
        Display.Background = Theme.Sea.Mix(Theme.SeaDeep, 0.5f);
    }

    public override SKRect LocalBounds => m_Area;

    /// <summary>Nothing to see but the sea: behind the loading form.</summary>
    public static Node Empty() => new("Scene");

    protected override void Paint(SKCanvas canvas)
    {
        canvas.Save();
        canvas.Scale(1, -1);
        canvas.DrawImage(s_Image, new SKRect(m_Area.Left, -m_Area.Bottom, m_Area.Right, -m_Area.Top), new SKSamplingOptions(SKFilterMode.Linear));
        canvas.Restore();
    }
}
