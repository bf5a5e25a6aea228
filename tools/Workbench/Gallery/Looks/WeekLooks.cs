using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Events that come for a week, each in its scene, and the lots of every day.</summary>
internal static partial class Gallery
{
    private const string c_Weeks = "ZarIrIzezaZov/week", c_Balls = "Activity/MatchSuperEleven/Small/";

    private static readonly SKColor[] s_Grounds = [Colors.Rgb(0x4B7F78), Colors.Rgb(0x9C7478), Colors.Rgb(0x3BA9CC), Colors.Rgb(0x8F5F48), Colors.Rgb(0x5E4A80)];

    /// <summary>The scene of a week, above a sheet of this height.</summary>
    private static UINode Week(int week, float sheet) => Backdrops.Above($"{c_Weeks}{week}", sheet, s_Grounds[week - 1]);

    /// <summary>The ball game: a cot full of sleepers.</summary>
    [Look("look-balls")]
    private static UINode Balls()
    {
        var place = new Place(T("The Big Yawn", "哈欠连天"), Scenery.Parlour with { Sky = Colors.Rgb(0x7F86CE), Low = Colors.Rgb(0xD6CDF4),
            Far = Colors.Rgb(0x8E8ACB), Ground = Colors.Rgb(0xB98C86), Depth = 250 }, 196);
        const float floor = 1030, middle = 375, half = 285;
        place.Stage.Add(new Surface("Cot", WeekSurfaces.Cot, 40) { Color = Colors.Rgb(0x8FA0EA) }
            .Put(middle - half - WeekSurfaces.Post, 214, (half + WeekSurfaces.Post) * 2, floor - 214 + WeekSurfaces.Bed));
        place.Stage.Add(new Surface("Limit", WeekSurfaces.Limit).Put(middle - half, 384, half * 2, 20));
        (int Kind, float X, float Y, float Turn)[] sleepers =
        [
            (9, 207, 913, -12), (8, 426, 928, 16), (5, 587, 967, -24), (7, 322, 746, 8), (6, 548, 798, -14), (4, 142, 756, 22), (3, 454, 690, -30), (2, 222, 668, 14),
            (1, 626, 736, 30)
        ];
        float[] radii = [25, 33, 42, 52, 63, 75, 88, 102, 117];
        foreach (var (kind, x, y, turn) in sleepers)
        {
            place.Stage.Add(Ui.Picture($"{c_Balls}{kind}", radii[kind - 1] * 2).Around(x - middle, y - Screen.Design.Y / 2).Turned(turn));
        }
        // Who comes next floats in a bubble above the spot.
        place.Stage.Add(new Road(new Vector2(410, 372), new Vector2(410, 480), new Vector2(410, 610)) { IsTrail = true }.Put(0, 0, 750, 1334));
        place.Stage.Add(Ui.Box(140, 140, new Image(Sprites.Get("Map/bubble")).Over(), Ui.Picture($"{c_Balls}3", 84).At(0.5f, 0.5f)).Mid(410, 310).Afloat(7, 1.4f));
        place.Add(Purses(("Item/Currency/401", "64"), ("Item/Currency/402", "8,240")));
        place.Stage.With(new Surface("Pill", Furniture.Pill).Put(255, 112, 240, 82).With(Ui.Text("1,260", Role.Heading, 0.5f).Over(0, 30, 0, 4),
                Ui.Text(T("40 drops: ×1.4", "放了 40 只：×1.4"), Role.Tiny, 0.5f).Over(0, 8, 0, 50)),
            new RoundButton("Item/Currency/404", T("Baskets", "篮子"), Theme.Buy).Put(640, 118), new RoundButton("HUD/help", T("Who?", "谁是谁"), Theme.Calm).Put(26, 142));
        UINode Rate(string text) => Ui.Text(text, Role.Heading, 0.5f).Sized(60, 40);
        place.Sheet.With(Tool("Item/Currency/405", T("Pin", "大头针"), "3").Put(48, 36), Tool("Item/Currency/406", T("Swap", "换一只"), "1").Put(176, 36),
            Ui.Choices(1, static _ => { }, new Choice(Rate("×1"), "", 84, 84), new Choice(Rate("×2"), "", 84, 84), new Choice(Rate("×5"), "", 84, 84)).Put(290, 30, 254, 92),
            Ui.Text(T("Energy for a drop", "每只消耗体力"), Role.Tiny, 0.5f).Put(290, 126, 254, 26), Ui.Button(T("Wake all", "都叫醒"), Theme.Buy).Put(556, 40, 164, 84));
        return place;

        static UINode Tool(string picture, string name, string count) =>
            new RoundButton(picture, name, Theme.Calm, 96).With(new Badge(count, Theme.Title).Sized(40, 30).At(1, 1, 6, 4));
    }

    /// <summary>Small games in a row, an easy shelf and a hard one.</summary>
}
