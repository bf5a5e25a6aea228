using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Shows a part of content that is larger than the view. A finger drags it. It then glides on, and comes back if it was pulled beyond its end.
/// It takes only drags along its own axis, so that lists can be inside other lists.
/// </summary>
public class ScrollView : UINode
{
    private const float c_Friction = 3.2f;
    private const float c_Elasticity = 9;
    private const float c_WheelStep = 110;
    private const float c_Outline = 8;

    private Vector2 m_Velocity;
    private bool m_IsDragged;
    private Routine? m_Glide;

    // The offset to which the view is scrolling.
    private float? m_TargetOffset;

    // The largest offset when the content was last laid out.
    private float m_LastMaxOffset = float.PositiveInfinity;

    public ScrollView(bool isVertical = true, UINode? content = null)
        : base("ScrollView")
    {
        IsVertical = isVertical;
        IsPressTarget = true;
        ClipsChildren = true;
        Content = Add(content ?? new LinearBox(!isVertical) { Name = "Content", CrossAlign = Align.Stretch });
        Content.AnchorMin = new Vector2(0, isVertical ? 1 : 0);
        Content.AnchorMax = new Vector2(isVertical ? 1 : 0, 1);
        Content.Pivot = new Vector2(0, 1);
        Content.SizeDelta = Vector2.Zero;
    }

    public event Action? Scrolled;

    /// <summary>Raised when the content has come to rest after a drag.</summary>
    public event Action? Rested;

    public UINode Content { get; }
    public bool IsVertical { get; }

    /// <summary>Whether the view can be scrolled. If it is set to false, a drag ends at once.</summary>
    public bool IsScrollable { get; set; } = true;

    public bool ShowsBar { get; set; } = true;

    /// <summary>Whether the view asks layouts for the length of its content. If it gets less, it scrolls.</summary>
    public bool SizesToContent { get; set; }

    /// <summary>How far the content is scrolled, in design pixels.</summary>
    public float Offset
    {
        get => IsVertical ? Content.AnchoredPosition.Y : -Content.AnchoredPosition.X;
        set
        {
            if (Offset == value)
            {
                return;
            }

            Content.AnchoredPosition = IsVertical ? new Vector2(0, value) : new Vector2(-value, 0);
            Scrolled?.Invoke();
        }
    }

    public float MaxOffset => MathF.Max(0, ContentLength - ViewportLength);

    /// <summary>The scroll position from 0 at the beginning to 1 at the end.</summary>
    public float NormalizedPosition
    {
        get => MaxOffset > 0 ? Math.Clamp(Offset / MaxOffset, 0, 1) : 0;
        set => Offset = value * MaxOffset;
    }

    public float Velocity => IsVertical ? m_Velocity.Y : m_Velocity.X;

    protected internal override bool HandlesWheel => MaxOffset > 0;

    protected virtual float ContentLength
    {
        get
        {
            var size = Content.Measure(IsVertical ? Width : float.PositiveInfinity);
            return IsVertical ? size.Y : size.X;
        }
    }

    protected float ViewportLength => IsVertical ? Height : Width;

    /// <summary>The offset from which the wheel scrolls on. While the view is still moving, it is the target.</summary>
    protected float WheelStart => m_TargetOffset ?? Offset;

    /// <summary>Sets <see cref="SizesToContent"/> on a scroll view, or on all those in a column.</summary>
    internal static void SizeAllToContent(UINode content)
    {
        foreach (var list in (ReadOnlySpan<Node>)[content, .. content.Children])
        {
            if (list is ScrollView scroll)
            {
                scroll.SizesToContent = true;
            }
        }
    }

    protected override Vector2 MeasureContent(float maxWidth) =>
        !SizesToContent || !IsVertical ? default : new Vector2(0, Content is LayoutBox ? Content.Measure(maxWidth).Y : ContentLength);

    /// <summary>Scrolls smoothly to an offset.</summary>
    public void ScrollTo(float offset, float seconds = 0.3f)
    {
        Stop();
        float goal = Math.Clamp(offset, 0, MaxOffset);
        Scope
            .Tween(() => Offset, to => Offset = to, goal, seconds)
            .SetTarget(this)
            .SetEase(Eases.OutCubic)
            .RunInRealTime()
            .OnKill(() => m_TargetOffset = null);
        m_TargetOffset = goal;
    }

    /// <summary>Scrolls only as far as needed until a part of the content is in sight, from its first node to its last. What is too long begins at the top.</summary>
    public void BringIntoSight(UINode first, UINode? last = null, float seconds = 0.3f)
    {
        // Both may have been added just now.
        LayoutBox.Refresh(this);
        BringIntoSight(TopOf(first), TopOf(last ?? first) + (last ?? first).Height, seconds);
    }

    protected void BringIntoSight(float from, float to, float seconds)
    {
        float offset = Math.Clamp(Offset, MathF.Min(from, to - ViewportLength), from);
        if (offset == Offset)
        {
            return;
        }

        if (seconds > 0)
        {
            ScrollTo(offset, seconds);
        }
        else
        {
            Offset = Math.Clamp(offset, 0, MaxOffset);
        }
    }

