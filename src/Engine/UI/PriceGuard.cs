using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Prevents accidental purchases by players who tap quickly. Each button knows since when it shows its price, see <see cref="PriceTag"/>, and takes clicks when
/// the player can have read it: half a second later, wherever the finger was. If it came up where the player was tapping, the finger also has to rest.
/// <para>
/// Whoever taps too early sees the button fill with colour. If that tap was aimed at it from elsewhere, the next one counts as soon as the half second is over.
/// From nearby, it takes two taps at the same place to tell aim from a straying finger.
/// Whoever buys the same thing in a row never waits, nor does the first tap after a key, a drag or the wheel. A list may be rebuilt at any time, so a price that
/// replaces an equal one counts as the same.
/// </para>
/// <para>
/// Buttons that only lead elsewhere, or to a question about their price, wait once for a moment, and only where the player was tapping.
/// </para>
/// </summary>
internal sealed class PriceGuard
{
    // Nobody can have read a price sooner.
    private const float c_ReadSeconds = 0.5f;

    // How long a price waits at least that has come up where the player was tapping.
    private const float c_SecondsBelowFinger = 0.8f;

    // How long the finger then has to rest. Players who tap on about twice a second never pay.
    private const float c_RestSeconds = 0.65f;

    // Who buys the same thing again within this time buys in a row. Such players tap two places in turn, so that not only the last tap counts.
    private const float c_SecondsInRow = 3;
    private const int c_RememberedTaps = 16;

    // Two taps within this distance are at the same place. In design pixels, like the next one.
    private const float c_SamePlace = 40;

    // A tap at this distance from the former ones was aimed at something new. A finger that taps on may stray, but not so far.
    private const float c_NewTargetDistance = 120;

    // So it was if it hits the same place twice in a row, this far away: a question may have its answer right beside the price that asks it.
    private const float c_NextTargetDistance = 60;

    private readonly List<PriceTag> m_Hidden = [];
    private readonly List<Purchase> m_Purchases = [];
    private readonly List<Tap> m_Taps = [];

    // The time that the player has spent looking on. While a frame takes long he sees nothing new, and what he has tapped meanwhile was meant for the last one.
    private double m_Now;
    private PriceTag? m_Tapped;
    private PriceTag? m_BelowFinger;
    private TextButton? m_WaitingButton;

    /// <summary>Where the player has tapped last, in the units of the UI; null if the player has done something else since.</summary>
    public Vector2? LastTapPosition { get; private set; }

    /// <summary>Whether the node is a price that takes no tap at this place yet.</summary>
    public bool IsBlocked(UINode? node, Vector2 place) =>
        node is TextButton { IsGuarded: true } button
        && (button.PriceTag == null ? LastTapPosition != null : SecondsLeft(button, place) > 0);

    /// <param name="node">The node for which the tap may be meant; null if there is none.</param>
    public void OnTapped(UINode? node, Vector2 place)
    {
        var button = node as TextButton;
        var tag = button?.PriceTag;
        if (tag != null && IsBlocked(node, place))
        {
            float distance = DistanceToFormerTaps(tag, place);
            tag.IsAimed |=
                tag.BlockedUntil == 0 && distance >= c_NewTargetDistance
                || distance >= c_NextTargetDistance && tag.MissedAt is { } missed && Vector2.Distance(missed, place) < c_SamePlace;
            tag.MissedAt = distance >= c_NextTargetDistance ? place : null;
            if (!tag.IsAimed && !button!.LeadsAway)
            {
                tag.BlockedUntil = m_Now + c_RestSeconds;
            }
        }
        else
        {
            m_Tapped = tag;
            if (tag != null && button!.HitTest(button.ToLocal(place)))
            {
                tag.IsReady = true;
            }

            if (m_Taps.Count == c_RememberedTaps)
            {
                m_Taps.RemoveAt(0);
            }

            var form = node?.GetInParent<UIForm>();
            m_Taps.Add(new Tap(place, m_Now, form, form?.SerialId));
        }

        // Whoever taps something else at the place of a purchase doesn't buy in a row.
        m_Purchases.RemoveAll(purchase =>
            m_Now > purchase.Time + c_SecondsInRow || purchase.Bounds.Contains(place.X, place.Y) && purchase.Name != tag?.Name
        );
        m_BelowFinger = tag;
        LastTapPosition = place;
    }

