namespace Vantry.Game;

/// <summary>How many of the keys to the stages the player has, until they are open.</summary>
public sealed class StageUnlockEnter : Button
{
    public StageUnlockEnter() : base("StageUnlockEnter") => ActiveSelf = false;

    public void RefreshEnter() => HideEnter();

    public void HideEnter() => ActiveSelf = false;
}
