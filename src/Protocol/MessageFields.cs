using System.Collections.Concurrent;
using System.Reflection;
using Google.Protobuf;

namespace Vantry.Protocol;

/// <summary>
/// The fields of any message by their names. Descriptors know them too, but the first that is asked loads all messages of its file, with everything that
/// could be done to them.
/// </summary>
public static class MessageFields
{
    private static readonly ConcurrentDictionary<Type, (string Name, PropertyInfo Property)[]> s_Fields = [];

    public static (string Name, PropertyInfo Property)[] FieldsOf(this IMessage message) =>
        s_Fields.GetOrAdd(
            message.GetType(),
            static type =>
                [
                    .. type.GetProperties(BindingFlags.Public | BindingFlags.Instance)
                        .Select(static field => (char.ToLowerInvariant(field.Name[0]) + field.Name[1..], field)),
                ]
        );

    public static PropertyInfo? FieldOf(this IMessage message, string name) =>
        Array.Find(FieldsOf(message), field => field.Name == name).Property;
}
