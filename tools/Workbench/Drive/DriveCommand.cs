using System.Globalization;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Runs a script with one action per line.</summary>
internal static class DriveCommand
{
    private const int c_DefaultSteps = 150;
    private const float c_TypistsPatience = 5;

    private const string c_Help = """
        drive SCRIPT [--window] [--guided] [--data FOLDER] [--server URL]
        drive - ...          takes the lines as they are typed, and goes on after a mistake; in a window the game runs on meanwhile, without one its time stands still

        A new player enters the island, or the one whose folder it is; with --guided from the first line of the opening on. Then each line does one thing:
          page NAME            only as the first line: plays with a gallery page instead of the game
          street LEVEL         only as the first line: on Cloudrow, where all houses stand and have this level
          level LEVEL          only as the first line: on an island as players of this level have it
          stage NUMBER         only as the first line: inside a stage
          size WIDTH HEIGHT
          tap THING            a name, the end of a path such as Center/0/parent, or a text, as soon as it can be tapped
          tap 0.5,0.9          a part of the screen, counted from its lower left, or "tile 3,-4", at once: twice is a double click
          drag THING to THING
          hold THING to THING  the same without letting go; the next tap or drag does
          wheel NOTCHES
          type TEXT
          key Enter
          open ElfListForm     any form, without the way that leads there
          close ElfListForm    or whatever is open or comes up by itself, if no form is named, and tells what that was
          guide NAME           begins a guide, whatever the player knows
          task ID              the island asks for this next
          give ID COUNT        anything; level 10 takes some "give 7 99999"
          map NUMBER           2 is Cloudrow, 1 the island
          weather NUMBER       puts a row of Weather.json in force, until the next one is due
          wait SECONDS
          skip 2.08:00:00      moves the clock of player and server by two days and eight hours; "skip LimitTask" to when this event begins, if it isn't on
          see THING            waits until it is there
          gone THING           waits until it isn't
          picture FILE.png     or a small FILE.jpg
          follow               goes wherever stories and guides lead, until none does; "follow 5" takes five steps
          win MOVES            in a stage: takes so many moves towards its end
          play MINUTES FOLDER  as an ordinary player does, and tells what there was to do in each minute; its pictures go there, if a folder is given
          stroll MINUTES FOLDER  the same as somebody who takes his time: thinks before each tap, and does only what he sees
          weeks DAYS FOLDER    on Cloudrow three times a day for half an hour; tells how far it came each day, and every fault; begins best with "level 10"
          month DAYS MINUTES FOLDER  looks twice a day at everything that goes on, and stays so long; tells what each day brought, and every fault;
                               begins best with "level 35"
          leave 08:00:00       ends the game, and starts it again after this time
        """;

    public static int Run(string[] args)
    {
        if (
            args.Length == 0
            || args.Any(static arg =>
                arg.StartsWith("--", StringComparison.Ordinal) && !c_Help.Contains($"[{arg}]") && !c_Help.Contains($"[{arg} ")
            )
        )
        {
            Console.WriteLine(c_Help);
            return 1;
        }

        bool isTyped = args[0] == "-";
        Hand? player = null;
        using var window = args.Contains("--window") ? new GameWindow("Workbench") : null;
        using var lines = (isTyped ? ReadTypedLines(() => player, window != null) : File.ReadLines(args[0]))
            .Select(static line => line.Trim())
            .Where(static line => line != "" && line[0] != '#')
            .GetEnumerator();
        string? After(string option) => Array.IndexOf(args, option) is >= 0 and var place ? args[place + 1] : null;
        bool isLine = lines.MoveNext();
        var special = OpenStartPlace(isLine ? lines.Current : "", window, args.Contains("--guided"), After("--data"));
        using var stage = special ?? GameSession.OpenIsland(window, After("--data"), args.Contains("--guided"), After("--server"));
        stage.Hand.TimeoutSeconds = isTyped ? c_TypistsPatience : stage.Hand.TimeoutSeconds;
        stage.Hand.IsLayoutContinuous = window == null;
        player = stage.Hand;
        for (isLine = special == null ? isLine : lines.MoveNext(); isLine; isLine = lines.MoveNext())
        {
            try
            {
                RunLine(stage, lines.Current);
            }
            catch (Exception error) when (error is TimeoutException or InvalidOperationException or FormatException or ArgumentException)
            {
                string picture = Path.Combine(Path.GetTempPath(), "vantry-failed.png");
                Hand.SaveScreenshot(picture);
                Console.Error.WriteLine($"{args[0]}: \"{lines.Current}\": {error.Message} See {picture}");
                if (!isTyped)
                {
                    return 1;
                }
            }
        }

        return 0;
    }

    // Between typed lines, the game goes on only with a window, because without one its time would run too fast.
    private static IEnumerable<string> ReadTypedLines(Func<Hand?> player, bool goesOn)
    {
        while (true)
        {
            var line = Task.Run(Console.ReadLine);
            while (goesOn && player() is { } hand && !line.IsCompleted)
            {
                hand.RunFrame();
            }

            player()?.PauseClockDuring(line.Wait);
            if (line.Result is not { } text)
            {
                yield break;
            }

            yield return text;
        }
    }

