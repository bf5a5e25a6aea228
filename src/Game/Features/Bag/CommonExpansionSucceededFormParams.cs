namespace Vantry.Game;

/// <summary>The parameters of the form that celebrates a larger capacity: the old and the new one, and the rewards.</summary>
public sealed class CommonExpansionSucceededFormParams : ParamReward
{
    public string ExpansionTitle = "";
    public string ExpansionDesc = "";
    public string ExpansionBefore = "";
    public string ExpansionAfter = "";
    public string ExpansionPicture = "MainUI/Function/Backpack";
}
