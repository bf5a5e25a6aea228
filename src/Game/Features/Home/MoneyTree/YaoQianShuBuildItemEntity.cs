namespace Vantry.Game;

/// <summary>The money tree with its coins.</summary>
public sealed class YaoQianShuBuildItemEntity : BuildItemEntity
{
    /// <summary>Shows how many coins hang there.</summary>
    public void RefreshStatus()
    {
    }
}
