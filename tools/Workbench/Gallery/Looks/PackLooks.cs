using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Further pages of the mall, packs of every kind, and the piggy bank.</summary>
internal static partial class Gallery
{
    private static readonly Scenery s_HighUp = new(Colors.Rgb(0x7CC8F0), Colors.Rgb(0xFFF1E2), Colors.Rgb(0xD6ECFA), Colors.Rgb(0xEAF4FF), "", 190)
    {
        IsBare = true
    };

    [Look("look-land")]
    private static UINode Land()
    {
        var place = new Place(T("A Piece of Land", "一块地"), s_HighUp with { Depth = 120 }, 404);
        place.Stage.With(Playing("Trigger/LandparcelAppear", "Idle").Put(0, 334, 750, 560),
            Playing("Trigger/LandparcelAppearFrame", "Idle2").Put(75, 36, 600, 330),
            Ui.Picture("Item/280302", 132).Stand(280, 306), Ui.Picture("Item/210104", 132).Stand(470, 306),
            Ui.Picture("PackageLandparcelBig/ffdk_zsdk_3", 540).Mid(375, 630).Afloat(8, 2.4f), new ElfView("1005", ElfBody.Cute, 206).Stand(368, 752));
        place.Float.With(PageArrow.Create(-1, static _ => { }).Mid(60, 640), PageArrow.Create(1, static _ => { }).Mid(690, 640),
            Rebate("290%").Put(548, 838));
        place.Lay(Ui.Column(
            Ui.Row(Ui.Picture("MainUI/Function/MainMap", 66), Ui.Text(T("29 tiles, tied up", "29 格，已经捆好"), Role.Heading).Growing()).Sized(0, 70),
            Ui.Row(Ui.Picture("EntityUI/Power", 66), Ui.Paragraph(T("It still asks for courage. Paint, gold and waiting are taken care of.",
                "勇气还是要的。颜料、金币和等待，都替你办好了。"), Role.Soft).Growing()).Sized(0, 80)));
        place.Act(Price("", T("¥30  instead of ¥90", "¥30  原价 ¥90")));
        return place;
    }

    [Look("look-first")]
    private static UINode FirstPurchase()
    {
        var place = new Place(T("Three Baskets", "三只篮子"), s_HighUp, 560);
        place.Stage.With(new Rays(SKColors.White).Put(75, 130, 600), Ui.Picture("Sky/puff1", 420).Mid(70, 700), Ui.Picture("Sky/puff0", 470).Mid(640, 770),
            Ui.Picture("Banner/Street", 190).Mid(112, 650).Afloat(7, 2.2f),
            Playing("MockFirstRechargePack/MockFirstRechargePack", "Idle4").Put(0, 212, 750, 372), new ElfView("1014", ElfBody.Cute, 214).Stand(640, 776),
            Ui.Speech(T("One for each day. They hold still if you look stern.", "每天一只。瞪它一眼，它就不晃了。"), 356, 96, 1).Put(180, 606));
        (string Picture, string Count, int Quality)[] gifts =
        [
            ("Item/Currency/23", "300", 1), (c_Diamond, "60", 2), ("Item/400003", "1", 2), ("Item/Currency/14", "3", 1), ("Item/210405", "1", 3),
            ("Item/400004", "1", 3)
        ];
        for (int day = 0; day < 3; day++)
        {
            bool isReady = day < 2;
            place.Sheet.Add(Ui.Card(isReady).Put(38 + day * 228, 44, 218, 346)).With(
                Ui.Text(T($"Day {day + 1}", $"第{day + 1}天"), Role.Heading, 0.5f).Put(0, 16, 218, 40),
                Ui.Gift(gifts[day * 2].Picture, gifts[day * 2].Count, gifts[day * 2].Quality, 118, isReady ? Progress.Ready : Progress.Locked).Put(50, 70, 118),
                Ui.Gift(gifts[day * 2 + 1].Picture, gifts[day * 2 + 1].Count, gifts[day * 2 + 1].Quality, 118,
                    isReady ? Progress.Ready : Progress.Locked).Put(50, 206, 118));
        }
        place.Act(Ui.Button(T("Take both", "两只都收下"), Theme.Buy));
        return place;
    }

