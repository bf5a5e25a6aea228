namespace Vantry.Game;

/// <summary>A house on the street. Facilities that show more derive from it.</summary>
public class BuildItemEntity : MockItemEntity
{
    public BuildItemCtrl BuildCtrl => (BuildItemCtrl)Ctrl;

    /// <summary>Shows the elf that works there, or nobody.</summary>
    public void RefreshWorkElf()
    {
    }

    /// <summary>What floats over it goes away.</summary>
    /// <param name="isShutdown">The program ends.</param>
    public virtual void HideBuildEntityUI(bool isShutdown)
    {
    }

    /// <summary>What should float over it comes back.</summary>
    public virtual void RefreshBuildEntityUI()
    {
    }
}
