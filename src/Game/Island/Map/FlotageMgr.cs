using GameExpand;

namespace Vantry.Game;

/// <summary>
/// Things that drift over the map with the weather. The server decides what comes and when, and what the player gets for collecting it.
/// </summary>
public sealed class FlotageMgr : MonoSingLeton<FlotageMgr>
{
    private const int c_Priority = 100;
    private const int c_CandidatePlaces = 8;
    private const float c_CameraSeconds = 0.5f;

    private readonly Dictionary<string, FlotageEntity> m_FlotageDic = [];

    // The entities of all of them, including those that are still loading.
    private readonly Dictionary<string, int> m_FlotageEntityIdDic = [];
    private bool m_IsShowRewardForm;
    private Owned? m_NextTimer;
    private Owned? m_ListRequest;
    private Action? m_FriendMapFormUpdateLeftTxtUIAction;

    /// <summary>Called with the number that the player has collected on the friend's map. The feature for friends sets it.</summary>
    public static Action<int> OnCollectedAtFriend { get; set; } = static _ => { };

    /// <summary>When the next ones come; 0 for never.</summary>
    public int NextFlotageGeneratedTime { get; private set; }

    /// <summary>How many the player may collect on friends' maps in a day.</summary>
    public static int GoFriendHomeTotalFlotageCount =>
        GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.TotalFlotageCount
        + UserDataManager.Instance.GetEffectiveRightsValue((RightsType.AddCollectFlotageCount, 0));

    public IEnumerable<FlotageEntity> All => m_FlotageDic.Values;

