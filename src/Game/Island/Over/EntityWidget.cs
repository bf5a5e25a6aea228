namespace Vantry.Game;

/// <summary>A widget that its owner shows over itself: one at a time, until it is hidden or goes by itself.</summary>
public sealed class EntityWidget<T> where T : EntityUI
{
    private const int c_Priority = 90;

    private int m_Id;

    /// <summary>None while it loads.</summary>
    public T? Entity => m_Id != 0 && GameEntry.Entity.GetEntity(m_Id) is T { Available: true } widget ? widget : null;
    public bool IsLoading => m_Id != 0 && GameEntry.Entity.IsLoadingEntity(m_Id);

    /// <summary>Takes the place of what it showed before.</summary>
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
