using GameExpand;

namespace Vantry.Game;

/// <summary>One postcard of the book.</summary>
public sealed class PostcardBookItemData(DRPostcard postcard)
{
    public DRPostcard Postcard => postcard;
    public bool IsUnlock { get; set; }
}

/// <summary>A set of postcards.</summary>
public sealed record PostCardBookItemGrideModel(int PostCardGroupID, List<PostcardBookItemData> model);

/// <summary>The sets of an area.</summary>
public sealed record PostCardTravelAreaGrideModel(int TravelAreaID, List<PostCardBookItemGrideModel> model);

// The collections from journeys, and their red dots.
public sealed partial class TravelMgr
{
    private const string c_Daily = "Daily";
    private const string c_Reward = "Reward";
    private const string c_ProgressReward = "ProgressReward";
    private const string c_CollectReward = "CollectReward";

    public int CurrentPostCardNum { get; private set; }
    public Dictionary<int, PostcardBookItemData> PostcardBookItemDataDic { get; } = [];
    public Dictionary<int, PostCardTravelAreaGrideModel> ListTravelArea { get; } = [];
    public List<PostCardTravelAreaGrideModel> ListOrdinaryTravelArea { get; } = [];
    public List<PostCardTravelAreaGrideModel> ListSpecialTravelArea { get; } = [];

    /// <summary>Sets whose parcel was opened.</summary>
    public List<int> CardGroupRewardIds { get; } = [];

