namespace Vantry.Engine;

/// <summary>
/// Painting on another thread. Pictures are read anew there, because those that are shown belong to the main thread and may lie on the graphics card.
/// </summary>
internal static class Aside
{
    [ThreadStatic] private static Dictionary<Func<SKImage>, SKImage>? t_Pictures;

    public static bool IsHere => t_Pictures != null;

    /// <summary>The painting fails where it needs what only the main thread has.</summary>
    public static Task<SKImage> Paint(Func<SKImage> paint) => Task.Run(() =>
    {
        t_Pictures = [];
        try
        {
            return paint();
        }
        finally
        {
            foreach (var picture in t_Pictures.Values)
            {
                picture.Dispose();
            }
            t_Pictures = null;
        }
    });

    /// <summary>A picture for the painting under way, which may show it again and again.</summary>
    public static SKImage Read(Func<SKImage> load)
    {
        if (!t_Pictures!.TryGetValue(load, out var picture))
        {
            t_Pictures[load] = picture = load();
        }
        return picture;
    }

    /// <summary>Ends a painting that comes here.</summary>
    public static void Refuse()
    {
        if (IsHere)
        {
            throw new InvalidOperationException("This belongs to the main thread.");
        }
    }
}
