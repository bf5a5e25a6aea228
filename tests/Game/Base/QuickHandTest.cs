using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Whoever closes something goes on at once, also where it was.</summary>
public sealed class QuickHandTest : PlayTest
{
    [Fact]
    public void A_tap_right_after_Escape_counts()
    {
        Enter();
        Hand.Open(UIFormId.OrderEntranceForm);
        Hand.Wait(1);
        Hand.Press(Key.Escape);
        Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.OrderEntranceForm));
        Assert.Null(Framework.Get<Pointers>().Pick(new System.Numerics.Vector2(Screen.Width, Screen.Height) / 2)?.Name);
    }

    [Fact]
    public void A_list_that_comes_up_under_a_click_can_be_drawn_at_once()
    {
        EnterAfter(static player => player.Data.Level = 25);
        Hand.CloseForms();
        Hand.Open(UIFormId.OrderEntranceForm);
        Hand.Wait(1);
        // Beside it.
        Hand.Tap("0.5,0.4");
        var list = Hand.Open(UIFormId.DailyTaskForm).GetBelow<ListView>()!;
        LayoutBox.Refresh(Roots.UI);
        Assert.Equal("SecondClick", Framework.Get<Pointers>().Pick(Input.MousePosition)?.Name);
        Hand.Drag(Input.MousePosition, Input.MousePosition + new System.Numerics.Vector2(0, 200), 0.2f);
        Assert.True(list.Offset > 0);
    }
}
