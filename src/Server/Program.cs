using Vantry.Config;
using Vantry.Server;

// Alone: Server [PORT] [DATABASE]
int port = 8200;
if (args.Length > 0 && !int.TryParse(args[0], System.Globalization.CultureInfo.InvariantCulture, out port))
{
    Console.Error.WriteLine("Server [PORT] [DATABASE]");
    return 1;
}
await using var server = await GameServer.Start(ContentFolder.Path, args.Length > 1 ? args[1] : "vantry-server.db", port);
Console.WriteLine($"The game server listens at {server.Url}");
var end = new TaskCompletionSource();
Console.CancelKeyPress += (_, e) =>
{
    e.Cancel = true;
    end.TrySetResult();
};
AppDomain.CurrentDomain.ProcessExit += (_, _) => end.TrySetResult();
await end.Task;
return 0;
