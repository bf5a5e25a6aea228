using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>The seven-day challenge, the recharge drum, adverts, the ball game's own shop, and the first purchase on the island.</summary>
internal static partial class Gallery
{
    /// <summary>Seven days of small things to do.</summary>
    /// <summary>Whatever is paid today turns it.</summary>
    [Look("look-drum")]
    private static UINode RechargeDrum()
    {
        var place = new Place(T("The Drum", "抽奖筒"), Scenery.Evening with { Sky = Colors.Rgb(0x4A4F9E), Low = Colors.Rgb(0xF2A9B4), Depth = 300, Moon = -1 }, 356);
        place.Add(TimeLeft(T("2 days", "2 天")).Put(18, 24));
        place.Stage.With(new Surface("Rope", ActivitySurfaces.Rope, 40).Put(-10, 116, 770, 34), new Rays(Theme.Lamp).Put(45, 170, 660),
            new FigureView(PrizeFigures.Drum(), 460, 460) { FigureHeight = 408, IsAlone = true }.Stand(375, 862),
            new ElfView("1010", ElfBody.Gather, 216).Stand(92, 882), new ElfView("1003", ElfBody.Cute, 216).Stand(664, 882));
        (string Picture, string Count, int Quality)[] prizes = [("Item/400004", "1", 3), (c_Diamond, "60", 3), ("Item/Currency/14", "2", 2), ("Item/Currency/53", "1200", 1),
            ("Item/230104", "1", 1), ("Item/Currency/2", "400", 0)];
        for (int i = 0; i < prizes.Length; i++)
        {
            // Three to each side, the best ones on top.
            float x = i % 2 == 0 ? 84 : 666, y = 268 + i / 2 * 142;
            place.Stage.Add(Ui.Gift(prizes[i].Picture, prizes[i].Count, prizes[i].Quality, 118).Mid(x, y).Afloat(6, 1.5f + i * 0.17f));
        }
        place.Stage.With(Ui.Hero(Ui.Picture("Item/400005", 150).Afloat(6, 1.8f), 4, 190).Stand(375, 370), Nameplate(T("The egg", "大奖：蛋"), 4).Mid(375, 390));
        place.Tabs(0, static _ => { }, ("Shop/Diamonds2", T("¥30 a draw", "30 元一抽")), ("Shop/Diamonds4", T("¥98 a draw", "98 元一抽")));
        place.Sheet.With(Ui.Text(T("The egg comes within 8 draws.", "再抽 8 次内必得大奖。"), Role.Heading, 0.5f).Put(40, 40, 670, 42),
            new Bar(Theme.Buy) { Value = 0.5f, Caption = T("¥15 more for the next draw", "再充 15 元可抽一次") }.Put(95, 104, 560, 36),
            Ui.Row(Ui.Text(T("Today: 1/5", "今天：1/5"), Role.Soft), Ui.Spacer(), new TextUnderline(T("Odds", "概率"), Ui.StyleOf(Role.Note) with { Color = Theme.Title }))
                .Put(95, 164, 560, 36));
        place.Act(Ui.Button(T("Turn it", "转一下"), Theme.Buy));
        return place;
    }

    /// <summary>Adverts are played live, and something stands behind each fifth.</summary>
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
