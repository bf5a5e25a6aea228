namespace Vantry.Game;

/// <summary>Offers a reward for watching an advert: a chest, or an item that drifts across the map.</summary>
public sealed class AdChestForm : UGuiForm
{
    private AdChestFormParam m_AdChestFormParam;
    private Window m_Window = null!;
    private Text m_TxtDesc = null!;
    private UINode m_ObjReward = null!;
    private bool m_WatchAdSuccess;
    private Owned? m_Vanished;

    protected override UINode Build()
    {
        var rewards = Ui.Grid(112, 112);
        rewards.MainAlign = Align.Center;
        m_Window = Ui.Window(
                " ",
                560,
                480,
                Ui.Column(
                    Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc),
                    rewards.As(out m_ObjReward),
                    Ui.Button(Texts.Get("UI/Backpack/Watch"), Theme.Buy, OnBtnAd, AdMgr.Sign).Named("BtnAd").Sized(0, 76)
                ),
                Close
            )
            .FitHeight(300);
        return AnimatePanel(m_Window.AddBehind(Ui.Chest(RewardState.Claimable, Theme.Quality[2], 250), 0, 162).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_AdChestFormParam = (AdChestFormParam)userData!;
        m_WatchAdSuccess = false;
        if (m_AdChestFormParam.TreasureChestEntity is { } chest)
        {
            m_Window.Title = chest.ItemDef.Name;
            m_TxtDesc.Value = chest.ItemDef.Desc;
            ShowRewards(
                chest.ItemDef.TreasureChestInfo?.RewardInfos.Select(static reward => new CommonRewardInfo(reward.ConfigId, reward.Num))
                    ?? []
            );
        }
        else if (m_AdChestFormParam.FlotageEntity is { } flotage)
        {
            m_Window.Title = Texts.Get("UI/Ads/WatchAds");
            m_TxtDesc.Value = Texts.Get("UI/Ads/WeatherWatchAds");
            ShowRewards(RewardInfoManager.GetRewardInfoByRewardGroupId(flotage.DRFlotage.ClickOutput));
            // The form closes if the drifting item disappears.
            m_Vanished = flotage.WhileShown.OnEnd(Close);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_ObjReward.DestroyChildren();
        m_Vanished?.End();
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            m_AdChestFormParam.CloseFormAction?.Invoke(m_WatchAdSuccess);
        }
    }

    private void ShowRewards(IEnumerable<CommonRewardInfo> rewards)
    {
        foreach (var reward in rewards)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = reward.configId,
                    EntityNum = reward.Count,
                    ItemTransfDeltaSize = new Vector2(106),
                    IsShowQualityBg = true,
                    IsClickable = true,
                    Parent = m_ObjReward.Add(Ui.Box(112, 112)),
                }
            );
        }
    }

    private void OnBtnAd()
    {
        if (m_AdChestFormParam.TreasureChestEntity is { } chest)
        {
            WatchAdvert(
                "BoxAds",
                chest.ItemDef.ID,
                () =>
                {
                    if (chest.Available)
                    {
                        ItemMgr.Instance.SetChestRewardForm();
                        chest.NotifyServerOpenChest(chest.ItemDef.TreasureChestInfo!.RewardInfos.Select(static reward => reward.Index));
                        Close();
                    }
                }
            );
        }
        else if (m_AdChestFormParam.FlotageEntity is { } flotage)
        {
            string id = flotage.FlotageId;
            WatchAdvert(
                "AdsFlotage",
                flotage.DRFlotage.ID,
                () =>
                {
                    FlotageMgr.Instance.SetChestRewardForm();
                    flotage.Collect(id, ProtoCheckType.Retry);
                }
            );
        }
    }

    private void WatchAdvert(string tag, int configId, Action onWatched) =>
        GameEntry.AdMgr.ShowRewardedVideo(
            tag,
            isWatched =>
            {
                ThinkingAnalyticsMgr.PlayAds(tag, configId, isWatched);
                m_WatchAdSuccess = isWatched;
                if (isWatched)
                {
                    onWatched();
                }
            }
        );
}
