/*
 * Has the resource component verify the files, and moves the progress bar with each good one.
 * OnStart supplies the total by which OnVerified divides, so it has to come first. The check for
 * missing files follows whatever the result is.
 */
namespace Vantry.Game;

/// <summary>Checks the files on this device after the list has changed.</summary>
public sealed class ProcedureVerifyResources : ProcedureBase
{
    private int m_VerSum;
    private int m_Vernum;

    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        m_Vernum = 0;
        GameEntry.Resource.VerifyResources(OnStart, OnVerified, OnComplete);
    }

    private void OnStart(int count, long length)
    {
        m_VerSum = count;
        Log.Info($"Start verify resources, verify resource count '{count}', verify resource total length '{length}'.");
    }

    private void OnVerified(ResourceProgress file)
    {
        // Failed files don't move the bar, so it ends below 1 if there are some: 9 good files of
        // 12 give 0.75.
        if (file.Step == ResourceStep.Failure)
        {
            Log.Warning($"Verify resource '{file.Name}' failure.");
            return;
        }

        EntranceForm.SetProgress(++m_Vernum / (float)m_VerSum, Texts.Get("UI/Loading/CheckingFiles"));
        Log.Info($"Verify resource '{file.Name}' success.");
    }

    private void OnComplete(bool result)
    {
        Log.Info($"Verify resources complete, result is '{result}'.");
        // The result is only logged.
        ChangeProcedure<ProcedureCheckResources>();
    }
}
