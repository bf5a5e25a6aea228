/*
 * Joins the server's data of a stage item with its config row, and supplies what the shared board
 * code needs for it: which view to create, how to take it off the board and how to report a move.
 * A move is sent as one message with the new places of all items involved.
 */
using CommonMap;
using Stage;

namespace Vantry.Game;

/// <summary>An item in a stage.</summary>
public sealed class StageItemCtrl : BoardItem
{
    private const uint c_AtPlace = 1;
    private const uint c_Packed = 2;

    public StageItemCtrl(STAGE_ITEM info, DRStageItemDef itemDef)
    {
        Info = info;
        ItemDef = itemDef;
        MarkAvailable();
    }

    /// <summary>The server's last data of the item. Its position is stored in its tiles.</summary>
    public STAGE_ITEM Info { get; set; }
    public override string ItemId => Info.ItemId;
    public override DRStageItemDef ItemDef { get; }

    protected override Merging Merging => StageItemMgr.Instance.Merging;

    /// <summary>
    /// The one config id for copy jars gets the view with content and timer.
    /// </summary>
    public override Type GetEntityType() =>
        ItemDef.ID == GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID ? typeof(StageGlassPotEntity) : typeof(StageItemEntity);

    /// <summary>
    /// A merge removes the item without releasing it, unlike Leave below, which does both.
    /// </summary>
    public override void Unregister() => StageItemMgr.Instance.RemoveItem(this, GameActionType.Merge, isRelease: false);

    public override string ToString() => $"物品：{ItemDef.Name}，id：{ItemId}，配置id：{ItemDef.ID}，位置[{X},{Y}]";

    protected override void Leave() => StageItemMgr.Instance.RemoveItem(this, GameActionType.ItemMove, isRelease: true);

    protected override void SendMove(MetaTile from, MetaTile to, IReadOnlyList<Pushed> pushed)
    {
        // The moved item comes first, then those it pushed away: a move that pushes two items
        // sends three entries.
        var request = new C_STAGE_ITEM_MOVE
        {
            MoveItem = { Describe(this, to), pushed.Select(static each => Describe(each.Item, each.To)) },
        };
        StageMapMgr.Instance.Ask<S_STAGE_ITEM_MOVE>(
            request,
            reply =>
            {
                // The pattern also covers a missing resource or bubble list, so bubbles are
                // created only if there is at least one.
                if (reply.Resource is { AddBubble: { Count: > 0 } bubbles })
                {
                    BubbleMgr.Instance.CreateBubble(bubbles, BubbleStart.CreateNear(to.Center).Position);
                }
            }
        );
    }

    /// <summary>
    /// An item without a place is reported as packed and has no coordinate.
    /// </summary>
    private static C_STAGE_ITEM_MOVE_ITEM Describe(BoardItem item, MetaTile? place) =>
        new()
        {
            BeforeItemId = item.ItemId,
            Type = place == null ? c_Packed : c_AtPlace,
            AfterCoord = place == null ? null : new COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft },
        };
}
