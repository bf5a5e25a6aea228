namespace Vantry.Engine;

/// <summary>
/// Paints on another thread. Pictures are loaded again there, because the loaded ones belong to the main thread and may be in the GPU's memory.
/// </summary>
internal static class PaintThread
{
    [ThreadStatic]
    private static Dictionary<Func<SKImage>, SKImage>? t_Pictures;

    public static bool IsCurrent => t_Pictures != null;

    /// <summary>Paints on another thread. The task fails if the painting needs something that only the main thread has.</summary>
    public static Task<SKImage> Paint(Func<SKImage> paint) =>
        Task.Run(() =>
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

    /// <summary>Loads a picture for the current painting, once however often it is drawn.</summary>
    public static SKImage LoadPicture(Func<SKImage> load)
    {
        if (!t_Pictures!.TryGetValue(load, out var picture))
        {
            picture = load();
            t_Pictures[load] = picture;
        }

        return picture;
    }

    /// <summary>Throws if it is called while painting on another thread.</summary>
    public static void RequireMainThread()
    {
        if (IsCurrent)
        {
            throw new InvalidOperationException("This belongs to the main thread.");
        }
    }
}
