namespace Vantry.Game;

/// <summary>Opens a form that first needs something, such as data. Returns false if the form stays closed, after telling the player why.</summary>
public delegate bool FormOpener(object? data, Action<UIFormId, object?> open);

/// <summary>Opens forms for entrances and jumps. A form can register a <see cref="FormOpener"/> that is used for this.</summary>
public static class FormOpeners
{
    private static readonly Dictionary<UIFormId, FormOpener> s_Openers = [];

    public static void Add(UIFormId form, FormOpener opener) => s_Openers.Add(form, opener);

    /// <summary>Opens a form, with its <see cref="FormOpener"/> if it has one.</summary>
    public static bool Open(UIFormId form, object? data, Action<UIFormId, object?> open)
    {
        if (s_Openers.TryGetValue(form, out var opener))
        {
            return opener(data, open);
        }

        open(form, data);
        return true;
    }
}
