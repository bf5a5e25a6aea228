/*
 * Shows the copied item inside the jar with a countdown above it, and ends the jar when its time
 * is over. OnAttach builds both and starts Tick, which runs once a second, renews the label and on
 * expiry tells the server and removes the item at once, without awaiting an answer.
 */
using MergeItem;

namespace Vantry.Game;

/// <summary>A jar with the copy of something in it. The player may buy the copy until the jar's time is over.</summary>
public sealed class GlassPot(MergeItemCtrl owner) : Behaviour
{
    private const int c_Life = 3600;
    private MapLabel? m_Timer;

    /// <summary>
    /// Capped at 3600 seconds, so a client clock that runs behind can't show more than an hour.
    /// </summary>
    private string TimeLeft => TimeUtility.FormatSecToHMS(Math.Min(c_Life, ExpireTime - TimeUtility.GetClientEpochTimestamp()));

    public DRItemDef? ContentItemDef => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(owner.Info.GlassPotContentConfigId);
    public int ExpireTime => owner.Info.GlassPotExpireTime;
    public MergeItemCtrl Owner => owner;

    protected override void OnAttach()
    {
        // With unknown content neither label nor Tick is set up, so Tick can rely on m_Timer.
        if (ContentItemDef is not { } content)
        {
            Log.Error($"不存在配置id为 {owner.Info.GlassPotContentConfigId} 的物品");
            return;
        }
        // Pale, as through glass.
        Node.Add(new SpriteNode(Sprites.Get("Item/" + content.Prefab))
        {
            LocalPosition = new Vector3(0, 0.4f, -0.0005f), LocalScale = new Vector3(0.55f, 0.55f, 1), Color = SKColors.White.Fade(0.8f)
        });
        m_Timer = Node.Add(new MapLabel(TimeLeft) { LocalPosition = new Vector3(0, 3.7f, -0.01f) });
        Node.Scope.Repeat(1, Tick);
    }

    private void Tick()
    {
        m_Timer!.Value = TimeLeft;
        // IsAboutToDie keeps a jar that is already ending from being reported and removed again on
        // a later tick.
        if (!TimeUtility.JudgeTime(ExpireTime) && !owner.IsAboutToDie)
        {
            GameEntry.WebSocket.SendAsync(ProtoDef.DELETE_COPY_ITEM,
                new C_DELETE_COPY_ITEM { Token = UserDataManager.Instance.GetToken(), ItemId = owner.Info.ItemId });
            ItemMgr.Instance.RemoveItem(owner, GameActionType.ItemDie, true);
        }
    }
}
