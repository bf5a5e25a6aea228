using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Events that come for a week, each in its scene, and the lots of every day.</summary>
internal static partial class Gallery
{
    private const string c_Weeks = "ZarIrIzezaZov/week", c_Balls = "Activity/MatchSuperEleven/Small/", c_Grass = "Item/Currency/38";

    private static readonly SKColor[] s_Grounds = [Colors.Rgb(0x4B7F78), Colors.Rgb(0x9C7478), Colors.Rgb(0x3BA9CC), Colors.Rgb(0x8F5F48), Colors.Rgb(0x5E4A80)];

    /// <summary>The scene of a week, above a sheet of this height.</summary>
    private static UINode Week(int week, float sheet) => Backdrops.Above($"{c_Weeks}{week}", sheet, s_Grounds[week - 1]);

    /// <summary>Somebody in a whole suit.</summary>
    private static FigureView Player(int suit, string pose, float height)
    {
        var figure = new Figure(AvatarBody.Data, new FigureSkin(AvatarBody.Data, ["Cloth/Base",
            .. Enumerable.Range(1, 6).Select(piece => $"Cloth/84{suit:00}{piece:00}")]));
        figure.SetAnimation(pose, true, 0);
        return new FigureView(figure, height, height);
    }

    /// <summary>A weekly market: three good things, and a stall with a little of everything.</summary>
    [Look("look-market")]
    private static UINode WeeklyMarket()
    {
        var place = new Place(T("Moth Market", "飞蛾集市"), Week(1, 800), 800);
        place.Stage.Add(Ui.Speech(T("We had a bite of each. Sorry.", "每件都咬了一口，抱歉。"), 280, 92, 1).Put(36, 112));
        place.Add(Purses((c_Grass, "86")));
        place.Add(TimeLeft(T("3 days", "3 天")).At(1, 1, -18, -104));
        (string Picture, string Price, int Quality)[] great = [("ClothItem/840704", "50", 2), ("ClothItem/840706", "70", 2), ("ClothItem/840703", "110", 3)];
        for (int i = 0; i < great.Length; i++)
        {
            var (picture, price, quality) = great[i];
            float x = 140 + i * 235;
            place.Sheet.With(Ui.Glow(220, Theme.Lamp.Light(0.3f)).Mid(x, 118), Ui.Hero(Ui.Picture(picture, 138).Afloat(5, 1.5f + i * 0.3f), quality, 170).Stand(x, 196));
            place.Sheet.Add<UINode>(i == 0 ? Ui.Tick(52).Mid(x + 62, 62) : Price(c_Grass, price).Put(x - 80, 216, 160, 58));
        }
        place.Sheet.With(Ui.Text(T("Already yours", "已经是你的了"), Role.Soft, 0.5f).Put(40, 230, 200, 30),
            new GoodsShelf(674, ("Item/640101", T("Robe", "袍子"), "", c_Grass, "30", false), ("Item/400003", T("Spotted Egg", "花点蛋"), "", c_Grass, "20", false),
                ("Item/310102", T("Marble", "弹珠"), "×3", c_Grass, "10", false), ("Item/230104", T("Gift Box", "礼盒"), "×3", c_Grass, "8", false)).Put(38, 306),
            new GoodsShelf(674, ("Item/Currency/53", T("Half an Hour", "半小时"), "×3", c_Grass, "6", false), ("Item/Currency/40", T("Claw Coin", "抓抓币"), "×2", c_Grass, "12", false),
                ("Item/Currency/14", T("Ticket", "券"), "", c_Grass, "27", false), ("Item/Currency/3", T("Diamonds", "玉璧"), "", "", "¥6", false)).Put(38, 534));
        return place;
    }