    public void OnClicked(UINode? node)
    {
        if (node is TextButton { PriceTag: { } tag } button)
        {
            m_Purchases.Add(new Purchase(tag.Name, BoundsOf(button), m_Now));
        }
    }

    /// <summary>Called at the end of a drag. If it was short, a tapping finger has only slipped.</summary>
    public void OnDragged(Vector2 from, Vector2 to)
    {
        if (Vector2.Distance(from, to) >= c_NewTargetDistance)
        {
            Reset();
        }
    }

    /// <summary>Called when the player does something else than tapping, so that the next tap is deliberate.</summary>
    public void Reset()
    {
        LastTapPosition = null;
        m_Taps.Clear();
        SetWaitingButton(null);
    }

    /// <summary>Has to be called in each frame, before its taps.</summary>
    /// <param name="node">The node for which another tap at the place of the last one would be meant.</param>
    public void Update(UINode? node)
    {
        m_Now += MathF.Min(Clock.RealDelta, Clock.MaxDelta);
        // What has come up since the last frame was drawn in it, so that the player sees it from now on.
        foreach (var button in TextButton.Shown)
        {
            UpdateTag(button);
        }

        m_Hidden.Clear();
        if (node != null)
        {
            var tag = (node as TextButton)?.PriceTag;
            // Something that lay over the price may have gone, or the price has moved there.
            if (tag != null && tag != m_BelowFinger && tag != m_Tapped && (tag.IsReady || !tag.IsAimed))
            {
                tag.ShownAt = m_Now;
                tag.IsReady = tag.IsAimed = false;
                tag.BlockedUntil = 0;
                tag.MissedAt = null;
            }

            m_BelowFinger = tag;
        }

        SetWaitingButton(LastTapPosition is { } last && IsBlocked(node, last) ? (TextButton)node! : null);
    }

    /// <summary>Called when a button disappears. If an equal one takes its place at once, a list was rebuilt.</summary>
    public void OnHidden(TextButton button)
    {
        if (button.PriceTag is { } tag)
        {
            tag.Place = PlaceOf(button);
            tag.Label = button.Label;
            m_Hidden.Add(tag);
        }
    }

    private void UpdateTag(TextButton button)
    {
        // What was free counts as another button when it costs something.
        if (!button.HasPrice && !button.LeadsAway)
        {
            button.PriceTag = null;
        }
        else if (button.PriceTag == null && button.GetInParent<UIForm>() is not { IsWarmingUp: true } and var form)
        {
            button.PriceTag = CreateTag(button, form);
        }
        else if (button.PriceTag is { IsReady: false } tag)
        {
            tag.IsReady = m_Now >= Math.Max(tag.ShownAt + c_SecondsBelowFinger, tag.BlockedUntil) && SecondsToRest(tag) <= 0;
        }
    }

    // A rebuilt list goes on with the tags of its former buttons.
    private PriceTag CreateTag(TextButton button, UIForm? form)
    {
        string name = $"{button.FullPath} {button.Offer}";
        var place = PlaceOf(button);
        return m_Hidden.Find(former =>
                former.Form == form
                && former.FormId == form?.SerialId
                && former.Name == name
                && former.Label == button.Label
                && Vector2.Distance(former.Place, place) < c_SamePlace
            ) ?? new PriceTag(name, form, form?.SerialId, m_Now);
    }

    // The distance to where the player was tapping when the price came up. Taps that have answered a question don't count when it is gone: the next question
    // may have its answer at the same place.
    private float DistanceToFormerTaps(PriceTag tag, Vector2 place)
    {
        float distance = float.MaxValue;
        bool isLast = true;
        for (int i = m_Taps.Count - 1; i >= 0; i--)
        {
            var tap = m_Taps[i];
            if (tap.Time > tag.ShownAt)
            {
                continue;
            }

            if (
                isLast
                || tap.Time > tag.ShownAt - c_SecondsInRow && (tap.Form == null || tap.Form.Available && tap.Form.SerialId == tap.FormId)
            )
            {
                distance = MathF.Min(distance, Vector2.Distance(place, tap.Place));
            }

            isLast = false;
        }

        return distance;
    }

