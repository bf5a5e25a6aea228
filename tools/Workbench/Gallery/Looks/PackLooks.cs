using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Further pages of the mall, packs of every kind, the piggy bank, and one thing that was drawn.</summary>
internal static partial class Gallery
{
    private static readonly Scenery s_HighUp = new(Colors.Rgb(0x7CC8F0), Colors.Rgb(0xFFF1E2), Colors.Rgb(0xD6ECFA), Colors.Rgb(0xEAF4FF), "", 190)
    {
        IsBare = true
    };

    [Look("look-fund")]
    private static UINode Fund()
    {
        var place = Market(0, "Banner/Funds", "1003", T("Water it with levels. It bears diamonds.", "用等级浇它，它会结玉璧。"), 806);
        place.Sheet.Add(Ui.Tabs(static _ => { }, T("Levels", "等级"), T("Power", "力量"), T("Cloudrow", "云霄街")).Put(37, 38, 676, 64));
        place.Sheet.With(Ui.Text(T("For everybody", "人人都有"), Role.Soft, 0.5f).Put(214, 112, 200, 30),
            Ui.Text(T("With the fund", "有基金就有"), Role.Soft, 0.5f).Put(464, 112, 220, 30));
        for (int i = 0; i < 4; i++)
        {
            bool isReached = i < 2;
            place.Sheet.Add(Ui.Card(i == 1).Put(37, 150 + i * 124, 676, 114)).With(new LevelStar($"{15 + i * 5}", 70,
                isReached ? default : Theme.InkPale).Put(36, 20, 74),
                Ui.Gift(c_Diamond, $"{20 + i * 10}", 1, 92, i switch { 0 => Progress.Claimed, 1 => Progress.Ready, _ => Progress.Open }).Put(230, 10, 92),
                Ui.Gift(c_Diamond, $"{120 + i * 40}", 2, 92, Progress.Locked).Put(434, 10, 92), Ui.Gift("Item/Currency/14", $"{1 + i}", 2, 92,
                    Progress.Locked).Put(542, 10, 92));
        }
        place.Act(Price("", "¥30"), Ui.Button(T("Take", "收下"), Theme.Go).Sized(250, 76));
        return place;
    }

    [Look("look-vip")]
    private static UINode GuestBook()
    {
        var place = Market(3, "Banner/Vip", "1012", T("Everybody stands in it. Some stand further down.", "人人都在册，有些人在后几页。"), 806);
        var sheet = place.Sheet;
        sheet.With(Ui.Picture("UserInfo/Vip2", 84).Put(44, 36, 84), new Bar(Theme.Buy) { Value = 0.46f, Caption = "¥45/98" }.Put(146, 60, 452, 34),
            Ui.Picture("UserInfo/Vip3", 84).Put(622, 36, 84));
        sheet.Add(Ui.Choices(3, static _ => { }, [.. Enumerable.Range(0, 6).Select(static level => new Choice(Ui.Picture($"UserInfo/Vip{level}", 62),
            $"{level}", 106, 116))]).Put(30, 134, 690, 124));
        var rights = Ui.Column().Put(52, 286, 640, 150);
        rights.Gap = 16;
        foreach (string right in (string[])[T("The stew is kept warm for you", "汤给你温着"), T("2 more refreshes at the market", "集市多刷新 2 次"),
            T("1 more journey a day", "每天多出门 1 次")])
        {
            rights.Add(Ui.Row(Ui.Tick(32), Ui.Text(right, Role.Note).Growing()));
        }
        sheet.With(rights, Page(37, T("A present", "见面礼"), (c_Diamond, "80", 1), ("Item/400003", "1", 2), Ui.Button(T("Take it", "收下"), Theme.Go)),
            Page(382, T("Only for this page", "本页专属"), (c_Diamond, "600", 3), ("Item/Currency/14", "8", 2), Price("", "¥30")));
        return place;

        static UINode Page(float x, string title, (string Picture, string Count, int Quality) first, (string Picture, string Count, int Quality) second,
            FaceButton button) =>
            Ui.Card(true).Put(x, 462, 331, 296).With(Ui.Text(title, Role.Heading, 0.5f).Put(10, 18, 311, 40),
                Ui.Gift(first.Picture, first.Count, first.Quality, 118).Put(40, 76, 118),
                Ui.Gift(second.Picture, second.Count, second.Quality, 118).Put(174, 76, 118), button.Put(44, 214, 243, 62));
    }

    /// <summary>The mall with what one of its shelves is about on the quay.</summary>
    private static Place Market(int tab, string banner, string elf, string words, float height)
    {
        var place = new Place(T("Mall", "商城"), Backdrops.Picture("PackageShopBig/ffsc_bg_1", s_Quay).Over(0, height - 70), height);
        place.Stage.With(new Rays(Theme.Lamp).Put(130, 110, 420), Ui.Picture(banner, 270).Stand(330, 462),
            new ElfView(elf, ElfBody.Cute, 236).Stand(112, 462), Ui.Speech(words, 264, 124).Put(468, 172));
        place.Add(Purses((c_Diamond, "1,280")));
        place.Tabs(tab, static _ => { }, ("Shop/TabFunds", T("Funds", "基金")), ("Shop/TabCards", T("Cards", "月卡")), ("Shop/TabDiamonds", T("Diamonds", "玉璧")),
            ("Shop/TabVip", T("Guests", "贵宾")));
        return place;
    }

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

    [Look("look-drawn-one")]
    private static UINode DrawnOne()
    {
        var place = new Place("", Backdrops.Picture("DrawCards/Place/Tide"));
        var scroll = PackFigures.Create("Gacha/ResultSingleEff")!;
        scroll.Figure.SetAnimation("Idle", false, 0)!.TrackTime = 1.2f;
        place.Stage.With(new Rays(Theme.Lamp).Put(-25, 170, 800), scroll.Put(0, 54, 750, 1000), new ElfView("1120001", ElfBody.Cute, 430).Stand(375, 888),
            new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = Theme.Quality[4] }.Put(95, 1024, 560, 86), Ui.Quality(4, 56).Put(150, 1038),
            Ui.Shout(T("Lifeguard Stripes", "救生员条纹衫"), 34, Theme.Quality[4].Dark(0.6f)).Put(232, 1038, 352, 52),
            Ui.Shout(T("New", "新"), 30, Theme.Stop.Dark(0.55f)).Put(540, 1000, 110, 40).Turned(8),
            new Surface("Pill", Furniture.Pill).Put(225, 1160, 300, 60).With(new Check(T("Skip the others", "跳过其余")).Over(22, 10, 14, 10)));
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
