namespace Vantry.Engine;

/// <summary>A state of a state machine that belongs to a <typeparamref name="TOwner"/>.</summary>
public abstract class FsmState<TOwner>
    where TOwner : class
{
    protected internal virtual void OnInit(Fsm<TOwner> fsm) { }

    protected internal virtual void OnEnter(Fsm<TOwner> fsm) { }

    protected internal virtual void OnUpdate(Fsm<TOwner> fsm, float elapseSeconds, float realElapseSeconds) { }

    protected internal virtual void OnLeave(Fsm<TOwner> fsm, bool isShutdown) { }

    protected internal virtual void OnDestroy(Fsm<TOwner> fsm) { }
}

/// <summary>
/// A state machine with one state of each type, one of which is current, and with named data that states pass on to each other.
/// A change to the type of the current state leaves that state and enters it again.
/// </summary>
public sealed class Fsm<TOwner>
    where TOwner : class
{
    private readonly Dictionary<Type, FsmState<TOwner>> m_States = [];
    private readonly Dictionary<string, object?> m_Data = [];

    public Fsm(TOwner owner, params ReadOnlySpan<FsmState<TOwner>> states)
    {
        Owner = owner;
        foreach (var state in states)
        {
            m_States.Add(state.GetType(), state);
        }

        foreach (var state in m_States.Values)
        {
            state.OnInit(this);
        }
    }

    public TOwner Owner { get; }
    public FsmState<TOwner>? CurrentState { get; private set; }

    /// <summary>Game seconds since the current state was entered.</summary>
    public float CurrentStateTime { get; private set; }

    public bool IsDestroyed { get; private set; }

    public IReadOnlyCollection<FsmState<TOwner>> States => m_States.Values;

    public void Start<TState>()
        where TState : FsmState<TOwner> => Start(typeof(TState));

    public void Start(Type stateType)
    {
        if (CurrentState != null)
        {
            throw new InvalidOperationException($"The machine of {Owner} already runs.");
        }

        Enter(GetState(stateType));
    }

    public bool HasState(Type stateType) => m_States.ContainsKey(stateType);

    public FsmState<TOwner> GetState(Type stateType) =>
        m_States.GetValueOrDefault(stateType)
        ?? throw new InvalidOperationException($"The machine of {Owner} has no state {stateType.Name}.");

    public void ChangeState<TState>()
        where TState : FsmState<TOwner> => ChangeState(typeof(TState));

    public void ChangeState(Type stateType)
    {
        var next = GetState(stateType);
        var current = CurrentState ?? throw new InvalidOperationException($"The machine of {Owner} doesn't run.");
        current.OnLeave(this, isShutdown: false);
        Enter(next);
    }

    public void Update(float elapseSeconds, float realElapseSeconds)
    {
        if (CurrentState == null)
        {
            return;
        }

        CurrentStateTime += elapseSeconds;
        CurrentState.OnUpdate(this, elapseSeconds, realElapseSeconds);
    }

    public void Destroy()
    {
        if (IsDestroyed)
        {
            return;
        }

        IsDestroyed = true;
        CurrentState?.OnLeave(this, isShutdown: true);
        CurrentState = null;
        foreach (var state in m_States.Values)
        {
            state.OnDestroy(this);
        }

        m_States.Clear();
        m_Data.Clear();
    }

    public void SetData(string name, object? value) => m_Data[name] = value;

    /// <summary>Removes the value of this name and returns it. False if there is none of this type.</summary>
    public bool TakeData<T>(string name, out T value)
    {
        bool found = m_Data.Remove(name, out object? data) && data is T;
        value = found ? (T)data! : default!;
        return found;
    }

    private void Enter(FsmState<TOwner> state)
    {
        CurrentState = state;
        CurrentStateTime = 0;
        state.OnEnter(this);
    }
}