    protected internal override bool HandlesDrag(PointerEvent e) => IsScrollable && e.IsHorizontal != IsVertical;

    protected internal override void OnPressWithin()
    {
        // Content that was pulled beyond its end still comes back.
        Motions.EndAll(this);
        m_Velocity = default;
    }

    protected internal override void OnDragStart(PointerEvent e)
    {
        Stop();
        m_IsDragged = true;
    }

    protected internal override void OnDrag(PointerEvent e)
    {
        if (!IsScrollable || !m_IsDragged)
        {
            OnDragEnd(e);
            return;
        }

        float step = IsVertical ? e.Delta.Y : -e.Delta.X;
        float beyond = MathF.Max(-Offset, Offset - MaxOffset);
        if (beyond > 0)
        {
            // The further the content is pulled beyond its end, the less it follows the finger.
            step *= MathF.Max(0.1f, 0.55f - beyond / ViewportLength);
        }

        Offset += step;
        float speed = Clock.RealDelta > 0 ? step / Clock.RealDelta : 0;
        m_Velocity = Vector2.Lerp(m_Velocity, new Vector2(speed), 0.4f);
    }

    protected internal override void OnDragEnd(PointerEvent e)
    {
        if (m_IsDragged)
        {
            m_IsDragged = false;
            m_Glide = Scope.Run(Glide());
            m_Glide.UsesRealTime = true;
        }
    }

    /// <summary>Whether the wheel can't scroll any further in this direction.</summary>
    internal bool IsAtEnd(float notches) => notches < 0 ? WheelStart >= MaxOffset : WheelStart <= 0;

    protected internal override void OnWheel(float notches) => ScrollTo(WheelStart - notches * c_WheelStep, 0.12f);

    protected override void OnDisable()
    {
        Stop();
        m_IsDragged = false;
        Offset = Math.Clamp(Offset, 0, MaxOffset);
    }

    // The clipping area is a little wider than the view, because outlines reach beyond their nodes.
    protected override void Clip(SKCanvas canvas) =>
        canvas.ClipRect(SKRect.Inflate(Rect, IsVertical ? c_Outline : 0, IsVertical ? 0 : c_Outline));

    protected override void OnDrawAbove(SKCanvas canvas, float alpha)
    {
        if (!ShowsBar || !IsVertical || MaxOffset <= 0)
        {
            return;
        }

        var rect = Rect;
        // The bar is beside the content, which may need the whole width.
        float length = MathF.Max(40, rect.Height * ViewportLength / ContentLength);
        float barRange = rect.Height - length;
        PaintCache.Pill(canvas, SKRect.Create(rect.Right, rect.Top, 8, rect.Height), Theme.PaperLine, alpha);
        PaintCache.Pill(
            canvas,
            SKRect.Create(rect.Right, rect.Top + barRange * NormalizedPosition, 8, length),
            Theme.Frame.Darken(0.15f),
            alpha
        );
    }

    /// <summary>Sets the length of the content's node. When it has become shorter, or the view longer, its end stays in sight.</summary>
    protected internal void UpdateContentLength()
    {
        float length = MathF.Max(ContentLength, 0);
        float before = m_LastMaxOffset;
        Content.SizeDelta = IsVertical ? new Vector2(0, length) : new Vector2(length, 0);
        m_LastMaxOffset = MathF.Max(0, length - ViewportLength);
        if (m_LastMaxOffset < before && !m_IsDragged && MathF.Max(Offset, WheelStart) > m_LastMaxOffset)
        {
            Motions.EndAll(this);
            Offset = m_LastMaxOffset;
        }
    }

    // The distance from the beginning of the content to the node's upper edge.
    private float TopOf(UINode node)
    {
        float top = -(1 - node.Pivot.Y) * node.Height;
        for (Node? ancestor = node; ancestor != null && ancestor != Content; ancestor = ancestor.Parent)
        {
            top -= ancestor.LocalPosition.Y;
        }

        return top;
    }

    protected void Stop()
    {
        m_Glide?.End();
        Motions.EndAll(this);
        m_Velocity = default;
    }

    private IEnumerator<Wait> Glide()
    {
        while (true)
        {
            float speed = m_Velocity.X;
            float end = Math.Clamp(Offset, 0, MaxOffset);
            float seconds = Clock.RealDelta;
            if (end != Offset)
            {
                speed = 0;
                Offset = MathF.Abs(end - Offset) < 0.5f ? end : Offset + (end - Offset) * MathF.Min(1, c_Elasticity * seconds);
            }
            else if (MathF.Abs(speed) < 12)
            {
                m_Velocity = default;
                Rested?.Invoke();
                yield break;
            }
            else
            {
                Offset += speed * seconds;
                speed *= MathF.Exp(-c_Friction * seconds);
            }

            m_Velocity = new Vector2(speed);
            yield return Wait.Frame;
        }
    }
}
