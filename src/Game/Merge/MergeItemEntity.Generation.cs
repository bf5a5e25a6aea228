/*
 * Shows on the entity how many taps are ready, and hands taps on to the controller, which decides
 * whether they count. UpdateInfo refreshes the look first and then the mounted number, which an
 * initial call leaves to InitClickGeneration.
 */
namespace Vantry.Game;

// What it gives.
public partial class MergeItemEntity
{
    /// <summary>A tap is under way.</summary>
    public bool IsClickGenerating => MergeItemCtrl?.IsClickGenerating == true;

    public override void UpdateInfo(bool isInit)
    {
        m_Look.Refresh(Info);
        UpdateSelectedNumber();
        if (!isInit)
        {
            UpdateClickGenerationInfo();
        }
    }

    public virtual void TryClickGeneration(bool isDoubleClick, bool isCanContinue)
    {
        EndClickInteractiveShowUI(false);
        MergeItemCtrl?.TryClickGeneration(isDoubleClick, isCanContinue);
    }

    private void InitClickGeneration() => UpdateClickGenerationInfo();

    private void InitNearbyGeneration()
    {
    }

    private void UpdateClickGenerationInfo()
    {
        // Dead things and those that need a double tap keep their mount as it is.
        if (!Dead && !ItemDef.TapDouble)
        {
            SetMountProductNum(Info.ClickableNum, ItemDef.TapCreate);
        }
    }

    private void HideGeneration() => RemoveAllMountProduct();
}
