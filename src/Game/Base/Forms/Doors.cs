namespace Vantry.Game;

/// <summary>A way into a form that needs something first. False when it stays closed, of which the player is told.</summary>
public delegate bool Door(object? data, Action<UIFormId, object?> open);

/// <summary>Whoever leads to a form from outside, by an entrance or a jump, goes through its door.</summary>
public static class Doors
{
    private static readonly Dictionary<UIFormId, Door> s_Doors = [];

    public static void Add(UIFormId form, Door door) => s_Doors.Add(form, door);

    /// <summary>Forms without a door of their own just open.</summary>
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
