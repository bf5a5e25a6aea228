using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    /// The program's icon. <c>tools/vantry draw icon src/Desktop/icon.png 128x128</c> creates the file.
    [Page("icon")]
    private static void Icon()
    {
        Display.Background = SKColors.Transparent;
        var plate = Ui.Stack(new FigureView(ElfBody.Create("1005"), 1300, 1760).AtAnchor(0.5f, 0.5f, 0, -300));
        Roots.UI.Add(new IconPlate().With(plate.Stretched()).Sized(1300, 1300).AtAnchor(0.5f, 0.5f));
    }

    private sealed class IconPlate : UINode
    {
        private const float c_Radius = 300;

        public IconPlate() => ClipsChildren = true;

        protected override void Clip(SKCanvas canvas) =>
            canvas.ClipRoundRect(new SKRoundRect(Rect, c_Radius), SKClipOperation.Intersect, antialias: true);

        protected override void OnDraw(SKCanvas canvas, float alpha) =>
            canvas.DrawRoundRect(Rect, c_Radius, c_Radius, Pen.Fill(Theme.GrassA));
    }
}
