namespace Vantry.Game;

/// <summary>Shows a widget over its owner, one at a time.</summary>
public sealed class EntityWidget<T>
    where T : EntityUI
{
    private const int c_Priority = 90;

    private int m_Id;

    /// <summary>Null while the widget is loading or hidden.</summary>
    public T? Entity => m_Id != 0 && GameEntry.Entity.GetEntity(m_Id) is T { Available: true } widget ? widget : null;
    public bool IsLoading => m_Id != 0 && GameEntry.Entity.IsLoadingEntity(m_Id);

    /// <summary>Shows a widget, and hides the previous one.</summary>
    public void Show(string assetName, Func<int, UIEntityData> describe, string entityGroup = "ItemUI")
    {
        Hide();
        m_Id = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<T>(assetName, entityGroup, c_Priority, describe(m_Id));
    }

    public void Hide(bool isShutdown = false)
    {
        if (m_Id != 0)
        {
            GameEntry.Entity.TryHideEntity(m_Id, null, isShutdown);
            m_Id = 0;
        }
    }
}
