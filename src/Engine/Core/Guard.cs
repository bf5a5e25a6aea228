namespace Vantry.Engine;

/// <summary>Runs callbacks that may throw. An exception is logged with the callback's owner, and the frame goes on.</summary>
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

    /// <summary>Does the same as <see cref="Run(Action, string)"/> without a closure, for code that runs very often.</summary>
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
