using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Prevents accidental purchases by players who tap quickly. Three rules tell when a price takes a tap:
/// <list type="number">
/// <item>Nobody reacts at once to a price that has just come up. A tap before that was meant for what was there until then, and pays nothing. Whoever then taps
/// elsewhere on the button still hasn't looked, but whoever repeats the tap means it.</item>
/// <item>Where the player was tapping as the price came up, his finger has to rest first.</item>
/// <item>Whoever taps where he has just paid the same price buys in a row, and never waits.</item>
/// </list>
/// Meanwhile the button fills with colour, so that what looks ready is ready. Buttons that only lead elsewhere, or to a question about their price, refuse one tap
/// at most, and only where the player was tapping. The first tap after a key, a drag or the wheel always counts.
/// </summary>
internal sealed class PriceGuard
{
    // Nobody reacts sooner to what his last tap has brought up.
    private const float c_ReactionSeconds = 0.48f;

    // What comes up later than this after a tap surprises the player, and the time to react begins only then.
    private const float c_AnswerSeconds = 0.2f;

    // How long a finger has to rest that was tapping where the price came up.
    private const float c_RestSeconds = 0.8f;

    // Who taps somewhere again within this time is still tapping there, or buying in a row.
    private const float c_SecondsInRow = 3;

    // Two taps within this distance are at the same place. In design pixels, like the next one.
    private const float c_SamePlace = 40;

    // A shorter drag is the slip of a tapping finger.
    private const float c_MinDragDistance = 120;

    private static readonly Vector2 s_Elsewhere = new(float.MaxValue);

    private readonly List<PriceTag> m_Hidden = [];

    // The last one always stays, until the player does something else than tapping.
    private readonly List<Tap> m_Taps = [];

    // The time that the player has spent looking on. While a frame takes long he sees nothing new, and what he has tapped meanwhile was meant for the last one.
    private double m_Now;
    private double m_RefusedAt = double.MinValue;
    private PriceTag? m_BelowFinger;

    /// <summary>Where the player has tapped last, in the units of the UI; null if the player has done something else since.</summary>
    public Vector2? LastTapPosition => m_Taps.Count > 0 ? m_Taps[^1].Place : null;

    /// <summary>Whether a tap came too early just now. Then the next one may still be meant for what was there before, too.</summary>
    public bool HasJustRefused => m_Now < m_RefusedAt + c_RestSeconds;

    /// <summary>Whether the node is a price that takes no tap at this place yet.</summary>
    public bool IsBlocked(UINode? node, Vector2 place) =>
        node is TextButton { IsGuarded: true } button
        && m_Taps.Count > 0
        && (
            button.PriceTag is not { } tag
            // Another finger may have come down with the one that was refused.
            || (tag.IsReady ? tag.RefusedPlace != null && m_RefusedAt == m_Now : m_Now < ReadyAt(button, tag, place))
        );

    /// <summary>Called when a finger has come down, and <see cref="IsBlocked"/> has decided about its tap.</summary>
    /// <param name="node">The node at this place; null if there is none.</param>
    public void OnTapped(UINode? node, Vector2 place)
    {
        var button = node as TextButton;
        var tag = button?.PriceTag;
        bool isRefused = IsBlocked(node, place);
        if (isRefused)
        {
            m_RefusedAt = m_Now;
        }

        if (tag != null)
        {
            // What takes a tap still takes it when the finger is lifted.
            tag.IsReady = !isRefused || button!.LeadsAway;
            tag.RefusedPlace = isRefused ? place : null;
        }

        var form = node?.GetInParent<UIForm>();
        m_Taps.Add(new Tap(place, m_Now, form, form?.SerialId, isRefused ? null : tag?.Name, node is Button && tag == null));
        m_BelowFinger = tag;
    }

    /// <summary>Called when a finger is lifted, maybe after a drag.</summary>
    public void OnReleased(Vector2 from, Vector2 to)
    {
        if (Vector2.Distance(from, to) >= c_MinDragDistance)
        {
            Reset();
        }
    }

    /// <summary>Called when the player does something else than tapping, so that the next tap is deliberate.</summary>
    public void Reset() => m_Taps.Clear();

    /// <summary>Has to be called in each frame, before its taps.</summary>
    /// <param name="node">The node at the place of the last tap.</param>
    public void Update(UINode? node)
    {
        m_Now += MathF.Min(Clock.RealDelta, Clock.MaxDelta);
        while (m_Taps.Count > 1 && m_Now > m_Taps[0].Time + c_SecondsInRow)
        {
            m_Taps.RemoveAt(0);
        }

        foreach (var button in TextButton.Shown)
        {
            UpdateTag(button);
        }

        m_Hidden.Clear();
        var tag = (node as TextButton)?.PriceTag;
        if (tag != null && tag != m_BelowFinger)
        {
            // Something that lay over the price has gone, or the price has moved there.
            ComeUp(tag);
        }

        m_BelowFinger = node == null ? m_BelowFinger : tag;
    }

    /// <summary>Called when a button disappears. If the same price takes its place at once, a list was rebuilt.</summary>
    public void OnHidden(TextButton button)
    {
        if (button.PriceTag is { } tag)
        {
            tag.Place = PlaceOf(button);
            m_Hidden.Add(tag);
        }
    }

