namespace Vantry.Game;

/// <summary>Something for watching an advert: a chest, or what the wind has dropped.</summary>
public sealed class AdChestForm : UGuiForm
{
    private AdChestFormParam m_AdChestFormParam;
    private Window m_Window = null!;
    private Text m_TxtDesc = null!;
    private UINode m_ObjReward = null!;
    private bool m_WatchAdSuccess;

    protected override UINode Build() => PopUp(m_Window = Ui.Window(" ", 560, 480, Ui.Column(
        Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc).Sized(0, 100),
        Ui.Grid(112, 112).As(out m_ObjReward).Growing(),
        Ui.Button(Texts.Get("UI/Backpack/Watch"), Theme.Buy, OnBtnAd).Named("BtnAd").Sized(0, 72)), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        (m_AdChestFormParam, m_WatchAdSuccess) = ((AdChestFormParam)userData!, false);
        if (m_AdChestFormParam.TreasureChestEntity is not { } chest)
        {
            m_Window.Title = Texts.Get("UI/Ads/WatchAds");
            m_TxtDesc.Value = Texts.Get("UI/Ads/WeatherWatchAds");
            return;
        }
        m_Window.Title = chest.ItemDef.Name;
        m_TxtDesc.Value = chest.ItemDef.Desc;
        foreach (var reward in chest.ItemDef.TreasureChestInfo?.RewardInfos ?? [])
        {
            WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
            {
                ConfigId = reward.ConfigId, EntityNum = reward.Num, ItemTransfDeltaSize = new Vector2(106), IsShowQualityBg = true, IsClickable = true,
                Parent = m_ObjReward.Add(Ui.Box(112, 112))
            });
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_ObjReward.DestroyChildren();
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            m_AdChestFormParam.CloseFormAction?.Invoke(m_WatchAdSuccess);
        }
    }

    private void OnBtnAd()
    {
        if (m_AdChestFormParam.TreasureChestEntity is not { } chest)
        {
            return;
        }
        GameEntry.AdMgr.ShowRewardedVideo("BoxAds", isWatched =>
        {
            ThinkingAnalyticsMgr.PlayAds("BoxAds", chest.ItemDef.ID, isWatched);
            m_WatchAdSuccess = isWatched;
            if (isWatched && chest.Available)
            {
                chest.NotifyServerOpenChest(chest.ItemDef.TreasureChestInfo!.RewardInfos.Select(static reward => reward.Index));
                Close();
            }
        });
    }
}
