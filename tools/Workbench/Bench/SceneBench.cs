using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Measures a scene that is fuller than any in the game.</summary>
internal static class SceneBench
{
    private const int c_QuietFrames = 100;
    private const int c_ElfCount = 40;

    private static readonly Node s_Elves = new("Elves");

    public static void Run(long _)
    {
        using var window = BenchCommand.OpenWindow(1280, 720);
        var loop = GameSession.CreatePageLoop(Build);
        var hand = new Hand(loop, window);
        var (frame, busy) = BenchCommand.MeasurePanning(hand, window, default, 60);
        string canvas = window.IsOnGpu ? "OpenGL" : "window without GPU";
        BenchCommand.Print(
            "frame of a full scene, camera moving",
            $"{frame:0.0} ms ({canvas}), {busy:0.0} of it on the main thread, budget 20 and 6"
        );

        var (pictures, calls) = WorldRenderer.DrawCounts;
        BenchCommand.Print("pictures of the map in sight", $"{pictures} in {calls} draw calls");

        s_Elves.ActiveSelf = false;
        Camera.Main.LocalPosition = new Vector3(0, 0, -10);
        hand.Wait(0.5f);
        BenchCommand.PrintAllocated("allocated in a quiet frame", hand, c_QuietFrames);
        loop.End();
    }

    // Builds 3,600 tiles, 1,500 items, 40 working elves, 30 panels and 200 texts.
    private static void Build()
    {
        Camera.Main.OrthographicSize = 90;
        var random = new Random(7);
        Sprite[] grass = [Sprites.Get("Tile/light"), Sprites.Get("Tile/dark")];
        Sprite[] items = [.. Sprites.Names.Where(name => name.StartsWith("Item/", StringComparison.Ordinal)).Select(Sprites.Get)];
        for (int y = 0; y < 60; y++)
        {
            for (int x = 0; x < 60; x++)
            {
                var place = new Vector3(GameUtility.GetTileV2PosByCoord(x - 30, y - 30), (x + y) * 0.01f);
                Roots.World.Add(new SpriteNode(grass[(x + y) % 2]) { Layer = SortingLayers.Tile, LocalPosition = place });
                if (random.Next(12) < 5)
                {
                    Roots.World.Add(
                        new SpriteNode(items[random.Next(items.Length)]) { Layer = SortingLayers.ItemAndElf, LocalPosition = place }
                    );
                }
            }
        }

        Roots.World.Add(s_Elves);
        for (int i = 0; i < c_ElfCount; i++)
        {
            var elf = ElfBody.Create($"{1001 + i % 8}");
            elf.SetAnimation(ElfBody.Gather, loops: true);
            var place = new Vector3(random.Next(-60, 60), random.Next(-40, 40), random.NextSingle());
            s_Elves.Add(new FigureNode(elf) { LocalPosition = place, LocalScale = new Vector3(0.52f) });
        }

        for (int i = 0; i < 30; i++)
        {
            var texts = Ui.Column([.. Enumerable.Range(0, i < 20 ? 7 : 6).Select(k => Ui.Text($"第 {i} 行 text {k}", Role.Note))]);
            var panel = Ui.Panel().With(texts.Stretched(14, 10, 14, 10)).Sized(190, 210);
            Roots.UI.Add(panel.AtAnchor(0.5f, 1, (i % 10 - 4.5f) * 200, -6 - i / 10 * 216));
        }
    }
}
