using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>The language that the system speaks, as it names it: "ko_KR.UTF-8", "zh-TW".</summary>
internal static unsafe class SystemLocale
{
    // The first that says anything counts; one that is set to nothing says nothing.
    private static readonly string[] s_Variables = ["LC_ALL", "LC_MESSAGES", "LANG"];

    public static string Name =>
        s_Variables.Select(Environment.GetEnvironmentVariable).FirstOrDefault(static value => !string.IsNullOrEmpty(value)) ?? Preferred();

    // Windows and macOS have no such variables.
    private static string Preferred()
    {
        int count;
        var locales = SDL_GetPreferredLocales(&count);
        if (locales == null)
        {
            return "";
        }
        string name = count == 0 ? "" : $"{Marshal.PtrToStringUTF8((nint)locales[0]->language)}-{Marshal.PtrToStringUTF8((nint)locales[0]->country)}";
        SDL_free(locales);
        return name;
    }
}
