using System.Diagnostics.CodeAnalysis;

namespace Vantry.Server;

/// <summary>Thrown for a request that isn't allowed. All its changes are undone, and the player reads the reason.</summary>
internal sealed class Refused(int code, string reason) : Exception(reason)
{
    public int Code => code;

    public static void Unless([DoesNotReturnIf(false)] bool condition, int code, string reason)
    {
        if (!condition)
        {
            throw new Refused(code, reason);
        }
    }
}
