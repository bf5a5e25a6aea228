using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>The system's language as the system names it, such as "ko_KR.UTF-8" or "zh-TW".</summary>
internal static unsafe class SystemLocale
{
    // The first variable that isn't empty counts.
    private static readonly string[] s_Variables = ["LC_ALL", "LC_MESSAGES", "LANG"];

    public static string Name =>
        s_Variables.Select(Environment.GetEnvironmentVariable).FirstOrDefault(static value => !string.IsNullOrEmpty(value)) ?? Preferred();

    // Asks SDL, because Windows and macOS have no such variables.
    private static string Preferred()
    {
        int count;
        var locales = SDL_GetPreferredLocales(&count);
        if (locales == null)
        {
            return "";
        }

        string name =
            count == 0 ? "" : $"{Marshal.PtrToStringUTF8((nint)locales[0]->language)}-{Marshal.PtrToStringUTF8((nint)locales[0]->country)}";
        SDL_free(locales);
        return name;
    }
}
