using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Whatever takes taps looks different at once while a finger is on it.</summary>
public sealed class PressFeedbackTest : PlayTest
{
    private const int c_Level = 30;
    private const int c_PressFrames = 3;
    private const float c_FadeSeconds = 0.25f;
    private const int c_Tries = 10;
    private const float c_HouseReach = 300;
    private const float c_ThingReach = 120;

    // What covers more waits for a tap anywhere.
    private const float c_MaxScreenShare = 0.4f;

    private const int c_MinColorChange = 6;
    private const float c_MinChangedShare = 0.01f;

    // How much more must change than what moves there by itself.
    private const float c_MinGrowth = 1.3f;

    // What is always there. The merchant comes and goes.
    private static readonly string[] s_IslandKinds =
    [
        nameof(MergeItemEntity),
        nameof(ElfHouseEntity),
        nameof(StageKeyEntity),
        nameof(EntranceEntity),
        nameof(FlotageEntity),
    ];

    private readonly List<string> m_Faults = [];

    // Equal things are built by the same code.
    private readonly HashSet<string> m_Pressed = [];

    protected override bool HasSamples => true;

    [Fact]
    public void Whatever_takes_taps_on_a_form_shows_a_press_at_once()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 2);
            player.Data.Level = c_Level;
        });
        Hand.IsLayoutContinuous = true;
        foreach (var form in Gallery.OpenableForms)
        {
            var node = Hand.Open(form);
            Hand.Wait(1.2f);
            if (node.Active)
            {
                PressAll(form, node);
                foreach (var tab in Hand.TabsOf(node))
                {
                    tab.IsOn = true;
                    Hand.Wait(0.5f);
                    PressAll(form, node);
                }
            }

            GameEntry.UI.CloseUIForm(form);
            Hand.CloseForms();
        }

        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    [Fact]
    public void Things_on_the_island_and_its_buttons_show_a_press_at_once()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, c_Level));
        Hand.Wait(2);
        PressAll(UIFormId.MergeMainForm, Hand.WaitForNode(nameof(UIFormId.MergeMainForm)));
        PressMap();
        Assert.Empty(s_IslandKinds.Except(m_Pressed));
    }

    [Fact]
    public void Houses_and_the_marks_over_them_light_up_while_they_are_pressed()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 5));
        Hand.GoTo(Map.Cloudrow);
        Hand.Wait(2);
        PressAll(UIFormId.MockMainForm, Hand.WaitForNode(nameof(UIFormId.MockMainForm)));
        PressMap();
        Assert.Contains(nameof(UIBuildRedDotEntity), m_Pressed);
    }

    // One thing of each kind, and all buttons over them. Free land has nothing to do.
    private void PressMap()
    {
        // A butterfly or an elf on a thing changes more of the picture than a press does.
        List<EffectNode> weather = [];
        Camera.Main.GetAllInChildren(weather);
        foreach (var moving in weather.Concat(GameEntry.Entity.All.OfType<ElfEntity>().Select(static elf => elf.Node)).ToArray())
        {
            moving.ActiveSelf = false;
        }

        foreach (var thing in GameEntry.Entity.All.Where(static thing => thing is not (EntityUI or TileEntity or ElfEntity)).ToArray())
        {
            if (thing.Node.Get<EntityInteractive>() is not { } touch || m_Pressed.Contains(thing.GetType().Name))
            {
                continue;
            }

            Camera.Main.LocalPosition = thing.Node.Position;
            Hand.Wait(0.5f);
            Press(
                thing.GetType().Name,
                touch,
                Camera.Main.WorldToScreen(
                    thing is FloatingEntity floating ? floating.Middle : thing.Node.Position.ToVector2() + new Vector2(0, 1)
                ),
                new Vector2(thing is BuildItemEntity or EntranceEntity ? c_HouseReach : c_ThingReach)
            );
            foreach (var widget in GameEntry.Entity.All.OfType<EntityUI>().ToArray())
            {
                List<UIButtonEntityInteractive> marks = [];
                widget.Node.GetAllInChildren(marks);
                foreach (var mark in marks)
                {
                    var place = EntityUI.GetScreenRect((UINode)mark.Node);
                    Press(widget.GetType().Name, mark, new Vector2(place.MidX, place.MidY), new Vector2(place.Width, place.Height));
                }
            }
        }

        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    private void Press(string name, EntityInteractive thing, Vector2 place, Vector2 size)
    {
        bool isInSight = place.X > 0 && place.Y > 0 && place.X < Screen.Width && place.Y < Screen.Height;
        if (
            isInSight
            && Framework.Get<Pointers>().Pick(place) == null
            && GameEntry.InputManager.GetObjectUnderScreenPoint((int)place.X, (int)place.Y) == thing
            && m_Pressed.Add(name)
            // Somebody may walk past.
            && !Enumerable.Range(0, c_Tries).Any(_ => ShowsPress(place, size))
        )
        {
            m_Faults.Add($"{name} shows no press");
        }
    }

    private void PressAll(UIFormId form, UINode node)
    {
        List<UINode> nodes = [];
        node.GetAllInChildren(nodes);
        foreach (var place in nodes.Where(IsPressable))
        {
            string name = new([.. place.Name.Where(static letter => !char.IsDigit(letter))]);
            if (
                m_Pressed.Add($"{form} {place.GetType().Name} {name}")
                && !ShowsPress(Hand.ScreenPointOf(place), place.Size * Screen.UIScale)
            )
            {
                m_Faults.Add($"{form}: {place.FullPath} shows no press");
            }
        }
    }

    // What follows the finger shows that by moving, and a grey button has nothing to do.
    private static bool IsPressable(UINode place) =>
        place
            is { Active: true, IsPressTarget: true, HandlesClick: true }
                and not (InputField or TouchPad or Carousel or Button { IsEnabled: false })
        && place.Width * place.Height < Screen.DesignSize.X * Screen.DesignSize.Y * c_MaxScreenShare
        && Hand.IsTappable(place)
        && Pointers.ClickHandlerOf(Framework.Get<Pointers>().Pick(Hand.ScreenPointOf(place))) == place;

    private bool ShowsPress(Vector2 point, Vector2 size)
    {
        var area = SKRectI.Intersect(
            SKRectI.Ceiling(SKRect.Create(point.X - size.X / 2, Screen.Height - point.Y - size.Y / 2, size.X, size.Y)),
            new SKRectI(0, 0, Screen.Width, Screen.Height)
        );
        using var first = Display.Capture(area);
        RunFrames();
        using var before = Display.Capture(area);
        // The sparks at each touch don't tell what was pressed.
        GameEntry.InputManager.SetInputSpecialEffectForm(null);
        Input.Press(0, point);
        RunFrames();
        using var after = Display.Capture(area);
        Input.Cancel(0, point);
        Hand.Wait(c_FadeSeconds);
        return CountChanges(before, after) > CountChanges(first, before) * c_MinGrowth + area.Width * area.Height * c_MinChangedShare;
    }

    private void RunFrames()
    {
        for (int frame = 0; frame < c_PressFrames; frame++)
        {
            Hand.RunFrame();
        }
    }

    private static int CountChanges(SKImage one, SKImage other)
    {
        using var before = one.PeekPixels();
        using var after = other.PeekPixels();
        var old = before.GetPixelSpan();
        var now = after.GetPixelSpan();
        int changes = 0;
        for (int i = 0; i < old.Length; i += 4)
        {
            bool isSame =
                Math.Abs(old[i] - now[i]) <= c_MinColorChange
                && Math.Abs(old[i + 1] - now[i + 1]) <= c_MinColorChange
                && Math.Abs(old[i + 2] - now[i + 2]) <= c_MinColorChange;
            changes += isSame ? 0 : 1;
        }

        return changes;
    }
}
