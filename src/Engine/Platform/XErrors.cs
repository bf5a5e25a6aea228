using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>Logs errors of X, which would end the program otherwise. Requests for OpenGL fail where it is broken, and the game then does without it.</summary>
internal static unsafe class XErrors
{
    private const int c_ErrorCode = 32;
    private const int c_RequestCode = 33;

    public static void InstallHandler()
    {
        if (
            SDL_GetCurrentVideoDriver() == "x11"
            && NativeLibrary.TryLoad("libX11.so.6", out nint library)
            && NativeLibrary.TryGetExport(library, "XSetErrorHandler", out nint set)
        )
        {
            ((delegate* unmanaged<delegate* unmanaged<nint, byte*, int>, nint>)set)(&OnError);
        }
    }

    [UnmanagedCallersOnly]
    private static int OnError(nint display, byte* error)
    {
        Log.Warning($"The window system refuses request {error[c_RequestCode]} with {error[c_ErrorCode]}.");
        return 0;
    }
}