    private void UpdateTag(TextButton button)
    {
        bool isTagged = button.HasPrice || button.LeadsAway;
        // What was free, or sold something else, counts as another button.
        if (!isTagged || button.PriceTag?.Offer != button.Offer)
        {
            button.PriceTag = null;
        }

        if (isTagged && button.PriceTag == null && button.GetInParent<UIForm>() is not { IsWarmingUp: true })
        {
            button.PriceTag = FindFormerTag(button) ?? ComeUp(new PriceTag(NameOf(button), button.Offer));
        }

        button.ColorProgress = 1;
        if (button.PriceTag is not { IsReady: false } tag)
        {
            return;
        }

        double readyAt = m_Taps.Count == 0 ? m_Now : ReadyAtAnyPlace(button, tag);
        tag.IsReady = m_Now >= readyAt;
        if (!tag.IsReady && button.IsGuarded && !IsBoughtInRow(tag))
        {
            button.ColorProgress = (float)((m_Now - tag.ShownAt) / (readyAt - tag.ShownAt));
        }
    }

    private PriceTag? FindFormerTag(TextButton button)
    {
        if (m_Hidden.Count == 0)
        {
            return null;
        }

        string name = NameOf(button);
        var place = PlaceOf(button);
        return m_Hidden.Find(former => former.Name == name && IsSamePlace(former.Place, place));
    }

    private PriceTag ComeUp(PriceTag tag)
    {
        bool isAnswer = m_Taps.Count > 0 && m_Now < m_Taps[^1].Time + c_AnswerSeconds;
        tag.ShownAt = isAnswer ? m_Taps[^1].Time : m_Now;
        tag.IsReady = false;
        tag.RefusedPlace = null;
        // Taps that have answered a question don't count when it is gone: the next question may have its answer at the same place.
        tag.TappedPlaces = [.. m_Taps.Where((tap, i) => i == m_Taps.Count - 1 || tap.IsFormOpen).Select(static tap => tap.Place)];
        return tag;
    }

    // From when on the whole button takes taps.
    private double ReadyAtAnyPlace(TextButton button, PriceTag tag)
    {
        double readyAt = ReadyAt(button, tag, s_Elsewhere);
        foreach (var tapped in tag.TappedPlaces)
        {
            readyAt = Math.Max(readyAt, ReadyAt(button, tag, NearestPlace(button, tapped)));
        }

        return readyAt;
    }

    private double ReadyAt(TextButton button, PriceTag tag, Vector2 place)
    {
        var last = m_Taps.FindLast(tap => IsSamePlace(tap.Place, place));
        if (IsInRow(last, tag))
        {
            return 0;
        }

        if (Array.Exists(tag.TappedPlaces, tapped => IsSamePlace(tapped, place)))
        {
            // Whoever uses other buttons of its form, such as the number of pieces, has seen it.
            var form = button.GetInParent<UIForm>();
            return Math.Max(tag.ShownAt, m_Taps.FindLast(tap => !tap.IsOtherButton || form == null || tap.Form != form).Time)
                + c_RestSeconds;
        }

        if (button.LeadsAway)
        {
            return 0;
        }

        bool hasLookedAway = tag.RefusedPlace is { } refused && !IsSamePlace(refused, place);
        return (hasLookedAway ? m_Taps[^1].Time : tag.ShownAt) + c_ReactionSeconds;
    }

    private bool IsBoughtInRow(PriceTag tag) => m_Taps.Exists(tap => IsInRow(tap, tag));

    private bool IsInRow(Tap tap, PriceTag tag) => tap.Paid == tag.Name && m_Now < tap.Time + c_SecondsInRow;

    private static string NameOf(TextButton button) => $"{button.FullPath} {button.Offer}";

    private static bool IsSamePlace(Vector2 one, Vector2 other) => Vector2.Distance(one, other) < c_SamePlace;

    private static Vector2 PlaceOf(UINode node) => node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size);

    private static Vector2 NearestPlace(UINode node, Vector2 place) =>
        node.ToWorld(Vector2.Clamp(node.ToLocal(place), -node.Pivot * node.Size, (Vector2.One - node.Pivot) * node.Size));

    /// <param name="Form">The form that was tapped; null for the map.</param>
    /// <param name="Paid">The name of the price that has taken the tap.</param>
    /// <param name="IsOtherButton">Whether it was on a button without a price.</param>
    private readonly record struct Tap(Vector2 Place, double Time, UIForm? Form, int? FormId, string? Paid, bool IsOtherButton)
    {
        public bool IsFormOpen => Form == null || Form.Available && Form.SerialId == FormId;
    }
}

/// <summary>What a button remembers of its price while the player can see it.</summary>
/// <param name="name">The button's path, and what it offers.</param>
internal sealed class PriceTag(string name, string offer)
{
    public string Name { get; } = name;

    public string Offer { get; } = offer;

    /// <summary>When the price came up, or the tap that has brought it up, in the time of <see cref="PriceGuard"/>.</summary>
    public double ShownAt { get; set; }

    /// <summary>Where the player was tapping then.</summary>
    public Vector2[] TappedPlaces { get; set; } = [];

    /// <summary>Where it has refused the last tap; null if it hasn't.</summary>
    public Vector2? RefusedPlace { get; set; }

    /// <summary>Whether it takes a tap at any place.</summary>
    public bool IsReady { get; set; }

    /// <summary>Where it was when it disappeared.</summary>
    public Vector2 Place { get; set; }
}
