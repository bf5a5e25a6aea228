using System.Diagnostics;

namespace Vantry.Workbench;

/// <summary>Draws a page without a window.</summary>
internal static class DrawCommand
{
    public static int Run(string[] args)
    {
        if (args.Length == 0)
        {
            Console.WriteLine(string.Join('\n', Gallery.Pages.Keys.Order()));
            return 0;
        }
        if (!Gallery.Pages.TryGetValue(args[0], out var build))
        {
            Console.Error.WriteLine($"There is no page '{args[0]}'.");
            return 1;
        }
        if (args.Length > 2)
        {
            int[] size = [.. args[2].Split('x').Select(int.Parse)];
            Screen.Resize(size[0], size[1]);
        }
        var watch = Stopwatch.StartNew();
        var loop = Workshop.Page(build);
        // A second of frames lets what opens with a motion come to rest.
        for (int i = 0; i < 60; i++)
        {
            loop.Step(1 / 60f);
        }
        using var picture = Display.Capture();
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        string file = args.Length > 1 ? args[1] : $"{args[0]}.png";
        File.WriteAllBytes(file, png.ToArray());
        Console.WriteLine($"{file}: {picture.Width} x {picture.Height}, {watch.ElapsedMilliseconds} ms");
        return 0;
    }
}
