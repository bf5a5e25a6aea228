namespace Vantry.Game;

/// <summary>The stars of a thing that has them.</summary>
public sealed class StarUpCtrl
{
    /// <summary>None for what has no star to reach.</summary>
    public static StarUpCtrl? Create(ItemCtrl item) => null;

    /// <summary>Lets the player raise the star.</summary>
    public void OpenStarUpForm()
    {
    }

    public void Release()
    {
    }
}
