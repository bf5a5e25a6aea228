namespace Vantry.Engine;

/// <summary>Runs callbacks that may throw: the error is logged with its owner, and the frame goes on.</summary>
public static class Guard
{
    public static void Run(Action action, string owner)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Log.Error(error, owner);
        }
    }

    /// <summary>As <see cref="Run(Action, string)"/>, for callers in hot paths that can't afford a closure.</summary>
    public static void Run<T>(T argument, Action<T> action, string owner)
    {
        try
        {
            action(argument);
        }
        catch (Exception error)
        {
            Log.Error(error, owner);
        }
    }
}
