/*
 * Drives a player's figure through three states: standing, walking and being dragged. Each OnEnter
 * prepares the state; the idle and move states read their orders from the state machine through
 * TakeIdle and TakeMove. OnUpdate then decides when to leave through ToMove, ToIdle or
 * SetNextState. Instances come from a pool, so a field that OnEnter doesn't set must be reset in
 * OnLeave, or the next use starts with old values. The walking and dragging states also report
 * where the figure goes through NotifyMove.
 */
namespace Vantry.Game;

/// <summary>What a player's figure is doing.</summary>
public abstract class PlayerRoleStateBase : PooledState<PlayerRoleEntity>;

/// <summary>The figure stands still, or disappears and then stands somewhere else.</summary>
public sealed class PlayerRoleIdleState : PlayerRoleStateBase
{
    private const float c_DefaultIdleSeconds = 5;
    private const float c_SecondsBetweenChecks = 1;

    /// <summary>
    /// A negative time means no time limit: OnUpdate then returns before it looks for a place aside
    /// or for the end of the wait.
    /// </summary>
    private float m_IdleTime;
    /// <summary>
    /// State time taken up by the disappearing and appearing animations, added to the other limits
    /// so that they count from the end of both. With 1 s to disappear, 0.5 s to appear and 5 s of
    /// idling, the figure may go on after 6.5 s.
    /// </summary>
    private float m_AnimTime;
    private float m_NextCheckTime;
    /// <summary>
    /// Set only until the figure has jumped; null afterwards, and from the start if it just stands.
    /// </summary>
    private Vector3? m_AppearTargetPos;

    /// <summary>Whether the figure is waiting for the end of the player's first guide.</summary>
    private bool m_Flag;

    public static PlayerRoleIdleState Create() => ReferencePool.Acquire<PlayerRoleIdleState>();

    protected override void OnEnter(Fsm<PlayerRoleEntity> fsm)
    {
        base.OnEnter(fsm);
        // Without seconds the default applies, but a given 0 is kept, so that the wait ends as
        // soon as state time has passed.
        var (seconds, place) = PlayerRoleEntity.TakeIdle(fsm);
        m_IdleTime = (float)(seconds ?? c_DefaultIdleSeconds);
        m_AppearTargetPos = place;
        m_NextCheckTime = c_SecondsBetweenChecks;
        TileMgr.Instance.IdleFigures.Add(Owner.Node);
        if (place == null)
        {
            Owner.SpineAnim.OnAnim_Idle();
            return;
        }

        Owner.SpineAnim.OnAnim_Disappear();
        m_AnimTime = Owner.SpineAnim.GetAnimDuration_Disappear();
        Owner.SetFllowEntityStatus(true);
    }

    protected override void OnUpdate(Fsm<PlayerRoleEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        if (m_AppearTargetPos is { } place)
        {
            if (fsm.CurrentStateTime > m_AnimTime)
            {
                // Cleared so that the jump happens once and the idle timing below can begin with
                // the next update.
                m_AppearTargetPos = null;
                Owner.Node.LocalPosition = place;
                // Without a skeleton there is no track entry, and the figure is moved without an
                // animation.
                Owner.SpineAnim.OnAnim_Appear()?.Complete += OnAppeared;
                m_AnimTime += Owner.SpineAnim.GetAnimDuration_Appear();
                Owner.SetFllowEntityStatus(false);
            }

            return;
        }

        // A visitor's figure, and the player's own on a friend's map, never start walking from
        // here; they stand until something outside this state moves them.
        if (m_IdleTime < 0 || !Owner.IsUserSelf || MapMgr.Instance.isFriendMap)
        {
            return;
        }

        if (fsm.CurrentStateTime > m_NextCheckTime + m_AnimTime && !MapMgr.Instance.IsInHomeMap && !Owner.IsBubbleShown)
        {
            // Advances by one step instead of starting from the current time. If a bubble blocked
            // the checks from 1 s to 3.5 s, those for 1, 2 and 3 s are made up for in successive
            // frames.
            m_NextCheckTime += c_SecondsBetweenChecks;
            if (TileMgr.Instance.FindPlaceAside(Owner.Node) is { } aside)
            {
                Owner.ToMove(aside.Center);
                return;
            }
        }

        if (fsm.CurrentStateTime <= m_IdleTime + m_AnimTime)
        {
            return;
        }

        // Asked again in each update until it allows the figure to go on. Having waited even once
        // is remembered in m_Flag, and the figure then walks off instead of calling SetNextState.
        if (!Owner.CheckCanSelect())
        {
            m_Flag = true;
            return;
        }

        Owner.InteractiveComponent.EnableCollider(true);
        if (m_Flag)
        {
            Owner.ToMove();
        }
        else
        {
            Owner.SetNextState(0);
        }
    }

