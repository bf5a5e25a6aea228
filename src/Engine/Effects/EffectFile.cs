using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Vantry.Engine;

/// <summary>Reads effects from a JSON list. An effect that names another in "Like" has the same values, except those that it gives itself.</summary>
public static class EffectFile
{
    private static readonly JsonSerializerOptions s_Options = new()
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        Converters = { new ColorConverter() },
    };

    public static List<EffectData> Read(ReadOnlySpan<byte> json)
    {
        var known = new Dictionary<string, JsonObject>();
        List<EffectData> effects = [];
        foreach (var own in JsonSerializer.Deserialize<List<JsonObject>>(json, s_Options)!)
        {
            var whole = own;
            if (own["Like"] is { } like)
            {
                own.Remove("Like");
                whole = known.TryGetValue((string)like!, out var other)
                    ? (JsonObject)other.DeepClone()
                    : throw new JsonException($"The effect '{own["Name"]}' is like '{like}', which doesn't stand before it.");
                foreach (var (key, value) in own)
                {
                    whole[key] = value?.DeepClone();
                }
            }

            try
            {
                var effect = whole.Deserialize<EffectData>(s_Options)!;
                known[effect.Name] = whole;
                effects.Add(effect);
            }
            catch (JsonException error)
            {
                // The line number counts from the start of this effect, so the message gives the effect's name.
                throw new JsonException(error.Message, $"{whole["Name"]}:{error.Path?.TrimStart('$', '.')}", null, null, error);
            }
        }

        return effects;
    }

    private sealed class ColorConverter : JsonConverter<SKColor>
    {
        public override SKColor Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            Colors.Parse(reader.GetString()!) ?? throw new JsonException($"'{reader.GetString()}' is no colour.");

        public override void Write(Utf8JsonWriter writer, SKColor color, JsonSerializerOptions options) =>
            writer.WriteStringValue(color.ToString());
    }
}
