namespace Vantry.Game;

/// <summary>The positions of tiles, which are diamonds. X grows up to the right, Y up to the left.</summary>
public static partial class GameUtility
{
    public const float CoordXCoefficientA = (float)(PlaceRules.TileWidth / 2);
    public const float CoordXCoefficientB = -CoordXCoefficientA;
    public const float CoordYCoefficientC = (float)(PlaceRules.TileHeight / 2);
    public const float CoordYCoefficientD = CoordYCoefficientC;
    public const float CoordXOrYToZValue = 0.001f;
    public const float CoordXCoefficientA_Renovate = 0.42666665f;
    public const float CoordXCoefficientB_Renovate = -0.42666665f;
    public const float CoordYCoefficientC_Renovate = 0.21333335f;
    public const float CoordYCoefficientD_Renovate = 0.21333335f;

    public static float GetTileXMargins() => CoordXCoefficientA;

    public static float GetTileYMargins() => CoordYCoefficientC;

    public static float GetTileMaxMargins() => CoordXCoefficientA;

    public static float GetTileMinMargins() => CoordYCoefficientC;

    public static Vector2 GetRenovateTinyTile() => new(CoordXCoefficientA_Renovate * 2, CoordYCoefficientC_Renovate * 2);

    /// <summary>Cut off after two decimals, as in the map's data. Binary numbers would give another result for a sixth of the tiles.</summary>
    public static Vector2 GetTileV2PosByCoord(float coordX, float coordY)
    {
        decimal x = (decimal)coordX;
        decimal y = (decimal)coordY;
        return new Vector2(
            (float)(decimal.Truncate(50 * (decimal)PlaceRules.TileWidth * (x - y)) / 100),
            (float)(decimal.Truncate(50 * (decimal)PlaceRules.TileHeight * (x + y)) / 100)
        );
    }

    /// <summary>The position of a tile with its depth, which decides what covers what on the map.</summary>
    public static Vector3 GetTileV3PosByCoord(float coordX, float coordY, bool needPrecise = false)
    {
        decimal depth = (1.2m * (decimal)coordX + 1.5m * (decimal)coordY) / 1000;
        return new Vector3(GetTileV2PosByCoord(coordX, coordY), (float)(needPrecise ? decimal.Truncate(depth * 100_000) / 100_000 : depth));
    }

    /// <summary>The tile at a position.</summary>
    public static (int X, int Y) GetCoordByTilePos(Vector2 pos)
    {
        float u = pos.X / (float)PlaceRules.TileWidth;
        float v = pos.Y / (float)PlaceRules.TileHeight;
        return (RoundToInt_FiveSub(u + v), RoundToInt_FiveSub(v - u));
    }

    /// <summary>The coordinates of a position with four decimals, where whole numbers are the middles of tiles.</summary>
    public static (float X, float Y) FindCoordByTilePos(Vector2 pos)
    {
        double u = pos.X / PlaceRules.TileWidth;
        double v = pos.Y / PlaceRules.TileHeight;
        return ((float)(Math.Round((u + v) * 10000) / 10000), (float)(Math.Round((v - u) * 10000) / 10000));
    }

    public static Vector3 GetPosZUpdate(Vector2 vector2)
    {
        var (x, y) = FindCoordByTilePos(vector2);
        return new Vector3(vector2, GetTileV3PosByCoord(x, y, needPrecise: true).Z);
    }

    /// <summary>Rounds to the nearest whole number, and halves towards zero.</summary>
    public static int RoundToInt_FiveSub(float value) => (int)(value >= 0 ? MathF.Ceiling(value - 0.5f) : MathF.Floor(value + 0.5f));

    /// <summary>Rounds to the nearest whole number, and halves away from zero.</summary>
    public static int RoundToInt_FiveAdd(float value) => (int)(value + (value < 0 ? -0.5f : 0.5f));

    public static bool CheckCoordOutofBounds(int width, int height, int coordX, int coordY, bool error = false)
    {
        bool isOutside = coordX < 0 || coordX >= width || coordY < 0 || coordY >= height;
        if (isOutside && error)
        {
            Log.Error($"坐标({coordX},{coordY})超出边界");
        }

        return isOutside;
    }

    public static Vector2 GetMapGroundV2PosByCoord(int coordX, int coordY) => new(10.24f * coordY, -10.24f * coordX);

    public static Vector3 GetMapGroundV3PosByCoord(int coordX, int coordY, float depth) => new(20 * coordY, -20 * coordX, depth);

    public static void Move(Node transform, Vector2 movementVector)
    {
        var local = transform.LocalPosition;
        var to = new Vector2(local.X, local.Y) + movementVector;
        var (x, y) = FindCoordByTilePos(to);
        transform.LocalPosition = new Vector3(to, GetTileV3PosByCoord(x, y).Z);
    }

    public static void MoveAtSpeedInDirection(Node transform, Vector2 movementVector, float speed)
    {
        float length = movementVector.Length();
        Move(transform, length > 0.00001f ? movementVector / length * (Clock.Delta * speed) : Vector2.Zero);
    }

    public static void MoveTowardAtSpeed(Node transform, Vector2 destination, float speed) =>
        MoveAtSpeedInDirection(transform, destination - transform.LocalPosition.ToVector2(), speed);
}
