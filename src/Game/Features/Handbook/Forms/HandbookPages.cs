namespace Vantry.Game;

/// <summary>What stands on which page of the handbook.</summary>
internal static class HandbookPages
{
    private static ConfigDataManager Data => ConfigDataManager.Instance;
    private static IllustratedManager Book => IllustratedManager.Instance;

    public static IEnumerable<HandbookType> Types => Data.HandbookChainDicts.Keys.Where(static type => type != HandbookType.Elf);
    public static IEnumerable<int> Chains(HandbookType type) => Data.HandbookChainDicts.GetValueOrDefault(type, []).Order();

    /// <summary>Everything on a chain's page: eggs come before the elves that hatch from them.</summary>
    public static List<int> KindsOf(int chain) =>
    [
        .. Data.ChainItemDefDicts.GetValueOrDefault(chain, []).OrderBy(static row => row.Level).Select(static row => row.ID),
        .. Data.ChainElfDefDicts.GetValueOrDefault(chain, []).OrderBy(static row => row.Level).Select(static row => row.ID)
    ];

    public static bool IsFound(int id) => Book.HandbookReceviedRewardConfigIds.Contains(id);
    public static bool IsDue(int id) => Book.CanRecevieRewardIds.Contains(id);

    /// <summary>Something of the chain was found, or waits to be claimed.</summary>
    public static bool IsMet(int chain) => KindsOf(chain).Exists(static kind => IsFound(kind) || IsDue(kind));

    /// <summary>What is looked at first: the best that was found, or else what is due; 0 before anything of the chain was met.</summary>
    public static int BestOf(int chain)
    {
        var kinds = KindsOf(chain);
        return kinds.LastOrDefault(IsFound, kinds.Find(IsDue));
    }

    public static Quality QualityOf(int chain) => Data.ChainElfDefDicts.GetValueOrDefault(chain, []).FirstOrDefault()?.Quality ?? Quality.C;

    public static string NameOf(int chain) => Texts.Get(GameEntry.ConfigTable.Tables.DTChainConfig.GetOrDefault(chain)?.ChainName);

    /// <summary>What stands for the chain: the best that was found, or else the first. Elves that nobody has met show what they will be.</summary>
    public static int FaceOf(int chain)
    {
        var kinds = KindsOf(chain);
        int display = GameEntry.ConfigTable.Tables.DTChainConfig.GetOrDefault(chain)?.DisplayLevel ?? 0;
        return display > 0 ? kinds[Math.Min(display, kinds.Count) - 1] : kinds.LastOrDefault(IsFound, IsMet(chain) ? kinds[0] : Data.ChainElfDefDicts.GetValueOrDefault(chain, []).MaxBy(static elf => elf.Level)?.ID ?? kinds[0]);
    }

    /// <summary>Never nothing once something was found, and never all before that is so.</summary>
    public static string Percent(HandbookType type)
    {
        int[] kinds = [.. Chains(type).SelectMany(KindsOf)];
        float share = kinds.Length == 0 ? 0 : kinds.Count(IsFound) / (float)kinds.Length;
        share = share is > 0 and < 0.01f ? 0.01f : share is > 0.99f and < 1 ? 0.99f : share;
        return Texts.Get("UI/Illustrated/CollectPercent", $"{MathF.Round(share * 100)}%");
    }
}
