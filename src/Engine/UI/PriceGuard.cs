using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Keeps a player who taps on from paying for what has come up below his finger: a button that costs something takes no tap there until its colour has come
/// in. What was there before answers at once, and so does everything elsewhere.
/// </summary>
internal sealed class PriceGuard
{
    // The seconds until such a button is awake: since it came up, and at least since a tap that came too early. Whoever taps on twice a second never pays, also
    // if he isn't quite even.
    private const float c_Waking = 0.8f;
    private const float c_AfterTap = 0.65f;

    // The distance in units from which a tap was aimed anew.
    private const float c_Aimed = 40;

    private string? m_Tapped;
    private string? m_ShownName;
    private UINode? m_Shown;
    private int m_ShownForm;
    private bool m_HadPrice;
    private TextButton? m_Sleeper;
    private double m_AwakeAt;

    /// <summary>Where the player has tapped last, in the units of the UI; null if he has done something else since.</summary>
    public Vector2? Place { get; private set; }

    /// <summary>Whether a tap on a node comes too early.</summary>
    public bool IsAsleep(UINode? node, Vector2 place) =>
        m_Sleeper != null && node == m_Sleeper && Place is { } last && Vector2.Distance(place, last) < c_Aimed;

    /// <summary>The player taps a node, or nothing that handles clicks.</summary>
    public void Tap(UINode? node, Vector2 place)
    {
        if (IsAsleep(node, place))
        {
            m_AwakeAt = Math.Max(m_AwakeAt, Clock.RealNow + c_AfterTap);
        }
        else
        {
            Remember(node);
            m_Tapped = m_ShownName;
            m_AwakeAt = 0;
            LetSleep(null);
        }

        Place = place;
    }

    /// <summary>The player does something else, so that he doesn't tap on.</summary>
    public void Forget()
    {
        Place = null;
        LetSleep(null);
    }

    /// <summary>Call it in each frame with what takes clicks at the place of the last tap.</summary>
    public void Look(UINode? node)
    {
        if (node != null && (node != m_Shown || FormOf(node) != m_ShownForm || HasPrice(node) != m_HadPrice))
        {
            string? former = m_ShownName;
            Remember(node);
            if (m_ShownName != former)
            {
                m_AwakeAt = m_ShownName == m_Tapped ? 0 : Clock.RealNow + c_Waking;
            }
        }

        LetSleep(Clock.RealNow < m_AwakeAt && node is TextButton { IsCostly: true } button ? button : null);
    }

    private static int FormOf(UINode node) => node.GetInParent<UIForm>()?.SerialId ?? 0;

    private static bool HasPrice(UINode? node) => node is TextButton { HasPrice: true };

    // A list may be built anew at any time, so its parts are known by their names. What was free is something else when it costs something.
    private void Remember(UINode? node)
    {
        m_Shown = node;
        m_ShownForm = node == null ? 0 : FormOf(node);
        m_HadPrice = HasPrice(node);
        m_ShownName = node == null ? null : $"{m_ShownForm} {node.FullPath} {m_HadPrice}";
    }

    private void LetSleep(TextButton? button)
    {
        if (m_Sleeper != null && m_Sleeper != button)
        {
            m_Sleeper.Awake = 1;
        }

        m_Sleeper = button;
        if (button != null)
        {
            button.Awake = 1 - (float)(m_AwakeAt - Clock.RealNow) / c_Waking;
        }
    }
}
