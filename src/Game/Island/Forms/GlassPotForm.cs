namespace Vantry.Game;

/// <summary>Offers the copy in a glass pot for diamonds. Cheap copies can also be had for an advert.</summary>
public sealed class GlassPotForm : UGuiForm
{
    private UINode m_Picture = null!;
    private Text m_ItemDesc = null!;
    private Text m_Time = null!;
    private TextButton m_BtnBuy = null!;
    private TextButton m_BtnAds = null!;
    private IGlassPot? m_Pot;

    private static string NameOfJar => GameResourceMgr.GetResourceName(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID);

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    NameOfJar,
                    560,
                    480,
                    Ui.Column(
                        Ui.Box(0, 150).As(out m_Picture),
                        Ui.Text("", Role.Body, 0.5f).As(out m_ItemDesc),
                        Ui.Text("", Role.Note, 0.5f).As(out m_Time),
                        Ui.Row(
                                Ui.Button(Texts.Get("Advert/Watch"), Theme.Calm, () => OnBtnBuy(false), AdMgr.Sign)
                                    .As(out m_BtnAds)
                                    .Flexible(),
                                Ui.Button("", Theme.Buy, () => OnBtnBuy(true)).As(out m_BtnBuy).Flexible()
                            )
                            .Sized(0, 72)
                    ),
                    Close
                )
                .FitHeight(300)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Pot = (IGlassPot)userData!;
        var content = m_Pot.ContentItemDef!;
        WhileOpen.OpenUISubView(
            UISubViewId.CommonEntityUIItem,
            new CommonEntityUIItemParams
            {
                ConfigId = content.ID,
                Parent = m_Picture,
                IsShowQualityBg = true,
            }
        );

        m_ItemDesc.Value = Texts.Get("UI/GlassPotForm/ItemDesc", content.Name);
        m_BtnAds.ActiveSelf = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyAds >= content.CopyCost;
        m_BtnBuy.ShowPrice((int)CurrencyType.Diamond, content.CopyCost);

        // The pot's time is read now, because the pot disappears a moment before this form closes.
        int end = m_Pot.ExpireTime;
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTime(end));
        ShowTime(end);
    }

    private void ShowTime(int end)
    {
        m_Time.Value = Texts.Get("Common/RemainTime1", TimeUtility.FormatNowLeftTime_DayCh(end));
        if (!TimeUtility.JudgeTime(end))
        {
            Close();
        }
    }

    private void OnBtnBuy(bool isBuy)
    {
        if (m_Pot is not { IsClosed: true, ContentItemDef: { } content } pot)
        {
            return;
        }

        if (!isBuy)
        {
            GameEntry.AdMgr.ShowRewardedVideo(
                "GlassAds",
                isWatched =>
                {
                    ThinkingAnalyticsMgr.PlayAds("GlassAds", content.ID, isWatched);
                    if (isWatched)
                    {
                        UnlockCopy(pot, isBought: false);
                    }
                }
            );
        }
        else if (GameResourceMgr.SatisfyResourceNum((int)CurrencyType.Diamond, content.CopyCost, isShowTip: true))
        {
            UnlockCopy(pot, isBought: true);
        }
    }

    private void UnlockCopy(IGlassPot pot, bool isBought)
    {
        // The pot may have disappeared while the advert was running.
        if (pot.IsClosed)
        {
            pot.UnlockCopy(isBought);
            Close();
        }
    }
}
