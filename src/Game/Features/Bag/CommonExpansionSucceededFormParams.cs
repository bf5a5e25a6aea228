namespace Vantry.Game;

/// <summary>The parameters of the form that celebrates a larger capacity: the old and the new one, and the rewards.</summary>
public sealed class CommonExpansionSucceededFormParams : ParamReward
{
    public string ExpansionTitle = "", ExpansionDesc = "", ExpansionBefore = "", ExpansionAfter = "", ExpansionPicture = "MainUI/Function/Backpack";
}
