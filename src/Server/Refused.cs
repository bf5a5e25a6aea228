using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Vantry.Server;

/// <summary>A request that breaks a rule. Nothing that it has changed is kept.</summary>
/// <param name="code">What the player reads.</param>
/// <param name="reason">The rule and its figures, for the log.</param>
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

    /// <summary>The same with figures. The reason is only written if the request is refused.</summary>
    public static void Unless(
        [DoesNotReturnIf(false)] bool condition,
        int code,
        [InterpolatedStringHandlerArgument(nameof(condition))] ref Reason reason
    )
    {
        if (!condition)
        {
            throw new Refused(code, reason.ToStringAndClear());
        }
    }

    [InterpolatedStringHandler]
    public ref struct Reason
    {
        private DefaultInterpolatedStringHandler m_Text;

        public Reason(int literalLength, int formattedCount, bool condition, out bool isWritten)
        {
            isWritten = !condition;
            m_Text = isWritten ? new(literalLength, formattedCount, CultureInfo.InvariantCulture) : default;
        }

        public void AppendLiteral(string text) => m_Text.AppendLiteral(text);

        public void AppendFormatted<T>(T value, string? format = null) => m_Text.AppendFormatted(value, format);

        internal string ToStringAndClear() => m_Text.ToStringAndClear();
    }
}
