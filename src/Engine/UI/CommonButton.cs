namespace Vantry.Engine;

/// <summary>Adds double clicks and long presses to any node that takes presses. A long press repeats, faster the longer it lasts.</summary>
public sealed class CommonButton : Behaviour
{
    private const float c_MinInterval = 0.05f;
    private const float c_MaxInterval = 1;

    private double m_LastPressTime = double.MinValue;
    private Routine? m_LongPress;
    private bool m_IsTriggerLongPress;
    private int m_ClickCount;

    public event Action? onDoubleClick;
    public event Action? onLongPressBegin;
    public event Action? onLongPressUpdate;
    public event Action? onLongPressEnd;

    public float DoubleClickWindow { get; set; } = 0.4f;
    public float LongPressDelay { get; set; } = 0.6f;

    /// <summary>Gives the seconds until the next repeat for the seconds since the first.</summary>
    public Func<float, float> RateCurve { get; set; } = static held => 1 - 0.8f * Smooth(Math.Clamp(held / 3, 0, 1));

    /// <summary>Called when a finger presses the node.</summary>
    public void Press()
    {
        double now = Clock.RealNow;
        m_ClickCount = now - m_LastPressTime > DoubleClickWindow ? 1 : m_ClickCount + 1;
        m_LastPressTime = now;
        if (m_ClickCount == 1)
        {
            m_LongPress?.End();
            m_LongPress = Node.Scope.Run(RunLongPress());
            m_LongPress.UsesRealTime = true;
        }
        else if (m_ClickCount == 2)
        {
            m_ClickCount = 0;
            onDoubleClick?.Invoke();
        }
    }

    /// <summary>Called when the finger is lifted.</summary>
    public void PressExit()
    {
        if (m_IsTriggerLongPress)
        {
            onLongPressEnd?.Invoke();
        }

        ResetState();
    }

    /// <summary>Called when the finger leaves the node or begins to drag. It ends a long press, but not the press itself.</summary>
    public void ResetState()
    {
        m_LongPress?.End();
        if (m_IsTriggerLongPress)
        {
            m_IsTriggerLongPress = false;
            m_ClickCount = 0;
        }
    }

    protected internal override void OnDisable() => ResetState();

    private static float Smooth(float t) => t * t * (3 - 2 * t);

    private IEnumerator<Wait> RunLongPress()
    {
        yield return Wait.Seconds(LongPressDelay);
        m_IsTriggerLongPress = true;
        onLongPressBegin?.Invoke();
        double begin = Clock.RealNow;
        while (true)
        {
            yield return Wait.Seconds(Math.Clamp(RateCurve((float)(Clock.RealNow - begin)), c_MinInterval, c_MaxInterval));
            // The repeats stop if the button was disabled, for example because a value reached its limit.
            if (Node is Button { IsEnabled: false })
            {
                yield break;
            }

            onLongPressUpdate?.Invoke();
        }
    }
}
