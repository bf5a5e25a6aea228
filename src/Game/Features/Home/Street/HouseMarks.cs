namespace Vantry.Game;

/// <summary>The marks that show a building's level: flags on the fence, lamps at the corners and a star on the roof.</summary>
internal static class HouseMarks
{
    public const int Flags = 3;
    public const int Lamps = 6;
    public const int Star = 9;

    /// <summary>Calls <c>put</c> for each mark with its place, its order and whether it is flipped.</summary>
    public static void ForEachMark(HousePlan plan, int level, Action<int, Vector2, int, bool> put)
    {
        float edge = plan.Size / 2f - 0.1f;
        if (level >= Flags)
        {
            var left = GameUtility.GetTileV3PosByCoord(-edge, plan.Size / 2f - 0.72f);
            put(Flags, new Vector2(left.X, left.Y), 8, arg4: false);
            put(Flags, new Vector2(-left.X, left.Y), 8, arg4: true);
        }

        if (level >= Lamps)
        {
            float side = edge * GameUtility.GetTileXMargins() * 2;
            put(Lamps, new Vector2(-side, 0), 7, arg4: false);
            put(Lamps, new Vector2(side, 0), 7, arg4: false);
        }

        if (level >= Star)
        {
            put(Star, plan.Top, 9, arg4: false);
        }
    }
}
