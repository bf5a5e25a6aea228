namespace Vantry.Config;

/// <summary>What improves a value: an amount, and a share of both together.</summary>
public readonly record struct Bonus(float Amount, float Share)
{
    /// <summary>The share as it is written in the rows, for the prices and times of houses. A float that becomes a decimal is wrong in the seventh digit.</summary>
    public decimal ExactShare => Math.Round((decimal)Share, 6);

    /// <summary>What is added to power or comfort. These are calculated with floats.</summary>
    public float IncreaseOf(float value) => Amount + Share * (Amount + value);

    /// <summary>The value with the bonus. Only whole amounts count.</summary>
    public decimal ApplyTo(int value) => (value + (int)Amount) * (1 + ExactShare);

    /// <summary>What is left of a time that the bonus shortens.</summary>
    public decimal Shorten(int seconds) => (seconds - (int)Amount) * (1 - ExactShare);
}

/// <summary>Everything that improves a player's island and street, for client and server.</summary>
/// <param name="attributes">The player's attributes, with their stored values.</param>
/// <param name="rightTo">The value of the player's right to an attribute: an amount, or percents.</param>
public sealed class Bonuses(IEnumerable<(DRAttributeDef? Row, float Stored)> attributes, Func<int, int> rightTo)
{
    /// <param name="about">The house or product that is meant, for bonuses that name one.</param>
    public Bonus Of(AttrType type, int about = 0) =>
        Sum(attributes.Where(attribute => attribute.Row is { } row && row.AttrType == type && (about == 0 || row.ConfigID == about)));

    /// <summary>The bonus of a type, with the player's rights to these two attributes.</summary>
    /// <param name="unit">What one of the right's amount counts.</param>
    public Bonus WithRights(AttrType type, int amountId, int percentId, int unit = 1)
    {
        var bonus = Of(type);
        return new Bonus(bonus.Amount + unit * rightTo(amountId), bonus.Share + rightTo(percentId) / 100f);
    }

    /// <summary>These and the bonuses of the elf that works in a house.</summary>
    public Bonuses With(IEnumerable<AttrNumGroup>? work) => work == null ? this : new(attributes.Concat(Stored(work)), rightTo);

    public static Bonus Sum(IEnumerable<AttrNumGroup> gains) => Sum(Stored(gains));

    public static Bonus Sum(IEnumerable<(DRAttributeDef? Row, float Stored)> attributes)
    {
        var valuesByIsFixed = attributes.ToLookup(
            static attribute => attribute.Row?.IsFixedValue,
            static attribute => attribute.Row?.Value(attribute.Stored) ?? 0
        );
        return new Bonus(valuesByIsFixed[true].Sum(), valuesByIsFixed[false].Sum());
    }

    private static IEnumerable<(DRAttributeDef? Row, float Stored)> Stored(IEnumerable<AttrNumGroup> gains) =>
        gains.Select(static gain => (gain.Attr_Ref, (float)gain.Num));
}
