using System.Numerics;

namespace Vantry.Engine;

/// <summary>Plays particle effects by name, on the map and in forms. An effect that has ended removes its node and calls <c>over</c>.</summary>
public static class Effects
{
    private static readonly Dictionary<string, EffectData> s_All = [];

    public static IEnumerable<string> Names => s_All.Keys;

    public static void Register(params ReadOnlySpan<EffectData> effects)
    {
        foreach (var effect in effects)
        {
            s_All[effect.Name] = effect;
        }
    }

    public static EffectData? Find(string name) => s_All.GetValueOrDefault(name);

    /// <summary>Plays an effect at a point of the parent's space.</summary>
    public static EffectNode? Play(string name, Node parent, Vector3 place = default, Action? onEnd = null) =>
        Create(name, parent, onEnd) is { } particles
            ? parent.Add(
                new EffectNode(name, particles)
                {
                    LocalPosition = place,
                    Ended = onEnd,
                    Layer = SortingLayers.Effect,
                }
            )
            : null;

    /// <summary>Plays an effect in a form, at a point relative to the parent's middle. It ends with the form at the latest.</summary>
    public static EffectView? PlayInForm(string name, UINode parent, Vector2 place = default, Action? onEnd = null)
    {
        if (Create(name, parent, onEnd) is not { } particles)
        {
            return null;
        }

        var view = parent.Add(
            new EffectView(name, particles)
            {
                IgnoresLayout = true,
                AnchoredPosition = place,
                Ended = onEnd,
            }
        );
        if (parent.GetInParent<UIForm>() is { } form)
        {
            view.Scope.OnEnd(form.WhileOpen.OnEnd(view.Destroy).End);
        }

        return view;
    }

    private static Particles? Create(string name, Node parent, Action? onEnd)
    {
        if (Find(name) is { } data)
        {
            return new Particles(data);
        }

        Log.Warning($"There is no effect '{name}'.");
        if (onEnd != null)
        {
            // The effect doesn't exist. Callers that wait for its end are still told.
            parent.Scope.Delay(0, onEnd);
        }

        return null;
    }
}
