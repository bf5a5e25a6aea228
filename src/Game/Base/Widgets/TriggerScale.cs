namespace Vantry.Game;

/// <summary>Lets a node grow in when its form says so: armed first, then fired once, several of them one after another.</summary>
public sealed class TriggerScale : Behaviour
{
    private float _fromScale, _toScale = 1, _delayTime, _addDelayTime;
    private Ease _animCurve = Eases.OutBack;
    private bool isRuned;
    private Tween? _tw;

    public float PlayDurationTime { get; private set; } = 0.35f;
    public float TotalTime => _addDelayTime + _delayTime + PlayDurationTime;

    public TriggerScale SetParams(float fromScale, float toScale, float duration, float delay, Ease? ease = null)
    {
        (_fromScale, _toScale, PlayDurationTime, _delayTime, _animCurve) = (fromScale, toScale, duration, delay, ease ?? _animCurve);
        return this;
    }

    public void AddDelay(float seconds) => _addDelayTime = seconds;

    /// <summary>Puts it at the beginning.</summary>
    public void InitAnim()
    {
        isRuned = false;
        Node.LocalScale = new Vector3(_fromScale);
    }

    /// <summary>Only once after each <see cref="InitAnim"/>.</summary>
    public void PlayAnim()
    {
        if (!isRuned)
        {
            isRuned = true;
            _tw = Node.ScaleTo(_toScale, PlayDurationTime).SetDelay(_addDelayTime + _delayTime).SetEase(_animCurve);
        }
    }

    public void PauseAnim() => Motions.PauseAll(Node);

    /// <summary>It stays as it is.</summary>
    public void KillAnim() => _tw?.End();
}