    /// <summary>Asks the server for the content of what the player has collected.</summary>
    public void Collect(C_CLICK_FLOTAGE request, ProtoCheckType check)
    {
        bool isShown = m_IsShowRewardForm;
        m_IsShowRewardForm = false;
        Scope.Ask(
            request,
            (S_CLICK_FLOTAGE reply) =>
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, reply.OperationCode, GameActionType.ItemClickGenerate);
                if (isShown)
                {
                    RewardInfoManager.OpenRewardInfo(reply.Resource);
                }
            },
            NotifyServerGetFlotage,
            check
        );
    }

    /// <summary>Asks the server what drifts over this map. On the home island there is nothing.</summary>
    public void NotifyServerGetFlotage()
    {
        if (MapMgr.Instance.MapDef is null or { MapType: MapType.Mock })
        {
            return;
        }

        m_ListRequest?.End();
        m_ListRequest = MapMgr.Instance.isFriendMap
            ? Scope.Ask(
                new C_GET_FRIEND_FLOTAGE { FriendUserId = RoleMgr.GetVisitedFriend() },
                (S_GET_FRIEND_FLOTAGE reply) => CreateFlotage(reply.Flotages, reply.NextCreateTime)
            )
            : Scope.Ask(new C_GET_FLOTAGE(), (S_GET_FLOTAGE reply) => CreateFlotage(reply.Flotages, reply.NextCreateTime));
    }

    public void CreateFlotage(string flotageId, int configId, int destroyTime)
    {
        if (GameEntry.ConfigTable.Tables.DTFlotage.GetOrDefault(configId) is not { } row)
        {
            Log.Error($"漂浮物配置表不存在id为 {configId} 的数据行");
            return;
        }

        if (m_FlotageEntityIdDic.ContainsKey(flotageId) || configId == Flotage.Advert && MapMgr.Instance.isFriendMap)
        {
            return;
        }

        // World coordinates grow upwards, so <c>Top</c> is the lower edge.
        var bounds = MapMgr.Instance.MapBounds;
        float above = bounds.Height * (1 + Random.Shared.NextSingle() * 0.1f);
        float middle = bounds.Height * (0.45f + Random.Shared.NextSingle() * 0.2f);
        var (start, end) = row.FlyType switch
        {
            1 => (new Vector2(bounds.Left - 5, bounds.Top + above), new Vector2(bounds.Right + 15, bounds.Bottom - middle)),
            2 => (new Vector2(bounds.Left - 30, bounds.Top + above), new Vector2(bounds.Right + 15, bounds.Bottom - above - 10)),
            // Things that hover stay where they appear, so that is near the place at which the player is looking.
            _ => (
                Enumerable
                    .Range(0, c_CandidatePlaces)
                    .Select(static _ => TileMgr.Instance.GetRandomWalkablePos().ToVector2())
                    .MinBy(GetDistanceToCamera),
                new Vector2(bounds.Right, bounds.Bottom)
            ),
        };

        int id = m_FlotageEntityIdDic[flotageId] = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<FlotageEntity>(
            $"Item/{row.Prefab}",
            "FlyItem",
            c_Priority,
            new FlotageEntityData(id, start.ToVector3())
            {
                FlotageId = flotageId,
                DRFlotage = row,
                EndPos = end,
                DestroyTime = destroyTime,
                OnShow = entity => m_FlotageDic[flotageId] = entity,
            }
        );
    }

    public void RemoveFlotage(string flotageId)
    {
        if (m_FlotageEntityIdDic.Remove(flotageId, out int entityId))
        {
            m_FlotageDic.Remove(flotageId);
            GameEntry.Entity.TryHideEntity(entityId);
        }
    }

    /// <summary>
    /// Removes what the player has just collected. A reply that is already on its way would show it again, so the server is asked once
    /// more.
    /// </summary>
    internal void RemoveCollected(string flotageId)
    {
        RemoveFlotage(flotageId);
        if (m_ListRequest is { IsAlive: true })
        {
            NotifyServerGetFlotage();
        }
    }

    /// <summary>Removes everything, because the weather has ended.</summary>
    public void RemoveAllFlotage()
    {
        WaitFor(0);
        foreach (string id in m_FlotageEntityIdDic.Keys.ToArray())
        {
            RemoveFlotage(id);
        }
    }

    /// <summary>Collects something on a friend's map. The reward goes into the bag that the player uses there.</summary>
    public void NotifyServerClickFriendFlotage(string itemId, Vector3 pos) =>
        Scope.Ask(
            new C_CLICK_FRIEND_FLOTAGE { FriendUserId = RoleMgr.GetVisitedFriend(), FlotageID = itemId },
            (S_CLICK_FRIEND_FLOTAGE reply) =>
            {
                GameEntry.Event.Fire(
                    this,
                    PutItemInBackpackEventArgs.Create(pos, [.. reply.Resource.WaitPlaceItems.Select(static item => (int)item.ConfigId)])
                );
                UserDataManager.Instance.SetDailyFriendFlotageCount(reply.FriendFlotageTotalCount ?? 0);
                OnCollectedAtFriend(reply.FriendFlotageCount ?? 0);
                m_FriendMapFormUpdateLeftTxtUIAction?.Invoke();
            },
            NotifyServerGetFlotage
        );

    /// <summary>Moves the camera to something that drifts by, or tells that there is nothing.</summary>
    public void ShowDrifting()
    {
        var nearest = All.Where(static flotage => flotage is { Available: true, DRFlotage.ID: not Flotage.Advert })
            .MinBy(static flotage => GetDistanceToCamera(flotage.Node.Position.ToVector2()));
        if (nearest == null)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NothingDriftsBy"));
            return;
        }

        nearest.ShowHighlight();
        GameEntry.CameraManager.SetCameraMove(nearest.Node.Position.ToVector2(), c_CameraSeconds);
    }

    /// <summary>Shows the next reward in a form.</summary>
    public void SetChestRewardForm() => m_IsShowRewardForm = true;

    /// <summary>Sets what is called when the player has collected something on a friend's map.</summary>
    public void AddAction(Action? action) => m_FriendMapFormUpdateLeftTxtUIAction = action;

    private static float GetDistanceToCamera(Vector2 place) => Vector2.Distance(place, GameEntry.CameraManager.Position2D);

    private void CreateFlotage(IEnumerable<FLOTAGE> flotages, int next)
    {
        WaitFor(next);
        foreach (var flotage in flotages)
        {
            CreateFlotage(flotage.FlotageID, flotage.FlotageConfigID, flotage.DestroyTime);
        }
    }

    private void WaitFor(int next)
    {
        NextFlotageGeneratedTime = next;
        m_NextTimer?.End();
        m_NextTimer =
            next == 0
                ? null
                : Scope.Repeat(
                    1,
                    () =>
                    {
                        if (TimeUtility.GetClientEpochTimestamp() >= next)
                        {
                            WaitFor(0);
                            NotifyServerGetFlotage();
                        }
                    }
                );
    }
}
