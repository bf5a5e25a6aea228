namespace Vantry.Game;

/// <summary>Somebody's place in a ranking; nobody's while <see cref="UID"/> is 0.</summary>
public sealed record RankInfo
{
    /// <summary>From 1 on.</summary>
    public int Ranking { get; init; }
    public long UID { get; init; }
    public string NickName { get; init; } = "";
    public int HeadId { get; init; }
    public int HeadFrameId { get; init; }
    public int EpithetId { get; init; }

    /// <summary>What the player's figure wears; none when it wears nothing of its own.</summary>
    public IReadOnlyList<int>? DressIds { get; init; }

    /// <summary>The score.</summary>
    public int CurrencyCount { get; init; }
    public int VipLevel { get; init; }

    /// <summary>What the place brings, when that is known.</summary>
    public DRRewardGroup? DRRewardGroup { get; set; }

    /// <summary>The first so many places, also those that nobody has.</summary>
    public static List<RankInfo> Fill(IEnumerable<RankInfo> known, int count)
    {
        var all = known.GroupBy(static each => each.Ranking).ToDictionary(static each => each.Key, static each => each.First());
        return [.. Enumerable.Range(1, count).Select(place => all.GetValueOrDefault(place) ?? new RankInfo { Ranking = place })];
    }
}

/// <summary>What some places of a ranking bring.</summary>
/// <param name="First">The first of these places.</param>
/// <param name="Last">The last; 0 for all that follow.</param>
/// <param name="NeedPoint">A score that they want besides, or 0.</param>
public sealed record RankRewardInfo(int First, int Last, int NeedPoint, DRRewardGroup? DRRewardGroup)
{
    public static List<RankRewardInfo> Of(int rankId) => [.. RankRules.BandsOf(GameEntry.ConfigTable.Tables, rankId)
        .Select(static row => new RankRewardInfo(row.Start, row.End, row.NeedPoint, row.RewardItem_Ref))];

    public bool Has(int place) => First <= place && (Last == 0 || place <= Last);
}

/// <summary>What <see cref="RankForm"/> shows.</summary>
public sealed class RankFormParam
{
    /// <summary>The player's own place; 0 for none.</summary>
    public int SelfRanking { get; init; }

    /// <summary>The score is an amount of this.</summary>
    public CurrencyType CurrencyType { get; init; }
    public List<RankInfo> RankInfos { get; init; } = [];
    public List<RankRewardInfo> RankRewardInfos { get; init; } = [];

    /// <summary>So many places are shown at least.</summary>
    public int Max { get; init; } = 100;

    /// <summary>Then the form closes; 0 for never.</summary>
    public int EndTime { get; init; }

    /// <summary>A picture of Rank/Atlas.</summary>
    public string TitlePath { get; init; } = "";
    public string Desc { get; init; } = "";

    /// <summary>Long scores are shortened.</summary>
    public bool IsConversionUnit { get; init; }
    public Action? OnBtnTip { get; init; }
}

public sealed record RankRewardFormParam(List<RankRewardInfo> RankRewardInfos, int SelfRanking);

/// <summary>Announces something that begins.</summary>
/// <param name="OnClose">Hears once how the player left: by the button, or not.</param>
public sealed record GeneralActivityStartFormParam(string Title, string Desc, string CenterBgPath, bool NeedHideTopRightCloseBtn = false, Action? OnOpen = null, Action<bool>? OnClose = null)
{
    /// <summary>What is still to be done before one takes part.</summary>
    public string Condition { get; init; } = "";

    /// <summary>What the best of all gets.</summary>
    public IReadOnlyList<CommonRewardInfo> FirstPrize { get; init; } = [];
}

/// <summary>The first three of what is over.</summary>
/// <param name="TitlePath">A picture, as is what lies behind them.</param>
public sealed record GeneralTopAwardingFormParam(string TitlePath, string Desc, string BgPath, List<RankInfo> Data, Action? OnClose = null);

/// <summary>A list of a ranking has ended, or closed: then it has no number.</summary>
public sealed class RankListActivityViewUpdateEventArgs : GameEvent<RankListActivityViewUpdateEventArgs>
{
    public int ActivityId { get; private set; }
    public string IndexId { get; private set; } = "";

    public static RankListActivityViewUpdateEventArgs Create(int activityId, string indexId)
    {
        var e = Take();
        (e.ActivityId, e.IndexId) = (activityId, indexId);
        return e;
    }
}
