using System.Runtime.InteropServices;
using Vantry.Server;

// Alone: Server [PORT] [DATABASE] [--minors]
Minors.IsOn = args.Contains("--minors");
args = [.. args.Where(static arg => arg != "--minors")];
int port = 8200;
if (args.Length > 0 && !int.TryParse(args[0], System.Globalization.CultureInfo.InvariantCulture, out port))
{
    Console.Error.WriteLine("Server [PORT] [DATABASE] [--minors]");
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
    Console.WriteLine($"The game server listens at {server.Url}");
    await end.Task;
    return 0;
}
catch (IOException error)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}
