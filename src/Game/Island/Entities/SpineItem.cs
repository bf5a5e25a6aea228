namespace Vantry.Game;

/// <summary>A figure that shares its pose with others of its kind in the same state, so that the pose is calculated only once.</summary>
public sealed class SpineItem : Behaviour
{
    private bool m_IsMaster;

    /// <summary>The kind of the figure.</summary>
    public int AnimationTypeID { get; private set; }

    /// <summary>The state of the figure: only figures in the same state share a pose.</summary>
    public string StateKey { get; private set; } = "";

    /// <summary>Whether the figure never takes the pose of another one.</summary>
    public bool ForceIndependent { get; private set; }

    /// <summary>The figure whose pose this one takes; null if it is animated itself.</summary>
    public SpineItem? CurrentMaster { get; private set; }

    public bool IsMaster => m_IsMaster || ForceIndependent;

    internal Figure? Figure { get; private set; }

    public void OnRegisterItem(int typeId, bool forceIndependent, string initialStateKey)
    {
        LeaveGroup();
        AnimationTypeID = typeId;
        ForceIndependent = forceIndependent;
        StateKey = initialStateKey;
        Figure = Node.GetInChildren<FigureNode>(true)?.Figure;
        JoinGroup();
    }

    public void SetStateByAnimation(string animationName)
    {
        if (animationName != StateKey)
        {
            LeaveGroup();
            StateKey = animationName;
            JoinGroup();
        }
    }

    /// <summary>Takes the pose of <c>master</c> from now on, or is animated itself if that is null.</summary>
    internal void SetMaster(SpineItem? master)
    {
        m_IsMaster = master == null;
        CurrentMaster = master;
        if (Figure != null)
        {
            Figure.PoseSource = master?.Figure;
        }
    }

    protected override void OnEnable() => JoinGroup();

    protected override void OnDisable() => LeaveGroup();

    private void JoinGroup()
    {
        if (Figure != null)
        {
            SpineMasterSlaveManager.RegisterItem(this);
            GameEntry.SpineLODManager?.Register(this);
        }
    }

    private void LeaveGroup()
    {
        if (Figure != null)
        {
            SpineMasterSlaveManager.UnregisterItem(this);
            GameEntry.SpineLODManager?.Unregister(this);
            m_IsMaster = false;
            CurrentMaster = null;
            Figure.PoseSource = null;
        }
    }
}
