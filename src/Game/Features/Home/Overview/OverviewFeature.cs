namespace Vantry.Game;

/// <summary>Everything that produces for the player, on one page.</summary>
internal sealed class OverviewFeature : Feature
{
    public OverviewFeature()
    {
        AtLogin("ProductionOverViewManager", static _ => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Overview));
        AtLogin(nameof(SelectCollectionManager), static _ =>
        {
            SelectCollectionManager.Startup();
            if (SelectCollectionManager.HasRight)
            {
                SelectCollectionManager.Instance.C_FOCUS_ITEM_GET_MASTER();
            }
        });
    }
}