    /// <summary>A ranking: the first three stand on its podium.</summary>
    [Look("look-ranking")]
    private static UINode Ranking()
    {
        const float sheet = 770;
        var place = new Place(T("Busy Hands", "手不停"), Backdrops.Above("Activity/RankList/Big/rvst_zzpm_bg_2", sheet, Colors.Rgb(0x7E5670)), sheet);
        place.Stage.With(new Rays(Theme.Lamp).Put(175, 120, 400), new Standee(Sprites.Get("Event/Podium"), 1.75f).Put(375, 566));
        (int Suit, string Pose, float X, float Y, string Name)[] winners =
            [(8, ElfBody.Cute, 214, 452, T("Corn Again", "又是玉米")), (9, ElfBody.Idle, 536, 480, T("Night Light", "夜灯")), (7, AvatarBody.Clap, 375, 386, T("Peachy", "小桃子"))];
        for (int i = 0; i < winners.Length; i++)
        {
            var (suit, pose, x, y, name) = winners[i];
            place.Stage.With(Player(suit, pose, i == 2 ? 238 : 200).Stand(x, y), Ui.Pill("", name, 40).Mid(x, y + 34));
        }
        place.Add(TimeLeft(T("2 days", "2 天")).Put(18, 24));
        place.Float.With(new RoundButton("HUD/help", T("Rules", "规则"), Theme.Calm).Put(646, 118), new RoundButton("Item/Currency/39", T("Shelf", "小铺"), Theme.Buy).Put(20, 118));
        (string Elf, int Frame, string Name, string Score, string Prize, string Count)[] rows =
        [
            ("1010", 3, T("Half a Shell", "半个贝壳"), "2,980", c_Diamond, "40"), ("1006", 2, T("Left of the Sea", "海的左边"), "2,710", c_Diamond, "30"),
            ("1005", 1, T("You", "你"), "2,640", c_Diamond, "30"), ("1014", 1, T("Asleep by Nine", "九点就睡"), "2,410", c_Diamond, "20")
        ];
        for (int i = 0; i < rows.Length; i++)
        {
            var (elf, frame, name, score, prize, count) = rows[i];
            var row = Ui.Card(i == 2).Put(34, 34 + i * 132, 682, 120);
            row.With(Ui.Box(74, 74, Ui.Picture("Rank/gg_pm_4", 74).Over(), Ui.Text($"{i + 4}", Role.Heading, 0.5f).Over(0, 2)).At(0, 0.5f, 16),
                new PlayerHead(elf, frame, "", 88).At(0, 0.5f, 104), Ui.Text(name, Role.Heading).Put(210, 22, 260, 38), Ui.Pill("TaskAndAchieve/Match", score, 40).Put(208, 64),
                Ui.Gift(prize, count, 2, 88).At(1, 0.5f, -116), Ui.Gift("Item/400003", "1", 1, 88).At(1, 0.5f, -18));
            place.Sheet.Add(row);
        }
        place.Sheet.Add(Ui.Text(T("For places 4 to 10: 1,500 merges", "第 4 到 10 名：合成 1500 次"), Role.Soft, 0.5f).Put(34, 566, 682, 32));
        place.Act(Ui.Button(T("Go and merge", "去合成"), Theme.Go));
        return place;
    }

    /// <summary>Fifteen orders on a card; rows and columns pay.</summary>
    [Look("look-bingo")]
    private static UINode Bingo()
    {
        const float sheet = 980;
        var place = new Place(T("Wash-day Orders", "洗衣日订单"), Week(3, sheet), sheet);
        place.Add(TimeLeft(T("5 days", "5 天")).Put(18, 24));
        place.Stage.Add(Ui.Speech(T("Socks first. Then the others.", "先洗袜子，再洗别的。"), 290, 92, 1).Put(60, 110));
        place.Sheet.With(Ui.Text(T("Card 1 of 2", "第 1 张，共 2 张"), Role.Soft).Put(46, 46, 200, 32),
            new GiftBar(420, 0.5f, (0.5f, "Item/400004", "1", true), (1, "Item/400005", "2", false)).Put(270, 22, 420, 90));
        string[] things = ["Item/210102", "Item/210203", "Item/200404", "Item/270203", "Item/270204", "Item/210405", "Item/250104", "Item/250105", "Item/222102", "Item/330103",
            "Item/210104", "Item/230103", "Item/211004", "Item/212105", "Item/200305"];
        int[] states = [0, 2, 1, 3, 3, 3, 2, 0, 0, 0, 1, 0, 2, 0, 0];
        for (int i = 0; i < things.Length; i++)
        {
            var cell = new Surface("Order", WeekSurfaces.Order) { Variant = states[i] }.Put(44 + i % 3 * 176, 128 + i / 3 * 123, 164, 112);
            cell.Add(Ui.Picture(things[i], 84).At(0.5f, 0.5f, states[i] < 2 ? -26 : 0, 2));
            if (states[i] < 2)
            {
                cell.Add(Ui.Shout(states[i] == 1 ? "3/3" : "1/3", 24, states[i] == 1 ? Theme.Go.Dark(0.6f) : Theme.Ink).Sized(64, 32).At(1, 0, -8, 10));
            }
            else
            {
                cell.Add(Ui.Tick(40).At(1, 1, 6, 6));
            }
            if (states[i] == 1)
            {
                cell.Add(new RedDot().At(1, 1, 6, 6));
            }
            place.Sheet.Add(cell);
        }
        for (int i = 0; i < 5; i++)
        {
            place.Sheet.Add(Ui.Gift("Item/Currency/53", "10", 1, 92, i == 1 ? Progress.Claimed : Progress.Open).Put(596, 140 + i * 123, 88));
        }
        for (int i = 0; i < 3; i++)
        {
            place.Sheet.Add(Ui.Gift(c_Diamond, "8", 2, 92).Put(84 + i * 176, 748, 84));
        }
        place.Sheet.Add(Ui.Gift("Item/640103", "1", 3, 92, Progress.Locked).Put(594, 746, 92));
        place.Act(Ui.Button(T("Hand in two", "交两份"), Theme.Buy));
        return place;
    }

