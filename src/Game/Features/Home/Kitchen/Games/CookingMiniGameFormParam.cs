namespace Vantry.Game;

/// <summary>A game for one portion of a recipe.</summary>
/// <param name="OnComplete">Called once, and only if a dish comes of it: whether it went perfectly.</param>
public sealed record CookingMiniGameFormParam(int ConfigId, Action<bool>? OnComplete);
