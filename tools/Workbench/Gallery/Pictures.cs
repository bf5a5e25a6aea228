namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Page("items")]
    private static void Items()
    {
        Display.Background = Theme.GrassA;
        var grid = Ui.Grid(84, 84, [.. SpriteNamesIn("Item/").Select(name => Ui.Picture(name, 80))]);
        Roots.UI.Add(Ui.Scroll(grid).Stretched());
    }

    private static IEnumerable<string> SpriteNamesIn(string folder) =>
        Sprites.Names.Where(name => name.StartsWith(folder, StringComparison.Ordinal));
}
