namespace Vantry.Game;

/// <summary>Figures of one kind in the same state move as one: the pose of the first is worked out for all of them.</summary>
public sealed class SpineItem : Behaviour
{
    private bool m_IsMaster;

    /// <summary>Its kind.</summary>
    public int AnimationTypeID { get; private set; }

    /// <summary>What it does.</summary>
    public string StateKey { get; private set; } = "";

    /// <summary>It always moves by itself.</summary>
    public bool ForceIndependent { get; private set; }

    /// <summary>Whose pose it takes; none for one that moves by itself.</summary>
    public SpineItem? CurrentMaster { get; private set; }

    public bool IsMaster => m_IsMaster || ForceIndependent;

    internal Figure? Figure { get; private set; }

    public void OnRegisterItem(int typeId, bool forceIndependent, string initialStateKey)
    {
        Leave();
        (AnimationTypeID, ForceIndependent, StateKey) = (typeId, forceIndependent, initialStateKey);
        Figure = Node.GetBelow<FigureNode>(true)?.Figure;
        Join();
    }

    public void SetStateByAnimation(string animationName)
    {
        if (animationName != StateKey)
        {
            Leave();
            StateKey = animationName;
            Join();
        }
    }

    /// <summary>Moves by itself from now on, or as the other does.</summary>
    internal void Follow(SpineItem? master)
    {
        (m_IsMaster, CurrentMaster) = (master == null, master);
        if (Figure != null)
        {
            Figure.Leader = master?.Figure;
        }
    }

    protected override void OnEnable() => Join();

    protected override void OnDisable() => Leave();

    private void Join()
    {
        if (Figure != null)
        {
            SpineMasterSlaveManager.RegisterItem(this);
            GameEntry.SpineLODManager?.Register(this);
        }
    }

    private void Leave()
    {
        if (Figure != null)
        {
            SpineMasterSlaveManager.UnregisterItem(this);
            GameEntry.SpineLODManager?.Unregister(this);
            (m_IsMaster, CurrentMaster, Figure.Leader) = (false, null, null);
        }
    }
}
