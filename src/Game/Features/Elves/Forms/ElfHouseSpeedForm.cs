/*
 * Offers the ways to wake the elf that sleeps in a home and sends the chosen one to the server.
 * OnOpen takes the home from userData, shows the buttons that apply and keeps price and time
 * current. A tap goes to ClickBtnByType, which checks diamonds or adverts, and then to
 * NotifyELF_HOUSE_SPEED, whose answer can close the form. While the form is open, the home refers
 * back to it through m_SpeedForm.
 */
namespace Vantry.Game;

/// <summary>Wakes an elf that sleeps in a home before its rest is over.</summary>
public sealed class ElfHouseSpeedForm : UGuiForm
{
    private UINode m_Icon = null!;
    private Text m_TxtWorkCapacity = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtNeedTime = null!;
    private Text m_TxtFreeLimit = null!;
    private TextButton m_BtnFirstFree = null!;
    private TextButton m_BtnPurchase = null!;
    private TextButton m_BtnUseCurrency = null!;
    private TextButton m_BtnAdFree = null!;
    private ElfHouseEntity? m_ElfHouseEntity;
    private ElfInfo? m_ElfInfo;
    /// <summary>
    /// True from a request until it fails, so a second tap can't send another. Success leaves it
    /// set, and OnOpen clears it.
    /// </summary>
    private bool m_Flag_ELF_HOUSE_SPEED;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/WakeUp/Wake"), Scenery.Parlour, 440)
        {
            MinHeight = 300,
            MaxZoom = 1.1f,
            Close = Close,
        };
        page.Scene.Add(new UINode("Elf").As(out m_Icon).Stretched());
        page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtDesc),
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtWorkCapacity),
                Ui.Text("", Role.Note, 0.5f).As(out m_TxtNeedTime),
                Ui.Text("", Role.Note, 0.5f).As(out m_TxtFreeLimit)
            )
        );
        page.SetButtons(
            Ui.Button("", Theme.Buy, () => ClickBtnByType(ElfWaking.ForDiamonds)).As(out m_BtnPurchase),
            Ui.Button(Texts.Get("Common/Free"), Theme.Go, () => ClickBtnByType(ElfWaking.Free)).As(out m_BtnFirstFree).Sized(420, 90),
            Ui.Button(Texts.Get("Common/Free"), Theme.Go, () => ClickBtnByType(ElfWaking.ForAdvert), AdMgr.Sign)
                .As(out m_BtnAdFree)
                .Sized(330, 90),
            Ui.Button("1", Theme.Buy, () => ClickBtnByType(ElfWaking.ForBell), CurrencyType.ElfSleepSpeedUp.Picture)
                .As(out m_BtnUseCurrency)
                .Sized(330, 90)
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Flag_ELF_HOUSE_SPEED = false;
        m_ElfHouseEntity = userData as ElfHouseEntity;
        // Without a home, or with one whose elf isn't found, there is nothing to wake, and the
        // form closes in the next frame.
        m_ElfInfo = m_ElfHouseEntity == null ? null : ElfMgr.Instance.GetElf(m_ElfHouseEntity.Info.ElfHouseWaitWakeUpElfId);
        if (m_ElfInfo == null)
        {
            WhileOpen.Delay(0, Close);
            return;
        }

        m_ElfHouseEntity!.m_SpeedForm = this;
        var row = m_ElfInfo.DRElf;
        var player = UserDataManager.Instance;
        m_Icon.Add(new ElfView(row.Prefab, ElfBody.Sleep, 420).StandingAt(300, 800));
        m_TxtWorkCapacity.Value = Texts.Get(
            "UI/WakeUp/WorkCapacity",
            GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.ElfWakeupExtraWorkCapacity
        );
        m_TxtDesc.Value = Texts.Get("UI/WakeUp/Target", row.Name, row.Level);
        bool isFree = player.ElfHouse_InitCount > 0;
        // A bell is offered only if there is a price to save; at cost 0 the diamond button appears
        // instead, labelled as free.
        bool hasBell = player.GetCurrencyOrProps((int)CurrencyType.ElfSleepSpeedUp) > 0 && m_ElfHouseEntity.GetCost() > 0;
        // Free wakings come first and hide the other ways. Without them, the advert button appears
        // together with either the bell or the diamonds: a bell in stock and a cost of 30 give the
        // bell, no bell gives the diamonds.
        m_BtnFirstFree.ActiveSelf = isFree;
        m_BtnAdFree.ActiveSelf = !isFree;
        m_TxtNeedTime.ActiveSelf = !isFree;
        m_BtnUseCurrency.ActiveSelf = !isFree && hasBell;
        m_BtnPurchase.ActiveSelf = !isFree && !hasBell;
        m_TxtFreeLimit.Value = isFree
            ? Texts.Get("UI/WakeUp/FreeLeft", player.ElfHouse_InitCount, player.ElfHouse_InitCountLimit)
            : Texts.Get("UI/WakeUp/AdvertsLeft", player.ElfHouse_AdvCount, player.ElfHouse_AdvCountLimit);
        ShowTimeUI();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTimeUI());
        GuideManager.Instance.CheckGuide(GuideID.Trigger_ElfHouseNew);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_ElfHouseEntity?.m_SpeedForm = null;
        m_ElfHouseEntity = null;
        m_ElfInfo = null;
        // OnOpen adds a figure each time, so the old one has to go, or two would lie over each
        // other.
        m_Icon.DestroyChildren();
        // This guide is started in OnOpen for this form, so it is cut short if it still runs when
        // the form closes.
        if (GuideManager.Instance is { IsGuideRunning: true, currentGuideId: GuideID.Trigger_ElfHouseNew } guide)
        {
            guide.CutDone(needNext: true, doNotDone: false);
        }
    }

    private void ShowTimeUI()
    {
        // Without a home, cost and time count as 0. A cost below 1 is written as free.
        int cost = m_ElfHouseEntity?.GetCost() ?? 0;
        m_BtnPurchase.ShowPrice(cost < 1 ? Texts.Get("Common/Free") : $"{cost}", (int)CurrencyType.Diamond, cost);
        m_TxtNeedTime.Value = Texts.Get("UI/WakeUp/Time", TimeUtility.SecondToHHMMSS(m_ElfHouseEntity?.GetTime() ?? 0));
    }

    private void ClickBtnByType(int type)
    {
        var player = UserDataManager.Instance;
        if (m_ElfInfo == null || m_ElfHouseEntity == null)
        {
            return;
        }

        // Having exactly the cost is enough. The free way and the bell aren't checked here and go
        // straight to the request.
        if (type == ElfWaking.ForDiamonds && player.GetCurrencyOrProps((int)CurrencyType.Diamond) < m_ElfHouseEntity.GetCost())
        {
            TipsForm.ShowMessage(Texts.Get("Tips/YuBiInsufficient"));
        }
        else if (type != ElfWaking.ForAdvert)
        {
            NotifyELF_HOUSE_SPEED(m_ElfInfo.ElfHouseId, type);
        }
        else if (player.ElfHouse_AdvCount == 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoAdNum"));
        }
        else
        {
            // Copied now, because OnClose sets m_ElfInfo to null and the video may end after that.
            string home = m_ElfInfo.ElfHouseId;
            int elf = m_ElfInfo.DRElf.ID;
            GameEntry.AdMgr.ShowRewardedVideo(
                "ElfHouseSpeedAds",
                isSeen =>
                {
                    ThinkingAnalyticsMgr.PlayAds("ElfHouseSpeedAds", elf, isSeen);
                    if (isSeen)
                    {
                        NotifyELF_HOUSE_SPEED(home, ElfWaking.ForAdvert);
                    }
                }
            );
        }
    }

    // The answer counts even if the form closes before it arrives.
    private void NotifyELF_HOUSE_SPEED(string itemId, int type)
    {
        if (m_Flag_ELF_HOUSE_SPEED)
        {
            return;
        }

        m_Flag_ELF_HOUSE_SPEED = true;
        // Keeps the home of this request. If the form has closed or shows another home when the
        // answer arrives, CloseHome sees the difference and leaves it alone. It is null if an
        // advert ended after the form closed; then there is neither animation nor close.
        var home = m_ElfHouseEntity;
        ElfMgr.Instance.NotifyELF_HOUSE_SPEED(
            itemId,
            type,
            () =>
            {
                if (home is { Available: true })
                {
                    home.AnimComponent.PlayElfWakeUpAnim();
                }

                CloseHome();
            },
            () =>
            {
                // After a refusal of diamonds, a bell or a free waking the form stays open, and
                // the cleared flag allows another try.
                m_Flag_ELF_HOUSE_SPEED = false;
                // The elf may be awake all the same: if no answer came, or if an advert was reported twice and then refused.
                if (!Request.IsRefused || type == ElfWaking.ForAdvert)
                {
                    CloseHome();
                }
            }
        );

        void CloseHome()
        {
            if (home != null && m_ElfHouseEntity == home)
            {
                Close();
            }
        }
    }
}