    public static RedDotNode RedDot => GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Travel));
    public static RedDotNode PostcardRedDot => RedDot.GetOrAddChild("PostCard");
    public static RedDotNode AreaRedDot => RedDot.GetOrAddChild("Area");

    /// <summary>Whether an area is ordinary or special, which also decides the branch of its red dots.</summary>
    public static TravelEnum KindOf(int areaId) =>
        Tables.DTTravelArea.GetOrDefault(areaId) is { DestinationType: true } ? TravelEnum.SpecialTravel : TravelEnum.OrdinaryTravel;

    public void USER_TRAVEL_CARD_INFO(Action? action = null) =>
        Scope.Ask<S_USER_TRAVEL_CARD_INFO>(
            new C_USER_TRAVEL_CARD_INFO(),
            reply =>
            {
                CurrentPostCardNum = 0;
                foreach (int id in reply.CardIds)
                {
                    if (PostcardBookItemDataDic.TryGetValue(id, out var card))
                    {
                        card.IsUnlock = true;
                        CurrentPostCardNum++;
                    }
                }

                SetListTravelArea();
                action?.Invoke();
                foreach (int area in ListTravelArea.Keys)
                {
                    RefreshPosrcardRedDot(area);
                }

                C_USER_TRAVEL_AREA_LIST();
            }
        );

    public void C_USER_TRAVEL_AREA_LIST() =>
        Scope.Ask<S_USER_TRAVEL_AREA_LIST>(
            new C_USER_TRAVEL_AREA_LIST(),
            reply =>
            {
                SetAreas(reply.AreaList);
                foreach (int area in TravelArea.Keys)
                {
                    RefreshAreaRedDot(area);
                }

                GameEntry.Event.Fire(this, PostCardUpdateEventArgs.Create());
                GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.DestinationProgress));
            }
        );

    /// <summary>Opens the parcel of a complete set.</summary>
    public void USER_TRAVEL_GET_CARD_PROGRESS_REWARD(int PostCardGroupID, Action<bool> action) =>
        Scope.Claim<S_USER_TRAVEL_GET_CARD_PROGRESS_REWARD>(
            new C_USER_TRAVEL_GET_CARD_PROGRESS_REWARD { PostCardGroupId = PostCardGroupID },
            reply =>
            {
                if (!CardGroupRewardIds.Contains(reply.PostCardGroupId))
                {
                    CardGroupRewardIds.Add(reply.PostCardGroupId);
                    foreach (
                        var area in ListTravelArea.Values.Where(area =>
                            area.model.Exists(set => set.PostCardGroupID == reply.PostCardGroupId)
                        )
                    )
                    {
                        RefreshPosrcardRedDot(area.TravelAreaID);
                    }
                }

                action(false);
            }
        );

    /// <param name="index">1 to 3, for a third, two thirds and all of the area.</param>
    public void C_USER_TRAVEL_PROGRESS_REWARD(int areaId, int index, Action<int> action) =>
        Scope.Claim<S_USER_TRAVEL_PROGRESS_REWARD>(
            new C_USER_TRAVEL_PROGRESS_REWARD { AreaId = areaId, IndexId = index },
            reply =>
            {
                if (TravelArea.TryGetValue(reply.AreaId, out var area))
                {
                    area.ProcessReward.Add(reply.IndexId);
                    RefreshAreaRedDot(reply.AreaId);
                }

                action(reply.IndexId);
            }
        );

    /// <summary>Claims the reward for a first discovery.</summary>
    public void C_USER_TRAVEL_ITEM_UNLOCK_REWARD(int areaId, int configId) =>
        Scope.Claim<S_USER_TRAVEL_ITEM_UNLOCK_REWARD>(
            new C_USER_TRAVEL_ITEM_UNLOCK_REWARD { AreaId = areaId, ConfigId = configId },
            reply =>
            {
                if (TravelArea.TryGetValue(reply.AreaId, out var area))
                {
                    area.ItemUnlockReward.Add(reply.ConfigId);
                    GameEntry.Event.Fire(this, TravelItemUnlockRewardEventArgs.Create(reply.ConfigId));
                    RefreshAreaRedDot(reply.AreaId);
                }
            }
        );

    public void LevelUp(Action onFailed) =>
        Scope.Claim<S_USER_TRAVEL_UP_LEVEL>(
            new C_USER_TRAVEL_UP_LEVEL(),
            reply =>
            {
                SetLevel(reply.Level);
                ThinkingAnalyticsMgr.SetTravelLevel(Level);
                ThinkingAnalyticsMgr.Travel_Levelup(Level);
            },
            onFailed
        );

    public void SetLevel(int level)
    {
        Level = level;
        GameEntry.Event.Fire(this, CurrencyLimitUpdateEventArgs.Create(CurrencyType.TravelTicket, MaxTravelTicket));
        GameEntry.Event.Fire(this, TravelLevelUpdateEventArgs.Create());
    }

    /// <summary>Hides the daily red dot when the player looks at the journeys, until the next day.</summary>
    public static void HideDailyRedDot()
    {
        var daily = RedDot.GetOrAddChild(c_Daily);
        daily.ChangeValue(0);
        SettingManager.SetRedDotValue(daily.RelativePath, (int)TimeUtility.GetNextDayZeroTimeStamp());
    }

    /// <summary>Hides the red dot of a postcard that the player has looked at.</summary>
    public void HideNewUnlockPostcardRedDot(int postcardId)
    {
        if (PostcardBookItemDataDic.GetValueOrDefault(postcardId) is not { IsUnlock: true, Postcard: var card })
        {
            return;
        }

        var node = NodeOf(card.TravelArea, card.PostCardGroup).GetOrAddChild(Name(postcardId));
        if (node.Value > 0)
        {
            node.ChangeValue(0);
            SettingManager.SetRedDotValue(node.RelativePath, 0);
        }
    }

    private static string Name(int id) => id.ToString(CultureInfo.InvariantCulture);

    private static RedDotNode NodeOf(int areaId, int group) =>
        PostcardRedDot.GetOrAddChild(KindOf(areaId).ToString()).GetOrAddChild(Name(group));

    private void InitPostCardData()
    {
        foreach (var row in Tables.DTPostcard.DataList)
        {
            PostcardBookItemDataDic.TryAdd(row.CardID, new PostcardBookItemData(row));
        }
    }

    private void SetListTravelArea()
    {
        ListTravelArea.Clear();
        foreach (var area in PostcardBookItemDataDic.Values.GroupBy(static card => card.Postcard.TravelArea))
        {
            ListTravelArea.Add(
                area.Key,
                new PostCardTravelAreaGrideModel(
                    area.Key,
                    [
                        .. area.GroupBy(static card => card.Postcard.PostCardGroup)
                            .Select(static set => new PostCardBookItemGrideModel(set.Key, [.. set])),
                    ]
                )
            );
        }

        Refill(ListOrdinaryTravelArea, ListTravelArea.Values.Where(static area => KindOf(area.TravelAreaID) == TravelEnum.OrdinaryTravel));
        Refill(ListSpecialTravelArea, ListTravelArea.Values.Where(static area => KindOf(area.TravelAreaID) == TravelEnum.SpecialTravel));
    }

    private void InitRedDot()
    {
        var daily = RedDot.GetOrAddChild(c_Daily);
        daily.ChangeValue(SettingManager.GetRedDotValue(daily.RelativePath, 1) < (int)TimeUtility.GetNextDayZeroTimeStamp() ? 1 : 0);
        foreach (int area in TravelArea.Keys)
        {
            RefreshAreaRedDot(area);
        }
    }

    private void RefreshAreaRedDot(int areaId)
    {
        if (
            !TravelArea.TryGetValue(areaId, out var found) || Tables.DTTravelArea.GetOrDefault(areaId) is not { DestinationType: false } row
        )
        {
            return;
        }

        var node = AreaRedDot.GetOrAddChild(Name(areaId));
        float progress = GetAreaProgress(areaId);
        var steps = TravelRules.ProgressSteps;
        node.GetOrAddChild(c_ProgressReward)
            .ChangeValue(Enumerable.Range(0, steps.Count).Any(i => progress >= steps[i] && !found.ProcessReward.Contains(i + 1)) ? 1 : 0);
        List<int>[] groups =
        [
            row.ExplorationRateGroup1ConfigIds,
            row.ExplorationRateGroup2ConfigIds,
            row.ExplorationRateGroup3ConfigIds,
            row.ExplorationRateGroup4ConfigIds,
        ];
        for (int i = 0; i < groups.Length; i++)
        {
            bool isWaiting = groups[i].Exists(id => found.CollectRewards.Contains(id) && !found.ItemUnlockReward.Contains(id));
            node.GetOrAddChild(c_CollectReward).GetOrAddChild(Name(i + 1)).ChangeValue(isWaiting ? 1 : 0);
        }
    }

    private void RefreshPosrcardRedDot(int areaId)
    {
        foreach (var set in ListTravelArea.GetValueOrDefault(areaId)?.model ?? [])
        {
            var node = NodeOf(areaId, set.PostCardGroupID);
            foreach (var card in set.model.Where(static card => card.IsUnlock))
            {
                var mark = node.GetOrAddChild(Name(card.Postcard.CardID));
                if (mark.Value == 0)
                {
                    mark.ChangeValue(SettingManager.GetRedDotValue(mark.RelativePath, 1));
                }
            }

            node.GetOrAddChild(c_Reward)
                .ChangeValue(
                    set.model.TrueForAll(static card => card.IsUnlock) && !CardGroupRewardIds.Contains(set.PostCardGroupID) ? 1 : 0
                );
        }
    }
}
