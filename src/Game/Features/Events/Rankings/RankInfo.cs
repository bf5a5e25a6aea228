namespace Vantry.Game;

/// <summary>A place in a ranking. It is vacant if <see cref="UID"/> is 0.</summary>
public sealed record RankInfo
{
    /// <summary>The place, from 1.</summary>
    public int Ranking { get; init; }
    public long UID { get; init; }
    public string NickName { get; init; } = "";
    public int HeadId { get; init; }
    public int HeadFrameId { get; init; }
    public int EpithetId { get; init; }

    /// <summary>What the player's figure wears; null for the default clothes.</summary>
    public IReadOnlyList<int>? DressIds { get; init; }

    /// <summary>The score.</summary>
    public int CurrencyCount { get; init; }
    public int VipLevel { get; init; }

    /// <summary>The prize of the place, if it is known.</summary>
    public DRRewardGroup? DRRewardGroup { get; set; }

    /// <summary>The first <c>count</c> places, including vacant ones.</summary>
    public static List<RankInfo> AddVacantPlaces(IEnumerable<RankInfo> known, int count)
    {
        var all = known.GroupBy(static each => each.Ranking).ToDictionary(static each => each.Key, static each => each.First());
        return [.. Enumerable.Range(1, count).Select(place => all.GetValueOrDefault(place) ?? new RankInfo { Ranking = place })];
    }
}

/// <summary>The prize for a group of places in a ranking.</summary>
/// <param name="First">The first of these places.</param>
/// <param name="Last">The last of these places; 0 if all following places belong to the group.</param>
/// <param name="NeedPoint">The score that is needed as well; 0 for none.</param>
public sealed record RankRewardInfo(int First, int Last, int NeedPoint, DRRewardGroup? DRRewardGroup)
{
    public static List<RankRewardInfo> Of(int rankId) =>
        [
            .. RankRules
                .BandsOf(GameEntry.ConfigTable.Tables, rankId)
                .Select(static row => new RankRewardInfo(row.Start, row.End, row.NeedPoint, row.RewardItem_Ref)),
        ];

    public bool Has(int place) => First <= place && (Last == 0 || place <= Last);
}

/// <summary>The parameters of <see cref="RankForm"/>.</summary>
public sealed class RankFormParam
{
    /// <summary>The player's own place; 0 for none.</summary>
    public int SelfRanking { get; init; }

    /// <summary>The currency in which the score is counted.</summary>
    public CurrencyType CurrencyType { get; init; }
    public List<RankInfo> RankInfos { get; init; } = [];
    public List<RankRewardInfo> RankRewardInfos { get; init; } = [];

    /// <summary>The least number of places that are shown.</summary>
    public int Max { get; init; } = 100;

    /// <summary>Until when scores change.</summary>
    public int CountingEnd { get; init; }

    /// <summary>When the form closes by itself; 0 for never.</summary>
    public int EndTime { get; init; }

    /// <summary>The name of a picture in Rank/Atlas.</summary>
    public string TitlePath { get; init; } = "";
    public string Desc { get; init; } = "";

    /// <summary>Whether high scores are abbreviated.</summary>
    public bool IsConversionUnit { get; init; }
    public Action? OnBtnTip { get; init; }
}

public sealed record RankRewardFormParam(List<RankRewardInfo> RankRewardInfos, int SelfRanking);

/// <summary>The parameters of the form that announces an activity.</summary>
/// <param name="OnClose">Called once when the form closes, with true if the player has pressed its button.</param>
public sealed record GeneralActivityStartFormParam(
    string Title,
    string Desc,
    string CenterBgPath,
    bool NeedHideTopRightCloseBtn = false,
    Action? OnOpen = null,
    Action<bool>? OnClose = null
)
{
    /// <summary>The condition that the player still has to meet to take part; "" for none.</summary>
    public string Condition { get; init; } = "";

    /// <summary>Whether the button leads to where that condition can be met.</summary>
    public bool HasWay { get; init; }

    /// <summary>The prize of the first place.</summary>
    public IReadOnlyList<CommonRewardInfo> FirstPrize { get; init; } = [];
}

/// <summary>The parameters of the form that shows the first three players.</summary>
/// <param name="TitlePath">The picture of the title. <c>BgPath</c> is that of the background.</param>
public sealed record GeneralTopAwardingFormParam(string TitlePath, string Desc, string BgPath, List<RankInfo> Data, Action? OnClose = null);

/// <summary>Fired when a list of a ranking has changed or ended. After the list has closed, <c>IndexId</c> is "".</summary>
public sealed class RankListActivityViewUpdateEventArgs : GameEvent<RankListActivityViewUpdateEventArgs>
{
    public int ActivityId { get; private set; }
    public string IndexId { get; private set; } = "";

    public static RankListActivityViewUpdateEventArgs Create(int activityId, string indexId)
    {
        var e = Acquire();
        e.ActivityId = activityId;
        e.IndexId = indexId;
        return e;
    }
}
