using System.Numerics;
using System.Text.Json;

namespace Vantry.Config;

/// <summary>
/// Reads the members of one JSON object, and checks their types. Files have them in the order of the columns, so usually one comparison finds a member;
/// any other order works too.
/// </summary>
public ref struct RecordReader(Utf8JsonReader atObject)
{
    private readonly Utf8JsonReader m_Start = atObject;
    private Utf8JsonReader m_Json = atObject;

    // The next member in the file's order. The reader returns there after it has searched the whole object for a member.
    private Utf8JsonReader m_Next;
    private bool m_IsOutOfOrder;
    private ReadOnlySpan<byte> m_Key;

    internal readonly Utf8JsonReader Position => m_Json;

    /// <summary>The member that was read last.</summary>
    internal readonly string Column => System.Text.Encoding.UTF8.GetString(m_Key);

    public readonly void Begin()
    {
        if (m_Json.TokenType != JsonTokenType.StartObject)
        {
            throw new ConfigException($"an object is needed, not {Kind(m_Json.TokenType)}.");
        }
    }

    /// <summary>Skips the members that weren't read.</summary>
    public void End()
    {
        ReturnToOrder();
        while (m_Json.Read() && m_Json.TokenType != JsonTokenType.EndObject)
        {
            m_Json.Skip();
        }

        m_Key = default;
    }

    public int Int(ReadOnlySpan<byte> key)
    {
        Require(key, JsonTokenType.Number);
        return Number();
    }

    public int? OptionalInt(ReadOnlySpan<byte> key) => TryFind(key, JsonTokenType.Number) ? Number() : null;

    public float Float(ReadOnlySpan<byte> key)
    {
        Require(key, JsonTokenType.Number);
        return (float)m_Json.GetDouble();
    }

    public bool Bool(ReadOnlySpan<byte> key)
    {
        if (!Find(key) || m_Json.TokenType is not (JsonTokenType.True or JsonTokenType.False))
        {
            throw CreateError("true or false");
        }

        return m_Json.GetBoolean();
    }

    public string String(ReadOnlySpan<byte> key)
    {
        Require(key, JsonTokenType.String);
        return Text();
    }

    public string? OptionalString(ReadOnlySpan<byte> key) => TryFind(key, JsonTokenType.String) ? Text() : null;

    public T Record<T>(ReadOnlySpan<byte> key)
        where T : IRecord<T>
    {
        Require(key, JsonTokenType.StartObject);
        return Record<T>();
    }

    public T? OptionalRecord<T>(ReadOnlySpan<byte> key)
        where T : class, IRecord<T> => TryFind(key, JsonTokenType.StartObject) ? Record<T>() : null;

    public Vector2 Vector2(ReadOnlySpan<byte> key)
    {
        Require(key, JsonTokenType.StartObject);
        return Vector2();
    }

    public Vector2? OptionalVector2(ReadOnlySpan<byte> key) => TryFind(key, JsonTokenType.StartObject) ? Vector2() : null;

    public Vector3 Vector3(ReadOnlySpan<byte> key)
    {
        Require(key, JsonTokenType.StartObject);
        var inner = new RecordReader(m_Json);
        var vector = new Vector3(inner.Float("x"u8), inner.Float("y"u8), inner.Float("z"u8));
        inner.End();
        m_Json = inner.m_Json;
        return vector;
    }

    public List<int> Ints(ReadOnlySpan<byte> key) => List(key, JsonTokenType.Number, static (ref RecordReader json) => json.Number());

    public List<float> Floats(ReadOnlySpan<byte> key) =>
        List(key, JsonTokenType.Number, static (ref RecordReader json) => (float)json.m_Json.GetDouble());

    public List<string> Strings(ReadOnlySpan<byte> key) => List(key, JsonTokenType.String, static (ref RecordReader json) => json.Text());

    public List<Vector2> Vectors(ReadOnlySpan<byte> key) =>
        List(key, JsonTokenType.StartObject, static (ref RecordReader json) => json.Vector2());

    public List<T> Records<T>(ReadOnlySpan<byte> key)
        where T : IRecord<T> => List(key, JsonTokenType.StartObject, static (ref RecordReader json) => json.Record<T>());

    public List<T> Enums<T>(ReadOnlySpan<byte> key)
        where T : struct, Enum =>
        List(
            key,
            JsonTokenType.Number,
            static (ref RecordReader json) =>
            {
                int value = json.Number();
                return System.Runtime.CompilerServices.Unsafe.As<int, T>(ref value);
            }
        );

    public List<List<string>> StringLists(ReadOnlySpan<byte> key) =>
        List(
            key,
            JsonTokenType.StartArray,
            static (ref RecordReader json) => json.Elements(JsonTokenType.String, static (ref RecordReader element) => element.Text())
        );

    public List<List<T>> RecordLists<T>(ReadOnlySpan<byte> key)
        where T : IRecord<T> =>
        List(
            key,
            JsonTokenType.StartArray,
            static (ref RecordReader json) =>
                json.Elements(JsonTokenType.StartObject, static (ref RecordReader element) => element.Record<T>())
        );

    private delegate T Reader<T>(ref RecordReader json);

    private List<T> List<T>(ReadOnlySpan<byte> key, JsonTokenType kind, Reader<T> read)
    {
        Require(key, JsonTokenType.StartArray);
        return Elements(kind, read);
    }

    private List<T> Elements<T>(JsonTokenType kind, Reader<T> read)
    {
        List<T> list = [];
        while (m_Json.Read() && m_Json.TokenType != JsonTokenType.EndArray)
        {
            if (m_Json.TokenType != kind)
            {
                throw new ConfigException($"element {list.Count + 1} must be {Kind(kind)}, not {Kind(m_Json.TokenType)}.");
            }

            list.Add(read(ref this));
        }

        return list;
    }

    private T Record<T>()
        where T : IRecord<T>
    {
        var inner = new RecordReader(m_Json);
        var record = T.Deserialize(ref inner);
        m_Json = inner.m_Json;
        return record;
    }

    private Vector2 Vector2()
    {
        var inner = new RecordReader(m_Json);
        var vector = new Vector2(inner.Float("x"u8), inner.Float("y"u8));
        inner.End();
        m_Json = inner.m_Json;
        return vector;
    }

    private readonly string Text()
    {
        try
        {
            return m_Json.GetString()!;
        }
        catch (InvalidOperationException)
        {
            throw new ConfigException("the text isn't valid UTF-8.");
        }
    }

    // Fractions are cut off.
    private readonly int Number() => m_Json.TryGetInt32(out int value) ? value : (int)m_Json.GetDouble();

    private void Require(ReadOnlySpan<byte> key, JsonTokenType kind)
    {
        if (!Find(key) || m_Json.TokenType != kind)
        {
            throw CreateError(Kind(kind));
        }
    }

    private bool TryFind(ReadOnlySpan<byte> key, JsonTokenType kind)
    {
        if (!Find(key) || m_Json.TokenType == JsonTokenType.Null)
        {
            return false;
        }

        return m_Json.TokenType == kind ? true : throw CreateError(Kind(kind));
    }

    private bool Find(ReadOnlySpan<byte> key)
    {
        ReturnToOrder();
        m_Key = key;
        m_Next = m_Json;
        if (m_Json.Read() && m_Json.TokenType == JsonTokenType.PropertyName && m_Json.ValueTextEquals(key))
        {
            return m_Json.Read();
        }

        m_IsOutOfOrder = true;
        m_Json = m_Start;
        while (m_Json.Read() && m_Json.TokenType == JsonTokenType.PropertyName)
        {
            bool isFound = m_Json.ValueTextEquals(key);
            m_Json.Read();
            if (isFound)
            {
                return true;
            }

            m_Json.Skip();
        }

        return false;
    }

    private void ReturnToOrder()
    {
        if (m_IsOutOfOrder)
        {
            m_Json = m_Next;
            m_IsOutOfOrder = false;
        }
    }

    private readonly ConfigException CreateError(string expected) =>
        new(
            m_Json.TokenType is JsonTokenType.EndObject or JsonTokenType.None
                ? $"it is missing; {expected} is needed."
                : $"{expected} is needed, not {Kind(m_Json.TokenType)}.",
            column: Column
        );

    private static string Kind(JsonTokenType type) =>
        type switch
        {
            JsonTokenType.Number => "a number",
            JsonTokenType.String => "a text",
            JsonTokenType.StartObject => "an object",
            JsonTokenType.StartArray => "a list",
            JsonTokenType.Null => "null",
            _ => "true or false",
        };
}
