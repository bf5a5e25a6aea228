using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.ClawRrewardForm)]
    private static object Pillow() => new ClawRreward("0A1B2C3D4E", Texts.Get("Event/Pillow/2"), 0, "content/Pictures/Pillow2.png");
}
