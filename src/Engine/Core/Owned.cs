namespace Vantry.Engine;

/// <summary>
/// The base class of timers, tweens, routines, subscriptions, requests and opened sub-views. Each ends exactly once: by itself,
/// by a call, or with the scope that owns it.
/// </summary>
public abstract class Owned : IDisposable
{
    internal Scope? Owner;
    internal Owned? Previous;
    internal Owned? Next;

    public bool IsAlive { get; private set; } = true;

    public void End()
    {
        if (!IsAlive)
        {
            return;
        }

        IsAlive = false;
        Owner?.Remove(this);
        OnEnd();
    }

    void IDisposable.Dispose() => End();

    protected abstract void OnEnd();
}
