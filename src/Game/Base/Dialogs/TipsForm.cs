namespace Vantry.Game;

/// <summary>
/// Short messages that disappear by themselves. At most three are visible, the others wait. They keep clear of what the topmost window says and
/// asks, because they mostly belong to it.
/// </summary>
public sealed class TipsForm : MonoSingLeton<TipsForm>
{
    private const float spacing = 100;
    private const float showDuration = 2;
    private const float moveDuration = 0.3f;
    private const float c_CheckSeconds = 0.25f;
    private const float c_FollowSeconds = 0.1f;

    private readonly Queue<TipInstance> pool = [];
    private readonly List<TipInstance> activeToasts = [];
    private readonly Queue<string> messageQueue = [];
    private Routine? m_Following;
    private FreePlace m_Place;

    // From the newest to the oldest.
    private float[] Heights => [.. activeToasts.AsEnumerable().Reverse().Select(static toast => toast.SizeDelta.Y)];

    /// <param name="outdated">A message that isn't true any more. The new one takes its place if it is still there.</param>
    public static void ShowMessage(string message, string? outdated = null)
    {
        if (outdated == null || !Instance.Replace(outdated, message))
        {
            Instance.Show(message);
        }
    }

    public override void Init()
    {
        var container = GameEntry.UI.GetUIGroup(UIGroupId.Tips).Node;
        for (int i = 0; i < 3; i++)
        {
            pool.Enqueue(container.Add(new TipInstance().AtAnchor(0.5f, 0.5f).Hidden()));
        }
    }

    private void Show(string message)
    {
        if (activeToasts.Find(shown => shown.Message == message) is { } same)
        {
            RestartHideTimer(same);
            return;
        }

        if (!pool.TryDequeue(out var toast))
        {
            if (!messageQueue.Contains(message))
            {
                messageQueue.Enqueue(message);
            }

            return;
        }

        activeToasts.Add(toast);
        toast.Initialize(message);
        Arrange(toast);
        RestartHideTimer(toast);
        if (m_Following is not { IsAlive: true })
        {
            // A question may pause the game.
            m_Following = Scope.Run(FollowWindows());
            m_Following.UsesRealTime = true;
        }
    }

    private bool Replace(string outdated, string message)
    {
        if (activeToasts.Find(shown => shown.Message == outdated) is not { } toast)
        {
            return false;
        }

        toast.SetMessage(message);
        Arrange(toast);
        RestartHideTimer(toast);
        return true;
    }

    // Windows open, close and grow while messages are there.
    private IEnumerator<Wait> FollowWindows()
    {
        while (activeToasts.Count > 0)
        {
            yield return Wait.Seconds(c_FollowSeconds);
            if (activeToasts.Count > 0 && FreePlace.Find(Heights, spacing) != m_Place)
            {
                Arrange(null);
            }
        }
    }

    // The newest message is the lowest. The others slide to their places.
    private void Arrange(TipInstance? added)
    {
        m_Place = FreePlace.Find(Heights, spacing);
        float bottom = m_Place.Bottom;
        for (int i = activeToasts.Count - 1; i >= 0; i--)
        {
            var toast = activeToasts[i];
            var middle = new Vector2(0, bottom + toast.SizeDelta.Y / 2);
            if (toast == added)
            {
                toast.PlaceAt(middle);
            }
            else
            {
                toast.MoveTo(middle, moveDuration);
            }

            bottom += m_Place.StepAfter(toast.SizeDelta.Y);
        }
    }

    // Shows a message for its usual time from now on, even if it is fading already.
    private void RestartHideTimer(TipInstance toast)
    {
        toast.HideTimer?.End();
        toast.Alpha = 1;
        toast.HideTimer = Scope.Delay(showDuration, () => HideWhenRead(toast, toast.ReadingTime - showDuration));
    }

    // A long message stays until the player can have read it, unless another one is waiting for its place.
    private void HideWhenRead(TipInstance toast, float left)
    {
        if (left > 0 && messageQueue.Count == 0)
        {
            toast.HideTimer = Scope.Delay(MathF.Min(left, c_CheckSeconds), () => HideWhenRead(toast, left - c_CheckSeconds));
            return;
        }

        toast.HideTimer = toast.Hide(() =>
        {
            activeToasts.Remove(toast);
            pool.Enqueue(toast);
            if (messageQueue.TryDequeue(out string? next))
            {
                Show(next);
            }
        });
    }
}

/// <summary>A single message.</summary>
public sealed class TipInstance : Surface
{
    // In design pixels per second.
    private const float c_ReadingSpeed = 260;

    private readonly Text m_Text;
    private Owned? m_Motion;

    public TipInstance()
        : base("Toast", Paint)
    {
        m_Text = Add(Ui.Paragraph("", Role.Body, 0.5f).Stretched(40, 10, 40, 8));
        m_Text.Color = Theme.Cream;
    }

    public string Message => m_Text.Value;

    /// <summary>What is hiding the message: first a delay, and then the fading.</summary>
    internal Owned? HideTimer { get; set; }

    /// <summary>The seconds that a player needs to notice the message and read it.</summary>
    internal float ReadingTime => 1 + m_Text.PreferredSize.X * (1 + Message.Count('\n')) / c_ReadingSpeed;

    public void Initialize(string message)
    {
        SetMessage(message);
        Alpha = 1;
        LocalScale = Vector3.Zero;
        ActiveSelf = true;
        this.ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
    }

    /// <summary>Sets the text, and fits the size to it.</summary>
    public void SetMessage(string message)
    {
        m_Text.Value = message;
        float width = MathF.Min(m_Text.PreferredSize.X + 90, 680);
        SizeDelta = new Vector2(width, m_Text.Measure(width - 80).Y + 30);
    }

    public void PlaceAt(Vector2 position)
    {
        m_Motion?.End();
        AnchoredPosition = position;
    }

    public void MoveTo(Vector2 targetPosition, float duration)
    {
        m_Motion?.End();
        m_Motion = Scope
            .Tween(() => AnchoredPosition, value => AnchoredPosition = value, targetPosition, duration)
            .SetEase(Eases.OutBack)
            .RunInRealTime();
    }

    public Tween Hide(Action onComplete) =>
        Scope
            .Tween(1, 0, 0.5f, value => Alpha = value)
            .OnComplete(() =>
            {
                ActiveSelf = false;
                onComplete();
            });

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(
            rect,
            MathF.Min(26, rect.Height / 2),
            Theme.Ink.Fade(0.88f),
            Theme.Ink.Darken(0.2f).Fade(0.88f),
            Theme.Cream.Fade(0.7f),
            2.5f
        );
}
