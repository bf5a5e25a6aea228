using System.Buffers.Binary;
using System.Net.WebSockets;

namespace Vantry.Server;

/// <summary>One player's connection: requests are answered one after another, and what changed is on disk before the answer leaves.</summary>
internal sealed class PlayerConnection(Store store, int userId, WebSocket socket)
{
    private const int c_Error = ProtoDef.MESSAGE_ERROR_CODE, c_Largest = 1 << 16;
    private readonly Lock m_Lock = new();
    private Player m_Player = new(userId, store.Read(userId));
    private bool m_IsOver;

    public async Task Run(CancellationToken end)
    {
        var frame = new MemoryStream();
        byte[] buffer = new byte[1 << 14];
        while (!end.IsCancellationRequested)
        {
            var part = await socket.ReceiveAsync(buffer, end);
            if (part.MessageType != WebSocketMessageType.Binary || frame.Length + part.Count > c_Largest)
            {
                break;
            }
            frame.Write(buffer, 0, part.Count);
            if (part.EndOfMessage)
            {
                if (frame.Length < 4)
                {
                    break;
                }
                foreach (byte[] answer in Answer(frame.ToArray()))
                {
                    await socket.SendAsync(answer, WebSocketMessageType.Binary, true, end);
                }
                frame.SetLength(0);
            }
        }
    }

    /// <summary>Changes the player from outside, between two requests. False when the connection is over.</summary>
    public bool TryChange(Action<Player> change)
    {
        lock (m_Lock)
        {
            if (m_IsOver)
            {
                return false;
            }
            try
            {
                change(m_Player);
                store.Write(userId, m_Player.Data);
                return true;
            }
            catch
            {
                m_Player = new Player(userId, store.Read(userId));
                throw;
            }
        }
    }

    /// <summary>From now on others may write.</summary>
    public void End()
    {
        lock (m_Lock)
        {
            m_IsOver = true;
        }
    }

    private List<byte[]> Answer(byte[] frame)
    {
        lock (m_Lock)
        {
            return AnswerAlone(frame);
        }
    }

    private List<byte[]> AnswerAlone(byte[] frame)
    {
        int id = BinaryPrimitives.ReadInt32BigEndian(frame);
        try
        {
            bool hasChanged = Feature.HappenDue(m_Player);
            var reply = Feature.Answer(m_Player, id, frame[4..]);
            if (hasChanged || id != ProtoDef.USER_HEARTBEAT)
            {
                Write(id);
            }
            List<byte[]> answers = [.. m_Player.News.Select(Frame), Frame(id, reply), .. m_Player.Pushes.Select(Frame)];
            m_Player.News.Clear();
            m_Player.Pushes.Clear();
            return answers;
        }
        catch (Exception error)
        {
            // Whatever the request had begun is forgotten.
            m_Player = new Player(userId, store.Read(userId));
            ServerLog.Write($"Player {userId}, {id}: {(error is Refused || Store.IsOfDisk(error) ? error.Message : error)}");
            int code = (error as Refused)?.Code ?? (Store.IsOfDisk(error) ? Refused.NotWritten : Refused.Mismatch);
            return [Frame(c_Error, new Base.S_ERROR { Code = code, Msg = error is Refused ? error.Message : "" })];
        }
    }

    private void Write(int id)
    {
        try
        {
            store.Write(userId, m_Player.Data);
        }
        catch (Exception error) when (Store.IsOfDisk(error) && IsQuestion(id))
        {
            // What time has brought comes again, and the player can look around. Only what the player does must be kept, or refused.
            ServerLog.Write($"Player {userId}, {id}: {error.Message}");
        }
    }

    private static bool IsQuestion(int id) => id == ProtoDef.USER_HEARTBEAT
        || MessageTypes.RequestOf(id)?.Name is { } name && name.TrimEnd('2').EndsWith("_INFO", StringComparison.Ordinal)
            && !name.StartsWith("C_ADD_", StringComparison.Ordinal);

    private static byte[] Frame(IMessage push) => Frame(MessageTypes.PushIdOf(push.GetType()), push);

    private static byte[] Frame(int id, IMessage message)
    {
        byte[] frame = new byte[4 + message.CalculateSize()];
        BinaryPrimitives.WriteInt32BigEndian(frame, id);
        message.WriteTo(frame.AsSpan(4));
        return frame;
    }
}
