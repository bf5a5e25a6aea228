namespace Vantry.Game;

/// <summary>Takes the files that came with the program.</summary>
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
