namespace Vantry.Server;

/// <summary>Writes messages for the operator of the server. Some of their words come from players, and must not control the operator's terminal.</summary>
internal static class ServerLog
{
    private const int c_Longest = 300, c_Pause = 600_000, c_MostKept = 10_000;
    private static readonly Dictionary<string, long> s_Written = [];

    public static void Write(string line) => Print(Plain(line));

    /// <summary>Writes why something failed, and where in the code if that wasn't expected.</summary>
    /// <param name="about">What failed. The same is written once in ten minutes, and no more than so many lines, because clients can fail as often as they like.</param>
    public static void Write(string about, Exception error)
    {
        lock (s_Written)
        {
            long now = Environment.TickCount64;
            if (s_Written.TryGetValue(about, out long last) && now - last < c_Pause)
            {
                return;
            }
            if (s_Written.Count >= c_MostKept)
            {
                foreach (var (old, _) in s_Written.Where(each => now - each.Value >= c_Pause).ToArray())
                {
                    s_Written.Remove(old);
                }
                if (s_Written.Count >= c_MostKept)
                {
                    return;
                }
            }
            s_Written[about] = now;
        }
        Write($"{about}: {error.Message}");
        for (var cause = error; cause != null && cause is not Refused && !Store.IsOfDisk(cause); cause = cause.InnerException)
        {
            Write($"{cause.GetType()}: {cause.Message}");
            Print($"{cause.StackTrace}");
        }
    }

    /// <summary>The beginning of a text, in one line and without invisible characters.</summary>
    public static string Plain(string words) => string.Concat(words.Take(c_Longest).Select(static letter => char.GetUnicodeCategory(letter)
        is UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator ? ' ' : letter));

    private static void Print(string text)
    {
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
