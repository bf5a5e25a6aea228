/*
 * Plays each animation type on a 200 by 100 panel inside a 1000 by 600 parent, and checks where
 * the panel starts and that opening and resetting bring it back to its own place and size. The
 * nodes are built in the constructor, so each case gets a fresh panel.
 */
using System.Numerics;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class UIAnimatorTest : Engine.EngineTest
{
    private readonly UINode m_Panel;

    public UIAnimatorTest()
    {
        var parent = Roots.UI.Add(new UINode("Parent", 1000, 600));
        m_Panel = parent.Add(new UINode("Panel", 200, 100));
        m_Panel.LocalPosition = new Vector3(10, 20, 0);
    }

    /// <summary>
    /// Slide starts one parent width to the left: 10 - 1000 = -990.
    /// </summary>
    [Theory]
    [InlineData(UIAnimator.AnimationType.Scale, 10, 20, 0, 0)]
    [InlineData(UIAnimator.AnimationType.CenterExpand, 10, 20, 1, 0)]
    [InlineData(UIAnimator.AnimationType.Slide, -990, 20, 1, 1)]
    public void A_panel_comes_from_outside_and_is_itself_again(UIAnimator.AnimationType type, float x, float y, float scaleX, float scaleY)
    {
        var told = new List<bool>();
        var animator = new UIAnimator(m_Panel) { Type = type, EaseType = Eases.Linear };
        animator.OnAnimationComplete += told.Add;
        animator.PlayOpen();
        Assert.Equal((new Vector2(x, y), new Vector2(scaleX, scaleY)), (m_Panel.LocalPosition.ToVector2(), m_Panel.LocalScale.ToVector2()));
        RunFrames(40);
        Assert.Equal((new Vector3(10, 20, 0), Vector3.One), (m_Panel.LocalPosition, m_Panel.LocalScale));
        // The second toggle comes while the panel is still closing and must not turn it round: it
        // ends hidden, and completion is told once.
        animator.Toggle();
        animator.Toggle();
        RunFrames(40);
        Assert.False(animator.IsVisible);
        Assert.Equal([true, false], told);
        animator.ResetImmediately();
        Assert.Equal((new Vector3(10, 20, 0), Vector3.One), (m_Panel.LocalPosition, m_Panel.LocalScale));
    }
}
