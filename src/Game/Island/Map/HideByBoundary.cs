namespace Vantry.Game;

/// <summary>Hides entities that leave the area and can be touched. Those that start outside can still come in.</summary>
/// <param name="area">The area, in world coordinates.</param>
public sealed class HideByBoundary(SKRect area) : Behaviour
{
    private const float c_Pause = 0.5f;

    private readonly HashSet<Collider> m_Inside = [];
    private readonly List<Collider> m_Left = [];

    protected override void OnAttach() => Node.Scope.Repeat(c_Pause, Look);

    private void Look()
    {
        for (int i = 0; i < Collider.All.Count; i++)
        {
            var collider = Collider.All[i];
            var place = collider.Node.ToWorld(collider.Offset);
            if (area.Contains(place.X, place.Y))
            {
                m_Inside.Add(collider);
            }
            else if (m_Inside.Contains(collider))
            {
                m_Left.Add(collider);
            }
        }
        // Hidden afterwards, because that changes the list that has just been read.
        foreach (var collider in m_Left)
        {
            OnTriggerExit(collider);
        }
        m_Left.Clear();
        m_Inside.RemoveWhere(static collider => !collider.Node.Active);
    }

    private void OnTriggerExit(Collider collider)
    {
        m_Inside.Remove(collider);
        if (collider.Node.GetAbove<Entity>() is { } entity)
        {
            GameEntry.Entity.TryHideEntity(entity);
        }
        else
        {
            Log.Warning($"'{collider.Node.Name}' left the map. Only entities may do that.");
            collider.Node.Destroy();
        }
    }
}
