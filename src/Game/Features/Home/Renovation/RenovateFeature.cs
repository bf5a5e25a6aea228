namespace Vantry.Game;

internal sealed class RenovateFeature : Feature
{
    public RenovateFeature()
    {
        Prepares(MapType.Renovate, static () => Sprites.Prepare("Room/", "Sky/"));
        Builds("Renovate/", static name => name switch
        {
            "RenovateRoom" => RenovateRoomEntity.Build(),
            "RenovateTileGrid" => PlanarGridEntity.Build(),
            _ => null
        });
    }
}
