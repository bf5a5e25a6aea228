namespace Vantry.Server;

/// <summary>Writes messages for the operator of the server. Some of their words come from players, and must not control the operator's terminal.</summary>
public static class ServerLog
{
    private const int c_MaxTextLength = 300;
    private const int c_RepeatMilliseconds = 600_000;
    private const int c_MaxFailures = 10_000;
    private static readonly HashSet<string> s_Written = [];
    private static long s_Since;

    /// <summary>Gets everything that is written, too.</summary>
    public static Action<string>? Written { get; set; }

    /// <summary>Called when a server starts, because its players may have the same numbers as those of the one before.</summary>
    public static void Reset()
    {
        lock (s_Written)
        {
            s_Written.Clear();
        }
    }

    public static void Write(string line) => Print(Sanitize(line));

    /// <summary>Writes why something failed, and where in the code if that wasn't expected.</summary>
    /// <param name="about">
    /// What failed. The same text is written once in ten minutes, and the number of different ones is limited, because clients can fail as often as they like.
    /// </param>
    public static void Write(string about, Exception error)
    {
        lock (s_Written)
        {
            if (Environment.TickCount64 - s_Since >= c_RepeatMilliseconds)
            {
                s_Written.Clear();
                s_Since = Environment.TickCount64;
            }

            // Half of the room is kept for faults of the server, or clients could hide them by many refused requests.
            if (s_Written.Count >= (error is Refused ? c_MaxFailures / 2 : c_MaxFailures) || !s_Written.Add(about))
            {
                return;
            }
        }

        Write($"{about}: {error.Message}");
        for (var cause = error; cause != null && cause is not Refused && !PlayerDatabase.IsDiskError(cause); cause = cause.InnerException)
        {
            Write($"{cause.GetType()}: {cause.Message}");
            Print($"{cause.StackTrace}");
        }
    }

    /// <summary>The beginning of a text, in one line and without invisible characters.</summary>
    public static string Sanitize(string words) =>
        string.Concat(
            words
                .Take(c_MaxTextLength)
                .Select(static letter =>
                    char.GetUnicodeCategory(letter)
                        is UnicodeCategory.Control
                            or UnicodeCategory.Format
                            or UnicodeCategory.LineSeparator
                            or UnicodeCategory.ParagraphSeparator
                        ? ' '
                        : letter
                )
        );

    private static void Print(string text)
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
