/*
 * Asks the resource service what is missing and branches on the count: with nothing to fetch it
 * goes straight to preloading, otherwise it hands the count and the size to the update phase.
 */
namespace Vantry.Game;

/// <summary>Finds out which files have to be downloaded.</summary>
public sealed class ProcedureCheckResources : ProcedureBase
{
    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        GameEntry.Resource.CheckResources(OnComplete);
    }

    private void OnComplete(int count, long length)
    {
        Log.Info(
            $"Check resources complete, '{count}' resources need to update, "
                + $"compressed length is '{length}', uncompressed length is '{length}'."
        );
        if (count == 0)
        {
            ChangeProcedure<ProcedurePreload>();
            return;
        }

        // Stored before the change, because leaving the phase sets Owner to null.
        Owner!.SetData(ProcedureUpdateResources.UpdateResourceCount, count);
        Owner.SetData(ProcedureUpdateResources.UpdateResourceTotalCompressedLength, length);
        ChangeProcedure<ProcedureUpdateResources>();
    }
}
