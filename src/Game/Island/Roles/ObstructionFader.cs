namespace Vantry.Game;

/// <summary>
/// Fades out elves, the player's figure and what flies while they cover what the player has to see and to touch on the map.
/// </summary>
public sealed class ObstructionFader
{
    // Any stronger, and the face of one figure would mix with that of the one behind it.
    private const float c_FaintAlpha = 0.1f;
    private const float c_BesideFeet = 4.5f;
    private const float c_BelowFeet = 2.5f;
    private const float c_AboveFeet = 7.5f;

    private readonly HashSet<Node> m_Faint = [];

    /// <param name="places">The places that must stay visible.</param>
    /// <param name="shown">The elf that a guide is about, which stays visible.</param>
    public void Fade(IReadOnlyList<Vector2> places, ElfEntity? shown)
    {
        foreach (var entity in GameEntry.Entity.All)
        {
            if (entity is PlayerRoleEntity or ElfEntity)
            {
                var feet = entity.Node.Position.ToVector2();
                SetClear(entity, entity == shown || !places.Any(place => IsCoveredByFigure(feet, place)));
            }
            else if (entity is FloatingEntity thing)
            {
                SetClear(thing, !places.Any(thing.Covers));
            }
        }
    }

    public void ShowAll()
    {
        foreach (var node in m_Faint)
        {
            SetFaint(node, isFaint: false);
        }

        m_Faint.Clear();
    }

    private static bool IsCoveredByFigure(Vector2 feet, Vector2 place)
    {
        var offset = place - feet;
        return MathF.Abs(offset.X) < c_BesideFeet && offset.Y > -c_BelowFeet && offset.Y < c_AboveFeet;
    }

    private void SetClear(EntityLogic entity, bool isClear)
    {
        if (isClear ? m_Faint.Remove(entity.Node) : m_Faint.Add(entity.Node))
        {
            SetFaint(entity.Node, !isClear);
        }
    }

    private static void SetFaint(Node node, bool isFaint)
    {
        byte alpha = isFaint ? (byte)(255 * c_FaintAlpha) : (byte)255;
        if (node.GetInChildren<FigureNode>(true) is { Figure: var figure })
        {
            figure.Color = figure.Color.WithAlpha(alpha);
        }
        else
        {
            List<SpriteNode> pictures = [];
            node.GetAllInChildren(pictures);
            pictures.ForEach(picture => picture.Color = picture.Color.WithAlpha(alpha));
        }

        if (node.Get<Collider>() is { } collider)
        {
            collider.LetsTouchesThrough = isFaint;
        }
    }
}
