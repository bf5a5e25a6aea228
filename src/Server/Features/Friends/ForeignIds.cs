namespace Vantry.Server;

/// <summary>
/// The ids of items and elves are only unique for one player. When a client visits somebody, the number of the owner is added to the ids there.
/// </summary>
internal static class ForeignIds
{
    /// <returns>A copy with the longer ids. The owner's things don't change.</returns>
    public static T AddPrefix<T>(T message, int owner)
        where T : class, IMessage<T>, IDeepCloneable<T>
    {
        var copy = message.Clone();
        Rename(copy, Prefix(owner));
        return copy;
    }

    /// <summary>The owner's own id for a thing.</summary>
    public static string RemovePrefix(string id, int owner)
    {
        Refused.Unless(
            id.StartsWith(Prefix(owner), StringComparison.Ordinal),
            Refusal.Mismatch,
            $"'{id}' doesn't belong to player {owner}."
        );
        return id[Prefix(owner).Length..];
    }

    private static string Prefix(int owner) => $"{owner}.";

    private static void Rename(IMessage message, string prefix)
    {
        foreach (var (name, field) in message.FieldsOf())
        {
            object? value = field.GetValue(message);
            if (value is IMessage or IEnumerable<IMessage>)
            {
                foreach (var inner in value as IEnumerable<IMessage> ?? [(IMessage)value])
                {
                    Rename(inner, prefix);
                }
            }
            else if (name.TrimEnd('s').EndsWith("Id", StringComparison.Ordinal))
            {
                if (value is IList<string> ids)
                {
                    for (int i = 0; i < ids.Count; i++)
                    {
                        ids[i] = prefix + ids[i];
                    }
                }
                else if (value is string and not "")
                {
                    field.SetValue(message, prefix + value);
                }
            }
        }
    }
}
