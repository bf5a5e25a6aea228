using CommonMap;
using Google.Protobuf;
using Merge;
using Stage;

namespace Vantry.Game;

/// <summary>The bubbles of a map. They contain items that found no free land, or dew. The server doesn't store their places.</summary>
public sealed class BubbleMgr : SingLeton<BubbleMgr>
{
    private const int c_Columns = 6;
    private const int c_Slots = 36;
    private const int c_Priority = 95;
    private const float c_BubbleRadius = 2.5f;
    private const float c_CameraSeconds = 0.5f;
    private static readonly (int X, int Y) m_BubbleStartCoord = (-22, 9);
    private readonly Dictionary<string, BubbleEntity> m_BubbleDic = [];

    // The data of all bubbles on the map, including those that are still loading.
    private readonly Dictionary<string, BubbleEntityData> m_BubbleEntityIdDic = [];

    // Bubbles of the island, even while it is left, because they count against the limit.
    private readonly Dictionary<string, BubbleInfo> m_BubbleInfoDic = [];
    private readonly Scope m_Listeners = new("BubbleMgr");
    private int m_NextBubblleCoordIndex;
    private string m_Explained = "";

    public IEnumerable<BubbleEntity> All => m_BubbleDic.Values;
    public int BubbleCount => m_BubbleEntityIdDic.Count;
    public bool BubbleNumIsReachedLimit => m_BubbleInfoDic.Count >= GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BubbleLimit;

