using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Text;

namespace Vantry.Config;

/// <summary>An object that is read from one JSON object.</summary>
public interface IRecord<TSelf>
    where TSelf : IRecord<TSelf>
{
    static abstract TSelf Deserialize(ref RecordReader json);
}

/// <summary>The base class of rows and of the records inside them. They don't change after loading.</summary>
public abstract class BeanBase
{
    public abstract int GetTypeId();

    /// <summary>Sets the references to rows of other tables. If there is no row with an id, the reference is null.</summary>
    public virtual void ResolveRef(Tables tables) { }

    /// <summary>A text such as "{ ID:1001,Num:3,}", for debugging.</summary>
    public override string ToString()
    {
        var text = new StringBuilder("{ ");
        foreach (var column in Schema.Row(GetType().Name).Columns)
        {
            text.Append(char.IsLower(column.Key[0]) ? column.Key : column.Field).Append(':');
            Append(text, GetType().GetField(column.Field)!.GetValue(this));
            text.Append(',');
        }

        return text.Append('}').ToString();
    }

    private static void Append(StringBuilder text, object? value)
    {
        if (value is IEnumerable list and not string)
        {
            text.Append('[');
            int start = text.Length;
            foreach (object? element in list)
            {
                if (text.Length > start)
                {
                    text.Append(',');
                }

                Append(text, element);
            }

            text.Append(']');
            return;
        }

        text.Append(
            value switch
            {
                Vector2 vector => string.Create(CultureInfo.InvariantCulture, $"({vector.X:F2}, {vector.Y:F2})"),
                Vector3 vector => string.Create(CultureInfo.InvariantCulture, $"({vector.X:F2}, {vector.Y:F2}, {vector.Z:F2})"),
                _ => Convert.ToString(value, CultureInfo.InvariantCulture),
            }
        );
    }
}
