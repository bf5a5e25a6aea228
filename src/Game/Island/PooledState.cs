namespace Vantry.Game;

/// <summary>A state that comes from the pool, knows its owner while it is used, and can be left from outside.</summary>
public abstract class PooledState<TOwner> : FsmState<TOwner>, IReference
    where TOwner : class
{
    protected TOwner Owner { get; private set; } = null!;

    public void Release() => ReferencePool.Release(this);

    public virtual void Clear() => Owner = null!;

    public void ExternalChangeState(Fsm<TOwner> fsm, Type stateType) => fsm.ChangeState(stateType);

    public void ExternalChangeState<T>(Fsm<TOwner> fsm)
        where T : PooledState<TOwner> => ExternalChangeState(fsm, typeof(T));

    protected override void OnEnter(Fsm<TOwner> fsm) => Owner = fsm.Owner;
}
