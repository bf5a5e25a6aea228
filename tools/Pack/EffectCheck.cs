using System.Text.Json;

namespace Vantry.Packing;

/// <summary>Makes effects known as assets, and finds those that name what isn't there.</summary>
internal static class EffectCheck
{
    /// <summary>No effects, and a problem, when they can't be read.</summary>
    public static IReadOnlyList<EffectData> Read(byte[] json, Problems problems)
    {
        try
        {
            return EffectFile.Read(json);
        }
        catch (JsonException error)
        {
            string place = error.LineNumber is { } line ? $":line {line + 1}" : error.Path is { } path ? $":{path}" : "";
            problems.Add("Effects.json" + place, error.Message.Split(" Path: ")[0].Split(" LineNumber: ")[0]);
            return [];
        }
    }

    public static void Run(IReadOnlyList<EffectData> effects, HashSet<string> assets, Problems problems)
    {
        assets.UnionWith(effects.Select(static effect => $"Effects/{effect.Name}"));
        foreach (var effect in effects)
        {
            foreach (string missing in effect.Pictures.Concat(effect.With.Select(static name => $"Effects/{name}")).Where(name => !assets.Contains(name)))
            {
                problems.Add("Effects.json", $"the effect '{effect.Name}' names '{missing}', which isn't there");
            }
        }
    }
}
