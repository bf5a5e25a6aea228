using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vantry.Game;

/// <summary>
/// Stands in for an analytics service, which there is none of: what would be sent to it is written to a file in the data folder, one JSON
/// object a line. As with the service, nobody waits for it and nobody learns that it failed.
/// </summary>
internal sealed class AnalyticsFile(string name)
{
    private const long c_Most = 16 << 20;

    private static readonly JsonSerializerOptions s_Line = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals
    };

    /// <summary>Whom the following lines are about.</summary>
    public string Account { get; set; } = "";

    public void Write(string type, string what, Dictionary<string, object?> properties, Dictionary<string, int>? player = null)
    {
        var line = new Dictionary<string, object?>
        {
            ["time"] = TimeUtility.GetClientEpochTimestamp(), ["account"] = Account, ["type"] = type, ["name"] = what, ["properties"] = properties
        };
        if (player != null)
        {
            line["player"] = player;
        }
        try
        {
            string path = Path.Combine(DataFolder.Root, name);
            if (new FileInfo(path) is { Exists: true, Length: > c_Most })
            {
                File.Move(path, path + ".old", true);
            }
            File.AppendAllText(path, JsonSerializer.Serialize(line, s_Line) + "\n");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Debug($"{name}: {error.Message}");
        }
    }
}
