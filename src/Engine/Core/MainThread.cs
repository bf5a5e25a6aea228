namespace Vantry.Engine;

/// <summary>Runs actions from other threads on the main thread, at the start of the next frame and in the order of arrival.</summary>
public static class MainThread
{
    private static readonly Lock s_Lock = new();
    private static readonly ManualResetEventSlim s_HasPosted = new();
    private static List<Action> s_Posted = [];
    private static List<Action> s_Running = [];

    public static void Post(Action action)
    {
        lock (s_Lock)
        {
            s_Posted.Add(action);
            s_HasPosted.Set();
        }
    }

    /// <summary>Waits until there is an action for the next frame, or until the given time has passed.</summary>
    public static void WaitForPosted(TimeSpan timeout) => s_HasPosted.Wait(timeout);

    internal static void RunPosted()
    {
        lock (s_Lock)
        {
            (s_Posted, s_Running) = (s_Running, s_Posted);
            s_HasPosted.Reset();
        }

        foreach (var action in s_Running)
        {
            Guard.Run(action, nameof(MainThread));
        }

        s_Running.Clear();
    }

    internal static void DiscardPosted()
    {
        lock (s_Lock)
        {
            s_Posted.Clear();
        }
    }
}
