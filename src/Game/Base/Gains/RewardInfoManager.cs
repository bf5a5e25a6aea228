using CommonMap;

namespace Vantry.Game;

/// <summary>Collects gains in lists, and shows them.</summary>
public static class RewardInfoManager
{
    private const float c_RetrySeconds = 0.3f;
    private static readonly UIFormId[] s_BlockingForms =
    [
        UIFormId.PlotStoryForm,
        UIFormId.PlayerLevelUpForm,
        UIFormId.LoadingResourceForm,
        UIFormId.ChangeTransitionForm,
    ];

    /// <summary>The gains of a change-set, in its order.</summary>
    public static List<CommonRewardInfo> GetResourceInfo(RESOURCE? resource)
    {
        if (resource == null)
        {
            Log.Error("GetResourceInfo Resource is null");
            return [];
        }

        return
        [
            .. resource.AddElf.Select(static elf => OneOf(elf.ConfigId ?? 0)),
            .. resource.WaitPlaceItems.Select(static item => OneOf(item.ItemConfigId != 0 ? item.ItemConfigId : item.ConfigId)),
            .. resource.AddHomeItems.Select(static item => OneOf(item.ConfigId)),
            .. GetCurrencies(resource.ChangeCurrency),
            .. resource
                .ChangeProps.Where(static prop => prop.Quantity >= 1)
                .Select(static prop => new CommonRewardInfo(prop.PropId, prop.Quantity)),
            .. GetCollected(resource),
        ];
    }

    /// <summary>The gains of a change-set, sorted by quality. Each kind occurs once, and costs are subtracted.</summary>
    public static List<CommonRewardInfo> GetRewardInfo(RESOURCE resource) =>
        Merge([
            .. resource.AddElf.Select(static elf => OneOf(elf.ConfigId ?? 0)),
            .. resource.WaitPlaceItems.Concat(resource.AddHomeItems).Select(static item => OneOf(item.ConfigId)),
            .. GetCurrencies(resource.ChangeCurrency),
            .. resource.ChangeProps.Select(static prop => new CommonRewardInfo(prop.PropId, prop.Quantity)),
            .. GetCollected(resource),
        ]);

    public static void ChangeCurrcy(RESOURCE Resource, List<CommonRewardInfo> RewardInfolist) =>
        RewardInfolist.AddRange(GetCurrencies(Resource.ChangeCurrency));

    internal static IEnumerable<CommonRewardInfo> GetCurrencies(CURRENCY? currency)
    {
        (int Id, int? Count)[] all =
            currency == null
                ? []
                :
                [
                    (1, currency.Gold),
                    (3, currency.Diamond),
                    (2, currency.Wood),
                    (7, currency.Exp),
                    (5, currency.HandbookPoint),
                    (33, currency.DressHandbookPoint),
                ];
        return all.Where(static gain => gain.Count > 0).Select(static gain => new CommonRewardInfo(gain.Id, gain.Count!.Value));
    }

