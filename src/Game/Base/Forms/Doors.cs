namespace Vantry.Game;

/// <summary>Opens a form that first needs something, such as data. Returns false if the form stays closed, after telling the player why.</summary>
public delegate bool Door(object? data, Action<UIFormId, object?> open);

/// <summary>Opens forms for entrances and jumps. A form can register a <see cref="Door"/> that is used for this.</summary>
public static class Doors
{
    private static readonly Dictionary<UIFormId, Door> s_Doors = [];

    public static void Add(UIFormId form, Door door) => s_Doors.Add(form, door);

    /// <summary>Opens a form, through its door if it has one.</summary>
    public static bool Open(UIFormId form, object? data, Action<UIFormId, object?> open)
    {
        if (s_Doors.TryGetValue(form, out var door))
        {
            return door(data, open);
        }

        open(form, data);
        return true;
    }
}
