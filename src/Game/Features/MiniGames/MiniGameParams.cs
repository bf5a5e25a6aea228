namespace Vantry.Game;

/// <param name="ConfigId">The level; its rows in the table of its game have the same id.</param>
/// <param name="GameTime">Seconds; 0 for no limit.</param>
/// <param name="OnGameOver">Hears the final rating, once the player has seen it.</param>
public readonly record struct MiniGameFormParam(
    int ConfigId, DRMiniGameInfo DRMiniGameInfo, int GameTime, List<MiniGameRatingInfo> GameRatingInfos, Action<MiniGameRating>? OnGameOver);

public readonly record struct MiniGameSettlementFormParam(int MiniGameConfigId, MiniGameRating Rating, Action? OnClose);

/// <summary>A game of the house was finished, or the reward of the day taken.</summary>
public sealed class MiniGameCollectionUpdateEventArgs : GameEvent<MiniGameCollectionUpdateEventArgs>
{
    public static MiniGameCollectionUpdateEventArgs Create() => Take();
}
