namespace Vantry.Game;

/// <summary>The backdrops of stores, by the names in the table.</summary>
internal static class StoreScenes
{
    public static Backdrop Of(string name) =>
        name switch
        {
            "Drawer" => Backdrops.Picture("DrawCards/Place/Drawer", Colors.Rgb(0xF7D5AF), Foregrounds.Planks),
            "Boathouse" => SocialPlaces.Boathouse(Theme.Buy),
            "Harbour" => SocialPlaces.Harbour,
            "Parlour" => new Backdrop(Scenery.Parlour with { HorizonHeight = 300 }),
            _ => new Backdrop(Scenery.Shore),
        };
}
