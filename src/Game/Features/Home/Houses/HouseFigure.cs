namespace Vantry.Game;

/// <summary>Draws a building in a form as it looks on the street, with its moving parts and level marks.</summary>
public sealed class HouseFigure : UINode
{
    private const float c_PixelsPerUnit = 20;

    private readonly HousePlan? m_Plan;
    private readonly float m_Zoom;

    /// <param name="house">The building's id, followed by "/ruin" for its ruin.</param>
    public HouseFigure(string house, float zoom, int level = 0)
        : base(nameof(HouseFigure), 10, 10)
    {
        m_Plan = HousePlan.Of(house);
        m_Zoom = zoom;
        AddPart($"House/{house}", default);
        foreach (var (picture, place, _) in (m_Plan?.Moves ?? []).Where(static move => move.Picture != "smokes"))
        {
            AddPart($"House/{house}/{picture}", place);
        }

        if (m_Plan != null)
        {
            HouseMarks.ForEachMark(m_Plan, level, (mark, place, _, flips) => AddPart($"House/level{mark}", place, flips));
        }
    }

    /// <summary>Adds an elf at the place where the building's worker stands.</summary>
    public void AddElf(string species, string pose, float size = 0.52f)
    {
        var place = (m_Plan?.Elf ?? default) * c_PixelsPerUnit * m_Zoom;
        Add(new ElfView(species, pose, size * m_Zoom * 200, isTurned: true)).FromCenter(place.X, -place.Y - 94 * size * m_Zoom);
    }

    private void AddPart(string picture, Vector2 place, bool flips = false) =>
        Add(
            new SpriteView(Sprites.Get(picture), m_Zoom) { FlipX = flips }.FromCenter(
                place.X * c_PixelsPerUnit * m_Zoom,
                -place.Y * c_PixelsPerUnit * m_Zoom
            )
        );
}