    // The time until a button takes a tap at a place.
    private double SecondsLeft(TextButton button, Vector2 place)
    {
        var tag = button.PriceTag!;
        if (LastTapPosition == null || tag.IsReady || IsBoughtInRow(button))
        {
            return 0;
        }

        double age = m_Now - tag.ShownAt;
        bool isBelowFinger = !tag.IsAimed && DistanceToFormerTaps(tag, place) < c_SamePlace;
        if (button.LeadsAway)
        {
            return isBelowFinger ? c_SecondsBelowFinger - age : 0;
        }

        double left = isBelowFinger ? Math.Max(c_SecondsBelowFinger - age, SecondsToRest(tag)) : c_ReadSeconds - age;
        return tag.IsAimed ? left : Math.Max(left, tag.BlockedUntil - m_Now);
    }

    // Taps on other parts of the price's form, such as the number of pieces, show that the player has seen it.
    private double SecondsToRest(PriceTag tag)
    {
        double lastTap = double.MinValue;
        foreach (var tap in m_Taps)
        {
            lastTap = tap.Form != null && tap.Form == tag.Form && tap.FormId == tag.FormId ? lastTap : tap.Time;
        }

        return lastTap + c_RestSeconds - m_Now;
    }

    private bool IsBoughtInRow(TextButton button)
    {
        foreach (var purchase in m_Purchases)
        {
            if (
                purchase.Name == button.PriceTag!.Name
                && m_Now < purchase.Time + c_SecondsInRow
                && purchase.Bounds.Contains(PlaceOf(button).X, PlaceOf(button).Y)
            )
            {
                return true;
            }
        }

        return false;
    }

    private void SetWaitingButton(TextButton? button)
    {
        if (m_WaitingButton != null && m_WaitingButton != button)
        {
            m_WaitingButton.ColorProgress = 1;
        }

        m_WaitingButton = button;
        if (button is { PriceTag: { } tag } && LastTapPosition is { } last)
        {
            float all = tag.IsAimed ? c_ReadSeconds : c_SecondsBelowFinger;
            button.ColorProgress = Math.Clamp(1 - (float)SecondsLeft(button, last) / all, 0, 1);
        }
    }

    private static Vector2 PlaceOf(UINode node) => node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size);

    private static SKRect BoundsOf(UINode node)
    {
        var middle = PlaceOf(node);
        return SKRect.Create(middle.X - node.Width / 2, middle.Y - node.Height / 2, node.Width, node.Height);
    }

    private readonly record struct Purchase(string Name, SKRect Bounds, double Time);

    private readonly record struct Tap(Vector2 Place, double Time, UIForm? Form, int? FormId);
}

/// <summary>What a button remembers of its price while the player can see it.</summary>
/// <param name="name">The button's path, and what it offers.</param>
/// <param name="now">The time of <see cref="PriceGuard"/>.</param>
internal sealed class PriceTag(string name, UIForm? form, int? formId, double now)
{
    public string Name { get; } = name;
    public UIForm? Form { get; } = form;
    public int? FormId { get; } = formId;

    /// <summary>When the price came up.</summary>
    public double ShownAt { get; set; } = now;

    /// <summary>Whether it takes any tap, because the player has seen it or tapped it since.</summary>
    public bool IsReady { get; set; }

    /// <summary>Whether the player has aimed at it before it was ready.</summary>
    public bool IsAimed { get; set; }

    /// <summary>Where the last tap came too early, if that wasn't near the former ones.</summary>
    public Vector2? MissedAt { get; set; }

    /// <summary>Until when the finger has to rest.</summary>
    public double BlockedUntil { get; set; }

    // Where it was when it disappeared, and what it said.
    public Vector2 Place { get; set; }
    public string Label { get; set; } = "";
}
