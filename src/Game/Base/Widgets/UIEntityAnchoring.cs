namespace Vantry.Game;

/// <summary>A place that shows one picture at a time. Its owner must clear it at the end.</summary>
public sealed class UIEntityAnchoring() : UINode(nameof(UIEntityAnchoring))
{
    private int m_UIEntityId;

    public static UIEntityAnchoring[] CreateMany(int count) => [.. Enumerable.Range(0, count).Select(static _ => new UIEntityAnchoring())];

    public void Show(int configId, Action<UIEntityItem>? onOpen = null) => Show(configId, new UIEntityItemParam { OnOpen = onOpen });

    public void Show(int configId, UIEntityItemParam param)
    {
        Clear();
        param.parent = this;
        m_UIEntityId = GameEntry.UIEntity.OpenUIEntity(configId, param);
    }

    public void Clear()
    {
        GameEntry.UIEntity.TryCloseUIEntity(m_UIEntityId);
        m_UIEntityId = 0;
    }

    protected override void OnDestroy()
    {
        Clear();
        base.OnDestroy();
    }
}
