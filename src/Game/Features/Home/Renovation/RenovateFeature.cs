/*
 * Registers what the room scene needs: the sprites preloaded for its map, and templates that build
 * the room and grid entities. Other names under the prefix give null.
 */
namespace Vantry.Game;

internal sealed class RenovateFeature : Feature
{
    public RenovateFeature()
    {
        OnMapLoading(MapType.Renovate, static () => Sprites.Preload("Room/", "Sky/"));
        AddEntityTemplate(
            "Renovate/",
            static name =>
                name switch
                {
                    "RenovateRoom" => RenovateRoomEntity.Build(),
                    "RenovateTileGrid" => PlanarGridEntity.Build(),
                    _ => null,
                }
        );
    }
}
