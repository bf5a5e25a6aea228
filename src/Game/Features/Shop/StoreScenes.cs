namespace Vantry.Game;

/// <summary>Where stores stand, by the names in the rows of their types.</summary>
internal static class StoreScenes
{
    public static Backdrop Of(string name) => name switch
    {
        "Drawer" => Backdrops.Picture("DrawCards/Place/Drawer", Colors.Rgb(0xF7D5AF)),
        "Boathouse" => SocialPlaces.Boathouse(Theme.Buy),
        "Harbour" => SocialPlaces.Harbour,
        "Parlour" => new Backdrop(Scenery.Parlour with { Depth = 300 }),
        _ => new Backdrop(Scenery.Shore)
    };
}
