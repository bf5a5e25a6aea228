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
    // The server binds the TCP port itself. Until then, and while it is stopped, this UDP port of the same number keeps other games from taking it.
    private UdpClient? m_PortSign;
    private int? m_Port;
    private Task<GameServer>? m_Server;
    private bool m_IsStartAskedFor;
    private GameServer? m_LastAnswer;
    private FileStream? m_Lock;

    /// <summary>Whether the opening story and the guides are shown. Tools and most tests leave them out.</summary>
    public bool IsGuided { get; set; } = true;

    /// <summary>Whether the game asks who plays, and accepts any name.</summary>
    public bool AsksWhoPlays { get; set; }

    public string ServerUrl => $"http://127.0.0.1:{Port}/";

    private int Port => m_Port ??= TakePort();

    /// <summary>Starts the game, and its own server if no other is given. Returns the loop that runs the game's frames.</summary>
    /// <param name="serverUrl">Another server to play on.</param>
    public GameLoop Start(string? serverUrl = null)
    {
        serverUrl = serverUrl == null ? null : AddressOf(serverUrl);
        DataFolder.UseFolder(dataFolder);
        // Two programs with one folder would overwrite each other's islands and settings.
        m_Lock ??= FileLock.Take(
            Path.Combine(dataFolder, "lock"),
            $"The game already runs with the data in {dataFolder}. Another player needs another folder: --data FOLDER"
        );
        if (!IsGuided)
        {
            DataFolder.Preferences.Set(GuideManager.ClosedKey, 1);
        }

        Log.ToFile(Path.Combine(dataFolder, "vantry.log"));
        ServerLog.Written = static line => Log.Info($"The game's own server: {line}");
        // A proxy would look for the loopback address on its own computer.
        HttpClient.DefaultProxy = new WebProxy();
        if (serverUrl == null)
        {
            BeginServerStart();
        }

        return new GameLoop(() =>
            GameStart.Start(
                new GameOptions(serverUrl ?? ServerUrl, isSilent, serverUrl == null ? StartServerForPlayer : null, AsksWhoPlays)
            )
        );
    }

    /// <summary>
    /// Starts the server, unless it runs or is starting already. If it has failed to start, whoever asks first hears why, and the next one starts it again.
    /// </summary>
    public Task<GameServer> StartServer()
    {
        var server = BeginServerStart();
        m_IsStartAskedFor = true;
        return server;
    }

    public void StopServer()
    {
        if (m_Server is not { } server)
        {
            return;
        }

        m_Server = null;
        Task.Run(async () =>
            {
                // If the server couldn't start, there is nothing to stop.
                await Task.WhenAny(server);
                if (server.IsCompletedSuccessfully)
                {
                    await (await server).DisposeAsync();
                }
            })
            .Wait();
    }

    public void Dispose()
    {
        StopServer();
        m_PortSign?.Dispose();
        m_Port = null;
        m_Lock?.Dispose();
        m_Lock = null;
    }

    private int TakePort()
    {
        while (true)
        {
            // Above these, systems choose ports for outgoing connections, which could take it before the server starts.
            var address = new IPEndPoint(IPAddress.Loopback, Random.Shared.Next(20000, 32768));
            try
            {
                using var listener = new TcpListener(address);
                listener.Start();
            }
            catch (SocketException error) when (error.SocketErrorCode is SocketError.AddressAlreadyInUse or SocketError.AccessDenied)
            {
                // Another program uses this port, or the system has reserved it.
                continue;
            }

            try
            {
                m_PortSign = new UdpClient(address);
            }
            catch (SocketException error) when (error.SocketErrorCode == SocketError.AddressAlreadyInUse)
            {
                // Another game has taken it.
                continue;
            }
            catch (SocketException)
            {
                // Where programs may not use UDP, there is no sign.
            }

            return address.Port;
        }
    }

    private Task<GameServer> BeginServerStart()
    {
        if (m_Server == null || m_Server.IsFaulted && m_IsStartAskedFor)
        {
            int port = Port;
            GameServer.IsForTesters = AsksWhoPlays;
            m_IsStartAskedFor = false;
            m_Server = Task.Run(() => GameServer.Start(ContentFolder.Path, Path.Combine(dataFolder, "server.db"), port, isDebug));
        }

        return m_Server;
    }

    // See GameOptions. The game asks again after each restart in the program.
    private async Task<bool> StartServerForPlayer()
    {
        var server = await StartServer();
        bool isNew = server != m_LastAnswer;
        m_LastAnswer = server;
        return isNew && server.IsRestored;
    }

    // Players type addresses with or without a slash at the end.
    private static string AddressOf(string server) =>
        Uri.TryCreate(server.TrimEnd('/') + "/", UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttp
            ? address.AbsoluteUri
            : throw new UriFormatException($"\"{server}\" isn't the address of a server. One looks like http://127.0.0.1:8200");
}
