using System.Collections;
using Google.Protobuf.Reflection;

namespace Vantry.Server;

/// <summary>
/// Everybody numbers their things from 1 on. A visitor, who hears of the own ones meanwhile, knows those of others by the number of their owner too.
/// </summary>
internal static class Foreign
{
    /// <returns>A copy: the owner's things keep their names.</returns>
    public static T Name<T>(T message, int owner) where T : class, IMessage<T>, IDeepCloneable<T>
    {
        var copy = message.Clone();
        Rename(copy, Prefix(owner));
        return copy;
    }

    /// <summary>What the owner calls it.</summary>
    public static string NameAtHome(string id, int owner)
    {
        Refused.Unless(id.StartsWith(Prefix(owner), StringComparison.Ordinal), Refused.Mismatch, $"{id} isn't there.");
        return id[Prefix(owner).Length..];
    }

    private static string Prefix(int owner) => $"{owner}.";

    private static void Rename(IMessage message, string prefix)
    {
        foreach (var field in message.Descriptor.Fields.InFieldNumberOrder())
        {
            object? value = field.IsMap ? null : field.Accessor.GetValue(message);
            if (field.FieldType == FieldType.Message)
            {
                foreach (var inner in (value as IEnumerable ?? new[] { value }).OfType<IMessage>())
                {
                    Rename(inner, prefix);
                }
            }
            else if (field.FieldType == FieldType.String && field.Name.TrimEnd('s').EndsWith("Id", StringComparison.Ordinal))
            {
                if (value is IList ids)
                {
                    for (int i = 0; i < ids.Count; i++)
                    {
                        ids[i] = prefix + ids[i];
                    }
                }
                else if (value is string and not "")
                {
                    field.Accessor.SetValue(message, prefix + value);
                }
            }
        }
    }
}
