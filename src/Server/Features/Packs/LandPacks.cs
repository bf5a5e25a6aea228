using Pack;

namespace Vantry.Server;

/// <summary>
/// Packs that open an area of the island, with an elf and items on it. All its land is already painted. They are offered once the player has enough power.
/// </summary>
internal sealed class LandPacks : Feature
{
    public LandPacks()
    {
        OnCommand<C_COMMON_PACK, S_COMMON_PACK>(GetPacks);
        AddProducts(
            ProductType.GroundPack,
            static (player, product) =>
                Conditions.IsOpen(player, GameFunctionType.LandUnlockPack) && AreaOf(product) is { } area && Land.CanOpenArea(player, area),
            static (player, product, _) =>
            {
                if (AreaOf(product) is { } area)
                {
                    var land = Land.OpenArea(player, area.Id);
                    foreach (var tile in land.AddMap)
                    {
                        player.Island.Heal(tile.X ?? 0, tile.Y ?? 0, int.MaxValue);
                    }

                    player.Pushes.Add(land);
                }
            }
        );
    }

    private static S_COMMON_PACK GetPacks(Player player, C_COMMON_PACK _)
    {
        var land = new COMMON_PACK_GROUP { Type = (int)ProductType.GroundPack };
        if (Conditions.IsOpen(player, GameFunctionType.LandUnlockPack))
        {
            land.PackList.AddRange(
                World.Tables.DTGroundPack.DataList.Select(row => new COMMON_PACK_INFO
                {
                    Product = Purchases.Describe(player, World.Tables.DTProduct[row.ID]),
                })
            );
        }

        return new S_COMMON_PACK { GroupList = { land } };
    }

    /// <summary>Whether a pack opens this area for the player, so that power alone doesn't.</summary>
    public static bool IsForSale(Player player, DRFogArea area) =>
        Purchases.IsOffered(player, World.Tables.DTProduct.GetOrDefault(area.BuyProduct ?? 0));

    private static DRFogArea? AreaOf(DRProduct product) =>
        World.Tables.DTFogArea.DataList.FirstOrDefault(area => area.BuyProduct == product.ID);
}
