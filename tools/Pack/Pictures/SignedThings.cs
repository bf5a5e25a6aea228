using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>
/// Coins, tickets and cards of one colour, 60 long around (0, 0). A large sign in their pale middle tells what they are for, since tiles write a number
/// over the lower right corner.
/// </summary>
internal static class SignedThings
{
    public static void Draw(SKCanvas canvas, string kind, string sign, SKColor color)
    {
        var (shape, middle, signSize) = kind switch
        {
            "coin" => (Oval(0, 0, 29, 29), Oval(0, 0, 21, 21), 34),
            "ticket" => (Ticket(), Box(-19, -16, 38, 32, 3), 36),
            _ => (Box(-22, -29, 44, 58, 6), Box(-15, -22, 30, 44, 3), 32),
        };
        canvas.DrawShaded(shape, color, 2.2f, 3);
        canvas.DrawPath(middle, Fill(color.Lighten(0.78f)));
        canvas.DrawPath(middle, Line(color.Darken(0.25f), 1.6f));
        Heart.Draw(canvas, sign, signSize, color, 1.4f);
    }

    private static SKPath Ticket()
    {
        using var paper = Box(-29, -21, 58, 42, 5);
        using var notches = OvalUnion(-30, 0, 6, 6, 30, 0, 6, 6);
        return paper.Op(notches, SKPathOp.Difference)!;
    }
}
