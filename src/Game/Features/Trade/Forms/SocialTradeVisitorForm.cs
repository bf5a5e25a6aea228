/*
 * Lists the sales made at the player's stall and lets the player claim the share of each one, or
 * all at once. The form keeps no state of its own beyond a copy of the log in SocialTradeMgr:
 * UpdataLogList takes that copy on opening and again at each SocialTradeChangedEventArgs, and the
 * list then binds its rows from it. A claim goes to the manager, which marks the entries as taken
 * and fires that event, so the buttons don't refresh anything themselves.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The players who have sold at the player's stall, and the player's share of each sale.</summary>
public sealed class SocialTradeVisitorForm : UGuiForm
{
    private const float c_SheetHeight = 846;

    /// <summary>
    /// The row binder reads this array by index, so it has to be replaced before the list gets its
    /// new count.
    /// </summary>
    private USER_LIST_PROFILE_INFO[] m_Guests = [];
    private ListView visitorLog = null!;
    private UINode emptyObj = null!;
    private TextButton receiveBtnObj = null!;
    private TextButton noReceiveObj = null!;

    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/SocialTrade/Shares"), SocialPlaces.Jetty.Stretched(0, c_SheetHeight - 70), c_SheetHeight)
        {
            MinHeight = 560,
            Close = Close,
        };
        page.Scene.With(
            new ElfView(Species.Buttonby, ElfBody.Gather, 240).StandingAt(250, 440),
            new ElfView(Species.Finnikin, ElfBody.Cute, 240).StandingAt(500, 446)
        );
        visitorLog = new ListView(
            () => new SocialTradeVisitorHolder(this),
            (row, i) => ((SocialTradeVisitorHolder)row).UpdataData(m_Guests[i])
        )
        {
            CellSize = new Vector2(0, SocialTradeVisitorHolder.c_Height),
            Gap = 10,
            ContentPadding = new Padding(8, 6),
        };
        page.SetContent(
            Ui.Column(
                visitorLog.Flexible(),
                Ui.EmptyState(new ElfView(Species.Sootsel, ElfBody.Idle, 230), Texts.Get("UI/SocialTrade/NobodySold")).As(out emptyObj)
            )
        );
        var buttons = page.SetButtons(Ui.Stack());
        // Shares one stack with noReceiveObj; UpdataLogList shows at most one of the two. The
        // callback is empty because the event fired after a claim already updates the form.
        receiveBtnObj = buttons.Add(
            Ui.Button(
                    Texts.Get("Common/Btn/TakeAll"),
                    Theme.Buy,
                    static () => Trade.C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS(TradeRules.ClaimAll, 0, static () => { })
                )
                .Named("receiveBtnObj")
                .Stretched()
        );
        noReceiveObj = buttons.Add(Ui.Button(Texts.Get("Common/AllTaken"), Theme.Off).Named("noReceiveObj").Stretched());
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Fills the list at once, since the event only reports later changes.
        UpdataLogList();
        Follow<SocialTradeChangedEventArgs>(UpdataLogList);
    }

    private void UpdataLogList()
    {
        // Copies the list, because the manager clears and refills its own one with each new log.
        // The entries themselves are shared, so a status set by a claim is visible here too.
        m_Guests = [.. Trade.LogList];
        int count = m_Guests.Length;
        visitorLog.SetCount(count, keepsPlace: true);
        // A claim changes the status of entries but not their number, so the same count must still
        // lead to newly bound rows.
        visitorLog.Rebind();
        visitorLog.ActiveSelf = count > 0;
        emptyObj.ActiveSelf = count == 0;
        // With statuses 1, 0 and 1 the button to take all is shown; with 1, 1 and 1 the one saying
        // that all is taken. An empty log hides both and leaves only the empty state.
        bool canReceive = Array.Exists(m_Guests, static guest => guest.SocialMerchantServeBonusStatus != 1);
        receiveBtnObj.ActiveSelf = canReceive;
        noReceiveObj.ActiveSelf = !canReceive && count > 0;
    }
}

/// <summary>A visitor, and what he has sold. A tap opens his profile.</summary>
internal sealed class SocialTradeVisitorHolder : Button
{
    public const float c_Height = 126;

    /// <summary>
    /// Not a press target, so that a tap on the head counts as a tap on the row.
    /// </summary>
    private readonly PlayerHead m_Head = new(94) { IsPressTarget = false };
    private readonly Text m_TxtName = Ui.Text("", Role.Body);
    private readonly Text m_SellDecs = Ui.Text("", Role.Soft);
    private readonly Text m_TxtPower = Ui.Text("", Role.Soft);
    private readonly VipBadge m_ImgVip = new();
    private readonly TitleSlot m_EpithetParent = new();
    private readonly Badge m_Mark = LastSeen.CreateNeighbourBadge(0);
    private readonly UINode m_Visit;
    private readonly TextButton m_Receive;
    /// <summary>
    /// The handlers made in the constructor read this field at the time of the tap, so they act on
    /// the guest that UpdataData bound last.
    /// </summary>
    private USER_LIST_PROFILE_INFO m_Guest = new();

    public SocialTradeVisitorHolder(UGuiForm form)
        : base(nameof(SocialTradeVisitorHolder))
    {
        Clicked += () => FriendManager.Instance.ShowCard(m_Guest.UserId);
        // Passes the open stall form along with this one if there is one, otherwise only this
        // form.
        m_Visit = new RoundButton("MainUI/Function/OperateMap", Texts.Get("UI/Friends/Visit"), Theme.Go, 70)
            .OnClicked(() =>
                FriendManager.Instance.VisitFriendMap(
                    m_Guest.UserId,
                    GameEntry.UI.GetUIForm(UIFormId.SocialTradeForm) is { } stall ? [stall, form] : [form]
                )
            )
            .Named("Visit");
        // Claims by the id of the log entry, not of the user, because one player can have several
        // entries in the log.
        m_Receive = Ui.Button(
                "",
                Theme.Buy,
                () => SocialTradeMgr.Instance.C_GET_ACTIVITY_SOCIAL_MERCHANT_BONUS(TradeRules.ClaimOne, m_Guest.Id, static () => { }),
                UIExtension.GetUIEntityAssetName((int)CurrencyType.YuanBao)
            )
            .Costless()
            .Named("Receive")
            .Sized(150, 62);
        var words = Ui.Column(
            Ui.Row(m_TxtName, m_ImgVip, m_Mark).Sized(0, 36),
            m_SellDecs.Sized(0, 32),
            Ui.Row(m_EpithetParent, Ui.Picture(CurrencyType.Power.Picture, 28), m_TxtPower).Sized(0, 30)
        );
        words.Gap = 2;
        Add(Ui.CardRow(c_Height, m_Head, words.Flexible(), m_Visit, m_Receive).Stretched());
    }

    public void UpdataData(USER_LIST_PROFILE_INFO guest)
    {
        m_Guest = guest;
        m_Head.Show(guest.HeadId, guest.HeadFrameId, guest.Level);
        // Escaped so that markup characters in a nickname are shown as text.
        m_TxtName.Value = Markup.Escape(guest.NickName);
        m_TxtPower.Value = $"{guest.PowerAll ?? 0}";
        m_ImgVip.Show(guest.VipLevel);
        m_EpithetParent.Show(guest.EpithetId);
        m_Mark.ActiveSelf = FriendRules.IsNeighbour(guest.UserId);
        // A product missing from the table gives 0, and the sentence below then gets an empty item
        // name.
        int itemId = GameEntry.ConfigTable.Tables.DTSocialProduct.GetOrDefault(guest.SocialMerchantSellProductId)?.ItemID ?? 0;
        m_SellDecs.Value = Texts.Get(
            "UI/SocialTrade/SellItem",
            LastSeen.DescribeGift(guest.OfflineTime),
            itemId == 0 ? "" : GameResourceMgr.GetResourceName(itemId),
            guest.SocialMerchantSellCount
        );
        // A row offers either the claim or, once its share is taken, the visit, never both.
        bool isTaken = guest.SocialMerchantServeBonusStatus == 1;
        m_Visit.ActiveSelf = isTaken;
        m_Receive.ActiveSelf = !isTaken;
        m_Receive.Label = $"+{guest.SocialMerchantServeBonus}";
    }
}
