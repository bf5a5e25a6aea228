namespace Vantry.Game;

/// <summary>A glass pot with a copy of an item, on any kind of map. The player can buy the copy for a limited time.</summary>
public interface IGlassPot
{
    IItemRow? ContentItemDef { get; }
    int ExpireTime { get; }

    /// <summary>Whether the pot is still there, and the copy hasn't been bought.</summary>
    bool IsClosed { get; }

    /// <summary>Asks the server for the copy.</summary>
    /// <param name="isBought">Whether the player pays with diamonds; otherwise an advert was watched.</param>
    void UnlockCopy(bool isBought);
}

/// <summary>What a glass pot shows: the copy inside it, and the remaining time.</summary>
public sealed class GlassPotContent
{
    private const int c_ContentPriority = 110;
    private const int c_UIOrder = 8;
    private const float c_ContentAlpha = 0.8f;

    private readonly EntityWidget<UITimerEntity> m_UITimer = new();
    private int m_ContentEntityId;

    internal static SpriteNode GlassOf(Entity pot) => (SpriteNode)pot.Node.Find("AnimTarget/Body")!;

    /// <summary>The space inside the glass.</summary>
    internal static SKRect RoomIn(Entity pot) => GlassOf(pot).Get<MountPoint>()!.Bounds;

    public void Show(Entity pot, IItemRow content)
    {
        var glass = GlassOf(pot);
        var room = RoomIn(pot);
        m_ContentEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<CommonContentEntity>(
            "Item/" + content.Prefab,
            pot.EntityGroup.Name,
            c_ContentPriority,
            new CommonContentEntityData(m_ContentEntityId, pot.Node.LocalPosition)
            {
                // The copy is drawn over the glass, because the picture of the glass isn't transparent. It is pale, as if it were behind.
                SortingLayerID = glass.Layer,
                SortingOrder = glass.Order + 1,
                OnShow = static shown => shown.SetAlpha(c_ContentAlpha),
                ParentEntity = pot,
                Parent = glass,
                Offset = new Vector2(room.MidX, room.MidY),
                LimitingBounds = room,
                ScaleFactor = content.UIScale,
            }
        );
    }

    public void ShowTimer(Entity pot, Vector2 offset, int start, int end, Action onOver) =>
        m_UITimer.Show(
            "EntityUI/UITimer",
            id => new UITimerEntityData(id, pot.Node.LocalPosition, offset, SortingLayers.ItemAndElf, c_UIOrder)
            {
                IsCountdown = true,
                StartTime = start,
                EndTime = end,
                OnTimedComplete = onOver,
            }
        );

    public void Follow(Vector3 pos) => m_UITimer.Entity?.UpdatePos(pos);

    public void Hide(bool isShutdown)
    {
        m_UITimer.Hide(isShutdown);
        GameEntry.Entity.TryHideEntity(m_ContentEntityId, null, isShutdown);
        m_ContentEntityId = 0;
    }
}