    public static List<CommonRewardInfo> Merge(IEnumerable<CommonRewardInfo> rewards)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return
        [
            .. GetRewardIntegrationInfo(rewards)
                .Select(static each => new CommonRewardInfo(each.Key, each.Value))
                .OrderByDescending(reward => tables.GetItemQuality(reward.configId))
                .ThenBy(static reward => reward.configId),
        ];
    }

    public static Dictionary<int, int> GetRewardIntegrationInfo(IEnumerable<CommonRewardInfo> allReward) =>
        allReward
            .GroupBy(static reward => reward.configId)
            .ToDictionary(static same => same.Key, static same => same.Sum(static reward => reward.Count));

    public static Dictionary<int, int> GetRewardIntegrationInfo(IEnumerable<int>? configIds) =>
        GetRewardIntegrationInfo(GetRewardInfoByRewardGroupIdList(configIds));

    /// <summary>Everything that a reward group can give.</summary>
    public static List<CommonRewardInfo> GetRewardInfoByRewardGroupId(int configId)
    {
        if (GameEntry.ConfigTable.Tables.DTRewardGroup.GetOrDefault(configId) is { } row)
        {
            return [.. row.RewardList.SelectMany(static draw => draw).Select(static reward => new CommonRewardInfo(reward.ID, reward.Num))];
        }

        Log.Error($"奖励组表不存在id为 {configId} 的配置信息");
        return [];
    }

    public static List<CommonRewardInfo> GetRewardInfoByRewardGroupIdList(IEnumerable<int>? configIds) =>
        [.. (configIds ?? []).SelectMany(GetRewardInfoByRewardGroupId)];

    /// <summary>Reads "id,count;id,count". Parts that aren't two numbers are ignored.</summary>
    public static List<CommonRewardInfo> ParseRewardString(string? serverStr) => Rewards(RewardText.Parse(serverStr));

    /// <summary>Reads "id,count,weight|id,count,weight".</summary>
    public static List<CommonRewardInfo> ParseRewardStringWithWight(string? serverStr) =>
        Rewards(RewardText.Parse(serverStr, '|', hasWeights: true));

    public static void OpenRewardInfo(RESOURCE? resource, Action? onClose = null, object? extraParam = null, Action? onShow = null)
    {
        if (GetResourceInfo(resource) is { Count: > 0 } gains)
        {
            OpenRewardInfo(gains, onClose, extraParam, onShow);
        }

        ReportOverflow(resource);
    }

    /// <summary>Shows the gains of a change-set, and then calls <paramref name="then"/>; at once if there are none.</summary>
    public static void Show(RESOURCE? resource, Action? then, object? extraParam = null)
    {
        if (resource != null && GetResourceInfo(resource) is { Count: > 0 } gains)
        {
            OpenRewardInfo(gains, then, extraParam);
        }
        else
        {
            then?.Invoke();
        }

        ReportOverflow(resource);
    }

    /// <summary>Shows the gains of several change-sets as one.</summary>
    public static void Show(List<RESOURCE?> resources)
    {
        if (Merge(resources.OfType<RESOURCE>().SelectMany(GetResourceInfo)) is { Count: > 0 } gains)
        {
            OpenRewardInfo(gains);
        }

        resources.ForEach(ReportOverflow);
    }

    /// <summary>Shows gains. When the player closes the form, they fly to their places.</summary>
    public static void OpenRewardInfo(
        List<CommonRewardInfo> rewards,
        Action? onClose = null,
        object? extraParam = null,
        Action? onShow = null
    )
    {
        var param = new ParamReward(rewards, null, extraParam, onShow);
        param.onClose = () =>
        {
            onClose?.Invoke();
            CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(default, rewards, param.Places);
            GameEntry.UIPopupMgr.DelayForGains();
        };
        PendingRewards.Instance.Gains.Enqueue(param);
        ShowNext();
    }

    /// <summary>Shows the next gains that were waiting.</summary>
    public static void ShowNext()
    {
        var waiting = PendingRewards.Instance.Gains;
        if (waiting.Count > 0 && Array.Exists(s_BlockingForms, static form => GameEntry.UI.IsOpenOrLoading(form)))
        {
            // Gains wait until the open story or the new level has been told, and until the map is in view.
            Scope.Program.Delay(c_RetrySeconds, ShowNext);
        }
        else if (waiting.TryPeek(out var next) && GameEntry.UI.OpenUIForm(UIFormId.RewardInfoForm, next) != null)
        {
            waiting.Dequeue();
        }
    }

    // Currency beyond the player's limit lies on the island as an item. A message says so as soon as the island is in view.
    private static void ReportOverflow(RESOURCE? resource)
    {
        var overflow = PendingRewards.Instance.Overflow;
        bool isWaiting = overflow.Count > 0;
        if (resource != null)
        {
            foreach (var item in resource.WaitPlaceItems.Concat(resource.ChangeItems))
            {
                if (item.OverflowCurrencyQuantity > 0)
                {
                    var row = GameEntry.ConfigTable.Tables.DTItemDef[(int)item.ConfigId];
                    overflow[(int)row.OverflowCurrencyType] = item.OverflowCurrencyQuantity;
                }
            }
        }

        if (!isWaiting && overflow.Count > 0)
        {
            Scope.Program.Run(ShowMessages());
        }

        IEnumerator<Wait> ShowMessages()
        {
            yield return Wait.Until(static () =>
                PendingRewards.Instance.Gains.Count == 0 && GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog)
            );
            foreach (var (currency, amount) in overflow)
            {
                TipsForm.ShowMessage(Texts.Get("Tips/Spilled", GameResourceMgr.GetResourceName(currency), amount));
            }

            overflow.Clear();
        }
    }

    private static CommonRewardInfo OneOf(long configId) => new((int)configId, 1);

    // Gains that are added to collections.
    private static IEnumerable<CommonRewardInfo> GetCollected(RESOURCE resource) =>
        [
            .. resource.AddUserPersonality.Select(static personality => OneOf(personality.PersonalityId)),
            .. resource.AddUserDress.Select(static dress => OneOf(dress.ItemId)),
            .. resource.AddElfDress.Select(static dress => OneOf(dress.ItemId)),
            .. resource.AddUserEmoji.Select(static emoji => OneOf(emoji)),
            .. resource
                .ChangeHomeProps.Where(static prop => prop.Quantity >= 1)
                .Select(static prop => new CommonRewardInfo(prop.PropId, prop.Quantity)),
            .. resource.AddLanternId.Select(static lantern => OneOf(lantern)),
        ];

    private static List<CommonRewardInfo> Rewards(IEnumerable<(int Id, int Count)> rewards) =>
        [.. rewards.Select(static reward => new CommonRewardInfo(reward.Id, reward.Count))];

    // A manager, so that the gains are discarded at the next login.
    private sealed class PendingRewards : SingLeton<PendingRewards>
    {
        public Queue<ParamReward> Gains { get; } = [];

        /// <summary>By currency, how much of it lies on the island.</summary>
        public Dictionary<int, int> Overflow { get; } = [];
    }
}
