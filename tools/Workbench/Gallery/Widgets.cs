/*
 * Builds two gallery pages from hand-made nodes and hangs each tree under Roots.UI. One page shows
 * controls inside a window, the other shows how texts of different lengths and scripts fit their
 * boxes. Sprites are looked up while a page is built, so the sprite index must be read before, as
 * CreatePageLoop does ahead of calling the page.
 */
namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Page("widgets")]
    private static void Widgets()
    {
        Display.Background = Theme.GrassA;
        var slider = new Slider().Flexible();
        slider.SetSilently(0.7f);
        var on = new Switch();
        on.SetSilently(true);
        var tick = new Check("今日不再提示");
        tick.SetSilently(true);
        var input = new InputField("输入昵称或编号").Flexible();
        // Needs at least 35 names under "Item/": 30 are skipped and the next five are kept. With
        // fewer, the array is shorter and pictures[4] below throws.
        Sprite[] pictures = [.. SpriteNamesIn("Item/").Skip(30).Take(5).Select(Sprites.Get)];
        // Fill and caption of a bar are set separately, so 0.4 and "2/5" must be changed together.
        // In the row of five slots one number from 0 to 4 picks the picture, the quality and the
        // caption, which gives 0, 120, 240, 360 and 480.
        var content = Ui.Column(
            Ui.Tabs(_ => { }, "推荐", "礼包", "材料", "Costumes", "充值"),
            Ui.Row(Ui.Text("标题 Heading", Role.Heading), Ui.Text("Lv. 12", Role.Soft), Ui.Spacer(), new Badge("SS", Theme.Quality[4])),
            Ui.Paragraph("这是一段比较长的文字，标点不会出现在行首，英文 words stay whole，<color=#E8863C>彩色</color>的字也可以🦄。"),
            Ui.Row(
                Ui.Button("前往", Theme.Go).Sized(136, 56),
                Ui.Button("领取", Theme.Buy).Sized(136, 56),
                Ui.Button("取消", Theme.Calm).Sized(136, 56),
                Ui.Button("删除", Theme.Stop).Sized(136, 56)
            ),
            Ui.Row(Ui.Text("音乐"), slider),
            Ui.Row(Ui.Text("显示网格"), Ui.Spacer(), on, Ui.Text("屏幕常亮"), new Switch()),
            Ui.Row(tick, Ui.Spacer(), new Bar(Theme.Go) { FillAmount = 0.66f, Caption = "2/3" }),
            Ui.CardRow(
                110,
                new Slot(pictures[4], 2, "3").Sized(84, 82),
                Ui.Column(Ui.Text("合成 3 次面包类物品"), new Bar(Theme.Go) { FillAmount = 0.4f, Caption = "2/5" }).Flexible(),
                Ui.Button("前往", Theme.Go).Sized(130, 54)
            ),
            Ui.Row([.. Enumerable.Range(0, 5).Select(quality => new Slot(pictures[quality], quality, $"{quality * 120}").Sized(110, 108))]),
            Ui.Row(input, Ui.Button("添加", Theme.Go).Sized(130, 58))
        );
        Roots.UI.Add(Ui.Window("小岛商店", 702, 1010, content, () => { }).AtAnchor(0.5f, 0.5f));
    }

    [Page("texts")]
    private static void AllTexts()
    {
        Display.Background = Theme.Paper;
        // One line for each value of Role, so a new role shows up here without a change.
        var column = Ui.Column([.. Enum.GetValues<Role>().Select(role => Ui.Text($"{role}: 合成三个物品 Merge three things! 🎁", role))]);
        var narrow = Ui.Text("A text that is far too long for its box gets smaller", Role.Heading).Sized(300, 40);
        var wrapped = Ui.Paragraph(
                "他把小岛放进浴缸，浴缸却没有另一边。“这下可好，”他说，“得学会划船了！”（1）《说明书》第三页：请勿倒立。"
            )
            .Sized(360, 0);
        var korean = Ui.Paragraph("한국어 문장은 단어를 지키며 줄을 바꿉니다. 아주 긴 문장이어도 괜찮아요.").Sized(360, 0);
        column.CrossAlign = Align.Start;
        var link = new TextUnderline("Read the rules of the house", Ui.StyleOf(Role.Body) with { Color = Theme.Title });
        var links = new TextUnderline(
            "用户协议和隐私政策，以及所有其他需要仔细阅读的说明",
            Ui.StyleOf(Role.Note) with
            {
                Align = 0.5f,
                Wraps = true,
            }
        ).Sized(300, 0);
        // The long and the short name get the same box of 300 by 36, which puts both cases side by
        // side.
        var loop = new MarqueeTextLoop("A name that is much too long for its label", Ui.StyleOf(Role.Label)).Sized(300, 36);
        var still = new MarqueeTextLoop("A short name", Ui.StyleOf(Role.Label)).Sized(300, 36);
        var up = new MarqueeTextLoop(
            "Credits pass upwards, line by line, until all who had a hand in it were seen.",
            Ui.StyleOf(Role.Note),
            MarqueeDirection.Vertical
        ).Sized(300, 70);
        // The array type is spelled out because the nodes have different types. Its order is the
        // order in which they join the column, below the role samples.
        foreach (var node in new UINode[] { narrow, wrapped, korean, link, links, loop, still, up })
        {
            column.Add(node);
        }

        Roots.UI.Add(column.Stretched(30, 30, 30, 60));
    }
}
