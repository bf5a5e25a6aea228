using System.Net;
using System.Net.Sockets;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Server;

namespace Vantry;

/// <summary>The game with a server of its own on this machine. The program, its tools and its tests all start it here.</summary>
public sealed class LocalGame(string dataFolder, bool isSilent = false, bool isDebug = false) : IDisposable
{
    private readonly int m_Port = FreePort();
    private Task<GameServer>? m_Server;

    public string ServerUrl => $"http://127.0.0.1:{m_Port}/";

    /// <summary>Turns the game's frames. Everything that it remembers is below the data folder.</summary>
    /// <param name="serverUrl">Another server to play on; without it this one starts beside the first frames.</param>
    public GameLoop Start(string? serverUrl = null)
    {
        DataFolder.MoveTo(dataFolder);
        Log.ToFile(Path.Combine(dataFolder, "vantry.log"));
        if (serverUrl == null)
        {
            StartServer();
        }
        return new GameLoop(() => GameEntry.Start(new GameOptions(serverUrl ?? ServerUrl, isSilent)));
    }

    public Task StartServer() => m_Server ??= Task.Run(() => GameServer.Start(ContentFolder.Path, Path.Combine(dataFolder, "server.db"), m_Port, isDebug));

    public void StopServer()
    {
        if (m_Server is { } server)
        {
            m_Server = null;
            Task.Run(async () => await (await server).DisposeAsync()).Wait();
        }
    }

    public void Dispose() => StopServer();

    private static int FreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }
}
