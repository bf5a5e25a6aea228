using System.Globalization;

namespace Vantry.Config;

public sealed partial class DRAttributeDef
{
    public string Name => ConfigEnv.Text(KeyName);

    /// <summary>Whether the attribute is an amount, and not a share.</summary>
    public bool IsFixedValue => Multiply == 1;

    public float Value(float stored) => stored / Multiply;

    public string ValueTxt(float stored)
    {
        // Six digits are more than any attribute shows. Rounding removes the errors of the division.
        // The value is converted by way of double, because a float converted to decimal keeps only seven digits.
        decimal value = Math.Round((decimal)(double)stored / Multiply, 6);
        return ShowType == AttrDisplayMode.Percentage
            ? (value * 100).ToString("0.####", CultureInfo.InvariantCulture) + "%"
            : value.ToString("0.####", CultureInfo.InvariantCulture);
    }

    public string GetDesc(float stored) => string.Format(ConfigEnv.FormatProvider, ConfigEnv.Text(KeyDesc), ValueTxt(stored));
}
