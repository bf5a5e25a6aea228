namespace Vantry.Game;

/// <summary>Lets a node grow when its form says so. The form first prepares several nodes, and then starts them one after another.</summary>
public sealed class TriggerScale : Behaviour
{
    private float _fromScale;
    private float _toScale = 1;
    private float _delayTime;
    private float _addDelayTime;
    private Ease _animCurve = Eases.OutBack;
    private bool isRuned;
    private Tween? _tw;

    public float PlayDurationTime { get; private set; } = 0.35f;
    public float TotalTime => _addDelayTime + _delayTime + PlayDurationTime;

    public TriggerScale SetParams(float fromScale, float toScale, float duration, float delay, Ease? ease = null)
    {
        _fromScale = fromScale;
        _toScale = toScale;
        PlayDurationTime = duration;
        _delayTime = delay;
        _animCurve = ease ?? _animCurve;
        return this;
    }

    public void AddDelay(float seconds) => _addDelayTime = seconds;

    /// <summary>Sets the node to its size at the start.</summary>
    public void InitAnim()
    {
        isRuned = false;
        Node.LocalScale = new Vector3(_fromScale);
    }

    /// <summary>Starts the animation, once after each <see cref="InitAnim"/>.</summary>
    public void PlayAnim()
    {
        if (!isRuned)
        {
            isRuned = true;
            _tw = Node.ScaleTo(_toScale, PlayDurationTime).SetDelay(_addDelayTime + _delayTime).SetEase(_animCurve);
        }
    }

    public void PauseAnim() => Motions.PauseAll(Node);

    /// <summary>Stops the animation where it is.</summary>
    public void KillAnim() => _tw?.End();
}
