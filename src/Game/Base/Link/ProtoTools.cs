using System.Buffers.Binary;
using Google.Protobuf;

namespace Vantry.Game;

public static class ProtoTools
{
    public static byte[] Serialize(IMessage message) => message.ToByteArray();

    public static T DeSerialize<T>(ReadOnlyMemory<byte> packet)
        where T : IMessage<T>, new()
    {
        var message = new T();
        message.MergeFrom(packet.Span);
        return message;
    }

    public static byte[] IntToBytes(int value)
    {
        byte[] bytes = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, value);
        return bytes;
    }

    public static int bytesToInt(ReadOnlySpan<byte> src, int offset) => BinaryPrimitives.ReadInt32BigEndian(src[offset..]);
}

/// <summary>An answer of the server's HTTP calls.</summary>
public sealed class HttpResult<T>
{
    public int code { get; set; }
    public string? msg { get; set; }
    public T? data { get; set; }
}

public sealed class HttpResult_user_censorText
{
    public bool result { get; set; }
}
