using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>A small window of the system with some words, for what is said without the game's own window.</summary>
public static unsafe partial class SystemBox
{
    // Some systems never break a line, and the box would be wider than the screen.
    private const int c_LettersInLine = 70;

    private const uint c_WindowsError = 0x10;
    private const uint c_WindowsInfo = 0x40;
    private const uint c_WindowsInFront = 0x10000;

    /// <summary>Waits until the player closes it. Does nothing if there is no screen.</summary>
    public static void Show(string title, string message, bool isError = true)
    {
        message = BreakLines(message);
        if (OperatingSystem.IsWindows())
        {
            // Works without the files that belong to the game, which may be what is missing.
            _ = MessageBoxW(0, message, title, c_WindowsInFront | (isError ? c_WindowsError : c_WindowsInfo));
            return;
        }

        try
        {
            SDL_ShowSimpleMessageBox(
                isError ? SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR : SDL_MessageBoxFlags.SDL_MESSAGEBOX_INFORMATION,
                title,
                message,
                null
            );
        }
        catch (DllNotFoundException)
        {
            // Whoever calls this also writes the message to the console.
        }
    }

    internal static string BreakLines(string text)
    {
        List<string> lines = [];
        foreach (string line in text.Split('\n'))
        {
            string rest = line;
            while (rest.Length > c_LettersInLine)
            {
                int space = rest.LastIndexOf(' ', c_LettersInLine);
                // Paths may be long, and have no spaces.
                int end = space > 0 ? space : c_LettersInLine;
                lines.Add(rest[..end]);
                rest = rest[end..].TrimStart(' ');
            }

            lines.Add(rest);
        }

        return string.Join('\n', lines);
    }

    [LibraryImport("user32", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBoxW(nint owner, string text, string title, uint type);
}
