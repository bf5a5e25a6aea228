using System.Numerics;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class NodeComponentsTest : Engine.EngineTest
{
    private readonly UINode m_Node;

    public NodeComponentsTest()
    {
        Screen.Resize(750, 1334);
        Input.Reset();
        m_Node = Roots.UI.Add(new UINode("Node", 100, 100));
    }

    [Fact]
    public void A_node_grows_in_once_after_its_delays()
    {
        var grow = m_Node.GetOrAdd<TriggerScale>().SetParams(0, 1, 0.3f, 0.1f, Eases.Linear);
        grow.AddDelay(0.2f);
        grow.InitAnim();
        grow.PlayAnim();
        RunFrames(17);
        Assert.Equal(Vector3.Zero, m_Node.LocalScale);
        grow.PlayAnim();
        RunFrames(20);
        Assert.Equal((Vector3.One, 0.6f), (m_Node.LocalScale, grow.TotalTime));
    }

    [Theory]
    [InlineData(20, 0)]
    [InlineData(80, 1)]
    public void A_press_beside_a_node_is_told(float x, int expected)
    {
        int told = 0;
        m_Node.GetOrAdd<UIOutAreaClickButton>().OnOutAreaClick += () => told++;
        Input.NextFrame();
        Input.Press(0, Screen.FromUI(new Vector2(x, 0)));
        for (int i = 0; i < 5; i++)
        {
            Input.NextFrame();
            RunFrames(1);
        }

        Assert.Equal(expected, told);
    }
}
