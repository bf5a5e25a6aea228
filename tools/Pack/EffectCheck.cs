using System.Text.Json;

namespace Vantry.Packing;

/// <summary>Registers the effects as assets, and checks the pictures and sounds that they name.</summary>
internal static class EffectCheck
{
    /// <summary>Reads the effects. If they can't be read, it reports a problem and returns none.</summary>
    public static IReadOnlyList<EffectData> Read(byte[] json, Problems problems)
    {
        try
        {
            return EffectFile.Read(json);
        }
        catch (JsonException error)
        {
            string place =
                error.LineNumber is { } line ? $":line {line + 1}"
                : error.Path is { } path ? $":{path}"
                : "";
            problems.Add("Effects.json" + place, error.Message.Split(" Path: ")[0].Split(" LineNumber: ")[0]);
            return [];
        }
    }

    public static void Run(IReadOnlyList<EffectData> effects, HashSet<string> assets, Problems problems)
    {
        assets.UnionWith(effects.Select(static effect => $"Effects/{effect.Name}"));
        foreach (var effect in effects)
        {
            foreach (
                string missing in effect
                    .Pictures.Concat(effect.With.Select(static name => $"Effects/{name}"))
                    .Where(name => !assets.Contains(name))
            )
            {
                problems.Add("Effects.json", $"the effect '{effect.Name}' names '{missing}', which isn't there");
            }
        }
    }
}
