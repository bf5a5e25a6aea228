namespace Vantry.Packing;

/// <summary>Makes effects known as assets, and finds those that name what isn't there.</summary>
internal static class EffectCheck
{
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
