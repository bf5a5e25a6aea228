namespace Vantry.Game;

/// <summary>Finds the content of the handbook's pages.</summary>
internal static class HandbookPages
{
    private static ConfigDataManager Data => ConfigDataManager.Instance;
    private static IllustratedManager Book => IllustratedManager.Instance;

    public static IEnumerable<HandbookType> Types => Data.HandbookChainDicts.Keys.Where(static type => type != HandbookType.Elf);

    public static IEnumerable<int> Chains(HandbookType type) => Data.HandbookChainDicts.GetValueOrDefault(type, []).Order();

    /// <summary>All kinds on a chain's page. Eggs come before the elves that hatch from them.</summary>
    public static List<int> KindsOf(int chain) =>
        [
            .. Data.ChainItemDefDicts.GetValueOrDefault(chain, []).OrderBy(static row => row.Level).Select(static row => row.ID),
            .. Data.ChainElfDefDicts.GetValueOrDefault(chain, []).OrderBy(static row => row.Level).Select(static row => row.ID),
        ];

    public static bool IsFound(int id) => Book.HandbookReceviedRewardConfigIds.Contains(id);

    public static bool HasUnclaimedReward(int id) => Book.CanRecevieRewardIds.Contains(id);

    /// <summary>Whether something of the chain was found, including kinds whose reward wasn't taken yet.</summary>
    public static bool IsChainFound(int chain) => KindsOf(chain).Exists(static kind => IsFound(kind) || HasUnclaimedReward(kind));

    /// <summary>
    /// The kind that a page shows first: the highest that was found, or else one with a reward; 0 if nothing of the chain was found.
    /// </summary>
    public static int BestOf(int chain)
    {
        var kinds = KindsOf(chain);
        return kinds.LastOrDefault(IsFound, kinds.Find(HasUnclaimedReward));
    }

    public static Quality QualityOf(int chain) => Data.ChainElfDefDicts.GetValueOrDefault(chain, []).FirstOrDefault()?.Quality ?? Quality.C;

    public static string NameOf(int chain) => Texts.Get(GameEntry.ConfigTable.Tables.DTChainConfig.GetOrDefault(chain)?.ChainName);

    /// <summary>
    /// The kind that represents the chain in lists: the highest that was found, or else the first. For unknown elves it is the highest.
    /// </summary>
    public static int CoverKindOf(int chain)
    {
        var kinds = KindsOf(chain);
        int display = GameEntry.ConfigTable.Tables.DTChainConfig.GetOrDefault(chain)?.DisplayLevel ?? 0;
        if (display > 0)
        {
            return kinds[Math.Min(display, kinds.Count) - 1];
        }

        int highestElf = Data.ChainElfDefDicts.GetValueOrDefault(chain, []).MaxBy(static elf => elf.Level)?.ID ?? kinds[0];
        return kinds.LastOrDefault(IsFound, IsChainFound(chain) ? kinds[0] : highestElf);
    }

    /// <summary>The share of kinds that were found, as text. It is 0% only if nothing was found, and 100% only if everything was.</summary>
    public static string Percent(HandbookType type)
    {
        int[] kinds = [.. Chains(type).SelectMany(KindsOf)];
        float share = kinds.Length == 0 ? 0 : kinds.Count(IsFound) / (float)kinds.Length;
        share =
            share is > 0 and < 0.01f ? 0.01f
            : share is > 0.99f and < 1 ? 0.99f
            : share;
        return Texts.Get("UI/Illustrated/CollectPercent", $"{MathF.Round(share * 100)}%");
    }
}
