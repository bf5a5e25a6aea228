using System.Runtime.InteropServices;
using Vantry.Workbench;

// The game's server handles these signals as well, and the program would go on running.
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, static _ => Environment.Exit(130));
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, static _ => Environment.Exit(143));

if (args is not [var command, .. var rest] || !Commands.All.TryGetValue(command, out var run))
{
    Console.WriteLine(
        """
        draw NAME [FILE.png] [WIDTHxHEIGHT]   a gallery page, a form or the island as a picture; without NAME all names
        drive SCRIPT                          plays the game by a script; without SCRIPT its words
        bench [PART]                          how fast the game is; most parts need a screen
        """
    );
    return 1;
}
try
{
    return run(rest);
}
catch (Exception error) when (error is PlatformNotSupportedException or FileNotFoundException or UriFormatException)
{
    // There is no screen for a window, the script doesn't exist, or what was given as a server isn't one.
    Console.Error.WriteLine(error.Message);
    return 1;
}
