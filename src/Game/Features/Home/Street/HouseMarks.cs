namespace Vantry.Game;

/// <summary>Flags on the fence, lamps at the corners and a star on the roof tell from afar how far a house is. They are alike everywhere.</summary>
internal static class HouseMarks
{
    public const int Flags = 3, Lamps = 6, Star = 9;

    /// <summary>Puts each mark to a place, with its order, and turned round where that is needed.</summary>
    public static void Place(HousePlan plan, int level, Action<int, Vector2, int, bool> put)
    {
        float edge = plan.Size / 2f - 0.1f;
        if (level >= Flags)
        {
            var left = GameUtility.GetTileV3PosByCoord(-edge, plan.Size / 2f - 0.72f);
            put(Flags, new Vector2(left.X, left.Y), 8, false);
            put(Flags, new Vector2(-left.X, left.Y), 8, true);
        }
        if (level >= Lamps)
        {
            float side = edge * GameUtility.GetTileXMargins() * 2;
            put(Lamps, new Vector2(-side, 0), 7, false);
            put(Lamps, new Vector2(side, 0), 7, false);
        }
        if (level >= Star)
        {
            put(Star, plan.Top, 9, false);
        }
    }
}
