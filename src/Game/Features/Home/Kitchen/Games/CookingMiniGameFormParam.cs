namespace Vantry.Game;

/// <summary>The parameters of a cooking game, which is about one portion of a recipe.</summary>
/// <param name="OnComplete">Called once if the game yields a dish; the argument tells whether it is perfect.</param>
public sealed record CookingMiniGameFormParam(int ConfigId, Action<bool>? OnComplete);
