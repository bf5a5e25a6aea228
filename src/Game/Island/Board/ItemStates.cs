/*
 * Two states of a board item: resting, and gliding to the centre of its target tile. Each comes
 * from the reference pool through Create, and CanChangeState answers false only for the state's
 * own type. The glide reads its target anew in every update, and returns the owner to idle on
 * arrival or when there is no target.
 */
namespace Vantry.Game;

/// <summary>What an item on its tiles is doing.</summary>
public abstract class ItemStateBase : PooledState<BoardItemEntity>
{
    public abstract bool CanChangeState<T>()
        where T : ItemStateBase;
}

public sealed class ItemIdleState : ItemStateBase
{
    public static ItemIdleState Create() => ReferencePool.Acquire<ItemIdleState>();

    public override bool CanChangeState<T>() => !typeof(ItemIdleState).IsAssignableFrom(typeof(T));
}

/// <summary>The item glides to its tiles.</summary>
public sealed class ItemSwoopingToTileState : ItemStateBase
{
    private const float MoveSpeed = 60;
    private const float MaxMoveDuration = 0.2f;

    private MetaTile? m_LastTargetMetaTile;
    private Vector2 m_StartPos;
    private float m_Timer;
    private float m_Duration;

    public static ItemSwoopingToTileState Create() => ReferencePool.Acquire<ItemSwoopingToTileState>();

    public override bool CanChangeState<T>() => !typeof(ItemSwoopingToTileState).IsAssignableFrom(typeof(T));

    protected override void OnUpdate(Fsm<BoardItemEntity> fsm, float elapseSeconds, float realElapseSeconds)
    {
        if (Owner.Ctrl?.TargetMetaTile is not { } target)
        {
            Owner.ToIdle();
            return;
        }

        var center = target.Center.ToVector2();
        // A target that changes on the way restarts the glide from the current position.
        if (!target.Equals(m_LastTargetMetaTile))
        {
            m_LastTargetMetaTile = target;
            m_StartPos = Owner.Node.LocalPosition.ToVector2();
            m_Timer = 0;
            // 6 units take 0.1 s; from 12 units on, the cap of 0.2 s holds. Distance 0 gives
            // duration 0, which skips the division below.
            m_Duration = Math.Min(Vector2.Distance(m_StartPos, center) / MoveSpeed, MaxMoveDuration);
        }

        if (m_Timer < m_Duration)
        {
            m_Timer += elapseSeconds;
            Owner.SetLoaclPosV2(Vector2.Lerp(m_StartPos, center, Math.Min(1, m_Timer / m_Duration)));
        }
        else
        {
            Owner.SetLoaclPosV2(center);
            Owner.ToIdle();
        }
    }

    protected override void OnLeave(Fsm<BoardItemEntity> fsm, bool isShutdown)
    {
        // A reused instance with an equal target would otherwise skip the setup and glide from the
        // old start.
        m_LastTargetMetaTile = null;
        m_Timer = 0;
        Owner.OnSwoopingToTileLeave();
        base.OnLeave(fsm, isShutdown);
    }
}
