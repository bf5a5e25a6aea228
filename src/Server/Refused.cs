using System.Diagnostics.CodeAnalysis;

namespace Vantry.Server;

/// <summary>Thrown for a request that isn't allowed. All its changes are undone, and the player reads the reason.</summary>
internal sealed class Refused(int code, string reason) : Exception(reason)
{
    public const int Place = 1202001, Mismatch = 1202002, NotEnough = 1202003, Condition = 1202004, NotNow = 1202005, NotWritten = 1202006, Busy = 1202007,
        Crowded = 1202008, Parted = 1202010, Tomorrow = 1202011, TooSoon = 1202012;

    public int Code => code;

    public static void Unless([DoesNotReturnIf(false)] bool condition, int code, string reason)
    {
        if (!condition)
        {
            throw new Refused(code, reason);
        }
    }
}
