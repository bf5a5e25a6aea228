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
    // Operating systems use the ports above these for outgoing connections. Such a connection could take the server's port just before the server starts.
    private const int c_FirstPort = 20000;
    private const int c_LastPort = 32767;

    private readonly int m_Port = FreePort();
    private Task<GameServer>? m_Server;
    private FileStream? m_Lock;

    /// <summary>Whether the opening story and the guides are shown. Tools and most tests leave them out.</summary>
    public bool IsGuided { get; set; } = true;

    /// <summary>Whether the game asks who plays, and accepts any name.</summary>
    public bool AsksWhoPlays { get; set; }

    public string ServerUrl => $"http://127.0.0.1:{m_Port}/";

    /// <summary>Starts the game, and its own server if no other is given. Returns the loop that runs the game's frames.</summary>
    /// <param name="serverUrl">Another server to play on.</param>
    /// <param name="formerUrl">The address that this server had when the player began there.</param>
    public GameLoop Start(string? serverUrl = null, string? formerUrl = null)
    {
        serverUrl = serverUrl == null ? null : AddressOf(serverUrl);
        if (formerUrl != null)
        {
            formerUrl = AddressOf(formerUrl.Contains("://", StringComparison.Ordinal) ? formerUrl : "http://" + formerUrl);
        }

        DataFolder.UseFolder(dataFolder);
        // Two programs with one folder would overwrite each other's islands and settings.
        m_Lock ??= FileLock.Take(
            Path.Combine(dataFolder, "lock"),
            $"The game already runs with the data in {dataFolder}. Another player needs another folder: --data FOLDER"
        );
        if (serverUrl != null && formerUrl != null)
        {
            DeviceAccount.SetFormerServer(serverUrl, formerUrl);
        }

        if (!IsGuided)
        {
            DataFolder.Preferences.Set(GuideManager.ClosedKey, 1);
        }

        Log.ToFile(Path.Combine(dataFolder, "vantry.log"));
        if (new Uri(serverUrl ?? ServerUrl).IsLoopback)
        {
            // A proxy would look for the loopback address on its own computer.
            HttpClient.DefaultProxy = new WebProxy();
        }

        if (serverUrl == null)
        {
            StartServer();
        }

        return new GameLoop(() =>
            GameEntry.Start(new GameOptions(serverUrl ?? ServerUrl, isSilent, serverUrl == null ? StartServer : null, AsksWhoPlays))
        );
    }

    /// <summary>Starts the server, unless it runs or is starting already. If it has failed to start, it is started again.</summary>
    public Task<GameServer> StartServer()
    {
        if (m_Server is null or { IsFaulted: true })
        {
            GameServer.IsForTesters = AsksWhoPlays;
            m_Server = Task.Run(() => GameServer.Start(ContentFolder.Path, Path.Combine(dataFolder, "server.db"), m_Port, isDebug));
        }

        return m_Server;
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
        m_Lock?.Dispose();
        m_Lock = null;
    }

    // Players type addresses with or without a slash at the end.
    private static string AddressOf(string server) =>
        Uri.TryCreate(server.TrimEnd('/') + "/", UriKind.Absolute, out var address) && address.Scheme is "http" or "https"
            ? address.AbsoluteUri
            : throw new UriFormatException($"\"{server}\" isn't the address of a server. One looks like http://127.0.0.1:8200");

    private static int FreePort()
    {
        while (true)
        {
            int port = Random.Shared.Next(c_FirstPort, c_LastPort + 1);
            try
            {
                using var listener = new TcpListener(IPAddress.Loopback, port);
                listener.Start();
                return port;
            }
            catch (SocketException error) when (error.SocketErrorCode is SocketError.AddressAlreadyInUse or SocketError.AccessDenied)
            {
                // Another program uses this port, or the system has reserved it, so another one is tried.
            }
        }
    }
}
