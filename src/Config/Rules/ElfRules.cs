namespace Vantry.Config;

/// <summary>The rules for elves, for client and server.</summary>
public static class ElfRules
{
    /// <summary>The numbers of elves or eggs that can merge at once.</summary>
    public static IReadOnlyList<int> MergeAmounts { get; } = [3, 5, 10, 15, 20];

    /// <summary>How many elves a merge of this many gives.</summary>
    public static int ProductCount(int quantity) => MergeRules.ProductCount(quantity, isMerge5: false);

    /// <summary>How long an elf sleeps, after everything that shortens the time. Rights name minutes.</summary>
    public static int ShortenSleep(int seconds, Bonuses bonuses) =>
        (int)Math.Floor(bonuses.WithRights(AttrType.ElfRestTime, AttributeId.RestMinutes, AttributeId.RestShare, 60).Shorten(seconds));

    /// <summary>How many seconds an elf sleeps in a home; 0 if its row doesn't say.</summary>
    public static int SleepTimeOf(DRItemDef home) =>
        home.CustomParameter.Split('_') is [_, var seconds, ..] && ParameterText.TryNumber(seconds, out int time) ? time : 0;

    /// <summary>The price in diamonds of waking an elf that would sleep so many seconds more. The last minute is free.</summary>
    public static int WakePriceOf(int seconds) => seconds >= 60 ? seconds / 60 + 1 : 0;
}
