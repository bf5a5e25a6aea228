namespace Vantry.Config;

public sealed partial class DRRankConfig
{
    private const int c_Places = 100;

    /// <summary>So many are shown.</summary>
    public int Places => RankNum > 0 ? RankNum : c_Places;
}
