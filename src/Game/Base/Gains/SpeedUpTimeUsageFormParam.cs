namespace Vantry.Game;

/// <summary>What the player may shorten by spending speed-ups.</summary>
/// <param name="EndTime">When it would be over, by the server's clock.</param>
/// <param name="OnOpen">The form is there.</param>
/// <param name="OnUse">Takes the seconds that the player chose.</param>
public sealed record SpeedUpTimeUsageFormParam(int EndTime, Action? OnOpen, Action<int> OnUse);
