namespace Vantry.Game;

public static class CommonUtility
{
    /// <summary>A point of a quadratic Bézier curve, for <c>t</c> from 0 to 1.</summary>
    public static Vector3 Bezier2(Vector3 startPos, Vector3 controlPos, Vector3 endPos, float t) =>
        (1 - t) * (1 - t) * startPos + 2 * t * (1 - t) * controlPos + t * t * endPos;

    /// <summary>Points of the curve at equal steps, with the end but without the start.</summary>
    public static Vector3[] Bezier2Path(Vector3 startPos, Vector3 controlPos, Vector3 endPos, int pointCount) =>
        [.. Enumerable.Range(1, pointCount).Select(i => Bezier2(startPos, controlPos, endPos, i / (float)pointCount))];

    /// <summary>A point of a figure eight around a place.</summary>
    public static Vector3 GetLemniscate(Vector3 initPos, float time, float scale)
    {
        var (sin, cos) = MathF.SinCos(time);
        float x = cos * scale / (1 + sin * sin);
        return initPos + new Vector3(x, x * sin, 0);
    }

    /// <summary>Reads a condition like "Level,0,None,5".</summary>
    public static ConditionParam? ParseConditionParam(string str) =>
        str.Split(',') is [var condition, var a, var b, var c, ..]
        && Enum.TryParse(condition, out Condition kind)
        && int.TryParse(a, out int numberA)
        && Enum.TryParse(b, out Categories category)
        && int.TryParse(c, out int numberC)
            ? new ConditionParam(kind, numberA, category, numberC)
            : null;

    /// <summary>Copies a text. Where there is no clipboard the player can read it instead.</summary>
    /// <param name="onComplete">Called when it was copied.</param>
    public static void SetClipboardData(string content, Action? onComplete = null)
    {
        InputField.Clipboard.Set(content);
        if (InputField.Clipboard.Get() == "")
        {
            TipsForm.ShowMessage(Markup.Escape(content));
            return;
        }

        onComplete?.Invoke();
    }

    public static bool GetIsIOSPlatform() => false;
}
