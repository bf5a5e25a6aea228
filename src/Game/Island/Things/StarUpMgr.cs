using MergeItem;

namespace Vantry.Game;

/// <summary>How far the player is with the stars of things.</summary>
public sealed class StarUpMgr : MonoSingLeton<StarUpMgr>
{
    public Dictionary<int, StarUpInfo> StarUpInfos { get; } = [];

    // What an answer said that was lost with the connection.
    public override void Init() => Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Initialization(static () => { }));

    public void Initialization(Action onComplete) => Scope.Ask(new C_ITEM_STAR_UP_EFFECT_INFO(), (S_ITEM_STAR_UP_EFFECT_INFO reply) =>
    {
        OnITEM_STAR_UP_EFFECT_INFO(reply);
        onComplete();
    }, onComplete);

    public StarUpInfo GetOrAddStarUpInfo(int chainId)
    {
        if (!StarUpInfos.TryGetValue(chainId, out var info))
        {
            StarUpInfos.Add(chainId, info = StarUpInfo.Create(chainId));
        }
        return info;
    }

    /// <summary>Claims what a star brings. What was gained counts, even if the thing has gone meanwhile.</summary>
    internal bool Claim(C_ITEM_STAR_UP_EFFECT request, Action? onDone) => Scope.Claim(request, (S_ITEM_STAR_UP_EFFECT reply) =>
    {
        ItemMgr.Instance.GetItem(reply.ItemId)?.StarUp?.OnStarUpEffect(reply);
        onDone?.Invoke();
    }, isShown: false);

    /// <summary>Feeds a thing with others.</summary>
    /// <param name="rising">The thing, if it reaches another star.</param>
    /// <param name="place">The land that is kept for what it becomes.</param>
    public Owned Feed(C_ITEM_STAR_UP request, ItemEntity? rising, MetaTile? place) => ItemMgr.Instance.WhileUp.Ask(request, (S_ITEM_STAR_UP reply) =>
    {
        if (rising != null)
        {
            rising.AnimComponent.PlayStarUpAnim();
            rising.RemoveProductInteractiveWorker(false);
            GameEntry.UI.CloseUIForm(UIFormId.ItemStarUpForm);
            GameEntry.UI.CloseUIForm(UIFormId.StarUpForm);
        }
        AnalysisServerMgr.SyncAnalysisServerResourceData(
            reply.Resource, place == null ? null : new OperationResourceParams { SubscribeMetaTiles = [place] }, GameActionType.ItemStarUp);
    }, () =>
    {
        place?.UnsubscribeMetaTile();
        MapMgr.Instance.ReloadMap();
    });

    private void OnITEM_STAR_UP_EFFECT_INFO(S_ITEM_STAR_UP_EFFECT_INFO reply)
    {
        Each(reply.RewardInteractConfigIds, static (info, row) => info.ReceiveRewardStars.Add(row.Star));
        foreach (var each in reply.InteractInfo)
        {
            Each([each.ConfigId], (info, row) =>
            {
                info.SetCountingInfo(row.Star, each.Count);
                info.SetHighestMinigameRating((MiniGameRating)each.Rank);
                info.SetReceivedRewardMinigameRating((MiniGameRating)each.RewardRank);
            });
        }
        Each(reply.RewardConfigId, static (info, row) => info.SetHighestStar(row.Star));
    }

    // Things that this game doesn't know are passed over.
    private void Each(IEnumerable<int> configIds, Action<StarUpInfo, DRItemDef> action)
    {
        foreach (var row in configIds.Select(static id => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id)).OfType<DRItemDef>())
        {
            action(GetOrAddStarUpInfo(row.KeyChain), row);
        }
    }
}

/// <summary>The stars of a chain, and what the player has had of them. All things of the chain share it.</summary>
public sealed class StarUpInfo
{
    private const string c_OwnPlay = "2";

    private readonly Dictionary<int, int> m_CountingInfos = [];

    public int ChainId { get; private init; }

    /// <summary>That of star 1 comes first.</summary>
    public IReadOnlyList<DRStarUpDef> StarUpDefs { get; private init; } = [];

    public int HighestStar { get; private set; }
    public HashSet<int> ReceiveRewardStars { get; } = [];

    /// <summary>A is the best, D is none.</summary>
    public MiniGameRating HighestMinigameRating { get; private set; } = MiniGameRating.D;
    public MiniGameRating ReceivedRewardMinigameRating { get; private set; } = MiniGameRating.D;

    /// <summary>The stars that open its game, call the weather, and make it playful; 0 for none.</summary>
    public int MinigameStar { get; private init; }
    public int SummonWeatherStar { get; private init; }
    public int InteractiveStar { get; private init; }
    public string InteractiveBtnKeyName { get; private init; } = "";
    public string InteractiveBtnName => Texts.Get(InteractiveBtnKeyName);

    public static StarUpInfo Create(int chainId)
    {
        var stars = (ConfigDataManager.Instance.ChainItemDefDicts.GetValueOrDefault(chainId) ?? []).Where(static row => row.Star > 0)
            .Select(static row => GameEntry.ConfigTable.Tables.DTStarUpDef.GetOrDefault(row.ID)).OfType<DRStarUpDef>().OrderBy(static row => row.Star).ToArray();
        var playful = Array.FindLast(stars, static row => ButtonOf(row) != null);
        return new StarUpInfo
        {
            ChainId = chainId, StarUpDefs = stars, MinigameStar = StarWith(static row => row.MiniGame != null),
            SummonWeatherStar = StarWith(static row => row.WeatherCall_Ref != null), InteractiveStar = playful?.Star ?? 0,
            InteractiveBtnKeyName = playful == null ? "" : ButtonOf(playful)![1]
        };

        int StarWith(Predicate<DRStarUpDef> has) => Array.FindLast(stars, has)?.Star ?? 0;
        static List<string>? ButtonOf(DRStarUpDef row) => row.InteractButton.Find(static button => button[0] == c_OwnPlay);
    }

    /// <summary>None for a star that it doesn't have.</summary>
    public DRStarUpDef? RowOf(int star) => StarUpDefs.ElementAtOrDefault(star - 1);

    /// <summary>A number of its own kind; 0 for none.</summary>
    public float ParameterOf(int star) => float.TryParse(RowOf(star)?.Parameters.FirstOrDefault(), CultureInfo.InvariantCulture, out float value) ? value : 0;

    public bool IsReceivedReward(int star) => ReceiveRewardStars.Contains(star);
    public void SetHighestStar(int star) => HighestStar = Math.Max(HighestStar, star);
    public void SetHighestMinigameRating(MiniGameRating rating) => HighestMinigameRating = Better(HighestMinigameRating, rating);
    public void SetReceivedRewardMinigameRating(MiniGameRating rating) => ReceivedRewardMinigameRating = Better(ReceivedRewardMinigameRating, rating);
    public void SetCountingInfo(int star, int count) => m_CountingInfos[star] = count;
    public int GetCountingInfo(int star) => m_CountingInfos.GetValueOrDefault(star);
    public void Count(int star, int delta) => m_CountingInfos[star] = GetCountingInfo(star) + delta;

    private static MiniGameRating Better(MiniGameRating old, MiniGameRating rating) => rating > 0 && rating < old ? rating : old;
}
