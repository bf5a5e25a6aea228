namespace Vantry.Game;

/// <summary>Something that drifts over the map.</summary>
public class FlotageEntity : Entity
{
    public bool IsLock => false;

    /// <summary>A finger holds it.</summary>
    public bool m_IsStopMotion { get; set; }

    public void ShowHighlight()
    {
    }

    public void HideHighlight()
    {
    }

    /// <summary>Takes what it holds; false when there is no room for it.</summary>
    public bool NotifyServerClickFlotage() => false;

    /// <summary>Finds a new way over the map from where it is.</summary>
    public void CalculatedTrajectory()
    {
    }
}
