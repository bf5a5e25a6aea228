/*
 * Looks the page up before creating a window, so a missing or unknown name just prints the sorted
 * page names to the error stream and returns 1.
 */
namespace Vantry.Workbench;

/// <summary>Opens a page of the gallery in a window.</summary>
internal static class ShowCommand
{
    public static int Run(string[] args)
    {
        if (args.Length == 0 || !Gallery.Pages.TryGetValue(args[0], out var build))
        {
            Console.Error.WriteLine("show PAGE, one of: " + string.Join(", ", Gallery.Pages.Keys.Order()));
            return 1;
        }

        using var window = new GameWindow($"Workbench: {args[0]}");
        window.Run(GameSession.CreatePageLoop(build));
        return 0;
    }
}
