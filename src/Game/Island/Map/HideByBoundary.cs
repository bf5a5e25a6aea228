namespace Vantry.Game;

/// <summary>Hides entities that leave the area and can be touched. Those that start outside can still come in.</summary>
/// <param name="area">The area, in world coordinates.</param>
public sealed class HideByBoundary(SKRect area) : Behaviour
{
    private const float c_SecondsBetweenChecks = 0.5f;

    // With the id of the entity, because a collider that is hidden may be shown again at once, outside and as another entity.
    private readonly HashSet<(Collider Collider, int EntityId)> m_Inside = [];
    private readonly List<Collider> m_Left = [];

    protected override void OnAttach() => Node.Scope.Repeat(c_SecondsBetweenChecks, HideLeavers);

    private void HideLeavers()
    {
        for (int i = 0; i < Collider.All.Count; i++)
        {
            var collider = Collider.All[i];
            var place = collider.Node.ToWorld(collider.Offset);
            var known = (collider, collider.Node.GetInParent<Entity>()?.EntityId ?? 0);
            if (area.Contains(place.X, place.Y))
            {
                m_Inside.Add(known);
            }
            else if (m_Inside.Remove(known))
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
        m_Inside.RemoveWhere(static known => !known.Collider.Node.Active);
    }

    private static void OnTriggerExit(Collider collider)
    {
        if (collider.Node.GetInParent<Entity>() is { } entity)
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
