using MergeItem;

namespace Vantry.Game;

/// <summary>What the player has reached with the stars of items.</summary>
public sealed class StarUpMgr : MonoSingLeton<StarUpMgr>
{
    public Dictionary<int, StarUpInfo> StarUpInfos { get; } = [];

    public void Initialization(Action onComplete) => Scope.KeepUpToDate(RequestInfo, onComplete);

    private void RequestInfo(Action onComplete) =>
        Scope.Ask(
            new C_ITEM_STAR_UP_EFFECT_INFO(),
            (S_ITEM_STAR_UP_EFFECT_INFO reply) =>
            {
                OnITEM_STAR_UP_EFFECT_INFO(reply);
                onComplete();
            },
            onComplete
        );

    public StarUpInfo GetOrAddStarUpInfo(int chainId)
    {
        if (!StarUpInfos.TryGetValue(chainId, out var info))
        {
            info = StarUpInfo.Create(chainId);
            StarUpInfos.Add(chainId, info);
        }

        return info;
    }

    /// <summary>Claims what a star brings. The gains count even if the item has disappeared in the meantime.</summary>
    internal bool Claim(C_ITEM_STAR_UP_EFFECT request, Action? onDone) =>
        Scope.Claim(
            request,
            (S_ITEM_STAR_UP_EFFECT reply) =>
            {
                ItemMgr.Instance.GetItem(reply.ItemId)?.StarUp?.OnStarUpEffect(reply);
                onDone?.Invoke();
            },
            isShown: false,
            check: request.Rank > 0 ? ProtoCheckType.Retry : ProtoCheckType.None
        );

    /// <summary>Uses up other items to raise the star of one.</summary>
    /// <param name="rising">The item, if it reaches the next star; otherwise null.</param>
    /// <param name="place">The place that is kept free for the item with its new star.</param>
    public Owned RequestStarUp(C_ITEM_STAR_UP request, ItemEntity? rising, MetaTile? place) =>
        ItemMgr.Instance.WhileUp.Ask(
            request,
            (S_ITEM_STAR_UP reply) =>
            {
                if (rising != null)
                {
                    rising.AnimComponent.PlayStarUpAnim();
                    rising.RemoveProductInteractiveWorker(false);
                    GameEntry.UI.CloseUIForm(UIFormId.ItemStarUpForm);
                    GameEntry.UI.CloseUIForm(UIFormId.StarUpForm);
                }

                AnalysisServerMgr.SyncAnalysisServerResourceData(
                    reply.Resource,
                    place == null ? null : new OperationResourceParams { SubscribeMetaTiles = [place] },
                    GameActionType.ItemStarUp
                );
            },
            () =>
            {
                place?.UnsubscribeMetaTile();
                MapMgr.Instance.ReloadMap();
            }
        );

    private void OnITEM_STAR_UP_EFFECT_INFO(S_ITEM_STAR_UP_EFFECT_INFO reply)
    {
        ForEachKnown(reply.RewardInteractConfigIds, static (info, row) => info.ReceiveRewardStars.Add(row.Star));
        foreach (var reached in reply.InteractInfo)
        {
            ForEachKnown(
                [reached.ConfigId],
                (info, row) =>
                {
                    info.SetCountingInfo(row.Star, reached.Count);
                    info.SetHighestMinigameRating((MiniGameRating)reached.Rank);
                    info.SetReceivedRewardMinigameRating((MiniGameRating)reached.RewardRank);
                }
            );
        }

        ForEachKnown(reply.RewardConfigId, static (info, row) => info.SetHighestStar(row.Star));
    }

    // Kinds that aren't in the tables are ignored.
    private void ForEachKnown(IEnumerable<int> configIds, Action<StarUpInfo, DRItemDef> action)
    {
        foreach (var row in configIds.Select(static id => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id)).OfType<DRItemDef>())
        {
            action(GetOrAddStarUpInfo(row.KeyChain), row);
        }
    }
}

