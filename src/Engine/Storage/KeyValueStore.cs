using System.Globalization;
using System.Text.Json;

namespace Vantry.Engine;

/// <summary>
/// Stores values by name in one file. Each change is written to a new file, which then replaces the old one, so that a crash leaves one of
/// them intact. A file that can't be read is renamed, not overwritten.
/// </summary>
public sealed class KeyValueStore
{
    private static readonly JsonSerializerOptions s_JsonOptions = new()
    {
        WriteIndented = true,
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    private readonly string m_Path;
    private readonly SortedDictionary<string, string> m_Values = new(StringComparer.Ordinal);

    public KeyValueStore(string path)
    {
        m_Path = path;
        if (!File.Exists(path))
        {
            return;
        }

        try
        {
            string json = "";
            FileReplacer.TryForAMoment(path, () => json = File.ReadAllText(path));
            var values = JsonSerializer.Deserialize<Dictionary<string, string>>(json) ?? [];
            // A damaged file may have null values.
            m_Values = new SortedDictionary<string, string>(
                values.Where(static entry => entry.Value != null).ToDictionary(),
                StringComparer.Ordinal
            );
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{path} can't be read ({error.Message}); it is kept as {Path.GetFileName(path)}.broken, and defaults are used.");
            SafeFile.TryMove(path, path + ".broken");
        }
    }

    public bool Has(string key) => m_Values.ContainsKey(key);

    public string GetString(string key) => m_Values.GetValueOrDefault(key, "");

    public int GetInt(string key, int defaultValue = 0) =>
        int.TryParse(m_Values.GetValueOrDefault(key), CultureInfo.InvariantCulture, out int value) ? value : defaultValue;

    public float GetFloat(string key, float defaultValue = 0) =>
        float.TryParse(m_Values.GetValueOrDefault(key), CultureInfo.InvariantCulture, out float value) ? value : defaultValue;

    public bool GetBool(string key, bool defaultValue = false) =>
        bool.TryParse(m_Values.GetValueOrDefault(key), out bool value) ? value : defaultValue;

    /// <summary>Reads a value that is JSON itself; null if there is none, or a damaged one.</summary>
    public T? GetJson<T>(string key)
        where T : class
    {
        try
        {
            string json = GetString(key);
            return json == "" ? null : JsonSerializer.Deserialize<T>(json);
        }
        catch (JsonException error)
        {
            Log.Warning($"{key} in {m_Path} can't be read: {error.Message}");
            return null;
        }
    }

    public void Set(string key, string value)
    {
        if (!m_Values.TryGetValue(key, out string? old) || old != value)
        {
            m_Values[key] = value;
            Write();
        }
    }

    public void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public void Set(string key, float value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public void Set(string key, bool value) => Set(key, value ? "true" : "false");

    public void Remove(string key)
    {
        if (m_Values.Remove(key))
        {
            Write();
        }
    }

    private void Write() => SafeFile.Write(m_Path, JsonSerializer.SerializeToUtf8Bytes(m_Values, s_JsonOptions));
}