    [Look("look-offer")]
    private static UINode Offer()
    {
        var place = new Place(T("Taller by Friday", "周五前长高"), Scenery.Study with { Depth = 300 }, 486);
        place.Stage.With(new Rays(Theme.Lamp).Put(60, 150, 630), Playing("TimeLimitPack/Garden", "Idle").Put(45, 308, 660, 494),
            Ui.Picture("PackImg/MainImg/Grow3", 236).Stand(356, 790), new ElfView("1006", ElfBody.Cute, 248).Stand(562, 822));
        place.Add(TimeLeft(T("1 day 20 h", "1 天 20 小时")).Put(24, 30));
        place.Float.With(Rebate("240%").Put(40, 764));
        place.Sheet.With(Ui.Choices(1, static _ => { }, new Choice(Ui.Picture("PackImg/MainImg/Grow1", 82), "¥6", 210),
            new Choice(Ui.Picture("PackImg/MainImg/Grow2", 82), "¥12", 210), new Choice(Ui.Picture("PackImg/MainImg/Grow3", 82), "¥18", 210)).Put(30, 26, 690, 136),
            Ui.Row(Ui.Gift(c_Diamond, "180", 2, 112), Ui.Gift("Item/210405", "1", 3, 112), Ui.Gift("Item/Currency/14", "5", 1, 112),
                Ui.Gift("Item/400003", "2", 2, 112), Ui.Gift(c_Gold, "2,000", 0, 112)).Put(62, 194, 626, 116));
        place.Act(Price("", "¥12"));
        return place;
    }

    [Look("look-endless")]
    private static UINode Endless()
    {
        var place = new Place(T("One More Step", "再上一级"), Scenery.Wardrobe with { Depth = 250 }, 500);
        place.Stage.With(new Rays(Theme.Lamp).Put(75, 110, 600), Playing("TimeLimitPack/Endless", "Idle").Put(25, 284, 700, 524),
            new ElfView("1010", ElfBody.Cute, 240).Stand(132, 822));
        place.Add(TimeLeft(T("2 days", "2 天")).Put(24, 30));
        (string Picture, string Count, int Quality, string Price)[] steps =
        [
            (c_Gold, "300", 0, T("Free", "免费")), (c_Diamond, "40", 1, T("Free", "免费")), ("Item/Currency/14", "2", 1, "30"), ("Item/400003", "1", 2, "¥6"),
            (c_Diamond, "260", 3, T("Free", "免费"))
        ];
        place.Sheet.Add(new Road(new(-20, 280), new(88, 236), new(232, 250), new(376, 186), new(520, 196), new(664, 136), new(790, 110))
            { Reached = 1, Breadth = 30 }.Put(0, 0, 750, 430));
        for (int i = 0; i < steps.Length; i++)
        {
            float x = 88 + i * 144, y = 226 - i * 26 + i % 2 * 22;
            var progress = i switch { 0 => Progress.Claimed, 1 => Progress.Ready, _ => Progress.Locked };
            place.Sheet.With(Ui.Gift(steps[i].Picture, steps[i].Count, steps[i].Quality, 126, progress).Mid(x, y),
                Ui.Text(steps[i].Price, Role.Note, 0.5f).Put(x - 60, y + 74, 120, 32));
        }
        place.Act(Ui.Button(T("Take it, it's free", "收下，不要钱"), Theme.Go));
        return place;
    }

    [Look("look-piggy")]
    private static UINode Piggy()
    {
        var place = new Place(T("The Pig", "小猪"), Scenery.Parlour with { Depth = 340 }, 470);
        place.Stage.With(new Rays(Theme.Lamp).Put(55, 170, 640), Ui.Plinth(440, 4).Mid(375, 768), Playing(PackFigures.PiggyBank, "Idle").Put(75, 296, 600, 462),
            Ui.Speech(T("It eats a tenth of a diamond at each merge.", "每合一次，它吃十分之一颗玉璧。"), 330, 96, 2).Put(210, 150));
        place.Add(TimeLeft(T("9 days", "9 天")).Put(24, 30));
        place.Float.Add(Rebate("250%").Put(40, 770));
        place.Sheet.With(Ui.Text(T("218 saved", "已经攒了 218"), Role.Heading, 0.5f).Put(40, 34, 670, 40),
            new GiftBar(640, 0.73f, (0.5f, "Shop/Diamonds2", "150", true), (1, "Shop/Diamonds4", "300", false)).Put(54, 104, 640, 90),
            Ui.Text(T("Opens from 150 on. At 300 it is full.", "攒到 150 就能打开，300 就满了。"), Role.Soft, 0.5f).Put(40, 236, 670, 34));
        place.Act(Price("", T("Open it  ¥12", "打开  ¥12")));
        return place;
    }

    /// <summary>What it is truly worth, in percent of the price.</summary>
    private static Surface Rebate(string worth) => new Surface("Tag", Surfaces.Tag) { Color = Theme.Stop }.Sized(166, 50)
        .With(Ui.Shout(T($"Worth {worth}", $"超值 {worth}"), 22, Theme.Stop.Dark(0.55f)).Over(6, 4, 18));

    private static FigureView Playing(string effect, string animation)
    {
        var view = PackFigures.Create(effect)!;
        view.Figure.SetAnimation(animation, true, 0);
        return view;
    }
}
