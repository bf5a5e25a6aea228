using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>The ball game's own shop, and the first purchase on the island.</summary>
internal static partial class Gallery
{
    /// <summary>What sleepers leave is good money here.</summary>
    [Look("look-ballshop")]
    private static UINode BallShop()
    {
        const string coin = "Item/Currency/402";
        var place = new Place(T("Under the Pillow", "枕头底下"), Scenery.Parlour with { Sky = Colors.Rgb(0x7F86CE), Low = Colors.Rgb(0xD6CDF4), Far = Colors.Rgb(0x8E8ACB),
            Ground = Colors.Rgb(0xB98C86), Depth = 200 }, 800);
        place.Add(Purses((coin, "8,240")));
        place.Add(TimeLeft(T("3 days", "3 天")).At(1, 1, -18, -104));
        place.Stage.With(Ui.Glow(0, Theme.Lamp).Put(165, 130, 420), Ui.Picture("ZarIrIzezaZov/icon_MatchSuperEleven", 190).Stand(620, 478),
            Ui.Picture($"{c_Balls}8", 230).Stand(372, 484), new ElfView("1012", ElfBody.Sleep, 190).Stand(168, 470),
            Ui.Speech(T("Don't wake the shopkeeper. Just leave the coins.", "别吵醒店主，钱放下就好。"), 300, 92).Put(424, 172));
        Souvenir("ClothItem/840805", "3,000", 140, 3);
        Souvenir("Item/400004", "1,800", 375, 3);
        Souvenir("Activity/ClawMachine/wwj_wwjl_jl_4", "900", 610, 2);
        place.Sheet.With(
            new GoodsShelf(674, ("Item/Currency/405", T("Pin", "大头针"), "×3", coin, "120", false), ("Item/Currency/406", T("Another One", "换一只"), "", coin, "160", false),
                ("Item/Currency/401", T("Energy", "体力"), "×20", coin, "200", false), ("Item/Currency/404", T("Basket", "篮子"), "", coin, "260", false)).Put(38, 306),
            new GoodsShelf(674, ("Item/Currency/53", T("Half an Hour", "半小时"), "×3", coin, "90", false), ("Item/230104", T("Gift Box", "礼盒"), "×2", coin, "140", false),
                ("Item/Currency/14", T("Ticket", "券"), "", coin, "400", false), ("Item/Currency/3", T("Diamonds", "玉璧"), "", "", "¥6", false)).Put(38, 534));
        return place;

        void Souvenir(string picture, string price, float x, int quality) => place.Sheet.With(Ui.Glow(220, Theme.Mist.Light(0.2f)).Mid(x, 118),
            Ui.Hero(Ui.Picture(picture, 138).Afloat(5, 1.4f + x * 0.001f), quality, 170).Stand(x, 196), Price(coin, price).Put(x - 88, 216, 176, 58));
    }

    /// <summary>What it is truly worth, in percent of the price.</summary>
    private static Surface Rebate(string worth) => new Surface("Tag", Surfaces.Tag) { Color = Theme.Stop }.Sized(166, 50)
        .With(Ui.Shout(T($"Worth {worth}", $"超值 {worth}"), 22, Theme.Stop.Dark(0.55f)).Over(6, 4, 18));
}
