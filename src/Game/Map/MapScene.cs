namespace Vantry.Game;

/// <summary>What lies under the tiles: the painted island in its sea.</summary>
public sealed class MapScene : WorldPainter
{
    /// <summary>Painted by the build at this many pixels for a world unit.</summary>
    private const float c_Density = 10;

    private static SKImage? s_Image;
    private readonly SKRect m_Area;

    public MapScene() : base("Ground")
    {
        (Layer, Order) = (SortingLayers.Ground, 0);
        s_Image ??= SKImage.FromEncodedData(GameEntry.Resource.Read("Pictures/GardenMap.webp")).ToRasterImage(true);
        var middle = GameUtility.GetTileV2PosByCoord(-12.5f, 13);
        m_Area = SKRect.Create(middle.X - s_Image.Width / c_Density / 2, middle.Y - s_Image.Height / c_Density / 2, s_Image.Width / c_Density, s_Image.Height / c_Density);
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
