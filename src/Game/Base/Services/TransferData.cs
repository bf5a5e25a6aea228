namespace Vantry.Game;

/// <summary>Named values that are passed on together, for instance with a request.</summary>
public sealed class TransferData
{
    private readonly Dictionary<string, object?> m_PutValues = [];

    public IReadOnlyDictionary<string, object?> PutValues => m_PutValues;

    public void SetValue<T>(string key, T value) => m_PutValues[key] = value;

    /// <summary>The default if there is no such value. A value of another type causes an exception.</summary>
    public T? GetValue<T>(string key) => m_PutValues.TryGetValue(key, out object? value) ? (T?)value : default;

    public object? GetValue(string key) => m_PutValues.GetValueOrDefault(key);

    public bool HasValue(string key) => m_PutValues.ContainsKey(key);
}
