/*
 * Opens a game session for each map type and photographs the forms that belong to it. Draw opens
 * one form at a time and yields a picture of it and, if it did open, one of each of its tabs. The
 * private Write pulls these pictures lazily, saves each one and sets it into a captioned grid.
 * Draw hands its pictures over, so Write has to dispose of them.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Draws all forms with their tabs, and combines many of them on sheets.</summary>
internal static class FormSheets
{
    private const int c_Gap = 8;
    private const int c_CaptionHeight = 24;

    /// <param name="level">The level of the player. At 0 nothing was seen before.</param>
    public static void Write(string[] forms, string folder, int level)
    {
        // Forms of one map type share a session, opened for the first of them and disposed of
        // before the next group opens its own.
        foreach (var some in forms.GroupBy(DrawCommand.MapTypeFor))
        {
            using var stage = DrawCommand.OpenSessionFor(some.First(), level);
            stage.Hand.Wait(2);
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
            Write(stage, [.. some], Path.Combine(folder, $"{some.Key}"));
        }
    }

    private static void Write(GameSession stage, string[] forms, string folder)
    {
        Directory.CreateDirectory(folder);
        var (columns, rows, width) = Screen.Width > Screen.Height ? (3, 4, 500) : (5, 2, 300);
        int sheet = 0;
        // Keeps the shape of the screen: at 1920 by 1080 a cell is 500 * 1080 / 1920 = 281 high.
        int height = width * Screen.Height / Screen.Width;
        foreach (var some in forms.SelectMany(form => Draw(stage.Hand, form)).Chunk(columns * rows))
        {
            // Rounds up, so the last sheet is only as tall as it needs to be: 7 pictures in 3
            // columns take (7 + 2) / 3 = 3 lines.
            int lines = (some.Length + columns - 1) / columns;
            using var surface = SKSurface.Create(new SKImageInfo((width + c_Gap) * columns, (height + c_CaptionHeight + c_Gap) * lines));
            surface.Canvas.Clear(Theme.Ink);
            using var font = new SKFont(SKTypeface.Default, 17);
            using var white = new SKPaint { Color = SKColors.White };
            for (int i = 0; i < some.Length; i++)
            {
                float x = i % columns * (width + c_Gap);
                float y = i / columns * (height + c_CaptionHeight + c_Gap);
                var (name, picture) = some[i];
                Hand.SaveImage(picture, Path.Combine(folder, $"{name}.png"));
                surface.Canvas.DrawImage(
                    picture,
                    SKRect.Create(x, y, width, height),
                    new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)
                );
                picture.Dispose();
                surface.Canvas.DrawText(name, x + 4, y + height + 18, SKTextAlign.Left, font, white);
            }

            using var whole = surface.Snapshot();
            // The sheets lie beside the folder of single pictures, not in it.
            string file = $"{folder}-{++sheet:00}.png";
            Hand.SaveImage(whole, file);
            Console.WriteLine($"{file}: {string.Join(", ", some.Select(static each => each.Name))}");
        }
    }

    private static IEnumerable<(string Name, SKImage Picture)> Draw(Hand hand, string name)
    {
        var form = Enum.Parse<UIFormId>(name);
        UINode? node = null;
        try
        {
            node = hand.Open(form);
        }
        catch (TimeoutException error)
        {
            // With no node the tabs are skipped, but the screen is still captured as it stands, so
            // the failed form keeps its place on the sheet.
            Console.Error.WriteLine(error.Message);
        }

        yield return (name, Capture(hand));
        var tabs = node is { Active: true } ? Hand.TabsOf(node) : [];
        for (int i = 0; i < tabs.Count; i++)
        {
            tabs[i].IsOn = true;
            yield return ($"{name} {i + 1}", Capture(hand));
        }

        GameEntry.UI.CloseUIForm(form);
        hand.Wait(0.5f);
        // Clears whatever else was opened along with the form, so that it does not show in the
        // next picture.
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
        hand.Wait(0.3f);
    }

    // Lists are only filled when they are first drawn, so the form is drawn twice.
    private static SKImage Capture(Hand hand)
    {
        hand.Wait(1);
        Display.Capture().Dispose();
        hand.Wait(0.5f);
        return Display.Capture();
    }
}
