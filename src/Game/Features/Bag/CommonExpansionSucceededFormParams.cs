namespace Vantry.Game;

/// <summary>Something holds more now: from how much to how much, and what came with it.</summary>
public sealed class CommonExpansionSucceededFormParams : ParamReward
{
    public string ExpansionTitle = "", ExpansionDesc = "", ExpansionBefore = "", ExpansionAfter = "", ExpansionPicture = "MainUI/Function/Backpack";
}
