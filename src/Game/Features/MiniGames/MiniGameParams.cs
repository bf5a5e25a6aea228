namespace Vantry.Game;

/// <param name="ConfigId">The level. Its rows in the table of the game have the same id.</param>
/// <param name="GameTime">The time limit in seconds; 0 for none.</param>
/// <param name="OnGameOver">Called with the final rating when the player has seen it.</param>
/// <param name="OnRated">Called with the final rating before the player sees it.</param>
public readonly record struct MiniGameFormParam(
    int ConfigId,
    DRMiniGameInfo DRMiniGameInfo,
    int GameTime,
    List<MiniGameRatingInfo> GameRatingInfos,
    Action<MiniGameRating>? OnGameOver,
    Action<MiniGameRating>? OnRated = null
);

public readonly record struct MiniGameSettlementFormParam(int MiniGameConfigId, MiniGameRating Rating, Action? OnClose);

/// <summary>A game of the house was finished, or the daily reward was claimed.</summary>
public sealed class MiniGameCollectionUpdateEventArgs : PlainEvent<MiniGameCollectionUpdateEventArgs>;
