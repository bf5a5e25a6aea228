using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Game;

/// <summary>
/// Replaces an analytics service. The data are written to a file in the data folder, as one JSON object per line. As with a real service,
/// callers don't wait for it, and don't learn of failures.
/// </summary>
internal sealed class AnalyticsFile(string name)
{
    private const long c_MaxBytes = 16 << 20;

    private static readonly JsonSerializerOptions s_JsonOptions = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
    };

    /// <summary>The player to whom the following lines belong.</summary>
    public string Account { get; set; } = "";

    public void Write(string type, string what, Dictionary<string, object?> properties, Dictionary<string, int>? player = null)
    {
        var line = new Dictionary<string, object?>
        {
            ["time"] = TimeUtility.GetClientEpochTimestamp(),
            ["account"] = Account,
            ["type"] = type,
            ["name"] = what,
            ["properties"] = properties,
        };
        if (player != null)
        {
            line["player"] = player;
        }

        try
        {
            string path = Path.Combine(DataFolder.Root, name);
            if (new FileInfo(path) is { Exists: true, Length: > c_MaxBytes })
            {
                File.Move(path, path + ".old", overwrite: true);
            }

            File.AppendAllText(path, JsonSerializer.Serialize(line, s_JsonOptions) + "\n");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Debug($"{name}: {error.Message}");
        }
    }
}