    protected override void OnLeave(Fsm<PlayerRoleEntity> fsm, bool isShutdown)
    {
        // OnEnter sets neither this flag nor, without a target place, the animation time; a
        // leftover value would change the next idling or lengthen it.
        m_Flag = false;
        m_AnimTime = 0;
        m_AppearTargetPos = null;
        TileMgr.Instance.IdleFigures.Remove(Owner.Node);
        Owner.SetFllowEntityStatus(false);
    }

    // Otherwise the figure would stay in the last pose of this animation.
    private void OnAppeared(TrackEntry entry)
    {
        // The event can arrive after another animation has begun. Only if the finished entry is
        // still the current one may idling replace it.
        if (Owner?.SpineAnim.skeletonAnimation?.Figure.Current == entry)
        {
            Owner.SpineAnim.OnAnim_Idle();
        }
    }
}

/// <summary>The figure walks about, or to the place that it was told.</summary>
public sealed class PlayerRoleMoveState : PlayerRoleStateBase
{
    private const float c_Speed = FriendRules.WalkingSpeed;
    /// <summary>
    /// Measured to the current corner, so the figure turns to the next one from up to 0.4 away.
    /// </summary>
    private const float c_ArrivalDistance = 0.4f;

    private int m_MoveType;
    /// <summary>
    /// Position in m_TargetPosPath of the corner being approached. Without a path this and the last
    /// index are both 0, so reaching the stage target ends the walk.
    /// </summary>
    private int m_CurrentTargetPosIndex;
    private int m_TargetPosIndex;
    private bool m_IsHaveTargetPos;
    private List<Vector3>? m_TargetPosPath;
    private Vector3 m_TargetPos;
    private Vector3 m_StageTargetPos;

    public static PlayerRoleMoveState Create() => ReferencePool.Acquire<PlayerRoleMoveState>();

    protected override void OnEnter(Fsm<PlayerRoleEntity> fsm)
    {
        base.OnEnter(fsm);
        Owner.SpineAnim.OnAnim_Walk();
        Owner.SpineAnim.SetWalkSpeed(c_Speed);
        var (type, target) = PlayerRoleEntity.TakeMove(fsm);
        if (type == null)
        {
            Log.Error("未传值");
        }

        m_MoveType = type ?? 0;
        m_IsHaveTargetPos = target != null;
        if (target is { } place)
        {
            UpdateSpecifyTarget(place);
        }
        else
        {
            UpdateRandomWanderTarget();
        }

        // Reported after the target is chosen, because wandering replaces m_TargetPos with the
        // corner at which the figure really stops.
        Owner.NotifyMove(Owner.Node.LocalPosition, m_TargetPos, m_MoveType);
    }

    protected override void OnUpdate(Fsm<PlayerRoleEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        Owner.SpineAnim.UpdateElfTurn();
        var target = m_StageTargetPos.ToVector2();
        float distance = Vector2.Distance(Owner.Node.LocalPosition.ToVector2(), target);
        // The lower limit of 0.001 for the frame time avoids a division by zero. With 0.5 left and
        // a frame of 0.1 s, the speed is at most 5, which just reaches the target.
        if (distance > c_ArrivalDistance)
        {
            // Limited, so that the figure doesn't move past its target in a long frame.
            GameUtility.MoveTowardAtSpeed(Owner.Node, target, Math.Min(c_Speed, distance / Math.Max(Clock.Delta, 0.001f)));
        }
        else if (m_CurrentTargetPosIndex < m_TargetPosIndex)
        {
            m_StageTargetPos = m_TargetPosPath![++m_CurrentTargetPosIndex];
        }
        else if (Owner.IsUserSelf && !MapMgr.Instance.isFriendMap && !m_IsHaveTargetPos)
        {
            // Only the player's own figure, wandering on a map that isn't a friend's, chooses
            // again here. After an ordered walk, or for a visitor, it goes idle.
            Owner.SetNextState(1);
        }
        else
        {
            Owner.ToIdle(0);
        }
    }

