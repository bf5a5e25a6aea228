using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What lies around the map, and what testers have.</summary>
public sealed class AroundTheMapTest : PlayTest
{
    [Fact]
    public void What_leaves_the_map_is_gone()
    {
        EnterIslandWith();
        FlotageMgr.Instance.CreateFlotage(
            "balloon",
            GameEntry.ConfigTable.Tables.DTFlotage.DataList.Find(static row => row.ID != Flotage.Advert)!.ID,
            0
        );
        Hand.WaitFor("something that drifts", static () => GameEntry.Entity.All.OfType<FlotageEntity>().Any());
        var entity = GameEntry.Entity.All.OfType<FlotageEntity>().First();
        var stray = Roots.World.Add(new Node("Stray"));
        // Whoever drags it sends it on its way.
        entity.m_IsStopMotion = true;
        entity.Node.LocalPosition = GameEntry.CameraManager.Position2D.ToVector3();
        Hand.RunFrame();
        var finger = Camera.Main.WorldToScreen(entity.Node.LocalPosition.ToVector2());
        Hand.Drag(finger, finger + new Vector2(90, 0));
        Assert.False(entity.m_IsStopMotion);
        entity.m_IsStopMotion = true;
        entity.Node.LocalPosition = GameEntry.CameraManager.Position2D.ToVector3();
        stray.Attach(new BoxCollider());
        stray.LocalPosition = entity.Node.LocalPosition;
        Hand.Wait(1);
        Assert.True(entity.Available && !stray.IsDestroyed);
        entity.Node.LocalPosition = stray.LocalPosition = new Vector3(9999, 0, 0);
        Hand.Wait(1);
        Assert.False(entity.Available);
        Assert.True(stray.IsDestroyed);
    }

    [Fact]
    public void A_far_background_goes_along_with_the_camera()
    {
        EnterIslandWith();
        var still = Add(0);
        var near = Add(0.5f);
        var far = Add(1);
        var from = (still.LocalPosition, near.LocalPosition, far.LocalPosition);
        GameEntry.CameraManager.SetCamera(GameEntry.CameraManager.Position2D + new Vector2(4, 2));
        Hand.Wait(0.5f);
        Assert.Equal(
            (from.Item1, from.Item2 + new Vector3(2, 1, 0), from.Item3 + new Vector3(4, 2, 0)),
            (still.LocalPosition, near.LocalPosition, far.LocalPosition)
        );

        static Node Add(float multiplier)
        {
            var node = Roots.World.Add(new Node("Background"));
            node.Attach(new ParallaxBackground(new Vector2(multiplier)));
            return node;
        }
    }

    [Fact]
    public void Testers_see_what_the_game_writes_and_no_adverts()
    {
        EnterIslandWith();
        Hand.Press(Key.F1);
        Hand.Wait(0.2f);
        Assert.Equal(AccountCtrl.Instance.IsOpenGM, Framework.Get<DebuggerComponent>().ActiveWindow);
        bool isPaid = false;
        GameEntry.AdMgr.m_AdAdapter = new EditorAdAdapter();
        GameEntry.AdMgr.ShowRewardedVideo("GlassAds", paid => isPaid = paid);
        Assert.True(isPaid);
        Assert.Empty(Errors);
    }
}