    /// <summary>The lots of every day, drawn from a hat.</summary>
    [Look("look-lots")]
    private static UINode Lots()
    {
        var place = new Place(T("Out of the Hat", "帽子里的签"), Scenery.Hollow with { Depth = 240 }, 452);
        place.Add(TimeLeft(T("17 days", "17 天")).Put(18, 24));
        place.Stage.With(new Rays(Theme.Lamp).Put(75, 250, 600), new ElfView("1012", ElfBody.Cute, 220).Stand(112, 884), new ElfView("1016", ElfBody.Cute, 220).Stand(640, 884),
            new Standee(Sprites.Get("Event/Hat"), 2.9f).Put(375, 862));
        (string Picture, string Count, float X, float Y, int Quality)[] prizes = [("Item/400004", "1", 375, 240, 3), ("Item/Currency/53", "1200", 190, 318, 1),
            (c_Diamond, "5", 560, 318, 2), ("Item/Currency/34", "40", 88, 468, 1), ("Item/230103", "1", 662, 468, 1)];
        for (int i = 0; i < prizes.Length; i++)
        {
            var (picture, count, x, y, quality) = prizes[i];
            float size = i == 0 ? 132 : 108;
            place.Stage.Add(Ui.Gift(picture, count, quality, size).Put(x - size / 2, y - size / 2, size).Afloat(9, 1.4f + i * 0.2f));
        }
        place.Stage.Add(Ui.Picture("RegularSignIn/SignInBanner/13", 176).Mid(375, 452).Hanging(4));
        place.Sheet.With(Ui.Text(T("11 lots so far", "已抽 11 签"), Role.Heading, 0.5f).Put(40, 36, 670, 42),
            new GiftBar(640, 0.5f, (0.2f, "Item/Currency/13", "3", false), (0.4f, c_Diamond, "7", true), (0.6f, "Item/400003", "14", false), (0.8f, c_Diamond, "21", false),
                (1, "Item/400005", "28", false)).Put(54, 112, 640, 90),
            Ui.Text(T("One a day, and missed ones for 10 diamonds", "每天一签，漏掉的 10 玉璧一签"), Role.Soft, 0.5f).Put(40, 246, 670, 32));
        place.Act(Ui.Button(T("Draw today's lot", "抽今天的签"), Theme.Buy));
        return place;
    }

    /// <summary>What the lot says.</summary>
    [Look("look-lot")]
    private static UINode Lot()
    {
        var place = new Place("", Scenery.Evening with { Moon = -1, Depth = 330 }, 0);
        place.Stage.With(new Rays(Theme.Lamp).Put(0, 60, 750), Ui.Picture("RegularSignIn/SignInBanner/4", 470).Mid(375, 400).Afloat(8, 2.1f),
            Ui.Ribbon(T("The Snail", "蜗牛"), 420).Mid(375, 664), new Badge(T("Some luck", "小吉"), Theme.Go).Sized(170, 46).Mid(375, 736));
        var slip = place.Stage.Add(new Surface("Slip", Furniture.Slip, 24).Put(75, 786, 600, 172));
        slip.Add(Ui.Verse(T("You will be overtaken, and enjoy the view.", "会有人超过你，风景归你。"), 520, Role.Heading).At(0.5f, 0.5f, 0, -4));
        place.Stage.Add(Ui.Gift("Item/400002", "1", 2, 136, Progress.Ready).Put(307, 992, 136));
        place.Act(Ui.Button(T("So be it", "收下"), Theme.Go), Ui.Button(T("Show around", "给大家看"), Theme.Calm).Sized(250, 76));
        return place;
    }

