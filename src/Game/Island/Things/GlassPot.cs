namespace Vantry.Game;

/// <summary>A jar with the copy of something in it, on whichever map. The player may buy the copy until the jar's time is over.</summary>
public interface IGlassPot
{
    IItemRow? ContentItemDef { get; }
    int ExpireTime { get; }

    /// <summary>It is still there, and nobody has freed what is in it.</summary>
    bool IsClosed { get; }

    /// <summary>Asks for the copy.</summary>
    /// <param name="isBought">For diamonds; otherwise for an advert that was seen.</param>
    void Free(bool isBought);
}

/// <summary>What is seen of it: the copy behind the glass, and the time that is left.</summary>
internal sealed class GlassPotContent
{
    private const int c_ContentPriority = 110, c_UIOrder = 8;
    private const float c_ThroughGlass = 0.8f;

    private readonly EntityWidget<UITimerEntity> m_UITimer = new();
    private int m_ContentEntityId;

    public static SpriteNode GlassOf(Entity pot) => (SpriteNode)pot.Node.Find("AnimTarget/Body")!;

    /// <summary>The room in the glass.</summary>
    public static SKRect RoomIn(Entity pot) => GlassOf(pot).Get<MountPoint>()!.Bounds;

    public void Show(Entity pot, IItemRow content)
    {
        var (glass, room) = (GlassOf(pot), RoomIn(pot));
        m_ContentEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<CommonContentEntity>("Item/" + content.Prefab, pot.EntityGroup.Name, c_ContentPriority,
            new CommonContentEntityData(m_ContentEntityId, pot.Node.LocalPosition)
            {
                // The jar's picture hides what is behind it, so it is pale instead, as through glass.
                SortingLayerID = glass.Layer, SortingOrder = glass.Order + 1,
                OnShow = static shown => shown.SetAlpha(c_ThroughGlass), ParentEntity = pot, Parent = glass,
                Offset = new Vector2(room.MidX, room.MidY), LimitingBounds = room, ScaleFactor = content.UIScale
            });
    }

    public void ShowTimer(Entity pot, Vector2 offset, int start, int end, Action onOver) => m_UITimer.Show("EntityUI/UITimer", id =>
        new UITimerEntityData(id, pot.Node.LocalPosition, offset, SortingLayers.ItemAndElf, c_UIOrder)
        {
            IsCountdown = true, StartTime = start, EndTime = end, OnTimedComplete = onOver
        });

    public void Follow(Vector3 pos) => m_UITimer.Entity?.UpdatePos(pos);

    public void Hide(bool isShutdown)
    {
        m_UITimer.Hide(isShutdown);
        GameEntry.Entity.TryHideEntity(m_ContentEntityId, null, isShutdown);
        m_ContentEntityId = 0;
    }
}
