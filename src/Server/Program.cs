using System.Globalization;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Vantry.Server;

// Runs the server without the game. With --testers players choose among the servers that the build names.
const string usage = "Server [PORT] [DATABASE] [--minors] [--testers]    with a PORT up to 65535; 8200 if none is given";
string[] options = [.. args.Where(static arg => arg.StartsWith('-'))];
string[] words = [.. args.Except(options)];
if (options.Contains("--help"))
{
    Console.WriteLine(usage);
    return 0;
}

MinorProtection.IsOn = options.Contains("--minors");
GameServer.IsForTesters = options.Contains("--testers");

ushort port = 8200;
if (
    options.Except(["--minors", "--testers"]).Any()
    || words.Length > 2
    || words.Length > 0 && !ushort.TryParse(words[0], CultureInfo.InvariantCulture, out port)
)
{
    Console.Error.WriteLine($"Not understood: {string.Join(' ', args)}\n{usage}");
    return 1;
}

var end = new TaskCompletionSource();
void Stop(PosixSignalContext signal)
{
    signal.Cancel = true;
    end.TrySetResult();
}

using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
try
{
    await using var server = await GameServer.Start(ContentFolder.Path, words.Length > 1 ? words[1] : "vantry-server.db", port);
    Console.WriteLine($"The game server listens at {server.Url}\n{GameServer.CommandHelp}");
    _ = Task.Run(async () =>
    {
        while (await Console.In.ReadLineAsync() is { } line)
        {
            try
            {
                Console.WriteLine(await server.RunCommand(line));
            }
            catch (Exception error)
            {
                Console.WriteLine($"That wasn't done: {error.Message}");
            }
        }
    });
    await end.Task;
    return 0;
}
catch (Exception error) when (error is IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}
catch (SocketException error)
{
    Console.Error.WriteLine($"Port {port} can't be used: {error.Message}. Most systems keep those below 1024 for themselves.");
    return 1;
}
