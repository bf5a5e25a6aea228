namespace Vantry.Game;

/// <summary>The overview of everything that produces for the player.</summary>
internal sealed class OverviewFeature : Feature
{
    public OverviewFeature()
    {
        OnLogin("ProductionOverViewManager", static _ => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Overview));
        OnLogin(
            nameof(SelectCollectionManager),
            static _ =>
            {
                SelectCollectionManager.Startup();
                if (SelectCollectionManager.HasRight)
                {
                    SelectCollectionManager.Instance.C_FOCUS_ITEM_GET_MASTER();
                }
            }
        );
    }
}
