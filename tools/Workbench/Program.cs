using System.Runtime.InteropServices;
using Vantry.Workbench;

// The server in a game takes these signals for itself, and the game would go on.
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, static _ => Environment.Exit(130));
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, static _ => Environment.Exit(143));

if (args is not [var command, .. var rest] || !Commands.All.TryGetValue(command, out var run))
{
    Console.WriteLine("""
        draw NAME [FILE.png] [WIDTHxHEIGHT]   a gallery page, a form or the island as a picture; without NAME all names
        show NAME                             a page in a window
        drive SCRIPT                          plays the game by a script; without SCRIPT its words
        bench [PART]                          the figures of the readme; most need a screen
        """);
    return 1;
}
try
{
    return run(rest);
}
catch (Exception error) when (error is PlatformNotSupportedException or FileNotFoundException)
{
    // No screen for a window, or no such script.
    Console.Error.WriteLine(error.Message);
    return 1;
}
