namespace Vantry.Game;

/// <summary>Uses the files that are part of the program.</summary>
public sealed class ProcedureInitResources : ProcedureBase
{
    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        GameEntry.Resource.InitResources(() =>
        {
            Log.Info("Init resources complete.");
            ChangeProcedure<ProcedurePreload>();
        });
    }
}
