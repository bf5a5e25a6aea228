namespace Vantry.Game;

/// <summary>Opens and closes a panel with an animation. Afterwards its position, scale and pivot are those that it had when the animator was created.</summary>
public sealed class UIAnimator
{
    public enum AnimationType
    {
        Scale,
        CenterExpand,
        Slide,
        Diagonal,
    }

    public enum Direction
    {
        LeftToRight,
        RightToLeft,
        TopToBottom,
        BottomToTop,
    }

    public enum DiagonalDirection
    {
        TopLeftToBottomRight,
        BottomRightToTopLeft,
        BottomLeftToTopRight,
        TopRightToBottomLeft,
    }

    private UINode _target = null!;
    private Vector3 _originalScale;
    private Vector3 _originalPosition;
    private Vector2 _originalPivot;
    private Sequence? _currentSequence;

    public UIAnimator(UINode target) => CaptureTarget(target);

    /// <summary>Raised at the end of an animation: true for an opening, false for a closing.</summary>
    public event Action<bool>? OnAnimationComplete;

    /// <summary>Whether there is an animation. Without it the panel appears and disappears at once.</summary>
    public bool UseTween { get; set; } = true;

    public AnimationType Type { get; set; }
    public Direction SlideDirection { get; set; }
    public DiagonalDirection DiagonalType { get; set; }
    public float Duration { get; set; } = 0.5f;
    public Ease EaseType { get; set; } = Eases.OutBack;
    public bool IsAnimating => _currentSequence != null;
    public bool IsVisible => _target.ActiveSelf;

    private Vector2 ParentSize => (_target.Parent as UINode)?.Size ?? Screen.UISize;

    public void PlayOpen(Action? onDone = null) => Play(opens: true, onDone);

    /// <summary>The panel is deactivated at the end.</summary>
    public void PlayClose(Action? onDone = null) => Play(opens: false, onDone);

    /// <summary>Ends the animation, and restores the panel's position, scale and pivot.</summary>
    public void CleanUp()
    {
        _currentSequence?.End();
        _currentSequence = null;
        _target.Pivot = _originalPivot;
        _target.LocalScale = _originalScale;
        _target.LocalPosition = _originalPosition;
    }

    public void ResetImmediately()
    {
        CleanUp();
        _target.ActiveSelf = true;
    }

    /// <summary>Opens or closes the panel, unless an animation is playing.</summary>
    public void Toggle()
    {
        if (!IsAnimating)
        {
            Play(!IsVisible, null);
        }
    }

    public void ChangeTarget(UINode target)
    {
        CleanUp();
        CaptureTarget(target);
    }

    private void CaptureTarget(UINode target)
    {
        _target = target;
        _originalScale = target.LocalScale;
        _originalPosition = target.LocalPosition;
        _originalPivot = target.Pivot;
    }

    private void Play(bool opens, Action? onDone)
    {
        CleanUp();
        _target.ActiveSelf = opens || UseTween;
        if (!UseTween)
        {
            onDone?.Invoke();
            return;
        }

        var sequence = _target.Scope.Sequence();
        _currentSequence = sequence;
        switch (Type)
        {
            case AnimationType.Scale:
                Scale(sequence, opens, Vector3.Zero);
                break;
            case AnimationType.CenterExpand:
                Scale(sequence, opens, _originalScale with { Y = 0 });
                break;
            case AnimationType.Slide:
                Move(sequence, opens, _originalPosition + GetSlideOffset(opens));
                break;
            default:
                Move(sequence, opens, SetCornerPivot());
                Scale(sequence, opens, Vector3.Zero);
                break;
        }

        // Runs in real time, because a dialog may have paused the game.
        sequence
            .RunInRealTime()
            .OnComplete(() =>
            {
                _currentSequence = null;
                _target.ActiveSelf = opens;
                onDone?.Invoke();
                OnAnimationComplete?.Invoke(opens);
            });
    }

    private void Scale(Sequence sequence, bool opens, Vector3 small)
    {
        _target.LocalScale = opens ? small : _originalScale;
        sequence.Join(_target.ScaleTo(opens ? _originalScale : small, Duration).SetEase(EaseType));
    }

    private void Move(Sequence sequence, bool opens, Vector3 outside)
    {
        _target.LocalPosition = opens ? outside : _originalPosition;
        sequence.Join(_target.MoveTo(opens ? _originalPosition : outside, Duration).SetEase(EaseType));
    }

    // The distance of the slide: one width or height of the parent.
    private Vector3 GetSlideOffset(bool opens)
    {
        var size = ParentSize;
        var offset = SlideDirection switch
        {
            Direction.LeftToRight => new Vector3(size.X, 0, 0),
            Direction.RightToLeft => new Vector3(-size.X, 0, 0),
            Direction.TopToBottom => new Vector3(0, -size.Y, 0),
            _ => new Vector3(0, size.Y, 0),
        };
        return opens ? -offset : offset;
    }

    // Moves the pivot to a corner, and returns the position outside the parent from which the panel comes.
    private Vector3 SetCornerPivot()
    {
        (Vector2 pivot, Vector2 corner, Vector2 direction) = DiagonalType switch
        {
            DiagonalDirection.TopLeftToBottomRight => (new Vector2(0, 1), Vector2.Zero, new Vector2(0, 1)),
            DiagonalDirection.BottomRightToTopLeft => (new Vector2(1, 0), new Vector2(1, 0), Vector2.One),
            DiagonalDirection.BottomLeftToTopRight => (Vector2.Zero, Vector2.Zero, new Vector2(1, 0)),
            _ => (Vector2.One, Vector2.One, Vector2.One),
        };
        _target.Pivot = pivot;
        var cornerPosition = (corner - new Vector2(0.5f)) * ParentSize;
        var original = _originalPosition.ToVector2();
        return (original + 2 * direction * (original - cornerPosition)).ToVector3() with { Z = _originalPosition.Z };
    }
}