    // The first line may name the place where the script begins.
    private static GameSession? OpenStartPlace(string line, GameWindow? window, bool isGuided, string? folder)
    {
        string[] first = line.Split(' ', 2);
        return first[0] switch
        {
            "page" => GameSession.OpenPage(first[1], window),
            "street" => GameSession.OpenStreet(window, (int)ParseNumber(first[1]), isGuided),
            "level" => GameSession.OpenIslandAtLevel(window, (int)ParseNumber(first[1]), isGuided, folder),
            "stage" => GameSession.OpenStage(window, (int)ParseNumber(first[1])),
            _ => null,
        };
    }

    // A minute later, when everybody has noticed.
    private static TimeSpan UntilBegun(GameFunctionType kind) =>
        Server.Calendar.RunOf(kind) is not { } run ? throw new FormatException($"{kind} isn't in the calendar.")
        : run.IsOn ? TimeSpan.Zero
        : TimeSpan.FromSeconds(run.Start - Server.World.Now + 60);

    private static void RunLine(GameSession stage, string line)
    {
        var hand = stage.Hand;
        int space = line.IndexOf(' ');
        string verb = space < 0 ? line : line[..space];
        string rest = space < 0 ? "" : line[(space + 1)..].Trim();
        switch (verb)
        {
            case "size":
                int[] size = [.. rest.Split(' ').Select(int.Parse)];
                hand.Resize(size[0], size[1]);
                break;
            case "tap" when Hand.IsPoint(rest):
                hand.TapImmediately(hand.ScreenPointOf(rest));
                break;
            case "tap":
                hand.Tap(rest);
                break;
            case "drag":
                string[] ends = rest.Split(" to ");
                hand.Drag(hand.ScreenPointOf(ends[0]), hand.ScreenPointOf(ends[1]));
                break;
            case "hold":
                ends = rest.Split(" to ");
                hand.DragAndHold(hand.ScreenPointOf(ends[0]), hand.ScreenPointOf(ends[1]));
                break;
            case "wheel":
                hand.TurnWheel(ParseNumber(rest));
                break;
            case "type":
                hand.Type(rest);
                break;
            case "key":
                hand.Press(Enum.Parse<Key>(rest));
                break;
            case "open":
                hand.Open(Enum.Parse<UIFormId>(rest));
                break;
            case "close" when rest == "":
                Console.WriteLine(string.Join(", ", hand.CloseForms()));
                break;
            case "close":
                GameEntry.UI.CloseUIForm(Enum.Parse<UIFormId>(rest));
                break;
            case "guide":
                GuideManager.Instance.ShowGuide(Enum.Parse<GuideID>(rest));
                break;
            case "task":
                GMManager.Startup();
                GMManager.C_GM_JUMP_CHAPTER_TASK((int)MapType.Merge, (int)ParseNumber(rest));
                break;
            case "give":
                int[] gift = [.. rest.Split(' ').Select(int.Parse)];
                hand.Give(gift[0], gift[1]);
                break;
            case "map":
                hand.GoTo((int)ParseNumber(rest));
                break;
            case "weather":
                WeatherMgr.Instance.ShowWeather((int)ParseNumber(rest), isFriendMap: true);
                break;
            case "wait":
                hand.Wait(ParseNumber(rest));
                break;
            case "skip":
                WallClock.Skip(
                    Enum.TryParse<GameFunctionType>(rest, out var kind) && Enum.IsDefined(kind)
                        ? UntilBegun(kind)
                        : TimeSpan.Parse(rest, CultureInfo.InvariantCulture)
                );
                break;
            case "see":
                hand.WaitForNode(rest);
                break;
            case "gone":
                hand.WaitFor(rest, () => Hand.Find(rest) == null);
                break;
            case "follow":
                new OrdinaryPlayer(hand).FollowGuides(rest == "" ? c_DefaultSteps : (int)ParseNumber(rest));
                break;
            case "win":
                new StagePlayer(hand).PlayToEnd((int)ParseNumber(rest));
                break;
            case "play" or "stroll":
                string[] parts = rest.Split(' ', 2);
                new OrdinaryPlayer(hand, verb == "stroll").Play((int)ParseNumber(parts[0]), parts.ElementAtOrDefault(1) ?? "");
                break;
            case "weeks":
                string[] weeks = rest.Split(' ', 2);
                new OrdinaryPlayer(hand).PlayWeeks(
                    (int)ParseNumber(weeks[0]),
                    time => stage.RestartAfter(time),
                    weeks.ElementAtOrDefault(1) ?? ""
                );
                break;
            case "month":
                string[] month = rest.Split(' ', 3);
                new OrdinaryPlayer(hand).PlayMonth(
                    (int)ParseNumber(month[0]),
                    (int)ParseNumber(month[1]),
                    stage.RestartAfter,
                    month.ElementAtOrDefault(2) ?? ""
                );
                break;
            case "leave":
                stage.RestartAfter(TimeSpan.Parse(rest, CultureInfo.InvariantCulture));
                break;
            case "picture":
                hand.SavePicture(rest);
                break;
            default:
                throw new FormatException($"Nobody knows how to '{verb}'.");
        }
    }

    private static float ParseNumber(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
