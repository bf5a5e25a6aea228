using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Events that come for a week, each in its scene, and the lots of every day.</summary>
internal static partial class Gallery
{
    private const string c_Weeks = "ZarIrIzezaZov/week", c_Grass = "Item/Currency/38";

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
}
