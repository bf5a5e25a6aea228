namespace Vantry.Engine;

/// <summary>
/// Something that lives until it ends by itself, is ended by hand, or its owner's scope ends: a timer, a tween, a routine,
/// a subscription, a request, an opened sub-view. It ends exactly once.
/// </summary>
public abstract class Owned : IDisposable
{
    internal Scope? Owner;
    internal Owned? Previous, Next;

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
