using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests;

/// <summary>The levels at which functions open, of the player or of the Hut, for players who have just got one.</summary>
internal static class Levels
{
    public static int Of(GameFunctionType function) => World.Tables.DTFunctionUnlock[function].UnlockCondition!.C;
}
