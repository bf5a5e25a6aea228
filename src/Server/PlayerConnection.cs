using System.Buffers.Binary;
using System.Net.WebSockets;
using System.Threading.Channels;

namespace Vantry.Server;

/// <summary>One player's connection: requests are answered one after another, and what others do to the player arrives in between.</summary>
/// <param name="aborted">The player has gone.</param>
internal sealed class PlayerConnection(People people, int userId, CancellationToken aborted)
{
    private const int c_Error = ProtoDef.MESSAGE_ERROR_CODE, c_Largest = 1 << 16, c_MostWaiting = 1000;
    private static readonly TimeSpan s_LastWords = TimeSpan.FromSeconds(5), s_Farewell = TimeSpan.FromSeconds(1);
    private readonly Channel<Task<byte[]?>> m_Leaving = Channel.CreateUnbounded<Task<byte[]?>>();

    // Not disposed: a newer connection, or the server's end, may cancel it a moment after it is over.
    private readonly CancellationTokenSource m_End = CancellationTokenSource.CreateLinkedTokenSource(aborted);
    private volatile bool m_IsDismissed;

    /// <summary>Players give a sign of life every six seconds. Whoever hangs isn't there any more.</summary>
    public static TimeSpan LongestSilence { get; set; } = TimeSpan.FromMinutes(1);

    public async Task Run(WebSocket socket)
    {
        people.Join(userId, this);
        var sending = Send(socket, m_End.Token);
        try
        {
            await Listen(socket, m_End.Token);
        }
        finally
        {
            people.Leave(userId, this);
            m_Leaving.Writer.Complete();
            // Whoever doesn't listen can't keep the connection.
            await Task.WhenAny(sending, Task.Delay(s_LastWords, CancellationToken.None));
        }
    }

    public void End() => m_End.Cancel();

    /// <summary>Ends as soon as the player could hear why. What still comes from there isn't answered.</summary>
    public void Dismiss(int reason)
    {
        if (!m_IsDismissed)
        {
            m_IsDismissed = true;
            Push(new User.S_USER_REMIND { MessageCode = reason }, Task.CompletedTask);
            m_End.CancelAfter(s_Farewell);
        }
    }

    /// <summary>Leaves after everything that was said before, once what it tells of is on disk. If that fails, there is nothing to tell.</summary>
    public void Push(IMessage push, Task kept)
    {
        byte[] frame = Pack(MessageTypes.PushIdOf(push.GetType()), push);
        m_Leaving.Writer.TryWrite(kept.ContinueWith(done => done.IsCompletedSuccessfully ? frame : null, TaskScheduler.Default));
    }

    private async Task Send(WebSocket socket, CancellationToken end)
    {
        await foreach (var leaving in m_Leaving.Reader.ReadAllAsync(end))
        {
            if (await leaving is { } frame)
            {
                await socket.SendAsync(frame, WebSocketMessageType.Binary, true, end);
            }
        }
    }

    private async Task Listen(WebSocket socket, CancellationToken end)
    {
        var frame = new MemoryStream();
        byte[] buffer = new byte[1 << 14];
        using var silence = CancellationTokenSource.CreateLinkedTokenSource(end);
        while (!end.IsCancellationRequested)
        {
            silence.CancelAfter(LongestSilence);
            var part = await socket.ReceiveAsync(buffer, silence.Token);
            if (part.MessageType != WebSocketMessageType.Binary || frame.Length + part.Count > c_Largest)
            {
                break;
            }
            frame.Write(buffer, 0, part.Count);
            if (part.EndOfMessage)
            {
                // Who asks and never listens would fill the memory.
                if (frame.Length < 4 || m_Leaving.Reader.Count > c_MostWaiting)
                {
                    break;
                }
                Answer(frame.ToArray());
                frame.SetLength(0);
            }
        }
    }

    private void Answer(byte[] frame)
    {
        if (m_IsDismissed)
        {
            return;
        }
        int id = BinaryPrimitives.ReadInt32BigEndian(frame);
        var answer = Feature.Prepare(people, id, frame[4..]);
        people.Act(userId, player =>
        {
            if (Minors.IsOn && Minors.StatusOf(player) is var status && !status.MayPlay())
            {
                Dismiss(status.messageCode);
            }
            Refused.Unless(!Penalties.Is(player, Penalties.Banned) || IsQuestion(id), Refused.Condition, "The account is banned.");
            Feature.HappenDue(player);
            return Pack(id, answer(player));
        }, reply => m_Leaving.Writer.TryWrite(Outcome(id, reply)), IsQuestion(id));
    }

    private async Task<byte[]?> Outcome(int id, Task<byte[]> reply)
    {
        try
        {
            return await reply;
        }
        catch (Exception error)
        {
            ServerLog.Write($"Player {userId}, {id}: {(error is Refused || Store.IsOfDisk(error) ? error.Message : error)}");
            int code = (error as Refused)?.Code ?? (Store.IsOfDisk(error) ? Refused.NotWritten : Refused.Mismatch);
            return Pack(c_Error, new Base.S_ERROR { Code = code, Msg = error is Refused ? error.Message : "" });
        }
    }

    /// <summary>Whether it only asks how things are.</summary>
    public static bool IsQuestion(int id) => id == ProtoDef.USER_HEARTBEAT
        || MessageTypes.RequestOf(id)?.Name is { } name && name.TrimEnd('2').EndsWith("_INFO", StringComparison.Ordinal)
            && !name.StartsWith("C_ADD_", StringComparison.Ordinal);

    private static byte[] Pack(int id, IMessage message)
    {
        byte[] frame = new byte[4 + message.CalculateSize()];
        BinaryPrimitives.WriteInt32BigEndian(frame, id);
        message.WriteTo(frame.AsSpan(4));
        return frame;
    }
}
