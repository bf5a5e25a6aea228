namespace Vantry.Game;

/// <summary>It is on its way, around whatever stands there; those that fly go straight.</summary>
public abstract class ElfWalkState : ElfStateBase
{
    protected const float c_Near = 0.4f;

    // The corners on the way, and the last of them that it walks to; none for a straight way.
    private List<Vector3>? m_TargetPosPath;
    private int m_CurrentTargetPosIndex, m_TargetPosIndex;
    private Vector3 m_StageTargetPos;

    protected float m_MoveSpeed { get; set; }

    protected override void OnLeave(Fsm<ElfEntity> fsm, bool isShutdown) =>
        (m_MoveSpeed, m_TargetPosPath, m_CurrentTargetPosIndex, m_TargetPosIndex) = (0, null, 0, 0);

    /// <summary>One frame's way; true when it is there.</summary>
    protected bool GoOn()
    {
        var target = m_StageTargetPos.ToVector2();
        float distance = Vector2.Distance(Owner.Node.LocalPosition.ToVector2(), target);
        if (distance > c_Near)
        {
            // A long frame doesn't carry it past.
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

    /// <summary>Anywhere.</summary>
    protected void Wander()
    {
        if (Owner.FliesOver)
        {
            GoStraightTo(GameEntry.InputManager.Board.GetRandomFlyablePos());
            return;
        }
        var target = GameEntry.InputManager.Board.GetRandomWalkablePos();
        if (AStarPathFindingForMap.Instance.FindPath(Owner.Node.LocalPosition, target, true) is { } path)
        {
            Follow(path, path.Count - 2);
        }
        else
        {
            Log.Warning($"RandomWander时找不到通往目标点的路径：{target}");
            GoStraightTo(target);
        }
    }

    /// <param name="target">Where to.</param>
    /// <param name="targetIsCenter">It is the middle of a tile, and a corner beside it is near enough.</param>
    /// <param name="needGoCenter">It walks on to the middle.</param>
    protected void GoTo(Vector3 target, bool targetIsCenter, bool needGoCenter)
    {
        if (Owner.FliesOver)
        {
            GoStraightTo(targetIsCenter && !needGoCenter ? target - new Vector3(GameUtility.GetTileXMargins(), 0, 0) : target);
        }
        else if (AStarPathFindingForMap.Instance.FindPath(Owner.Node.LocalPosition, target, targetIsCenter) is { } path)
        {
            Follow(path, needGoCenter || !targetIsCenter ? path.Count - 1 : path.Count - 2);
        }
        else
        {
            Log.Warning($"找不到通往目标点的路径：{target}");
            GoStraightTo(target);
        }
    }

    private void Follow(List<Vector3> path, int last)
    {
        (m_TargetPosPath, m_CurrentTargetPosIndex, m_TargetPosIndex) = (path, 1, last);
        m_StageTargetPos = path[1];
        Owner.SpineAnim.SetPace(m_MoveSpeed);
    }

    private void GoStraightTo(Vector3 target)
    {
        (m_TargetPosPath, m_CurrentTargetPosIndex, m_TargetPosIndex, m_StageTargetPos) = (null, 0, 0, target);
        Owner.SpineAnim.SetPace(m_MoveSpeed);
    }
}
