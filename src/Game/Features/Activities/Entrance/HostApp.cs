namespace Vantry.Game;

/// <summary>Stands in for an app in which the game could run, and which keeps ways into it: here the player says that there is one now.</summary>
public static class HostApp
{
    /// <summary>Launched from the player's favourites, or from the home screen.</summary>
    public const int Favourites = 1104, HomeScreen = 1023;

    /// <summary>From where the game was launched; 0 for anywhere else.</summary>
    public static int Scene { get; set; }
}
