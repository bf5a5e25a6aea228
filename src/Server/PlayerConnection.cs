using System.Buffers.Binary;
using System.Net.WebSockets;
using System.Threading.Channels;

namespace Vantry.Server;

/// <summary>
/// One player's connection. Requests are answered one after another; messages about what others do to the player are sent in between. Each message is a
/// frame, which begins with the number of its type.
/// </summary>
/// <param name="aborted">Cancelled when the player has closed the connection.</param>
internal sealed class PlayerConnection(People people, int userId, CancellationToken aborted)
{
    private const int c_TypeBytes = 4;
    private const int c_MaxFrameBytes = 1 << 20;
    private static readonly TimeSpan s_FinalSendTimeout = TimeSpan.FromSeconds(5);
    private static readonly TimeSpan s_DismissalDelay = TimeSpan.FromSeconds(1);

    // What is to be sent, in this order. A frame is null if there is nothing to send after all.
    private readonly Channel<Task<byte[]?>> m_Outbox = Channel.CreateUnbounded<Task<byte[]?>>();

    // Not disposed of, because a newer connection or the server's end may still cancel it afterwards.
    private readonly CancellationTokenSource m_End = CancellationTokenSource.CreateLinkedTokenSource(aborted);
    private volatile bool m_IsDismissed;

    /// <summary>The connection ends after this time without a message. Clients send a heartbeat every six seconds.</summary>
    public static TimeSpan IdleTimeout { get; set; } = TimeSpan.FromMinutes(1);

    /// <param name="abort">Ends the connection at once, without sending what is left.</param>
    public async Task Run(WebSocket socket, Action abort)
    {
        var sending = Send(socket, m_End.Token);
        try
        {
            await Listen(socket, m_End.Token);
        }
        finally
        {
            m_Outbox.Writer.Complete();
            if (await Task.WhenAny(sending, Task.Delay(s_FinalSendTimeout, CancellationToken.None)) != sending)
            {
                // A client that doesn't read what is sent can't keep the connection open.
                abort();
            }
        }
    }

    public void End()
    {
        // After a dismissal it ends by itself in a moment, when the player has been told the reason.
        if (!m_IsDismissed)
        {
            m_End.Cancel();
        }
    }

    /// <summary>Tells the player the reason, and ends the connection a moment later. Requests that still arrive aren't answered.</summary>
    public void Dismiss(int reason)
    {
        if (!m_IsDismissed)
        {
            m_IsDismissed = true;
            Push(new User.S_USER_REMIND { MessageCode = reason }, Task.CompletedTask);
            m_End.CancelAfter(s_DismissalDelay);
        }
    }

    /// <summary>Sends a message after all earlier ones, as soon as the changes it tells of are on disk. If saving fails, it isn't sent.</summary>
    public void Push(IMessage push, Task kept)
    {
        byte[] frame = Pack(MessageTypes.PushIdOf(push.GetType()), push);
        m_Outbox.Writer.TryWrite(kept.ContinueWith(done => done.IsCompletedSuccessfully ? frame : null, TaskScheduler.Default));
    }

    private async Task Send(WebSocket socket, CancellationToken end)
    {
        await foreach (var next in m_Outbox.Reader.ReadAllAsync(end))
        {
            if (await next is { } frame)
            {
                await socket.SendAsync(frame, WebSocketMessageType.Binary, endOfMessage: true, end);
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
            silence.CancelAfter(IdleTimeout);
            var part = await socket.ReceiveAsync(buffer, silence.Token);
            if (part.MessageType != WebSocketMessageType.Binary || frame.Length + part.Count > c_MaxFrameBytes)
            {
                break;
            }

            frame.Write(buffer, 0, part.Count);
            if (part.EndOfMessage)
            {
                if (frame.Length < c_TypeBytes)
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
        bool isQuery = Feature.Queries.Contains(id);
        people.Answer(
            userId,
            player =>
            {
                if (MinorProtection.IsOn)
                {
                    var status = MinorProtection.StatusOf(player);
                    if (!status.MayPlay())
                    {
                        Dismiss(status.messageCode);
                    }
                }

                Refused.Unless(!Penalties.IsActive(player, Penalties.Banned) || isQuery, Refusal.Condition, "The account is banned.");
                return Pack(id, Feature.Answer(player, id, frame[c_TypeBytes..]));
            },
            reply => m_Outbox.Writer.TryWrite(Outcome(id, reply)),
            isQuery
        );
    }

    private async Task<byte[]?> Outcome(int id, Task<byte[]> reply)
    {
        try
        {
            return await reply;
        }
        catch (Exception error)
        {
            ServerLog.Write($"Player {userId}, {MessageTypes.RequestOf(id)?.Name ?? "an unknown request"}", error);
            int code = (error as Refused)?.Code ?? (PlayerDatabase.IsDiskError(error) ? Refusal.NotWritten : Refusal.Mismatch);
            return Pack(ProtoDef.MESSAGE_ERROR_CODE, new Base.S_ERROR { Code = code, Msg = error is Refused ? error.Message : "" });
        }
    }

    private static byte[] Pack(int id, IMessage message)
    {
        byte[] frame = new byte[c_TypeBytes + message.CalculateSize()];
        BinaryPrimitives.WriteInt32BigEndian(frame, id);
        message.WriteTo(frame.AsSpan(c_TypeBytes));
        return frame;
    }
}