    /// <summary>Two weeks of signing in, towards a coat.</summary>
    [Look("look-fortnight")]
    private static UINode Fortnight()
    {
        var place = new Place(T("No Moon Yet", "等月亮回来"), Week(5, 792), 792);
        place.Add(TimeLeft(T("9 days", "9 天")).Put(18, 24));
        place.Stage.Add(Ui.Speech(T("It said two weeks. It packed for three.", "它说去两周，却带了三周的行李。"), 300, 96).Put(420, 128));
        (string Picture, string Count, int Quality)[] days = [(c_Gold, "500", 0), ("Item/Currency/53", "600", 1), ("Item/400002", "1", 1), (c_Diamond, "10", 2), ("Item/Currency/34", "60", 1),
            ("Item/230103", "1", 1), ("Item/400003", "1", 2), (c_Gold, "900", 0), ("Item/Currency/13", "1", 2), ("Item/Currency/2", "300", 0), (c_Diamond, "20", 2),
            ("Item/310102", "1", 1), ("Item/400004", "1", 3)];
        for (int i = 0; i < days.Length; i++)
        {
            var (picture, count, quality) = days[i];
            // The last one is as large as two.
            float x = 44 + i % 5 * 134, y = 44 + i / 5 * 178;
            var day = place.Sheet.Add(Ui.Card(i == 5).Put(x, y, 124, 164));
            day.With(Ui.Text(T($"Day {i + 1}", $"第 {i + 1} 天"), Role.Note, 0.5f).Put(4, 8, 116, 30),
                Ui.Gift(picture, count, quality, 96, i < 5 ? Progress.Claimed : i == 5 ? Progress.Ready : Progress.Open).Put(14, 50, 96));
        }
        var last = place.Sheet.Add(Ui.Card(true).Put(446, 400, 258, 164));
        last.With(Ui.Glow(210, Theme.Buy).At(0, 0.5f, -20), Ui.Picture("ClothItem/840903", 138).At(0, 0.5f, 12), Ui.Text(T("Day 14", "第 14 天"), Role.Heading, 0.5f).Put(138, 30, 112, 40),
            Ui.Quality(2, 44).Put(164, 84));
        place.Act(Ui.Button(T("Take day 6", "收下第 6 天"), Theme.Buy));
        return place;
    }