    /// <summary>Whether the player can arrange the bubbles in rows.</summary>
    internal static bool CanOrganize => UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.OrganizeBubble, 0));

    /// <summary>Whether a harvest has room on free land or in a bubble.</summary>
    public static bool HasRoomFor(int configId, Vector2 from)
    {
        var row = GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId);
        return !Instance.BubbleNumIsReachedLimit
            || TileMgr.Instance.EmptyLivingTiles.Count > 0
                && TileMgr.Instance.GetNearbyEmptyMetaTile(from, 1, 1, -1, row?.W ?? 1, row?.H ?? 1) != null;
    }

    /// <summary>How many items of a kind wait in the island's bubbles.</summary>
    public int CountOf(int configId) =>
        m_BubbleInfoDic
            .Values.SelectMany(static bubble => bubble.BubbleContentInfos)
            .Where(content => content.ItemConfigId == configId)
            .Sum(static content => content.Count);

    /// <summary>Whether an item of a certain sort waits in the island's bubbles.</summary>
    public bool Holds(Predicate<DRItemDef> isMeant) =>
        m_BubbleInfoDic
            .Values.SelectMany(static bubble => bubble.BubbleContentInfos)
            .Any(content => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(content.ItemConfigId) is { } item && isMeant(item));

    /// <summary>Whether a bubble covers a place, so that a tap there would touch the bubble.</summary>
    public bool Covers(Vector2 place) =>
        m_BubbleDic.Values.Any(bubble => Vector2.Distance(bubble.Node.Position.ToVector2(), place) < c_BubbleRadius);

    public override void Dispose()
    {
        RemoveSocketProtoListener();
        base.Dispose();
    }

    public void AddSocketProtoListener()
    {
        m_Listeners.Restart();
        m_Listeners.Handle<S_MAP_OPEN_BUBBLE>(OnMAP_OPEN_BUBBLE);
        m_Listeners.Handle<S_STAGE_OPEN_BUBBLE>(reply =>
        {
            var place = OnOpened(reply.ChangeBubble is { } bubble ? FromStage(bubble) : null, reply.OperationCode);
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, new OperationResourceParams { ItemStartPos = place });
        });
        m_Listeners.Subscribe<GuideEventArgs>(e =>
        {
            // The camera moves only now, because the player may have moved it since the guide was queued.
            if (
                e is { GuideMonment: GuideMonment.GuideStart, GuideID: GuideID.Trigger_Bubble }
                && (GetBubble(m_Explained) ?? All.FirstOrDefault()) is { } bubble
            )
            {
                m_Listeners.Run(GlideTo(bubble.Node.Position.ToVector2()));
            }
        });

        m_Listeners.Handle<S_OPEN_HEALING_BOBBLE>(static reply =>
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, reply.OperationCode)
        );
    }

    public void RemoveSocketProtoListener() => m_Listeners.End();

    // If "Go" was tapped just before, its glide ends first.
    private static IEnumerator<Wait> GlideTo(Vector2 place)
    {
        yield return Wait.Until(() => GameEntry.CameraManager.SetCameraMove(place, c_CameraSeconds));
    }

    /// <param name="startPos">The place of the bubble; zero to choose one.</param>
    public BubbleInfo AnalysisServerBubbleData(BUBBLE server, Vector3 startPos = default)
    {
        var type = (BubbleType)(byte)(server.BubbleType ?? 0);
        return new BubbleInfo(server.BubbleId, type, startPos == Vector3.Zero ? GetNewBubblePos() : startPos)
        {
            HealingPower = type == BubbleType.HealingBubble ? (int)server.Quantity : 0,
            BubbleContentInfos =
            [
                .. server.Items.Select(static item => new BubbleContentInfo(item.Index ?? 0, (int)item.ConfigId, (int)item.Quantity)),
            ],
        };
    }

    public List<BubbleInfo> AnalysisServerBubbleData(IEnumerable<BUBBLE> servers, Vector3 startPos = default) =>
        [.. servers.Select(server => AnalysisServerBubbleData(server, startPos))];

    /// <param name="onComplete">Called when the bubble is visible.</param>
    /// <param name="isHarvest">Whether an elf carries the bubble.</param>
    public void CreateBubble(BubbleInfo bubbleInfo, Action<BubbleEntity>? onComplete = null, bool isHarvest = false)
    {
        AddBubbleInfo(bubbleInfo);
        if (m_BubbleEntityIdDic.TryGetValue(bubbleInfo.BubbleId, out var known))
        {
            // The server has put more items into a bubble that is on the map already.
            WhenShown(known, bubble => bubble.UpdateInfo(bubbleInfo));
            WhenShown(known, onComplete);
            return;
        }

        var data = new BubbleEntityData(GameEntry.Entity.GenerateSerialId(), bubbleInfo.Pos)
        {
            BubbleInfo = bubbleInfo,
            OnShow = OnShowBubbleEntity,
        };
        data.OnShow += onComplete;
        m_BubbleEntityIdDic.Add(bubbleInfo.BubbleId, data);
        var type = bubbleInfo.BubbleType == BubbleType.HealingBubble ? typeof(HealingBubbleEntity) : typeof(ItemBubbleEntity);
        GameEntry.Entity.ShowEntity(type, "BubbleEntity", "Bubble", c_Priority, data);
        if (!isHarvest)
        {
            QueueBubbleGuide(bubbleInfo.BubbleId);
        }
    }

    /// <summary>Explains bubbles by this one, unless the player knows them.</summary>
    internal void QueueBubbleGuide(string bubbleId)
    {
        m_Explained = bubbleId;
        GameEntry.UIPopupMgr.AddPopup(GuideID.Trigger_Bubble);
    }

    public void OnShowBubbleEntity(BubbleEntity bubble) => m_BubbleDic[bubble.BubbleId] = bubble;

    public void CreateBubble(BUBBLE? server, Vector3 startPos = default, Action<BubbleEntity>? onComplete = null)
    {
        if (server != null)
        {
            CreateBubble(AnalysisServerBubbleData(server, startPos), onComplete);
        }
    }

    /// <param name="onComplete">Called when all bubbles are visible.</param>
    public void CreateBubble(IReadOnlyCollection<BUBBLE> servers, Vector3 startPos = default, Action? onComplete = null)
    {
        int loading = servers.Count;
        if (loading == 0)
        {
            onComplete?.Invoke();
        }

        foreach (var server in servers)
        {
            CreateBubble(
                server,
                startPos,
                _ =>
                {
                    if (--loading == 0)
                    {
                        onComplete?.Invoke();
                    }
                }
            );
        }
    }

    /// <summary>Shows the bubbles of a stage, whose messages have the same fields.</summary>
    public void CreateBubble(IReadOnlyCollection<STAGE_BUBBLE> servers, Vector3 startPos = default, Action? onComplete = null) =>
        CreateBubble([.. servers.Select(FromStage)], startPos, onComplete);

    public void AddBubbleInfo(BubbleInfo bubbleInfo) => m_BubbleInfoDic[bubbleInfo.BubbleId] = bubbleInfo;

    public void AddBubbleInfo(List<BubbleInfo> bubbleInfos) => bubbleInfos.ForEach(AddBubbleInfo);

    public void RemoveBubbleInfo(string bubbleId) => m_BubbleInfoDic.Remove(bubbleId);

    /// <summary>Makes the bubbles match the server's data.</summary>
    internal void Reconcile(IReadOnlyCollection<BUBBLE> servers)
    {
        foreach (string id in m_BubbleEntityIdDic.Keys.Except(servers.Select(static server => server.BubbleId)).ToArray())
        {
            RemoveBubble(id);
        }

        foreach (var server in servers)
        {
            if (GetBubble(server.BubbleId) is { } bubble)
            {
                UpdateBubble(bubble, server);
            }
            else
            {
                CreateBubble(server);
            }
        }
    }

    public void RemoveBubble(string bubbleId)
    {
        RemoveBubbleInfo(bubbleId);
        m_BubbleDic.Remove(bubbleId);
        if (m_BubbleEntityIdDic.Remove(bubbleId, out var data))
        {
            GameEntry.Entity.TryHideEntity(data.Id);
        }

        if (BubbleCount == 0)
        {
            GameEntry.UIPopupMgr.RemovePopup(GuideID.Trigger_Bubble);
        }
    }

    public void RemoveAllBubble()
    {
        if (MapMgr.Instance.IsInStageMap)
        {
            // Bubbles of stages don't count against the island's limit.
            m_BubbleEntityIdDic.Keys.ToList().ForEach(RemoveBubbleInfo);
        }

        foreach (var data in m_BubbleEntityIdDic.Values)
        {
            GameEntry.Entity.TryHideEntity(data.Id);
        }

        m_BubbleEntityIdDic.Clear();
        m_BubbleDic.Clear();
        m_NextBubblleCoordIndex = 0;
    }

    public BubbleEntity? GetBubble(string bubbleId) => m_BubbleDic.GetValueOrDefault(bubbleId);

    /// <summary>Opens all bubbles, or none if there are more bubbles than free tiles.</summary>
    public void OpenAllBubble()
    {
        if (GameEntry.InputManager.Board.EmptyLivingTiles.Count < BubbleCount)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
            return;
        }

        foreach (var bubble in m_BubbleDic.Values.ToArray())
        {
            bubble.OpenBubble(null, isNeedTipJudge: false);
        }
    }

    /// <summary>Arranges all bubbles in rows.</summary>
    public void OrganizeBubble()
    {
        m_NextBubblleCoordIndex = 0;
        foreach (var bubble in m_BubbleDic.Values)
        {
            bubble.WhileShown.Tween(() => bubble.Node.LocalPosition, bubble.SetLocalPos, GetNewBubblePos(), 0.4f);
        }
    }

    public Vector3 GetNewBubblePos()
    {
        if (!CanOrganize || MapMgr.Instance.IsInStageMap)
        {
            return GameEntry.InputManager.Board.GetRandomLivingTile()?.Pos ?? Vector3.Zero;
        }

        int i = m_NextBubblleCoordIndex;
        m_NextBubblleCoordIndex = (i + 1) % c_Slots;
        return GameUtility
            .GetTileV2PosByCoord(m_BubbleStartCoord.X - i / c_Columns + c_Columns, m_BubbleStartCoord.Y + i % c_Columns)
            .ToVector3();
    }

    private void UpdateBubble(BubbleEntity bubble, BUBBLE server)
    {
        var info = AnalysisServerBubbleData(server, bubble.Node.LocalPosition);
        AddBubbleInfo(info);
        bubble.UpdateInfo(info);
    }

    private void WhenShown(BubbleEntityData data, Action<BubbleEntity>? then)
    {
        if (GetBubble(data.BubbleInfo.BubbleId) is { } bubble)
        {
            then?.Invoke(bubble);
        }
        else
        {
            data.OnShow += then;
        }
    }

    private static BUBBLE FromStage(STAGE_BUBBLE server) => BUBBLE.Parser.ParseFrom(server.ToByteArray());

    private void OnMAP_OPEN_BUBBLE(S_MAP_OPEN_BUBBLE reply)
    {
        if (reply.ChangeBubble is not { } server)
        {
            Log.Error($"协议{ProtoDef.MAP_OPEN_BUBBLE}传来的ChangeBubble为空");
            return;
        }

        if (MapMgr.Instance is not { IsInGardenMap: true, isFriendMap: false, MapDataLoadComplete: true })
        {
            // The player has left the island in the meantime. The items will be there when it is loaded again.
            if (server.Items.Count == 0)
            {
                RemoveBubbleInfo(server.BubbleId);
            }

            return;
        }

        ItemMgr.Instance.DealwithOccupiedAddItems(reply.ChangeItems, OnOpened(server, reply.OperationCode), Vector3.One);
    }

    /// <summary>Updates or removes a bubble that was opened, and returns its place.</summary>
    private Vector3 OnOpened(BUBBLE? server, int? operationCode)
    {
        var bubble = server == null ? null : GetBubble(server.BubbleId);
        if (bubble == null)
        {
            Log.Error($"前后端数据不匹配，前端不存在id为 {server?.BubbleId} 的气泡");
        }
        else if (server!.Items.Count == 0)
        {
            // Forgotten before it bursts, because the map may be left before that.
            RemoveBubbleInfo(server.BubbleId);
            bubble.PlayOpenAnim(() => RemoveBubble(server.BubbleId));
        }
        else
        {
            bubble.SetAppearanceStatus(false);
            UpdateBubble(bubble, server);
        }

        GameEntry.Operation.Take<List<MetaTile>>(operationCode)?.ForEach(static place => place.UnsubscribeMetaTile());
        return bubble?.Node.LocalPosition ?? Vector3.Zero;
    }
}
