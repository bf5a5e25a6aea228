using System.Globalization;

namespace Vantry.Config;

public sealed partial class DRAttributeDef
{
    public string Name => ConfigEnv.Text(KeyName);

    /// <summary>The stored value is the value itself.</summary>
    public bool IsFixedValue => Multiply == 1;

    public float Value(float stored) => stored / Multiply;

    public string ValueTxt(float stored)
    {
        // A tenth of a thousandth is more than any attribute shows; the rest is noise of the division.
        // By way of double, for a decimal keeps only seven digits of a float.
        decimal value = Math.Round((decimal)(double)stored / Multiply, 6);
        return ShowType == AttrDisplayMode.Percentage
            ? (value * 100).ToString("0.####", CultureInfo.InvariantCulture) + "%"
            : value.ToString("0.####", CultureInfo.InvariantCulture);
    }

    public string GetDesc(float stored) => string.Format(ConfigEnv.Words, ConfigEnv.Text(KeyDesc), ValueTxt(stored));
}
