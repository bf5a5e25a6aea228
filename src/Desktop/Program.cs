using System.Runtime.InteropServices;
using SkiaSharp;
using Vantry.Engine;

namespace Vantry;

internal static class Program
{
    private static int Main(string[] args)
    {
        string? server = null;
        string folder = DataFolder.Root;
        bool isDebug = args.Contains("--debug");
        args = [.. args.Where(arg => arg != "--debug")];
        for (int i = 0; i < args.Length; i += 2)
        {
            switch (args[i])
            {
                case "--server" when i + 1 < args.Length:
                    server = args[i + 1].TrimEnd('/') + "/";
                    break;
                case "--data" when i + 1 < args.Length:
                    folder = args[i + 1];
                    break;
                default:
                    Console.Error.WriteLine("vantry [--server URL] [--data FOLDER] [--debug]");
                    return 1;
            }
        }
        // The server in the program takes these signals for itself, and the window would stay.
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
        using var game = new LocalGame(folder, isDebug: isDebug);
        try
        {
            using var window = new GameWindow("Vantry");
            using (var icon = SKImage.FromEncodedData(Path.Combine(AppContext.BaseDirectory, "icon.png")))
            {
                window.SetIcon(icon);
            }
            window.Run(game.Start(server));
            return 0;
        }
        catch (Exception error) when (error is PlatformNotSupportedException or IOException)
        {
            Log.Fatal(error.Message);
            return 1;
        }
        catch (Exception error)
        {
            Log.Fatal(error.ToString());
            return 1;
        }
    }

    private static void Stop(PosixSignalContext signal)
    {
        signal.Cancel = true;
        MainThread.Post(static () => Framework.Shutdown(ShutdownType.Quit));
    }
}
