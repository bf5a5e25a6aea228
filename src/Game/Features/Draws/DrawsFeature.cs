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
            static (data, open) => DrawCardManager.Instance.C_PRIZE_POOL_INFO(() => OpenPools(data, open))
        );
    }

    private static void OpenPools(object? data, Action<UIFormId, object?> open)
    {
        if (data is int pool && !DrawCardManager.Instance.TogPoolInfo.Values.Any(pools => pools.Exists(each => each.ID == pool)))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/ActivityClosed"));
        }
        else
        {
            open(UIFormId.DrawCardMainForm, data);
        }
    }
}
