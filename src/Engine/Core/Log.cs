using System.Text.RegularExpressions;

namespace Vantry.Engine;

public enum LogLevel : byte
{
    Debug,
    Info,
    Warning,
    Error,
    Fatal,
}

/// <summary>Writes each message as one line to a file if one is set, errors also to the console, and all to the subscribers of <see cref="Written"/>.</summary>
public static partial class Log
{
    private static readonly Lock s_Lock = new();
    private static LogFile? s_File;
    private static string s_LastConsoleLine = "";

    public static LogLevel Level { get; set; } = LogLevel.Info;

    /// <summary>Raised on the thread that logs, after the line was written.</summary>
    public static event Action<LogLevel, string>? Written;

    public static void Debug(string message) => Write(LogLevel.Debug, message);

    public static void Info(string message) => Write(LogLevel.Info, message);

    public static void Warning(string message) => Write(LogLevel.Warning, message);

    public static void Error(string message) => Write(LogLevel.Error, message);

    public static void Fatal(string message) => Write(LogLevel.Fatal, message);

    public static void Error(Exception error, string owner) => Write(LogLevel.Error, $"{owner}: {error}");

    /// <summary>Also writes to this file from now on. An existing file is kept as ".1". Null closes the file.</summary>
    public static void ToFile(string? path)
    {
        lock (s_Lock)
        {
            s_File?.Dispose();
            s_File = path == null ? null : new LogFile(path);
        }
    }

    private static void Write(LogLevel level, string message)
    {
        if (level < Level)
        {
            return;
        }

        string line = Secret().Replace(message, "$1***");
        lock (s_Lock)
        {
            if (level >= LogLevel.Error && line != s_LastConsoleLine)
            {
                s_LastConsoleLine = line;
                WriteToConsole(line);
            }

            s_File?.Write(level, line);
        }

        Written?.Invoke(level, line);
    }

    private static void WriteToConsole(string line)
    {
        try
        {
            Console.Error.WriteLine(line);
        }
        catch (IOException)
        {
            // Writing fails if the console is redirected to a file on a full disk. The game goes on.
        }
    }

    // Login tokens and passwords occur in addresses, forms and JSON. They must not reach a log.
    [GeneratedRegex(
        """((?:token|password|passwd|pwd|secret)["']?\s*[=:]\s*)(?:"(?:[^"\\]|\\.)*"|'[^']*'|[^\s"'&,;}]+)""",
        RegexOptions.IgnoreCase
    )]
    private static partial Regex Secret();
}