    protected override void OnLeave(Fsm<PlayerRoleEntity> fsm, bool isShutdown)
    {
        m_MoveType = 0;
        m_TargetPosPath = null;
        // Both indices must return to 0: a straight walk doesn't set them, and would otherwise
        // look for a corner in a path that is null.
        m_CurrentTargetPosIndex = 0;
        m_TargetPosIndex = 0;
    }

    private void UpdateSpecifyTarget(Vector3 target)
    {
        m_TargetPos = target;
        m_StageTargetPos = target;
        // If no path is found, the target set above stays, and the figure walks to it in a
        // straight line.
        if (m_MoveType != PlayerRoleEntity.MoveType.Straight && FindPath(target, "找不到通往目标点的路径：") is { } path)
        {
            FollowPath(path, path.Count - 1);
        }
    }

    // The figure stops one corner before the target, unless the path has only one step.
    private void UpdateRandomWanderTarget()
    {
        var target = TileMgr.Instance.GetRandomWalkGoal();
        m_StageTargetPos = target;
        m_TargetPos = target;
        if (FindPath(target, "RandomWander时找不到通往目标点的路径：") is { } path)
        {
            // With 5 points the walk ends at index 3; with 2 points, Max keeps index 1 instead of
            // 0.
            int last = Math.Max(1, path.Count - 2);
            FollowPath(path, last);
            m_TargetPos = path[last];
        }
    }

    private List<Vector3>? FindPath(Vector3 target, string warning)
    {
        var path = AStarPathFindingForMap.Instance.FindPath(Owner.Node.LocalPosition, target, targetIsCenter: true);
        if (path == null)
        {
            Log.Warning($"{warning}{target}");
        }

        return path;
    }

    /// <summary>
    /// The path needs at least two points, as walking begins at index 1.
    /// </summary>
    private void FollowPath(List<Vector3> path, int last)
    {
        m_TargetPosPath = path;
        m_CurrentTargetPosIndex = 1;
        m_TargetPosIndex = last;
        m_StageTargetPos = path[1];
    }
}

/// <summary>The figure follows the finger.</summary>
public sealed class PlayerRoleDragState : PlayerRoleStateBase
{
    private const int c_IdleSeconds = 2;

    private Vector2 mDragOffset;
    private Vector3 mDragStartPos;

    private static Vector2 Finger => Camera.Main.ScreenToWorld(GameEntry.InputManager.MouseFingerPosition);

    public static PlayerRoleDragState Create() => ReferencePool.Acquire<PlayerRoleDragState>();

    protected override void OnEnter(Fsm<PlayerRoleEntity> fsm)
    {
        base.OnEnter(fsm);
        mDragStartPos = Owner.Node.LocalPosition;
        // Keeps the grip: with the finger at (10, 4) and the figure at (9, 3) the offset is (1,
        // 1), so moving the finger to (12, 4) puts the figure at (11, 3).
        mDragOffset = Finger - mDragStartPos.ToVector2();
        Owner.NotifyMove(mDragStartPos, mDragStartPos, PlayerRoleEntity.MoveType.Straight);
        Owner.SpineAnim.OnAnim_Idle();
        Owner.SpineAnim.PlayOverlay(ElfBody.Held);
    }

    protected override void OnUpdate(Fsm<PlayerRoleEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(Finger);
        var tile = TileMgr.Instance.GetTile(x, y);
        // The tile under the finger decides, not the one under the figure. Over an unsuitable tile
        // the figure stays at its last accepted place.
        if (tile is { Info.IsNormalStatus: true } && (MapMgr.Instance.MapDef?.MapType != MapType.Mock || tile.Walkable))
        {
            Owner.Node.LocalPosition = new Vector3(Finger - mDragOffset, Owner.Node.LocalPosition.Z);
        }

        // With a second finger the player moves the map.
        if (GameEntry.InputManager is { InputJustReleased: true } or { FingerCount: > 1 } or { IsCanceled: true })
        {
            if (tile?.Occupant?.Entity is ConstructionSiteEntity)
            {
                // New players take their own figure for a large elf.
                TipsForm.ShowMessage(Texts.Get("Tips/NotMe"));
            }

            Owner.ToIdle(c_IdleSeconds);
        }
    }

    protected override void OnLeave(Fsm<PlayerRoleEntity> fsm, bool isShutdown)
    {
        Owner.SpineAnim.EndOverlay();
        // Comes before the report, so that the place sent is the one that holds after this check.
        Owner.CheckPos();
        if (!isShutdown)
        {
            Owner.NotifyMove(mDragStartPos, Owner.Node.LocalPosition, PlayerRoleEntity.MoveType.Appear);
        }
    }
}
