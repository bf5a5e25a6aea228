namespace Vantry.Game;

/// <summary>Stands in for an app that runs the game and keeps shortcuts to it. Here the player confirms that a shortcut was made.</summary>
public static class HostApp
{
    /// <summary>The values of <see cref="Scene"/> for a launch from the favourites, and from the home screen.</summary>
    public const int Favourites = 1104;
    public const int HomeScreen = 1023;

    /// <summary>From where the game was launched; 0 for anywhere else.</summary>
    public static int Scene { get; set; }
}
