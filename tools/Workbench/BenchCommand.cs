using System.Diagnostics;
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Measures what docs/architecture.md promises. Run it from a release build.</summary>
internal static class BenchCommand
{
    private const int c_Frames = 300;

    public static int Run(string[] args)
    {
        using var window = OpenWindow();
        MeasureIsland(window);
        Screen.Resize(1280, 720);
        var loop = Workshop.Page(BuildScene);
        var hand = new Hand(loop, window) { KeepsTime = false };
        GameWindow.FrameRate = 1000;
        Sweep(hand, window, 60);
        var (frame, busy) = Sweep(hand, window, c_Frames);
        Print("frame with a moving camera", $"{frame:0.0} ms ({(window == null ? "processor" : window.IsOnGpu ? "OpenGL" : "window without GPU")}), budget 20");
        Print("of it on the main thread", $"{busy:0.0} ms, budget 6");

        Camera.Main.LocalPosition = new Vector3(0, 0, -10);
        for (int i = 0; i < 30; i++)
        {
            hand.Frame();
        }
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++)
        {
            hand.Frame();
        }
        Print("allocated in a quiet frame", $"{(GC.GetAllocatedBytesForCurrentThread() - before) / 100} bytes, budget 0");
        Print("memory", $"{Environment.WorkingSet >> 20} MB, budget 350");
        loop.End();
        MeasureTables();
        return 0;
    }

    // The real program with its server: how soon a player leaves for the island, and how it pans there.
    private static void MeasureIsland(GameWindow? window)
    {
        string folder = Directory.CreateTempSubdirectory("vantry-bench").FullName;
        using (var game = new LocalGame(folder, true, true))
        {
            Screen.Resize(720, 1280);
            var loop = game.Start();
            var hand = new Hand(loop, window);
            hand.Get("ChangeTransitionForm");
            using (var process = Process.GetCurrentProcess())
            {
                Print("start until the clouds close", $"{(DateTime.Now - process.StartTime).TotalSeconds:0.0} s, budget 2");
            }
            hand.Get("MergeMainForm");
            GMManager.C_GM_UNLOCK_FOG();
            hand.Wait(3);
            GameWindow.FrameRate = 1000;
            hand.KeepsTime = false;
            var middle = GameEntry.CameraManager.Position;
            Sweep(hand, window, 30, middle, 20);
            var (frame, busy) = Sweep(hand, window, c_Frames, middle, 20);
            Print("frame while panning the island", $"{frame:0.0} ms, {busy:0.0} of it on the main thread, budget 16.7");
            GameWindow.FrameRate = 60;
            loop.End();
            Log.ToFile(null);
        }
        Directory.Delete(folder, true);
    }

    private static GameWindow? OpenWindow()
    {
        try
        {
            return new GameWindow("Bench", 1280, 720);
        }
        catch (InvalidOperationException)
        {
            return null;
        }
    }

    private static (double Frame, double Busy) Sweep(Hand hand, GameWindow? window, int frames, Vector2 middle = default, float reach = 60)
    {
        long start = Stopwatch.GetTimestamp();
        double busy = 0;
        for (int i = 0; i < frames; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 0.02f);
            Camera.Main.LocalPosition = new Vector3(middle.X + reach * cos, middle.Y + reach * 0.67f * sin, -10);
            hand.Frame();
            if (window == null)
            {
                using var picture = Display.Capture();
            }
            else
            {
                busy += window.BusyTime.TotalMilliseconds;
            }
        }
        return (Stopwatch.GetElapsedTime(start).TotalMilliseconds / frames, busy / frames);
    }

    // 3,600 tiles, 1,500 items, 30 panels and 200 texts.
    private static void BuildScene()
    {
        Camera.Main.OrthographicSize = 18;
        var random = new Random(7);
        Sprite[] grass = [Sprites.Get("Tile/light"), Sprites.Get("Tile/dark")], items = [.. Sprites.Names.Where(name => name.StartsWith("Item/", StringComparison.Ordinal)).Select(Sprites.Get)];
        for (int y = 0; y < 60; y++)
        {
            for (int x = 0; x < 60; x++)
            {
                var place = new Vector3((x - y) * 2.88f, (x + y - 60) * 1.44f, (x + y) * 0.01f);
                Roots.World.Add(new SpriteNode(grass[(x + y) % 2]) { Layer = SortingLayers.Tile, LocalPosition = place });
                if (random.Next(12) < 5)
                {
                    Roots.World.Add(new SpriteNode(items[random.Next(items.Length)]) { Layer = SortingLayers.ItemAndElf, LocalPosition = place });
                }
            }
        }
        for (int i = 0; i < 30; i++)
        {
            var texts = Ui.Column([.. Enumerable.Range(0, i < 20 ? 7 : 6).Select(k => Ui.Text($"第 {i} 行 text {k}", Role.Note))]);
            var panel = Ui.Panel().With(texts.Over(14, 10, 14, 10)).Sized(190, 210);
            Roots.UI.Add(panel.At(0.5f, 1, (i % 10 - 4.5f) * 200, -6 - i / 10 * 216));
        }
    }

    private static void MeasureTables()
    {
        string folder = Path.Combine(ContentFolder.Path, "Assets/GameMain/ConfigTables/Json");
        var files = Tables.Files.ToDictionary(file => file, file => (ReadOnlyMemory<byte>)File.ReadAllBytes(Path.Combine(folder, file + ".json")));
        files["ItemDef"] = Grown(files["ItemDef"], 5000);
        long start = Stopwatch.GetTimestamp();
        var tables = new Tables(file => files[file]);
        Print("all tables", $"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms with {tables.DTItemDef.Count} kinds of items, budget 300");
    }

    private static byte[] Grown(ReadOnlyMemory<byte> table, int count)
    {
        var rows = JsonNode.Parse(table.Span)!.AsArray();
        for (int i = 0; rows.Count < count; i++)
        {
            var copy = rows[i]!.DeepClone();
            copy["ID"] = 1_000_000 + i;
            rows.Add(copy);
        }
        return JsonSerializer.SerializeToUtf8Bytes(rows);
    }

    private static void Print(string what, string figure) => Console.WriteLine($"{what,-30}{figure}");
}
