using System.Diagnostics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Draws a gallery page, a form or the island without a window.</summary>
internal static class DrawCommand
{
    private const string c_Island = "island";
    private const string c_Street = "cloudrow";
    private const string c_AllForms = "forms";

    public static int Run(string[] args)
    {
        if (args.Length == 0)
        {
            Console.WriteLine(
                $"{string.Join('\n', Gallery.Pages.Keys.Concat(Gallery.MapScenes.Keys).Order())}\n{c_Island}\n{c_Street}\n{c_AllForms}\n{string.Join('\n', Gallery.Forms)}"
            );
            return 0;
        }

        string name = args[0];
        string file = args.Length > 1 ? args[1] : $"{name}.png";
        // The other arguments are a size, a player's level and parts of names, in any order.
        int level = 0;
        List<string> chosen = [];
        foreach (string arg in args.Skip(2))
        {
            if (arg.Split('x') is [var width, var height] && int.TryParse(width, out int x) && int.TryParse(height, out int y))
            {
                Screen.Resize(x, y);
            }
            else if (int.TryParse(arg, out int number))
            {
                level = number;
            }
            else
            {
                chosen.AddRange(arg.Split(','));
            }
        }

        var watch = Stopwatch.StartNew();
        Log.Level = LogLevel.Warning;
        Display.IsRendering = true;
        if (name == c_AllForms)
        {
            FormSheets.Write(
                [.. Gallery.Forms.Where(form => chosen.Count == 0 || chosen.Any(form.Contains))],
                args.Length > 1 ? args[1] : name,
                level
            );
            return 0;
        }

        bool isOnIsland = name is c_Island or c_Street || Gallery.Forms.Contains(name) || Gallery.MapScenes.ContainsKey(name);
        using var stage =
            Gallery.Pages.ContainsKey(name) ? GameSession.OpenPage(name)
            : isOnIsland ? OpenSessionFor(name, level > 0 ? level : Gallery.LevelFor(name))
            : null;
        if (stage == null)
        {
            Console.Error.WriteLine($"There is no '{name}'.");
            return 1;
        }

        if (Gallery.Forms.Contains(name))
        {
            stage.Hand.Open(Enum.Parse<UIFormId>(name));
        }

        if (Gallery.MapScenes.GetValueOrDefault(name) is { } show)
        {
            stage.Hand.CloseForms();
            show();
        }

        // Waits for the form's opening animation. Lists are only filled when they are first drawn, so it is drawn twice.
        stage.Hand.Wait(1);
        Hand.SaveScreenshot(file);
        stage.Hand.Wait(0.5f);
        Hand.SaveScreenshot(file);
        Console.WriteLine($"{file}: {Screen.Width} x {Screen.Height}, {watch.ElapsedMilliseconds} ms");
        return 0;
    }

    /// <summary>The map on which a form opens. Some forms need a house or a stage.</summary>
    public static MapType MapTypeFor(string form) =>
        form is nameof(LevelIllustratedForm) or nameof(StageBackpackForm) or nameof(StageStoreForm) or nameof(StageMainForm) ? MapType.Stage
        : form == c_Street || Gallery.Forms.Contains(form) && Gallery.IsHouseForm(Enum.Parse<UIFormId>(form)) ? MapType.Mock
        : MapType.Merge;

    /// <param name="level">The level of the player on the island; 0 for a new one.</param>
    public static GameSession OpenSessionFor(string form, int level = 0, GameWindow? window = null) =>
        MapTypeFor(form) switch
        {
            MapType.Stage => GameSession.OpenStage(window, 102),
            MapType.Mock => GameSession.OpenStreet(window),
            _ => level > 0 ? GameSession.OpenIslandAtLevel(window, level) : GameSession.OpenIsland(window),
        };
}
