/*
 * Checks the layout of rows, lists that reuse their cells, and the widgets that answer to touches
 * and keys. Layout tests call LayoutBox.Refresh and read sizes and places; the others feed Input
 * and then call Turn, which passes input frames and updates the framework by a sixtieth of a
 * second each. Input is shared by the whole process, so the constructor clears it before each
 * test. Nothing a test feeds to Input takes effect until a frame has been turned.
 */
using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class WidgetsTest : EngineTest
{
    public WidgetsTest()
    {
        Framework.Register(new Pointers());
        Screen.Resize(750, 1334);
        // A finger that an earlier test left down would disturb this one, so input is reset and
        // two frames pass before the first touch.
        Input.Reset();
        Input.NextFrame();
        Input.NextFrame();
    }

    [Fact]
    public void Rows_share_what_is_left()
    {
        UINode fixedNode = Ui.Box(100, 20), a = Ui.Box(10, 20).Growing(), b = Ui.Box(10, 40).Growing(3), hidden = Ui.Box(500, 20).Hidden();
        var row = Ui.Row(fixedNode, a, hidden, b);
        row.Gap = 10;
        Roots.UI.Add(row.Sized(360, 60).At(0.5f, 0.5f));
        LayoutBox.Refresh(Roots.UI);
        // The hidden box takes neither width nor gap. 360 less two gaps of 10 and the widths 100,
        // 10 and 10 leaves 220, shared one to three: a gets 10 + 55, b gets 10 + 165.
        Assert.Equal((100, 65, 175), (fixedNode.Width, a.Width, b.Width));
        Assert.Equal(-180, Left(fixedNode), 0.01);
        Assert.Equal(-70, Left(a), 0.01);
        Assert.Equal(5, Left(b), 0.01);
    }

    [Fact]
    public void What_is_placed_without_a_size_is_as_large_as_its_content()
    {
        var row = Roots.UI.Add(Ui.Row(Ui.Box(100, 40), Ui.Box(50, 60)).At(0.5f, 0.5f));
        LayoutBox.Refresh(Roots.UI);
        // The boxes make 150 and the row's own gap adds 12; the height is that of the tallest. The
        // next box adds 88 and one more gap, which gives 262.
        Assert.Equal(new Vector2(162, 60), row.Size);
        row.Add(Ui.Box(88, 10));
        LayoutBox.Refresh(Roots.UI);
        Assert.Equal(new Vector2(262, 60), row.Size);
    }

    [Fact]
    public void A_list_keeps_only_the_cells_in_sight()
    {
        int created = 0;
        var shown = new HashSet<int>();
        // The first function makes a cell, the second fills it for a row. Counting calls of the
        // first shows whether cells are used again.
        var list = new ListView(() =>
        {
            created++;
            return new UINode("Cell");
        }, (_, index) => shown.Add(index)) { Cell = new Vector2(0, 90), Gap = 10 };
        Roots.UI.Add(list.Sized(300, 500).At(0.5f, 0.5f));
        list.SetCount(10_000);
        // The list builds its cells while it is drawn, so one capture is needed before they can be
        // counted. A row takes 90 + 10, so five fill the 500 units, and a few spare ones are
        // allowed.
        using (Display.Capture())
        {
        }
        Assert.InRange(created, 5, 8);
        list.ScrollToRow(5000, 0, 0);
        Assert.Contains(5000, list.Cells.Keys);
        Assert.InRange(created, 5, 8);
        // Rows that come before what is seen don't move it.
        float before = list.Offset;
        list.Insert(0, 3);
        // Three rows of 100 come in above, so the offset grows by 300 and row 5000 becomes row
        // 5003, still in sight.
        Assert.Equal(before + 300, list.Offset, 0.01);
        Assert.Contains(5003, list.Cells.Keys);
    }

    [Fact]
    public void Rows_that_come_and_go_leave_the_others_as_they_are()
    {
        var list = new ListView(() => new UINode("Cell"), (_, _) => { }) { Cell = new Vector2(0, 90), Gap = 10 };
        Roots.UI.Add(list.Sized(300, 500).At(0.5f, 0.5f));
        list.SetCount(100);
        using (Display.Capture())
        {
        }
        // The height changes over time; twenty frames, a third of a second, are enough for it to
        // settle.
        list.Resize(20, 190, 0.1f);
        Turn(20);
        list.ScrollToRow(20, 0, 0);
        Assert.Equal(2000, list.Offset);
        // Row 20 starts at 20 × 100 = 2000. Two rows above push it to 2200 as row 22; removing
        // four brings it to 1800 as row 18. Its own height of 190 has to travel with it.
        list.Insert(3, 2);
        Assert.Equal((2200, 190), (list.Offset, list.Cells[22].Height));
        list.RemoveAt(0, 4);
        Assert.Equal((1800, 190), (list.Offset, list.Cells[18].Height));
        // The tall row itself goes. The offset stays, and the row that moves up to 18 must have
        // the usual height, not the one left by its predecessor.
        list.RemoveAt(18);
        Assert.Equal((1800, 90), (list.Offset, list.Cells[18].Height));
    }

    [Fact]
    public void A_press_that_leaves_the_button_is_no_click()
    {
        int clicks = 0;
        var button = Roots.UI.Add(Ui.Button("ok", Theme.Go, () => clicks++).Sized(100, 60).At(0.5f, 0.5f));
        var middle = Screen.FromUI(Vector2.Zero);
        Tap(middle, middle);
        Assert.Equal(1, clicks);
        // The button reaches only 50 units to each side, so the finger is well outside when it
        // lifts.
        Tap(middle, middle + new Vector2(200, 0));
        Assert.Equal(1, clicks);
        button.ActiveSelf = false;
        Tap(middle, middle);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Losing_the_window_in_a_drag_ends_it()
    {
        var scroll = Roots.UI.Add(Ui.Scroll(Ui.Box(300, 5000)).Sized(300, 400).At(0.5f, 0.5f));
        LayoutBox.Refresh(Roots.UI);
        var middle = Screen.FromUI(Vector2.Zero);
        Input.Press(0, middle);
        Turn(2);
        for (int i = 1; i < 8; i++)
        {
            Input.Move(0, middle + new Vector2(0, i * 12));
            Turn(1);
        }
        // The finger moved 84 units in all. The bound is far lower because part of the way may
        // pass before a drag is recognised.
        Assert.True(scroll.Offset > 20);
        // Reset stands for the lost window: the finger vanishes without a release. Ninety frames
        // then let the list come to rest, so that a later move can be told from leftover motion.
        Input.Reset();
        Turn(90);
        float rest = scroll.Offset;
        Input.Move(0, middle + new Vector2(0, 500));
        Turn(5);
        Assert.Equal(rest, scroll.Offset, 0.5);
        Assert.False(Input.IsDown);
    }

    [Fact]
    public void A_mask_lets_presses_through_its_hole_alone()
    {
        int clicks = 0;
        var button = Roots.UI.Add(Ui.Button("ok", Theme.Go, () => clicks++).Sized(100).At(0.5f, 0.5f, 120, 200));
        var mask = Roots.UI.Add(new HoleMask { Radius = 50 }.Over());
        mask.Show(button, 0);
        // The corner lies 45 units right of and above the centre. That is inside the button, which
        // reaches 50, but about 64 from the centre and so outside the round hole of radius 50.
        Vector2 middle = Screen.FromUI(new Vector2(120, 200)), corner = Screen.FromUI(new Vector2(165, 245));
        Tap(middle, middle);
        Assert.Equal(1, clicks);
        Tap(corner, corner);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Typing_goes_to_the_field_that_was_tapped()
    {
        var field = Roots.UI.Add(new InputField { CharacterLimit = 4 }.At(0.5f, 0.5f));
        var middle = Screen.FromUI(Vector2.Zero);
        Tap(middle, middle);
        // Text that is still being composed must not reach the value.
        Input.Type(new KeyPress(Key.None, "ni", IsComposing: true));
        Turn(1);
        Assert.Equal("", field.Value);
        // The limit counts whole characters: the present takes two UTF-16 units, so four
        // characters make five units here. Backspace must likewise remove it in one piece.
        Input.Type(new KeyPress(Key.None, "你好🎁岛岛"));
        Turn(1);
        Assert.Equal("你好🎁岛", field.Value);
        Input.Type(new KeyPress(Key.Backspace));
        Input.Type(new KeyPress(Key.Backspace));
        Turn(1);
        Assert.Equal("你好", field.Value);
    }

    [Fact]
    public void Typing_into_a_full_field_pushes_nothing_out()
    {
        var field = Roots.UI.Add(new InputField { CharacterLimit = 4, Value = "abcd" }.At(0.5f, 0.5f));
        Pointers.Focused = field;
        // The cursor moves between c and d, and the x is refused because the field is full.
        // Backspace then takes the c, leaving room for one letter: x goes in at the cursor, y and
        // z are dropped.
        Input.Type(new KeyPress(Key.Left));
        Input.Type(new KeyPress(Key.None, "x"));
        Turn(1);
        Assert.Equal("abcd", field.Value);
        Input.Type(new KeyPress(Key.Backspace));
        Input.Type(new KeyPress(Key.None, "xyz"));
        Turn(1);
        Assert.Equal("abxd", field.Value);
    }

    [Fact]
    public void A_finger_stops_a_gliding_list()
    {
        var scroll = Roots.UI.Add(Ui.Scroll(Ui.Box(300, 9000)).Sized(300, 400).At(0.5f, 0.5f));
        LayoutBox.Refresh(Roots.UI);
        var middle = Screen.FromUI(Vector2.Zero);
        Input.Press(0, middle);
        Turn(2);
        for (int i = 1; i < 8; i++)
        {
            Input.Move(0, middle + new Vector2(0, i * 20));
            Turn(1);
        }
        Input.Release(0, middle + new Vector2(0, 140));
        Turn(3);
        float gliding = scroll.Offset;
        Turn(1);
        // The finger is up, so any further movement is the glide that the next press has to stop.
        Assert.True(scroll.Offset > gliding);
        Input.Press(0, middle);
        Turn(2);
        float held = scroll.Offset;
        Turn(5);
        Assert.Equal(held, scroll.Offset);
    }

    [Fact]
    public void A_long_press_repeats_faster_and_faster_until_the_finger_leaves()
    {
        var (button, told) = Watched();
        var middle = Screen.FromUI(Vector2.Zero);
        Input.Press(0, middle);
        // The long press begins between frames 36 and 39, a little over 0.6 seconds after the
        // finger goes down.
        Turn(35);
        Assert.Empty(told);
        Turn(4);
        Assert.Equal(["begin"], told);
        Turn(65);
        Assert.Equal(["begin", "repeat"], told);
        // After these frames the repeats have sped up: five in the next 61 frames, about one every
        // twelve, where the first took up to 65.
        Turn(240);
        int before = told.Count;
        Turn(61);
        Assert.Equal(5, told.Count - before);
        // Leaving the button stops the repeats, and not even the release afterwards tells an end.
        Input.Move(0, middle + new Vector2(300, 0));
        Turn(60);
        Input.Release(0, middle);
        Turn(60);
        Assert.DoesNotContain("end", told);
        told.Clear();
        Input.Press(0, middle);
        Turn(120);
        // A button disabled during the press repeats no more, though three seconds pass, but the
        // end is still told.
        button.IsEnabled = false;
        Turn(180);
        Input.Release(0, middle);
        Turn(2);
        Assert.Equal(["begin", "repeat", "end"], told);
    }

    [Theory]
    [InlineData(0.3f, "double")]
    [InlineData(0.5f, "")]
    public void Two_presses_in_time_are_a_double_click(float apart, string expected)
    {
        var (_, told) = Watched();
        var middle = Screen.FromUI(Vector2.Zero);
        for (int i = 0; i < 2; i++)
        {
            Input.Press(0, middle);
            Turn(3);
            Input.Release(0, middle);
            // Three of the frames were spent holding, so the presses start 18 or 30 frames apart.
            Turn((int)(apart * 60) - 3);
        }
        Assert.Equal(expected, string.Join(' ', told));
    }

    [Fact]
    public void Choosing_silently_tells_no_toggle_of_the_group()
    {
        var told = new List<string>();
        var group = new ToggleGroup();
        Check a = new() { Group = group }, b = new() { Group = group };
        a.Changed += isOn => told.Add($"a {isOn}");
        b.Changed += isOn => told.Add($"b {isOn}");
        a.SetSilently(true);
        // Choosing b also switches a off, and that change has to stay silent too.
        b.SetSilently(true);
        Assert.Equal((false, true), (a.IsOn, b.IsOn));
        Assert.Empty(told);
        a.IsOn = true;
        // The old choice is told to go off before the new one is told to go on.
        Assert.Equal(["b False", "a True"], told);
    }

    [Fact]
    public void A_quiet_frame_leaves_no_garbage()
    {
        var scroll = Ui.Scroll();
        for (int i = 0; i < 50; i++)
        {
            scroll.Content.Add(Ui.CardRow(90, Ui.Text("一二三四 one two"), Ui.Spacer(), Ui.Button("好", Theme.Go)));
            scroll.Content.Add(Ui.Paragraph("一二三四五六七八九十，一二三四五六七八九十。"));
        }
        Roots.UI.Add(scroll.Sized(500, 900).At(0.5f, 0.5f));
        using var surface = SKSurface.Create(new SKImageInfo(750, 1334));
        long before = 0;
        for (int i = 0; i < 6; i++)
        {
            // Overwritten in each round, so only the last one is measured. The five before it may
            // allocate while caches fill and code is compiled.
            before = GC.GetAllocatedBytesForCurrentThread();
            LayoutBox.Refresh(Roots.UI);
            Roots.UI.DrawTree(surface.Canvas, SKMatrix.CreateTranslation(375, 667));
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private static (Button Button, List<string> Told) Watched()
    {
        var button = Roots.UI.Add(Ui.Button("+", Theme.Go).Sized(100, 60).At(0.5f, 0.5f));
        var told = new List<string>();
        var watch = button.Attach(new CommonButton());
        watch.onDoubleClick += () => told.Add("double");
        watch.onLongPressBegin += () => told.Add("begin");
        watch.onLongPressUpdate += () => told.Add("repeat");
        watch.onLongPressEnd += () => told.Add("end");
        return (button, told);
    }

    /// <summary>
    /// Steps back from the pivot to the node's lower left corner. Zero is the middle of the screen.
    /// </summary>
    private static float Left(UINode node) => node.ToWorld(-node.Pivot * node.Size).X;

    private static void Tap(Vector2 from, Vector2 to)
    {
        // Frames pass between the steps so that press, move and release are each seen on their
        // own.
        Input.Press(0, from);
        Turn(2);
        Input.Move(0, to);
        Turn(1);
        Input.Release(0, to);
        Turn(2);
    }

    private static void Turn(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            // Input goes first, so that the update works with what was fed since the last frame.
            Input.NextFrame();
            Framework.Update(1 / 60f);
        }
    }
}
