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
    private Utf8JsonReader m_Next;
    private bool m_IsAside;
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
        ComeBack();
        while (m_Json.Read() && m_Json.TokenType != JsonTokenType.EndObject)
        {
            m_Json.Skip();
        }

        m_Key = default;
    }

    public int Int(ReadOnlySpan<byte> key)
    {
        Need(key, JsonTokenType.Number);
        return Number();
    }

    public int? OptionalInt(ReadOnlySpan<byte> key) => Has(key, JsonTokenType.Number) ? Number() : null;

    public float Float(ReadOnlySpan<byte> key)
    {
        Need(key, JsonTokenType.Number);
        return (float)m_Json.GetDouble();
    }

    public bool Bool(ReadOnlySpan<byte> key)
    {
        if (!Find(key) || m_Json.TokenType is not (JsonTokenType.True or JsonTokenType.False))
        {
            throw Wrong("true or false");
        }

        return m_Json.GetBoolean();
    }

    public string String(ReadOnlySpan<byte> key)
    {
        Need(key, JsonTokenType.String);
        return Text();
    }

    public string? OptionalString(ReadOnlySpan<byte> key) => Has(key, JsonTokenType.String) ? Text() : null;

    public T Record<T>(ReadOnlySpan<byte> key)
        where T : IRecord<T>
    {
        Need(key, JsonTokenType.StartObject);
        return Record<T>();
    }

    public T? OptionalRecord<T>(ReadOnlySpan<byte> key)
        where T : class, IRecord<T> => Has(key, JsonTokenType.StartObject) ? Record<T>() : null;

    public Vector2 Vector2(ReadOnlySpan<byte> key)
    {
        Need(key, JsonTokenType.StartObject);
        return Vector2();
    }

    public Vector2? OptionalVector2(ReadOnlySpan<byte> key) => Has(key, JsonTokenType.StartObject) ? Vector2() : null;

    public Vector3 Vector3(ReadOnlySpan<byte> key)
    {
        Need(key, JsonTokenType.StartObject);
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
            static (ref RecordReader json) => json.Elements(JsonTokenType.String, static (ref RecordReader each) => each.Text())
        );

    public List<List<T>> RecordLists<T>(ReadOnlySpan<byte> key)
        where T : IRecord<T> =>
        List(
            key,
            JsonTokenType.StartArray,
            static (ref RecordReader json) => json.Elements(JsonTokenType.StartObject, static (ref RecordReader each) => each.Record<T>())
        );

    private delegate T Reader<T>(ref RecordReader json);

    private List<T> List<T>(ReadOnlySpan<byte> key, JsonTokenType kind, Reader<T> read)
    {
        Need(key, JsonTokenType.StartArray);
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

    private void Need(ReadOnlySpan<byte> key, JsonTokenType kind)
    {
        if (!Find(key) || m_Json.TokenType != kind)
        {
            throw Wrong(Kind(kind));
        }
    }

    private bool Has(ReadOnlySpan<byte> key, JsonTokenType kind)
    {
        if (!Find(key) || m_Json.TokenType == JsonTokenType.Null)
        {
            return false;
        }

        return m_Json.TokenType == kind ? true : throw Wrong(Kind(kind));
    }

    private bool Find(ReadOnlySpan<byte> key)
    {
        ComeBack();
        m_Key = key;
        m_Next = m_Json;
        if (m_Json.Read() && m_Json.TokenType == JsonTokenType.PropertyName && m_Json.ValueTextEquals(key))
        {
            return m_Json.Read();
        }

        m_IsAside = true;
        m_Json = m_Start;
        while (m_Json.Read() && m_Json.TokenType == JsonTokenType.PropertyName)
        {
            bool isIt = m_Json.ValueTextEquals(key);
            m_Json.Read();
            if (isIt)
            {
                return true;
            }

            m_Json.Skip();
        }

        return false;
    }

    private void ComeBack()
    {
        if (m_IsAside)
        {
            m_Json = m_Next;
            m_IsAside = false;
        }
    }

    private readonly ConfigException Wrong(string wanted) =>
        new(
            m_Json.TokenType is JsonTokenType.EndObject or JsonTokenType.None
                ? $"it is missing; {wanted} is needed."
                : $"{wanted} is needed, not {Kind(m_Json.TokenType)}.",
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
