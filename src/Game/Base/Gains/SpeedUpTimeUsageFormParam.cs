namespace Vantry.Game;

/// <summary>A waiting time that the player can shorten.</summary>
/// <param name="EndTime">When it ends, in the server's time.</param>
/// <param name="OnOpen">Called when the form is open.</param>
/// <param name="OnUse">Gets the seconds that the player has chosen.</param>
public sealed record SpeedUpTimeUsageFormParam(int EndTime, Action? OnOpen, Action<int> OnUse);
