namespace Vantry.Engine;

/// <summary>A phase of the program, such as the login.</summary>
public abstract class Procedure : FsmState<ProcedureComponent>;

/// <summary>Runs the program's phases, one at a time.</summary>
public sealed class ProcedureComponent : FrameworkComponent
{
    private Fsm<ProcedureComponent>? m_Fsm;
    private Type? m_Entrance;

    public override FrameStep Step => FrameStep.Procedure;

    public Procedure? CurrentProcedure => m_Fsm?.CurrentState as Procedure;

    /// <summary>Enters the first of the procedures at the next frame.</summary>
    public void Initialize(params Procedure[] procedures)
    {
        m_Fsm = new Fsm<ProcedureComponent>(this, procedures);
        m_Entrance = procedures[0].GetType();
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (m_Entrance is { } entrance)
        {
            m_Entrance = null;
            m_Fsm!.Start(entrance);
            return;
        }

        m_Fsm?.Update(elapseSeconds, realElapseSeconds);
    }

    protected internal override void OnShutdown() => m_Fsm?.Destroy();
}
