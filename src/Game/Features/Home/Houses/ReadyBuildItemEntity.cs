namespace Vantry.Game;

/// <summary>A building whose finished products float over it and are collected with a tap.</summary>
public abstract class ReadyBuildItemEntity : BuildItemEntity
{
    private readonly EntityWidget<UIProductBubbleTipEntity> m_UIProductBubbleTip = new();

    /// <summary>The bubble with the products; null while there are none.</summary>
    public UIProductBubbleTipEntity? ProductBubble => m_UIProductBubbleTip.Entity;

    public void RefreshProductBubbleUI()
    {
        int[] ready = Info.IsBuildingToBeRepaired ? [] : GetReadyProducts();
        if (ready.Length == 0)
        {
            HideProductBubbleUI(false);
        }
        else if (ProductBubble is { } bubble)
        {
            bubble.RefreshItem(ready, OnBubbleClick);
        }
        else if (CanShowEntityUI && Node.Get<HouseBody>() is { } house)
        {
            var above = Info.IsFlip ? house.Top with { X = -house.Top.X } : house.Top;
            m_UIProductBubbleTip.Show(
                "EntityUI/UIProductBubbleTip",
                id => new UIProductBubbleTipEntityData(id, Node.Position, above, SortingGroup.Layer, 9)
                {
                    ConfigIds = ready,
                    OnBubbleClick = OnBubbleClick,
                }
            );
        }
    }

    public void HideProductBubbleUI(bool isShutdown) => m_UIProductBubbleTip.Hide(isShutdown);

    public override void RefreshBuildEntityUI()
    {
        base.RefreshBuildEntityUI();
        RefreshProductBubbleUI();
    }

    public override void HideBuildEntityUI(bool isShutdown)
    {
        base.HideBuildEntityUI(isShutdown);
        HideProductBubbleUI(isShutdown);
    }

    /// <summary>The kinds of products that can be collected now, each once.</summary>
    protected abstract int[] GetReadyProducts();

    protected abstract void OnBubbleClick();
}
