using System.Runtime.InteropServices;
using SkiaSharp;
using Vantry.Engine;

namespace Vantry;

internal static class Program
{
    private const string c_Title = "Vantry";

    private static int Main(string[] args)
    {
        string? server = null;
        string? former = null;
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
                case "--was" when i + 1 < args.Length:
                    former = args[i + 1];
                    break;
                case "--data" when i + 1 < args.Length:
                    folder = args[i + 1];
                    break;
                default:
                    return Refuse(
                        $"Not understood: {string.Join(' ', args[i..])}\nvantry [--server URL [--was OLD-URL]] [--data FOLDER] [--debug] [--login]"
                    );
            }
        }

        if (isDebug && server != null)
        {
            return Refuse("--debug is for the game's own server. On another one it does nothing, so leave it out with --server.");
        }

        if (former != null && server == null)
        {
            return Refuse("--was tells where the server of --server was before, so it needs both.");
        }

        try
        {
            Play(server, former, folder, isDebug, asksWhoPlays);
            return 0;
        }
        catch (Exception error)
        {
            // Players can't mend a fault of the program, but a full disk, a missing screen or a wrong address.
            bool isOfSystem = error is PlatformNotSupportedException or IOException or UnauthorizedAccessException or UriFormatException;
            Log.Fatal(isOfSystem ? error.Message : error.ToString());
            GameWindow.ShowFatal(c_Title, error.Message);
            return 1;
        }
    }

    /// <summary>Tells why the program doesn't start with these options. The result is its exit code.</summary>
    private static int Refuse(string reason)
    {
        Console.Error.WriteLine(reason);
        if (OperatingSystem.IsWindows())
        {
            // There the program has no console.
            GameWindow.ShowFatal(c_Title, reason);
        }

        return 1;
    }

    private static void Play(string? server, string? former, string folder, bool isDebug, bool asksWhoPlays)
    {
        // The server in the program takes these signals for itself, and the window would stay.
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
        using var game = new LocalGame(folder, isDebug: isDebug) { AsksWhoPlays = asksWhoPlays };
        // The log is open by then, and has what the window says of the graphics card.
        var loop = game.Start(server, former);
        using var window = new GameWindow(c_Title);
        using (var icon = SKImage.FromEncodedData(Path.Combine(AppContext.BaseDirectory, "icon.png")))
        {
            window.SetIcon(icon);
        }

        window.Run(loop);
    }

    private static void Stop(PosixSignalContext signal)
    {
        signal.Cancel = true;
        MainThread.Post(static () => Framework.Shutdown(ShutdownType.Quit));
    }
}
