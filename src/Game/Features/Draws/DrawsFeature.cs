namespace Vantry.Game;

internal sealed class DrawsFeature : Feature
{
    public DrawsFeature()
    {
        OnLogin(nameof(DrawCardManager), static _ => DrawCardManager.Instance.Initialization());
        GameTaskMgr.AddOwner(
            TaskOwner.DrawCard,
            static each => DrawCardManager.Instance.VerifyTaskByServer(each.PrizePoolId, each.TaskId, each.Count)
        );
        AddFormOpener(
            UIFormId.ExChangeStoreForm,
            static (data, open) => ExchangeMgr.Instance.C_GET_STORE_SHOP(StoreId.Draws, () => open(UIFormId.ExChangeStoreForm, data))
        );
        AddFormOpener(
            UIFormId.DrawCardMainForm,
            static (data, open) => DrawCardManager.Instance.C_PRIZE_POOL_INFO(() => open(UIFormId.DrawCardMainForm, data))
        );
    }
}