/// <summary>The stars of a chain, and what the player has reached with them. All items of the chain share this.</summary>
public sealed class StarUpInfo
{
    private const string c_OwnPlay = "2";

    private readonly Dictionary<int, int> m_CountingInfos = [];

    public int ChainId { get; private init; }

    /// <summary>The rows of the stars, from the first on.</summary>
    public IReadOnlyList<DRStarUpDef> StarUpDefs { get; private init; } = [];

    public int HighestStar { get; private set; }
    public HashSet<int> ReceiveRewardStars { get; } = [];

    /// <summary>A is the best rating. D is also the value if the game hasn't been played.</summary>
    public MiniGameRating HighestMinigameRating { get; private set; } = MiniGameRating.D;
    public MiniGameRating ReceivedRewardMinigameRating { get; private set; } = MiniGameRating.D;

    /// <summary>The stars that unlock a small game, the call of a weather, and a scene; 0 for none.</summary>
    public int MinigameStar { get; private init; }
    public int SummonWeatherStar { get; private init; }
    public int InteractiveStar { get; private init; }
    public string InteractiveBtnKeyName { get; private init; } = "";
    public string InteractiveBtnName => Texts.Get(InteractiveBtnKeyName);

    public static StarUpInfo Create(int chainId)
    {
        var stars = (ConfigDataManager.Instance.ChainItemDefDicts.GetValueOrDefault(chainId) ?? [])
            .Where(static row => row.Star > 0)
            .Select(static row => GameEntry.ConfigTable.Tables.DTStarUpDef.GetOrDefault(row.ID))
            .OfType<DRStarUpDef>()
            .OrderBy(static row => row.Star)
            .ToArray();

        var playful = Array.FindLast(stars, static row => ButtonOf(row) != null);
        return new StarUpInfo
        {
            ChainId = chainId,
            StarUpDefs = stars,
            MinigameStar = StarWith(static row => row.MiniGame != null),
            SummonWeatherStar = StarWith(static row => row.WeatherCall_Ref != null),
            InteractiveStar = playful?.Star ?? 0,
            InteractiveBtnKeyName = playful == null ? "" : ButtonOf(playful)![1],
        };

        int StarWith(Predicate<DRStarUpDef> has) => Array.FindLast(stars, has)?.Star ?? 0;
        static List<string>? ButtonOf(DRStarUpDef row) => row.InteractButton.Find(static button => button[0] == c_OwnPlay);
    }

    /// <summary>The row of a star; null if the chain doesn't have it.</summary>
    public DRStarUpDef? RowOf(int star) => StarUpDefs.ElementAtOrDefault(star - 1);

    /// <summary>A number whose meaning depends on the chain; 0 if there is none.</summary>
    internal float ParameterOf(int star) =>
        float.TryParse(RowOf(star)?.Parameters.FirstOrDefault(), CultureInfo.InvariantCulture, out float value) ? value : 0;

    public bool IsReceivedReward(int star) => ReceiveRewardStars.Contains(star);

    public void SetHighestStar(int star) => HighestStar = Math.Max(HighestStar, star);

    public void SetHighestMinigameRating(MiniGameRating rating) => HighestMinigameRating = GetBetter(HighestMinigameRating, rating);

    public void SetReceivedRewardMinigameRating(MiniGameRating rating) =>
        ReceivedRewardMinigameRating = GetBetter(ReceivedRewardMinigameRating, rating);

    public void SetCountingInfo(int star, int count) => m_CountingInfos[star] = count;

    public int GetCountingInfo(int star) => m_CountingInfos.GetValueOrDefault(star);

    public void Count(int star, int delta) => m_CountingInfos[star] = GetCountingInfo(star) + delta;

    private static MiniGameRating GetBetter(MiniGameRating old, MiniGameRating rating) => rating > 0 && rating < old ? rating : old;
}
