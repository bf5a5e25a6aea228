namespace Vantry.Server;

/// <summary>What happens on the server, for whoever runs it.</summary>
public static class ServerLog
{
    private const int c_RepeatMilliseconds = 600_000;

    // What has failed, and when it was written last.
    private static readonly Dictionary<string, long> s_Failures = [];

    /// <summary>Gets everything that is written, too.</summary>
    public static Action<string>? Written { get; set; }

    /// <summary>Called when a server starts, because its players may have the same numbers as those of the one before.</summary>
    public static void Reset()
    {
        lock (s_Failures)
        {
            s_Failures.Clear();
        }
    }

    /// <summary>Writes why something failed, and where in the code if that wasn't expected.</summary>
    /// <param name="about">What failed. The same text is written once in ten minutes, because clients may try again and again.</param>
    public static void Write(string about, Exception error)
    {
        lock (s_Failures)
        {
            long now = Environment.TickCount64;
            if (s_Failures.TryGetValue(about, out long writtenAt) && now - writtenAt < c_RepeatMilliseconds)
            {
                return;
            }

            s_Failures[about] = now;
        }

        bool isExpected = error is Refused || PlayerDatabase.IsDiskError(error);
        Write($"{about}: {(isExpected ? error.Message : error)}");
    }

    public static void Write(string text)
    {
        Written?.Invoke(text);
        try
        {
            Console.Error.WriteLine(text);
        }
        catch (IOException)
        {
            // The error output may go to a file on a full disk.
        }
    }
}
