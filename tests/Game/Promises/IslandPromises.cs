/*
 * Registers what must hold for fog, weather and things on the island. The setup gives a horn and
 * opens the stages, and three forms must follow a gain while open. The rest are things to tap:
 * each is brought, found again on the client and read before and after. For an item without an
 * outcome of its own, the base class gives true while it is there and null once it has gone, so
 * being used up, sold or put away counts as done.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Fog and weather, and things that give something.</summary>
internal sealed class IslandPromises : Promises
{
    private const int c_Elf = 100103;
    private const int c_Horn = 222001;
    private const int c_RainWhistle = 203;
    private const int c_LastOfIsland = 14;
    private const int c_LastOfCloudrow = 108;
    private const int c_Stone = 210401;
    private const int c_Box = 230301;
    private const int c_Card = 230601;
    private const int c_Spilled = 200191;
    private const int c_Timer = 241001;
    private const int c_Full = 10;
    private const int c_Flowerpot = 300101;
    private const int c_Chestnut = 210701;
    private const int c_Cloud = 830002;
    private const int c_Dew = 200403;
    private const int c_Lantern = 7;

    public IslandPromises()
    {
        AddSetup(static player =>
        {
            player.Give(c_Horn, 1, new CommonMap.RESOURCE());
            player.Get<StagesData>().IsOpen = true;
        });
        ExpectFormUpdate(UIFormId.UnlockMergeFogForm, static (player, gains) => player.Give(c_Elf, 1, gains), c_LastOfIsland);
        // The fog area is made by a function, when the form is about to open, and not in this
        // constructor, which only registers. This page alone is on Cloudrow.
        ExpectFormUpdate(
            UIFormId.UnlockOperateFogForm,
            static (player, gains) => player.Give((int)CurrencyType.CopperCoin, 1, gains),
            static () => FogArea.Create(c_LastOfCloudrow, GameEntry.ConfigTable.Tables.DTFogArea[c_LastOfCloudrow]),
            isOnCloudrow: true
        );
        // Opens the form with the first thing on the island that can summon weather; First throws
        // if there is none.
        ExpectFormUpdate(
            UIFormId.WeatherSummonForm,
            static (player, gains) => player.Give(c_RainWhistle, 1, gains),
            static () => ItemMgr.Instance.ItemDic.Values.OfType<WeatherSummonCtrl>().First()
        );
        // A lantern that was tapped is gone, so the outcome turns from true to false. It is sent
        // off for an hour.
        ExpectThingWorks(
            "a lantern in the wind",
            static player => Flotages.Add(player, Flotages.HoveringIdOf(c_Lantern), World.Hour),
            Lantern,
            static () => Lantern() != null
        );
        // Stays on the island after a tap, so the clicks left are compared and not whether it is
        // there.
        ExpectThingWorks(ThingId.SandBucket, static bucket => bucket.Info.ClickableNum);
        // The jar is prepared with a stone inside and an hour until it expires.
        ExpectThingWorks(
            ThingId.CopyJar,
            null,
            "m_BtnBuy",
            static (_, jar) => (jar.ItemConfigId, jar.ExpireTime) = (c_Stone, (uint)(World.Now + World.Hour))
        );
        ExpectThingWorks(c_Box, null, "m_BtnBuy");
        ExpectThingWorks(c_Card);
        ExpectThingWorks(c_Spilled, prepare: static (_, coins) => coins.OverflowCurrencyQuantity = 7);
        // Fully charged beforehand, so that there is a reward to tap; the outcome is the charge,
        // which must then be another.
        ExpectThingWorks(c_Timer, static timer => timer.Info.ChargedValue, "Reward/Btn", static (_, timer) => timer.Charge = c_Full);
        ExpectThingWorks(ThingId.GreenKey);
        ExpectThingWorks(c_Chestnut, null, "m_InfoBarPanel_SoldFeaturesBtn_Obj");
        ExpectThingWorks(c_Flowerpot, null, "m_InfoBarPanel_BackpackBtn_Obj");
        ExpectThingWorks(ThingId.Rope, static rope => rope.Info.IsLock, "m_InfoBarPanel_LockFeaturesBtn_Obj");
        // Isn't an item of the board, so it needs its own way to be brought and found. The outcome
        // is how much dew lies on the island, and not whether the cloud has gone.
        ExpectThingWorks(
            "a cloud",
            static player =>
            {
                player.Give(c_Cloud, 1, new CommonMap.RESOURCE());
                // The sign of the next fog hangs before some of the places where it might come up.
                var cloud = player.Get<FlyItemsData>().Items[^1];
                cloud.X = -14;
                cloud.Y = 13;
            },
            static () => FlyItemMgr.Instance.All.FirstOrDefault(),
            static () => ItemMgr.Instance.GetItemCount(c_Dew)
        );
    }

    /// <summary>
    /// Looks for the kind of flotage and takes the first, or null when none is left, which is how
    /// the check sees that it has gone.
    /// </summary>
    private static FlotageEntity? Lantern() =>
        FlotageMgr.Instance.All.FirstOrDefault(static each => each.DRFlotage.ID == Flotages.HoveringIdOf(c_Lantern));
}
