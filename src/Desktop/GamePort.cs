using System.Net;
using System.Net.Sockets;

namespace Vantry;

/// <summary>The port of a game's own server. No other game takes it until this is disposed of, also while the server starts or is stopped.</summary>
internal sealed class GamePort : IDisposable
{
    // Operating systems use the ports above these for outgoing connections. Such a connection could take the server's port just before the server starts.
    private const int c_First = 20000;
    private const int c_Last = 32767;

    // The server binds the TCP port itself. Until then this game holds the UDP port of the same number, through which nothing is sent.
    private readonly Socket? m_Sign;

    private GamePort(int number, Socket? sign)
    {
        Number = number;
        m_Sign = sign;
    }

    public int Number { get; }

    public static GamePort Take()
    {
        while (true)
        {
            int number = Random.Shared.Next(c_First, c_Last + 1);
            if (TryHold(number, out var sign))
            {
                if (IsFree(number))
                {
                    return new GamePort(number, sign);
                }

                sign?.Dispose();
            }
        }
    }

    public void Dispose() => m_Sign?.Dispose();

    /// <summary>Returns false if another game holds this port.</summary>
    private static bool TryHold(int number, out Socket? sign)
    {
        sign = null;
        try
        {
            sign = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
            sign.Bind(new IPEndPoint(IPAddress.Loopback, number));
            return true;
        }
        catch (SocketException error)
        {
            sign?.Dispose();
            sign = null;
            // Where programs may not use UDP at all, the game must do without.
            return error.SocketErrorCode != SocketError.AddressAlreadyInUse;
        }
    }

    private static bool IsFree(int number)
    {
        try
        {
            using var listener = new TcpListener(IPAddress.Loopback, number);
            listener.Start();
            return true;
        }
        catch (SocketException error) when (error.SocketErrorCode is SocketError.AddressAlreadyInUse or SocketError.AccessDenied)
        {
            // Another program uses this port, or the system has reserved it.
            return false;
        }
    }
}
