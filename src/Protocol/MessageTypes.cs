using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Vantry.Protocol;

/// <summary>Which messages travel under an id, for those that handle any message: the game server and the tools.</summary>
public static partial class MessageTypes
{
    private static readonly Lazy<Dictionary<Type, int>> s_ByType = new(ReadIds);

    public static IEnumerable<int> Ids => s_ById.Keys;

    /// <summary>What the client sends under the id, or none.</summary>
    public static Type? RequestOf(int id) => s_ById.GetValueOrDefault(id).Request;

    /// <summary>What the server sends under the id, or none.</summary>
    public static Type? ReplyOf(int id) => s_ById.GetValueOrDefault(id).Reply;

    /// <summary>The id under which a message travels; 0 for records that only stand in others.</summary>
    public static int IdOf(Type message) => s_ByType.Value.GetValueOrDefault(message);

    public static int IdOf<T>() where T : IMessage<T> => IdOf(typeof(T));

    /// <summary>A readable form for logs and tools, whatever the message.</summary>
    public static IMessage Parse(Type message, byte[] body)
    {
        var descriptor = (MessageDescriptor)message.GetProperty("Descriptor")!.GetValue(null)!;
        return descriptor.Parser.ParseFrom(body);
    }

    private static Dictionary<Type, int> ReadIds()
    {
        Dictionary<Type, int> ids = [];
        foreach (var (id, (request, reply)) in s_ById)
        {
            // A few pushes reuse a reply of another exchange; the exchange itself, which comes first, is meant.
            if (request != null)
            {
                ids.TryAdd(request, id);
            }
            if (reply != null)
            {
                ids.TryAdd(reply, id);
            }
        }
        return ids;
    }
}
