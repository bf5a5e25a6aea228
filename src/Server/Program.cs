using System.Runtime.InteropServices;
using Vantry.Server;

// Runs the server without the game. With --testers players choose among the servers that the build names.
const string usage = "Server [PORT] [DATABASE] [--minors] [--testers]";
(Minors.IsOn, GameServer.IsForTesters) = (args.Contains("--minors"), args.Contains("--testers"));
args = [.. args.Where(static arg => arg is not ("--minors" or "--testers"))];
int port = 8200;
if (args.Length > 0 && !int.TryParse(args[0], System.Globalization.CultureInfo.InvariantCulture, out port))
{
    Console.Error.WriteLine(usage);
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
    await using var server = await GameServer.Start(ContentFolder.Path, args.Length > 1 ? args[1] : "vantry-server.db", port);
    Console.WriteLine($"The game server listens at {server.Url}\n{GameServer.OperatorWords}");
    _ = Task.Run(async () =>
    {
        while (await Console.In.ReadLineAsync() is { } line)
        {
            Console.WriteLine(await server.Order(line));
        }
    });
    await end.Task;
    return 0;
}
catch (IOException error)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}
