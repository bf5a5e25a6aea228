namespace Vantry.Game;

/// <summary>Fades out elves and the player's figure while they cover what the player has to see and to touch on the map.</summary>
internal sealed class Onlookers
{
    private const float c_Faint = 0.25f, c_Beside = 4.5f, c_Above = 2.5f, c_Below = 7.5f;

    private readonly HashSet<FigureNode> m_Faint = [];

    /// <param name="places">The places that must stay visible.</param>
    /// <param name="shown">The elf that a guide is about, which stays visible.</param>
    public void Fade(IReadOnlyList<Vector2> places, ElfEntity? shown)
    {
        foreach (var entity in GameEntry.Entity.All)
        {
            if (entity is PlayerRoleEntity or ElfEntity)
            {
                var feet = entity.Node.Position.ToVector2();
                Show(entity, entity == shown || !places.Any(place => place - feet is var way
                    && MathF.Abs(way.X) < c_Beside && way.Y > -c_Above && way.Y < c_Below));
            }
        }
    }

    public void ShowAll()
    {
        foreach (var figure in m_Faint)
        {
            SetFaint(figure, false);
        }
        m_Faint.Clear();
    }

    private void Show(EntityLogic entity, bool isClear)
    {
        if (entity.Node.GetBelow<FigureNode>(true) is { } figure && (isClear ? m_Faint.Remove(figure) : m_Faint.Add(figure)))
        {
            SetFaint(figure, !isClear);
        }
    }

    private static void SetFaint(FigureNode figure, bool isFaint)
    {
        figure.Figure.Color = figure.Figure.Color.WithAlpha(isFaint ? (byte)(255 * c_Faint) : (byte)255);
        if (figure.GetAbove<Collider>() is { } collider)
        {
            collider.IsFaint = isFaint;
        }
    }
}
