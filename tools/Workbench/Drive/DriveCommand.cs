using System.Globalization;
using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Runs a script of one action a line.</summary>
internal static class DriveCommand
{
    public const string Help = """
        page NAME            runs a gallery page instead of the game; first line only
        tile X,Y             stands for a place on the map wherever a THING does
        server stop          or start
        size WIDTH HEIGHT
        tap THING            by its name, by the text on it, or by a point: 0.5,0.9 from the lower left
        drag THING to THING
        wheel NOTCHES
        type TEXT
        key Enter
        wait SECONDS
        see THING            waits until it is there
        gone THING           waits until it isn't
        picture FILE.png
        """;

    public static int Run(string[] args)
    {
        if (args.Length == 0)
        {
            Console.WriteLine("drive SCRIPT [--window]\n" + Help);
            return 1;
        }
        string[] lines = [.. File.ReadLines(args[0]).Select(line => line.Trim()).Where(line => line != "" && line[0] != '#')];
        string folder = Directory.CreateTempSubdirectory("vantry").FullName;
        using var game = new LocalGame(folder, true, true);
        using var window = args.Contains("--window") ? new GameWindow("Workbench") : null;
        var page = lines.Length > 0 && lines[0].StartsWith("page ", StringComparison.Ordinal) ? Gallery.Pages[lines[0][5..]] : null;
        var loop = page == null ? game.Start() : Workshop.Page(page);
        var hand = new Hand(loop, window);
        for (int i = page == null ? 0 : 1; i < lines.Length; i++)
        {
            try
            {
                Act(hand, game, lines[i]);
            }
            catch (Exception error) when (error is TimeoutException or InvalidOperationException or FormatException)
            {
                Console.Error.WriteLine($"{args[0]}: \"{lines[i]}\": {error.Message}");
                Hand.Picture("failed.png");
                loop.End();
                return 1;
            }
        }
        loop.End();
        return 0;
    }

    private static void Act(Hand hand, LocalGame game, string line)
    {
        int space = line.IndexOf(' ');
        string verb = space < 0 ? line : line[..space], rest = space < 0 ? "" : line[(space + 1)..].Trim();
        switch (verb)
        {
            case "size":
                int[] size = [.. rest.Split(' ').Select(int.Parse)];
                Screen.Resize(size[0], size[1]);
                break;
            case "tap":
                hand.TapAt(PlaceOf(hand, rest));
                break;
            case "drag":
                string[] ends = rest.Split(" to ");
                hand.Drag(PlaceOf(hand, ends[0]), PlaceOf(hand, ends[1]));
                break;
            case "wheel":
                hand.Wheel(Number(rest));
                break;
            case "type":
                hand.Type(rest);
                break;
            case "key":
                hand.Press(Enum.Parse<Key>(rest));
                break;
            case "wait":
                hand.Wait(Number(rest));
                break;
            case "see":
                hand.Get(rest);
                break;
            case "gone":
                hand.WaitFor(rest, () => Hand.Find(rest) == null);
                break;
            case "server":
                if (rest == "stop")
                {
                    game.StopServer();
                }
                else
                {
                    game.StartServer();
                }
                break;
            case "picture":
                Hand.Picture(rest);
                break;
            default:
                throw new FormatException($"Nobody knows how to '{verb}'.");
        }
    }

    private static Vector2 PlaceOf(Hand hand, string thing)
    {
        if (thing.StartsWith("tile ", StringComparison.Ordinal))
        {
            string[] tile = thing[5..].Split(',');
            return Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(int.Parse(tile[0], CultureInfo.InvariantCulture), int.Parse(tile[1], CultureInfo.InvariantCulture)));
        }
        string[] numbers = thing.Split(',');
        return numbers.Length == 2 && float.TryParse(numbers[0], CultureInfo.InvariantCulture, out float x) && float.TryParse(numbers[1], CultureInfo.InvariantCulture, out float y)
            ? new Vector2(x * Screen.Width, y * Screen.Height)
            : Hand.MiddleOf(hand.Get(thing));
    }

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
