using MergeItem;

namespace Vantry.Game;

/// <summary>A jar with the copy of something in it. The player may buy the copy until the jar's time is over.</summary>
public sealed class GlassPotEntity : MergeItemEntity
{
    private const int c_Life = 3600, c_ContentPriority = 110;
    private const float c_ButtonHeight = 2.3f, c_ThroughGlass = 0.8f;

    private readonly EntityWidget<UITimerEntity> m_UITimer = new();
    private SpriteNode m_GlassPotBody = null!;
    private int m_ContentEntityId;

    /// <summary>The room in the glass.</summary>
    public SKRect GlassPotBounds { get; private set; }
    public DRItemDef? ContentItemDef => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(Info.GlassPotContentConfigId);
    public int ExpireTime => Info.GlassPotExpireTime;

    public void ShowUITimer() => m_UITimer.Show("EntityUI/UITimer", id =>
        new UITimerEntityData(id, Node.LocalPosition, OffsetAbove(2), SortingLayers.ItemAndElf, 8)
        {
            IsCountdown = true, StartTime = ExpireTime - c_Life, EndTime = ExpireTime, OnTimedComplete = CountdownEnd
        });

    /// <summary>Nobody bought the copy in time.</summary>
    public void CountdownEnd()
    {
        // While it is being bought, the answer decides.
        if (MergeItemCtrl is { IsAboutToDie: false } ctrl)
        {
            ItemMgr.Tell(new C_DELETE_COPY_ITEM { ItemId = ItemId });
            ItemMgr.Instance.RemoveItem(ctrl, GameActionType.None, true);
        }
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        m_UITimer.Entity?.UpdatePos(pos);
    }

    public override void CheckClickInteractiveShowUI()
    {
        base.CheckClickInteractiveShowUI();
        if (MapMgr.Instance.isFriendMap || !ItemDef.TapDouble || ContentItemDef is not { } content)
        {
            return;
        }
        bool isFree = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyAds >= content.CopyCost;
        ShowButton("Common/Btn/Unlock", new Vector2(0, c_ButtonHeight * GlassPotBounds.Height / 2),
            data => (data.IsShowAdInteractiveUI, data.IsShowClickToUseInteractiveUI) = (isFree, !isFree));
    }

    public override void TryClickGeneration(bool isDoubleClick, bool isCanContinue)
    {
        EndClickInteractiveShowUI(false);
        if (isDoubleClick == ItemDef.TapDouble && ContentItemDef != null)
        {
            GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, this);
        }
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_GlassPotBody = (SpriteNode)Node.Find("AnimTarget/Body")!;
        GlassPotBounds = m_GlassPotBody.Get<MountPoint>()!.Bounds;
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        if (ContentItemDef is not { } content)
        {
            Log.Error($"不存在配置id为 {Info.GlassPotContentConfigId} 的物品");
            return;
        }
        m_ContentEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<CommonContentEntity>("Item/" + content.Prefab, EntityGroup.Name, c_ContentPriority,
            new CommonContentEntityData(m_ContentEntityId, Node.LocalPosition)
            {
                // The jar's picture hides what is behind it, so it is pale instead, as through glass.
                SortingLayerID = m_GlassPotBody.Layer, SortingOrder = m_GlassPotBody.Order + 1,
                OnShow = static shown => shown.SetAlpha(c_ThroughGlass), ParentEntity = this, Parent = m_GlassPotBody,
                Offset = new Vector2(GlassPotBounds.MidX, GlassPotBounds.MidY), LimitingBounds = GlassPotBounds,
                ScaleFactor = content.UIScale
            });
        if (!MapMgr.Instance.isFriendMap)
        {
            ShowUITimer();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_UITimer.Hide(isShutdown);
        GameEntry.Entity.TryHideEntity(m_ContentEntityId, null, isShutdown);
        m_ContentEntityId = 0;
        base.OnHide(isShutdown, userData);
    }
}
