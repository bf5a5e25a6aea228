/*
 * Checks how effects end and when their callback is called. The constructor bakes the coin picture
 * and registers a single burst and an endless spring that brings the burst along; the tests then
 * play them and run frames.
 */
using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class EffectTest : WorldTest
{
    public EffectTest()
    {
        Sprites.Bake("Test/coin", new SKRect(-5, -5, 5, 5), static canvas => canvas.Clear(SKColors.Gold));
        Effects.Register(
            new EffectData("Coins")
            {
                Pictures = ["Test/coin"],
                Burst = 5,
                Life = 0.5f,
            },
            new EffectData("Spring")
            {
                Pictures = ["Test/coin"],
                Rate = 10,
                Lasts = -1,
                Life = 0.5f,
                With = ["Coins"],
            }
        );
    }

    [Fact]
    public void An_effect_takes_itself_away_and_tells_so_once()
    {
        int over = 0;
        int arrived = 0;
        var coins = Effects.Play("Coins", Roots.World, Vector3.Zero, () => over++)!;
        coins.Particles.Target = new Vector2(100, 0);
        coins.Particles.Arrived = () => arrived++;
        RunFrames(10);
        Assert.Equal(0, arrived);
        Clock.TimeScale = 0;
        // With time standing still neither the end nor an arrival may come, however many frames
        // run.
        RunFrames(60);
        Assert.Equal((0, 0), (over, arrived));
        Clock.TimeScale = 1;
        RunFrames(40);
        Assert.True(coins.IsDestroyed);
        // One end for the whole effect, but one arrival for each of the five coins in the burst.
        Assert.Equal((1, 5), (over, arrived));
    }

    [Fact]
    public void An_endless_one_ends_when_its_parent_goes()
    {
        int over = 0;
        var form = Roots.UI.Add(new UINode("Form"));
        var spring = Effects.PlayInForm("Spring", form, default, () => over++)!;
        RunFrames(120);
        Assert.False(spring.IsDestroyed);
        form.Destroy();
        RunFrames(5);
        Assert.True(spring.IsDestroyed);
        // Being torn down with the parent is not an end of its own, so the callback stays silent.
        Assert.Equal(0, over);
        // Nobody waits for one that doesn't exist.
        Assert.Null(Effects.Play("Nothing", Roots.World, default, () => over++));
        // Play returned null for the unknown name, yet the callback still has to come by the next
        // frame, along with one error.
        RunFrames(1);
        Assert.Equal(1, over);
        Assert.Single(Errors);
    }
}
