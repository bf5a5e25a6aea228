namespace Vantry.Packing;

/// <summary>The shape of hearts. (<see cref="Heart"/> draws emoji.)</summary>
internal static class Hearts
{
    public static readonly SKColor Pink = Colors.Rgb(0xFF9EC0);

    public static SKPath Shape(float x, float y, float r) =>
        Pen.Shape(b =>
        {
            b.MoveTo(x, y + r);
            b.CubicTo(x - r * 2, y - r * 0.3f, x - r * 0.95f, y - r * 1.5f, x, y - r * 0.55f);
            b.CubicTo(x + r * 0.95f, y - r * 1.5f, x + r * 2, y - r * 0.3f, x, y + r);
            b.Close();
        });
}
