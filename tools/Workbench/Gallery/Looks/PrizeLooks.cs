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

    /// <summary>Three days of presents for the price of a bun.</summary>
    [Look("look-hello")]
    private static UINode FirstHello()
    {
        var place = new Place(T("A First Hello", "初次见面"), Scenery.Garden with { Depth = 300 }, 520);
        var buns = PrizeFigures.Buns();
        buns.SetAnimation(PrizeFigures.Idle, false, 0)!.TrackTime = 1.9f;
        place.Stage.With(new Rays(Theme.Lamp).Put(55, 190, 640), new FigureView(buns, 440, 440) { FigureHeight = 412, IsAlone = true }.Stand(400, 748),
            new ElfView("1005", ElfBody.Cute, 216).Stand(116, 734), new ElfView("1014", ElfBody.Gather, 216).Stand(666, 764),
            Ui.Speech(T("Three days of presents for the price of a bun.", "一个包子的价钱，三天的礼物。"), 330, 92, 1).Put(34, 140));
        place.Float.Add(Rebate("420%").Put(566, 268));
        place.Tabs(0, static _ => { }, ("Shop/Parcel", T("Hello", "见面")), ("Shop/Basket", T("Welcome", "欢迎")));
        (string Picture, string Count, int Quality)[] gifts = [(c_Diamond, "60", 2), ("Item/400003", "1", 2), (c_Gold, "1,000", 0), ("Item/210405", "1", 3), ("Item/Currency/14", "3", 2),
            ("Item/400004", "1", 3)];
        for (int day = 0; day < 3; day++)
        {
            var bun = PrizeFigures.Bun();
            bun.SetAnimation(day == 0 ? "Idle1" : "Idle2", true, 0);
            place.Sheet.Add(Ui.Card(day == 0).Put(38 + day * 228, 96, 218, 270)).With(
                new FigureView(bun, 200, 150) { FigureHeight = 190, IsAlone = true }.Stand(109, 52),
                Ui.Text(T($"Day {day + 1}", $"第 {day + 1} 天"), Role.Heading, 0.5f).Put(0, 58, 218, 40),
                Ui.Gift(gifts[day * 2].Picture, gifts[day * 2].Count, gifts[day * 2].Quality, 96).Put(8, 128, 96),
                Ui.Gift(gifts[day * 2 + 1].Picture, gifts[day * 2 + 1].Count, gifts[day * 2 + 1].Quality, 96).Put(114, 128, 96));
        }
        place.Act(Price("", "¥6"));
        return place;
    }

    /// <summary>What it is truly worth, in percent of the price.</summary>
    private static Surface Rebate(string worth) => new Surface("Tag", Surfaces.Tag) { Color = Theme.Stop }.Sized(166, 50)
        .With(Ui.Shout(T($"Worth {worth}", $"超值 {worth}"), 22, Theme.Stop.Dark(0.55f)).Over(6, 4, 18));
}