    /// <summary>What fell from the sky is hung up to dry, nine pieces of it.</summary>
    [Look("look-sky")]
    private static UINode Sky()
    {
        var place = new Place(T("Fallen from the Sky", "天上掉下来的"), Scenery.Shore with { Sky = Colors.Rgb(0x8CC4F0), Low = Colors.Rgb(0xFFE6D8), Ground = Theme.GrassB, Depth = 420,
            Props = "Thing/Bush@0.04,300*1.6 Thing/PinkTree@0.97,330*2 Thing/Flowers@0.1,170*1.6" }, 214);
        place.Add(TimeLeft(T("4 days", "4 天")).Put(18, 24));
        place.Stage.Add(new Surface("Rainbow", WeekSurfaces.Rainbow).Put(-30, 110, 810, 560));
        (string Picture, string Name, string Gift, string Count, int State)[] fills =
        [
            ("Item/250101", T("Loose Leaf", "飘走的叶子"), "Item/Currency/53", "600", 2), ("Item/250102", T("Brown Leaves", "枯叶"), "Item/230102", "1", 2),
            ("Item/250103", T("Maple Leaf", "枫叶"), c_Diamond, "5", 1), ("Item/250104", T("Boomerang", "回旋镖"), "Item/Currency/202", "1", 0),
            ("Item/222101", T("Tiny Shades", "小墨镜"), "Item/Currency/53", "600", 2), ("Item/222102", T("Straw Hat", "草帽"), "Item/230102", "1", 1),
            ("Item/222103", T("Swim Ring", "游泳圈"), c_Diamond, "5", 0), ("Item/211001", T("Glow-worm", "萤火虫宝宝"), "Item/Currency/34", "60", 0),
            ("Item/211002", T("Lone Glow", "一点萤光"), "Item/Currency/204", "1", 0)
        ];
        for (int i = 0; i < fills.Length; i++)
        {
            var (picture, name, gift, count, state) = fills[i];
            float x = 138 + i % 3 * 237, y = 168 + i / 3 * 282;
            if (i % 3 == 0)
            {
                place.Stage.Add(new Surface("Rope", ActivitySurfaces.Rope, 40).Put(-10, y, 770, 30));
            }
            var bag = new UINode("Fill", 184, 224).Put(x - 92, y + (i % 3 == 1 ? 28 : 22));
            bag.With(new Surface("Pegged", ActivitySurfaces.Pegged, 24) { Color = state == 2 ? Theme.Calm : Colors.Rgb(0xC4B4E8), Variant = state == 1 ? 1 : 0 }.Over(),
                Ui.Picture(state == 2 ? picture : state == 1 ? "Activity/Weather/1/fill" : "Activity/Weather/1/lock", 100).Put(42, 62, 100),
                Ui.Shout(name, 20, Theme.Ink).Put(8, 30, 168, 28),
                Ui.Pill(gift, count, 40).At(0.5f, 0, 0, -4));
            if (state == 2)
            {
                bag.Add(Ui.Tick(44).At(1, 1, 4, -8));
            }
            else if (state == 1)
            {
                bag.Add(new RedDot().At(1, 1, 2, -10));
            }
            place.Stage.Add(bag);
        }
        place.Sheet.Add(Ui.Text(T("Merge it once, and it can be hung up.", "合出来过，就能挂上去。"), Role.Soft, 0.5f).Put(40, 32, 670, 32));
        place.Act(Ui.Button(T("Hang up two", "挂上两件"), Theme.Buy), Ui.Button(T("Weather shop", "天气小铺"), Theme.Calm).Sized(230, 76));
        return place;
    }

    /// <summary>Small games in a row, an easy shelf and a hard one.</summary>
    [Look("look-smallgames")]
    private static UINode SmallGames()
    {
        var place = new Place(T("Overdue", "逾期未还"), Week(4, 800), 800);
        place.Add(TimeLeft(T("6 days", "6 天")).Put(18, 24));
        place.Stage.Add(Ui.Speech(T("Seven books. None of them sorry.", "七本书，没一本觉得抱歉。"), 290, 92).Put(430, 124));
        place.Tabs(0, static _ => { }, ("Activity/Icon/ThemedEventGame", T("Easy", "简单")), ("HUD/star", T("Hard", "困难")));
        for (int i = 0; i < 6; i++)
        {
            int state = i < 3 ? 4 : i == 3 ? 5 : 6;
            var level = Ui.Box(176, 176, Ui.Picture($"ZarIrIzezaZov/zthd_yyxz_bg_{state}", 172).Over());
            if (state == 5)
            {
                level.Add(Ui.Glow(270, Theme.Buy).At(0.5f, 0.5f));
                level.Add(Ui.Picture($"ZarIrIzezaZov/zthd_yyxz_bg_{state}", 172).Over());
            }
            level.Add<UINode>(state == 6 ? Ui.Padlock(60).At(0.5f, 0.5f, 0, 2) : Ui.Shout($"{i + 1}", 58, state == 4 ? Theme.Go.Dark(0.55f) : Theme.Buy.Dark(0.55f)).Sized(90, 76).At(0.5f, 0.5f, 0, 2));
            if (state == 4)
            {
                level.Add(Ui.Tick(46).At(1, 1, 0, 0));
            }
            place.Sheet.Add(level.Put(64 + i % 3 * 222, 36 + i / 3 * 188, 176));
        }
        place.Sheet.With(Ui.Errand("TaskAndAchieve/Match", T("Play 3 small games", "玩 3 局小游戏"), 3, 3, c_Diamond, "5", Progress.Ready, T("Take", "领取")).Put(34, 420, 682, 112),
            Ui.Errand("HUD/star", T("Reach an A", "拿一次 A"), 0, 1, "Item/400003", "1", Progress.Open, T("Go", "前往")).Put(34, 544, 682, 112));
        place.Act(Ui.Button(T("Play no. 4", "玩第 4 局"), Theme.Go));
        return place;
    }
}
