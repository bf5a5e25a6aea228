namespace Vantry.Config;

/// <summary>What client and server both know of elves.</summary>
public static class ElfRules
{
    /// <summary>The amounts in which elves and eggs merge.</summary>
    public static IReadOnlyList<int> MergeAmounts { get; } = [3, 5, 10, 15, 20];

    /// <summary>How many elves come of so many.</summary>
    public static int ProductsOf(int quantity)
    {
        var (fives, threes) = MergeRules.TallyMergeOutputs(quantity, false);
        return threes + fives * 2;
    }

    /// <summary>Attributes to which rights add that make nights shorter: percents, and minutes.</summary>
    public const int PercentRight = 9, MinutesRight = 10;

    public static int ShortenSleep(int sleep, int seconds, float percent) => (int)MathF.Floor((100 - percent) * (sleep - seconds) / 100);

    /// <summary>The seconds that an elf sleeps in a home; 0 when its row doesn't say.</summary>
    public static int SleepTimeOf(DRItemDef home) =>
        home.CustomParameter.Split('_') is [_, var seconds, ..] && ParameterText.TryNumber(seconds, out int time) ? time : 0;
}
