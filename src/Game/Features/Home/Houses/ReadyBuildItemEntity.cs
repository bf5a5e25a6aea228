namespace Vantry.Game;

/// <summary>A house with something to take: it floats over the house, and a tap takes it.</summary>
public abstract class ReadyBuildItemEntity : BuildItemEntity
{
    private readonly EntityWidget<UIProductBubbleTipEntity> m_UIProductBubbleTip = new();

    /// <summary>None while there is nothing to take.</summary>
    public UIProductBubbleTipEntity? ProductBubble => m_UIProductBubbleTip.Entity;

    public void RefreshProductBubbleUI()
    {
        int[] ready = Info.IsBuildingToBeRepaired ? [] : GetReady();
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
            m_UIProductBubbleTip.Show("EntityUI/UIProductBubbleTip", id => new UIProductBubbleTipEntityData(id, Node.Position, above, SortingGroup.Layer, 9)
            {
                ConfigIds = ready, OnBubbleClick = OnBubbleClick
            });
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

    /// <summary>What can be taken now, each thing once.</summary>
    protected abstract int[] GetReady();

    protected abstract void OnBubbleClick();
}
