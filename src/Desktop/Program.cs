using System.Runtime.InteropServices;
using SkiaSharp;
using Vantry.Config;
using Vantry.Engine;

namespace Vantry;

internal static class Program
{
    private const string c_Title = "Vantry";
    private const string c_Usage = "vantry [--server URL] [--data FOLDER] [--debug] [--login]";

    private static int Main(string[] args)
    {
        if (args.Contains("--help"))
        {
            Say(Console.Out, c_Usage, isError: false);
            return 0;
        }

        string? server = null;
        string folder = DataFolder.Root;
        bool isDebug = args.Contains("--debug");
        bool asksWhoPlays = args.Contains("--login");
        args = [.. args.Where(static arg => arg is not ("--debug" or "--login"))];
        for (int i = 0; i < args.Length; i += 2)
        {
            switch (args[i])
            {
                case "--server" when i + 1 < args.Length:
                    server = args[i + 1];
                    break;
                case "--data" when i + 1 < args.Length:
                    folder = args[i + 1];
                    break;
                default:
                    return Refuse($"Not understood: {string.Join(' ', args[i..])}\n{c_Usage}");
            }
        }

        if (isDebug && server != null)
        {
            return Refuse("--debug is for the game's own server. On another one it does nothing, so leave it out with --server.");
        }

        try
        {
            // Asked for first, since without them nothing else works. Windows starts programs out of a zip without what lies beside them.
            _ = ContentFolder.Path;
            Play(server, folder, isDebug, asksWhoPlays);
            return 0;
        }
        catch (Exception error)
        {
            // For a full disk, a missing screen or a wrong address the message says enough. Other errors are faults of the program, and need their stack trace.
            bool isSystemError = error is PlatformNotSupportedException or IOException or UnauthorizedAccessException or UriFormatException;
            Log.Fatal(isSystemError ? error.Message : error.ToString());
            SystemBox.Show(c_Title, error.Message);
            return 1;
        }
    }

    /// <summary>Shows why the program doesn't start with these options. Returns the program's exit code.</summary>
    private static int Refuse(string reason)
    {
        Say(Console.Error, reason, isError: true);
        return 1;
    }

    private static void Say(TextWriter console, string words, bool isError)
    {
        console.WriteLine(words);
        if (OperatingSystem.IsWindows())
        {
            // There the program has no console.
            SystemBox.Show(c_Title, words, isError);
        }
    }

    private static void Play(string? server, string folder, bool isDebug, bool asksWhoPlays)
    {
        // Otherwise only the server in this program would handle these signals, and the window would stay open.
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
        using var game = new LocalGame(folder, isDebug: isDebug) { AsksWhoPlays = asksWhoPlays };
        // Before the window is created, because this opens the log, in which the window describes the graphics card.
        var loop = game.Start(server);
        using var window = new GameWindow(c_Title);
        using (var icon = SKImage.FromEncodedData(Path.Combine(AppContext.BaseDirectory, "icon.png")))
        {
            if (icon != null)
            {
                window.SetIcon(icon);
            }
        }

        window.Run(loop);
    }

    private static void Stop(PosixSignalContext signal)
    {
        signal.Cancel = true;
        MainThread.Post(static () => Framework.Shutdown(ShutdownType.Quit));
    }
}
