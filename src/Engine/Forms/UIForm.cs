using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// A page or window. An instance is built and initialised once, then opened and closed any number of times. The form is a node itself,
/// and the result of <see cref="Build"/> is its child.
/// </summary>
public abstract class UIForm : UINode
{
    private const int c_MaxWarmupFrames = 30;

    // The number of frames in which the form may still wait for its pictures.
    private int m_WarmupFramesLeft;
    private double m_OpenedAt;

    public int SerialId { get; internal set; }
    public string AssetName { get; internal set; } = "";
    public UIGroup UIGroup { get; internal set; } = null!;
    public int DepthInUIGroup { get; internal set; }
    public bool PauseCoveredUIForm { get; internal set; }

    /// <summary>Whether the form is open.</summary>
    public bool Available { get; private set; }

    /// <summary>Whether the form is open, but not seen yet because its pictures still load. Until then, it and the forms below it take no presses.</summary>
    public bool IsWarmingUp => m_WarmupFramesLeft > 0;

    /// <summary>A scope that ends when the form closes.</summary>
    public Scope WhileOpen { get; } = new();

    internal bool IsPaused;
    internal bool IsCovered;

    public override void DrawTree(SKCanvas canvas, in SKMatrix view, float alpha = 1)
    {
        if (IsWarmingUp && !FormWarmup.IsRunning)
        {
            if (!IsReady(view, alpha))
            {
                return;
            }

            EndWarmup();
        }

        base.DrawTree(canvas, view, alpha);
    }

    internal override UINode? FindCover(in SKMatrix view) => IsWarmingUp ? null : base.FindCover(view);

    public override void Pick(Vector2 point, List<UINode> found)
    {
        int count = found.Count;
        base.Pick(point, found);
        if (IsWarmingUp && found.Count > count)
        {
            found.Add(this);
        }
    }

    /// <summary>Creates the form's content. Called once.</summary>
    protected abstract UINode Build();

    protected internal virtual void OnInit(object? userData) { }

    protected internal virtual void OnRecycle() { }

    protected internal virtual void OnOpen(object? userData) { }

    /// <summary>Called before the form closes, while it still looks as the player sees it.</summary>
    protected virtual void OnClosing() { }

    protected internal virtual void OnClose(bool isShutdown, object? userData) { }

    protected internal virtual void OnPause() { }

    protected internal virtual void OnResume() { }

    protected internal virtual void OnCover() { }

    protected internal virtual void OnReveal() { }

    protected internal virtual void OnRefocus(object? userData) { }

    protected internal virtual void OnUpdate(float elapseSeconds, float realElapseSeconds) { }

    protected internal virtual void OnDepthChanged(int uiGroupDepth, int depthInUIGroup) { }

    internal void Initialize(object? userData)
    {
        WhileOpen.Name = Name;
        Stretch();
        Add(Build());
        OnInit(userData);
    }

    /// <summary>Lets the form wait one more frame for its pictures. After the last it appears without them.</summary>
    internal void ContinueWarmup()
    {
        if (--m_WarmupFramesLeft == 0)
        {
            EndWarmup();
        }
        else
        {
            Motions.PauseTweensSince(m_OpenedAt);
        }
    }

    internal void Open(object? userData)
    {
        if (FormWarmup.IsEnabled)
        {
            m_WarmupFramesLeft = c_MaxWarmupFrames;
            m_OpenedAt = Clock.RealNow;
            Motions.PauseTweensSince(m_OpenedAt);
        }

        WhileOpen.Restart();
        Available = true;
        ActiveSelf = true;
        Guard.Run((form: this, userData), static call => call.form.OnOpen(call.userData), Name);
    }

    internal void Close(bool isShutdown)
    {
        if (!isShutdown)
        {
            Guard.Run(OnClosing, Name);
        }

        Guard.Run((form: this, isShutdown), static call => call.form.OnClose(call.isShutdown, null), Name);
        WhileOpen.End();
        if (IsWarmingUp)
        {
            EndWarmup();
        }

        Available = false;
        ActiveSelf = false;
    }

    private bool IsReady(SKMatrix view, float alpha) => FormWarmup.Run(canvas => base.DrawTree(canvas, view, alpha));

    private void EndWarmup()
    {
        m_WarmupFramesLeft = 0;
        // If other forms are still warming up, they pause their tweens again in the next frame.
        Motions.ResumeTweens();
    }
}
