using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Prevents accidental purchases by players who tap repeatedly. If a button that costs something appears where the player has just tapped, it is grey and
/// takes no clicks until its colour has filled it. Buttons that were there before, and those elsewhere, work at once.
/// </summary>
internal sealed class PriceGuard
{
    // How long the button is blocked after it has appeared.
    private const float c_BlockSeconds = 0.8f;

    // How long it is blocked at least after a tap that came too early. Players who tap on about twice a second never pay.
    private const float c_BlockSecondsAfterTap = 0.65f;

    // A tap at this distance from the last one was aimed at something else. In design pixels.
    private const float c_NewTargetDistance = 40;

    private string? m_TappedName;
    private string? m_ShownName;
    private UINode? m_Shown;
    private int m_ShownForm;
    private bool m_HadPrice;
    private TextButton? m_BlockedButton;
    private double m_BlockedUntil;

    /// <summary>Where the player has tapped last, in the units of the UI; null if the player has done something else since.</summary>
    public Vector2? LastTapPosition { get; private set; }

    /// <summary>Whether the node is blocked for a tap at this place.</summary>
    public bool IsBlocked(UINode? node, Vector2 place) =>
        m_BlockedButton != null
        && node == m_BlockedButton
        && LastTapPosition is { } last
        && Vector2.Distance(place, last) < c_NewTargetDistance;

    /// <param name="node">The node that handles the click; null if there is none.</param>
    public void OnTapped(UINode? node, Vector2 place)
    {
        if (IsBlocked(node, place))
        {
            m_BlockedUntil = Math.Max(m_BlockedUntil, Clock.RealNow + c_BlockSecondsAfterTap);
        }
        else
        {
            SetShownNode(node);
            m_TappedName = m_ShownName;
            m_BlockedUntil = 0;
            SetBlockedButton(null);
        }

        LastTapPosition = place;
    }

    /// <summary>Called when the player does something else than tapping, so that the next tap is deliberate.</summary>
    public void Reset()
    {
        LastTapPosition = null;
        SetBlockedButton(null);
    }

    /// <summary>Has to be called in each frame.</summary>
    /// <param name="node">The node that handles clicks at the place of the last tap.</param>
    public void Update(UINode? node)
    {
        if (node != null && (node != m_Shown || FormOf(node) != m_ShownForm || HasPrice(node) != m_HadPrice))
        {
            string? former = m_ShownName;
            SetShownNode(node);
            if (m_ShownName != former)
            {
                m_BlockedUntil = m_ShownName == m_TappedName ? 0 : Clock.RealNow + c_BlockSeconds;
            }
        }

        SetBlockedButton(Clock.RealNow < m_BlockedUntil && node is TextButton { IsCostly: true } button ? button : null);
    }

    private static int FormOf(UINode node) => node.GetInParent<UIForm>()?.SerialId ?? 0;

    private static bool HasPrice(UINode? node) => node is TextButton { HasPrice: true };

    // Nodes are identified by their names, because a list may be rebuilt at any time. A button that was free counts as another one when it costs something.
    private void SetShownNode(UINode? node)
    {
        m_Shown = node;
        m_ShownForm = node == null ? 0 : FormOf(node);
        m_HadPrice = HasPrice(node);
        m_ShownName = node == null ? null : $"{m_ShownForm} {node.FullPath} {m_HadPrice}";
    }

    private void SetBlockedButton(TextButton? button)
    {
        if (m_BlockedButton != null && m_BlockedButton != button)
        {
            m_BlockedButton.ColorProgress = 1;
        }

        m_BlockedButton = button;
        if (button != null)
        {
            button.ColorProgress = 1 - (float)(m_BlockedUntil - Clock.RealNow) / c_BlockSeconds;
        }
    }
}
