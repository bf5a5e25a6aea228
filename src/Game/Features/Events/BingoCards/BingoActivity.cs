using Activity;
using CommonMap;

namespace Vantry.Game;

internal sealed class BingoFeature : Feature
{
    public BingoFeature() => AddActivity(static () => new BingoActivity());
}

/// <param name="layerCount">The number of the current card, from 1.</param>
/// <param name="bingoOrderIds">The orders of the card that were delivered.</param>
public sealed record BingoActivityInfo(int StartTime, int EndTime, int bingoId, int layerCount, ICollection<int> bingoOrderIds)
    : ActivityInfoBase(StartTime, EndTime)
{
    public DRBingoList Row => GameEntry.ConfigTable.Tables.DTBingoList[bingoId];
}

/// <summary>Cards with orders, which are completed one after another.</summary>
public sealed class BingoActivity()
    : ActivityBase<BingoActivityInfo, S_ACTIVITY_BINGO_INFO>(GameFunctionType.BingoOrder, static () => new C_ACTIVITY_BINGO_INFO())
{
    private const float c_NextCardDelay = 3;

    // The numbers of items on the merge map, which isn't loaded while the player is on another map.
    private Dictionary<int, int> bingoActivityItemCountDic = [];

    /// <summary>The orders of the current card, in their order on the card.</summary>
    public IReadOnlyList<DRBingoOrder> Orders { get; private set; } = [];

    public int GetItemCount(int configId) =>
        MapMgr.Instance.MapId != Map.Island && GameEntry.ConfigTable.Tables.GetConfigIdType(configId) == ConfigIdType.ItemId
            ? bingoActivityItemCountDic.GetValueOrDefault(configId)
            : GameResourceMgr.GetResourceNum(configId);

    public bool IsReady(DRBingoOrder order) =>
        ActivityInfo?.bingoOrderIds.Contains(order.OrderID) == false && GetItemCount(order.ItemID) >= order.ItemCount;

    /// <summary>Updates the numbers of items that lie on the merge map.</summary>
    public void CheckItemCount() =>
        ItemMgr.Instance.CountElsewhere(
            Orders
                .Select(static order => order.ItemID)
                .Where(static id => GameEntry.ConfigTable.Tables.GetConfigIdType(id) == ConfigIdType.ItemId)
                .Distinct(),
            counts =>
            {
                bingoActivityItemCountDic = counts;
                OnChanged();
            }
        );

    /// <param name="isAll">Whether all orders that are ready are delivered.</param>
    /// <param name="callback">Called with the rewards, which the player has received but not seen yet.</param>
    public void C_ACTIVITY_ORDER_SUBMIT(bool isAll, IEnumerable<int> orderIds, Action<RESOURCE> callback) =>
        Scope.Claim(
            new C_ACTIVITY_ORDER_SUBMIT { Type = isAll ? 2 : 1, BingoOrderIds = { orderIds } },
            (S_ACTIVITY_ORDER_SUBMIT reply) =>
            {
                var info = ActivityInfo!;
                foreach (int id in reply.BingoOrderIds)
                {
                    info.bingoOrderIds.Add(id);
                }

                GameEntry.Sound.PlayUISound(SoundId.Stamp);
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.ExpendResource, 0);
                CheckItemCount();
                callback(reply.Resource);
                // An open page requests the next card earlier.
                Scope.Delay(
                    c_NextCardDelay,
                    () =>
                    {
                        if (info == ActivityInfo)
                        {
                            GotoNextLayer();
                        }
                    }
                );
            },
            isShown: false
        );

    /// <summary>Requests the next card if this one is complete. After the last card the activity ends.</summary>
    public void GotoNextLayer()
    {
        if (ActivityInfo?.bingoOrderIds.Count >= BingoRules.OrderCount)
        {
            // The next card asks for other items.
            Refresh(CheckItemCount);
        }
    }

    protected internal override void Init()
    {
        Scope.Subscribe<GameResourceUpdateEventArgs>(e =>
        {
            if (IsUnlock && Orders.Any(order => order.ItemID == e.ConfigId))
            {
                OnChanged();
            }
        });
        Scope.Subscribe<MapLoadingStatusEventArgs>(e =>
        {
            if (IsUnlock && e.IsLoadingComplete && !MapMgr.Instance.isFriendMap)
            {
                CheckItemCount();
            }
        });
    }

    protected override BingoActivityInfo? ParseInfo(S_ACTIVITY_BINGO_INFO reply)
    {
        Orders =
        [
            .. GameEntry
                .ConfigTable.Tables.DTBingoOrder.DataList.Where(row => row.BingoID == reply.BingoId && row.Layer == reply.LayerCount)
                .OrderBy(static row => row.OrderID),
        ];
        bool isOver = reply.EndAt == 0 || reply.LayerCount > 0 && Orders.Count < BingoRules.OrderCount;
        return isOver ? null : new BingoActivityInfo(reply.StartAt, reply.EndAt, reply.BingoId, reply.LayerCount, [.. reply.BingoOrderIds]);
    }

    protected override void RefreshRedDot() => RedDot?.GetOrAddChild("Submit").ChangeValue(Orders.Any(IsReady) ? 1 : 0);
}
