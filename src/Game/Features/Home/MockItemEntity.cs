namespace Vantry.Game;

/// <summary>An item of the home island, with the widgets that float over it.</summary>
public partial class MockItemEntity : ItemEntity
{
    private readonly EntityWidget<UIEntityGuideEntity> m_UIEntityGuide = new();

    public MockItemCtrl? MockItemCtrl => Ctrl as MockItemCtrl;

    public override bool IsInADraggableState => base.IsInADraggableState && Info.IsNormalStatus;

    /// <summary>Shows a text over the item for a while, as part of a guide.</summary>
    public void CheckGuideShowUI(string txt, float time)
    {
        float y = GameUtility.GetTileYMargins() * (Info.H + 1);
        m_UIEntityGuide.Show(
            "EntityUI/UIEntityGuide",
            id => new UIEntityGuideData(id, Node.LocalPosition, new Vector2(0, y), SortingLayers.Effect, 9)
            {
                showString = txt,
                showTime = time,
                showType = txt == "" ? 1 : 0,
            }
        );
    }

    public void HideGuideUI(bool isShutdown = false) => m_UIEntityGuide.Hide(isShutdown);

    public void SetMirrorFlip(bool isFlip) => AnimComponent.SetMirrorFlip(isFlip);

    public override void CheckClickInteractiveShowUI()
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            base.CheckClickInteractiveShowUI();
            HideGuideUI();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        HideUIProgressMeterEnabledEdit(isShutdown);
        HideEditUI(isShutdown);
        HideFoundation(isShutdown);
        HideGuideUI(isShutdown);
        base.OnHide(isShutdown, userData);
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        if (OperateMgr.Instance is { EnabledEditMode: true, EnabledFoundation: true })
        {
            ShowFoundation();
        }
    }

    protected override void TryAddInteractiveComponent()
    {
        InteractiveComponent ??= Node.GetOrAdd<MockItemEntityInteractive>();
        InteractiveComponent.Init(this);
    }
}

/// <summary>A decoration of the street.</summary>
public sealed class DecorateItemEntity : MockItemEntity
{
    protected override void OnItemInit(ItemEntityData data)
    {
        // A decoration is taller than its tiles, and players tap the picture.
        var picture = GameUtility.GetTotalBounds(Node.Find("AnimTarget")!);
        var touch = Node.GetOrAdd<BoxCollider>();
        touch.Size = new Vector2(picture.Width, picture.Height);
        touch.Offset = new Vector2(picture.MidX, picture.MidY);
        base.OnItemInit(data);
    }

    protected override void TryAddInteractiveComponent()
    {
        InteractiveComponent ??= Node.GetOrAdd<DecorateItemEntityIntreractive>();
        base.TryAddInteractiveComponent();
    }
}
