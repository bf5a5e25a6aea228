namespace Vantry.Game;

/// <summary>The elf is on its way. It walks around items, and flies over them in a straight line.</summary>
public abstract class ElfWalkState : ElfStateBase
{
    protected const float c_ArrivalDistance = 0.4f;

    // The corners of the path, and the index of the last one that the elf walks to; null for a straight line.
    private List<Vector3>? m_TargetPosPath;
    private int m_CurrentTargetPosIndex;
    private int m_TargetPosIndex;
    private Vector3 m_StageTargetPos;

    protected float m_MoveSpeed { get; set; }

    protected override void OnLeave(Fsm<ElfEntity> fsm, bool isShutdown)
    {
        m_MoveSpeed = 0;
        m_TargetPosPath = null;
        m_CurrentTargetPosIndex = 0;
        m_TargetPosIndex = 0;
    }

    /// <summary>Moves the elf for one frame. Returns whether it has arrived.</summary>
    protected bool AdvanceWalk()
    {
        var target = m_StageTargetPos.ToVector2();
        float distance = Vector2.Distance(Owner.Node.LocalPosition.ToVector2(), target);
        if (distance > c_ArrivalDistance)
        {
            // Limited, so that the elf doesn't move past its target in a long frame.
            GameUtility.MoveTowardAtSpeed(Owner.Node, target, Math.Min(m_MoveSpeed, distance / Math.Max(Clock.Delta, 0.001f)));
            return false;
        }

        if (m_CurrentTargetPosIndex < m_TargetPosIndex)
        {
            m_StageTargetPos = m_TargetPosPath![++m_CurrentTargetPosIndex];
            return false;
        }

        return true;
    }

    /// <summary>Starts to walk to a random place.</summary>
    protected void Wander()
    {
        if (Owner.FliesOver)
        {
            WalkStraightTo(GameEntry.InputManager.Board.GetRandomFlyablePos());
            return;
        }

        var target = GameEntry.InputManager.Board.GetRandomWalkGoal();
        if (AStarPathFindingForMap.Instance.FindPath(Owner.Node.LocalPosition, target, targetIsCenter: true) is { } path)
        {
            FollowPath(path, path.Count - 2);
        }
        else
        {
            Log.Warning($"RandomWander时找不到通往目标点的路径：{target}");
            WalkStraightTo(target);
        }
    }

    /// <param name="target">The place to go to.</param>
    /// <param name="targetIsCenter">Whether the target is the middle of a tile, so that a corner of the tile is near enough.</param>
    /// <param name="needGoCenter">Whether the elf goes on from there to the middle.</param>
    protected void WalkTo(Vector3 target, bool targetIsCenter, bool needGoCenter)
    {
        if (Owner.FliesOver)
        {
            WalkStraightTo(targetIsCenter && !needGoCenter ? target - new Vector3(GameUtility.GetTileXMargins(), 0, 0) : target);
        }
        else if (AStarPathFindingForMap.Instance.FindPath(Owner.Node.LocalPosition, target, targetIsCenter) is { } path)
        {
            FollowPath(path, needGoCenter || !targetIsCenter ? path.Count - 1 : path.Count - 2);
        }
        else
        {
            Log.Warning($"找不到通往目标点的路径：{target}");
            WalkStraightTo(target);
        }
    }

    private void FollowPath(List<Vector3> path, int last)
    {
        m_TargetPosPath = path;
        m_CurrentTargetPosIndex = 1;
        m_TargetPosIndex = last;
        m_StageTargetPos = path[1];
        Owner.SpineAnim.SetWalkSpeed(m_MoveSpeed);
    }

    private void WalkStraightTo(Vector3 target)
    {
        m_TargetPosPath = null;
        m_CurrentTargetPosIndex = 0;
        m_TargetPosIndex = 0;
        m_StageTargetPos = target;
        Owner.SpineAnim.SetWalkSpeed(m_MoveSpeed);
    }
}
