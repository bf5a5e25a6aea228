using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Fog and weather.</summary>
internal sealed class IslandPromises : Promises
{
    private const int c_Elf = 100103, c_Horn = 222001, c_RainWhistle = 203, c_LastOfIsland = 14, c_LastOfCloudrow = 108;

    public IslandPromises()
    {
        Begins(static player =>
        {
            player.Give(c_Horn, 1, new CommonMap.RESOURCE());
            player.Of<Vantry.Server.StagesData>().IsOpen = true;
        });
        Follows(UIFormId.UnlockMergeFogForm, static (player, gains) => player.Give(c_Elf, 1, gains), c_LastOfIsland);
        Follows(UIFormId.UnlockOperateFogForm, static (player, gains) => player.Give((int)CurrencyType.CopperCoin, 1, gains),
            static () => FogArea.Create(c_LastOfCloudrow, GameEntry.ConfigTable.Tables.DTFogArea[c_LastOfCloudrow]), isOnCloudrow: true);
        Follows(UIFormId.WeatherSummonForm, static (player, gains) => player.Give(c_RainWhistle, 1, gains),
            static () => ItemMgr.Instance.ItemDic.Values.OfType<WeatherSummonCtrl>().First());
    }
}
