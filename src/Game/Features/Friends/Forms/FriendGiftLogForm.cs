using GameExpand;

namespace Vantry.Game;

/// <summary>The gifts that the player has received, the latest first. A tap opens the gifts for that friend.</summary>
public sealed class FriendGiftLogForm : UGuiForm
{
    private const float c_SheetHeight = 846;

    private readonly List<FRIEND_GIFT_LOG_INFO> curLogList = [];
    private ListView giftLog = null!;
    private UINode emptyObj = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Friends/GiftsReceived"), SocialPlaces.Jetty.Stretched(0, c_SheetHeight - 70), c_SheetHeight)
        {
            MinHeight = 380,
            Close = Close,
        };
        page.Scene.With(
            new ElfView(Species.Ladlekin, ElfBody.Cute, 236).StandingAt(262, 440),
            new ElfView(Species.Petalpip, ElfBody.Gather, 250).StandingAt(490, 450)
        );
        giftLog = new ListView(static () => new FriendGiftLogHolder(), (row, i) => ((FriendGiftLogHolder)row).UpdataData(curLogList[i]))
        {
            CellSize = new Vector2(0, FriendGiftLogHolder.c_Height),
            ContentPadding = new Padding(8, 6),
        };
        page.SetContent(
            Ui.Column(
                giftLog.Flexible(),
                Ui.EmptyState(new ElfView(Species.Sootsel, ElfBody.Idle, 230), Texts.Get("UI/Friends/NoGifts")).As(out emptyObj)
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        UpdataLogList([]);
        WhileOpen.Subscribe<FriendGiftLogEventArgs>(e => UpdataLogList(e.list));
        FriendManager.Instance.C_FRIEND_GIFT_LOG(static _ => { });
    }

    // Gifts that aren't in this version's tables are left out.
    private void UpdataLogList(IReadOnlyList<FRIEND_GIFT_LOG_INFO> entries)
    {
        curLogList.Clear();
        curLogList.AddRange(
            entries
                .Where(static entry => entry.GiftData.All(gift => FriendGiftLogHolder.ThingOf(entry, gift) != null))
                .OrderByDescending(static entry => entry.Time)
        );
        giftLog.SetCount(curLogList.Count, keepsPlace: true);
        giftLog.ActiveSelf = curLogList.Count > 0;
        emptyObj.ActiveSelf = curLogList.Count == 0;
    }
}

/// <summary>An entry of the list: the friend, the gifts and the time.</summary>
internal sealed class FriendGiftLogHolder : Button
{
    public const float c_Height = 126;

    private readonly PlayerHead m_Head = new(94) { IsPressTarget = false };
    private readonly Text m_TxtName = Ui.Text("", Role.Body);
    private readonly Text m_TxtPower = Ui.Text("", Role.Soft);
    private readonly Badge m_Mark = LastSeen.CreateNeighbourBadge(0);
    private readonly VipBadge m_ImgVip = new();
    private readonly TitleSlot m_EpithetParent = new();
    private readonly MarqueeTextLoop m_GiftDecs = new("", Ui.StyleOf(Role.Soft));
    private FRIEND_GIFT_LOG_INFO m_Entry = new();

    public FriendGiftLogHolder()
        : base(nameof(FriendGiftLogHolder))
    {
        Clicked += ReturnGift;
        var words = Ui.Column(
            Ui.Row(m_TxtName, m_ImgVip, m_Mark).Sized(0, 36),
            m_GiftDecs.Sized(0, 32),
            Ui.Row(m_EpithetParent, Ui.Picture(CurrencyType.Power.Picture, 28), m_TxtPower).Sized(0, 30)
        );
        words.Gap = 2;
        Add(
            Ui.CardRow(
                    c_Height,
                    m_Head,
                    words.Flexible(),
                    new RoundButton("Friends/Gift/1", Texts.Get("UI/Friends/ToGifts"), Theme.Buy, 70)
                        .OnClicked(ReturnGift)
                        .Named("ReturnGift")
                )
                .Stretched()
        );
    }

    /// <summary>The name of a gift; null if the tables don't have it.</summary>
    public static string? ThingOf(FRIEND_GIFT_LOG_INFO entry, FRIEND_GIFT_LOG_INFO_DATA gift)
    {
        var tables = GameEntry.ConfigTable.Tables;
        int itemId = entry.GiftType == GiftRules.Bought ? tables.DTFriendsGift.GetOrDefault(gift.Id)?.ItemID ?? 0 : gift.Id;
        return tables.DTItemDef.GetOrDefault(itemId)?.Name;
    }

    public void UpdataData(FRIEND_GIFT_LOG_INFO entry)
    {
        m_Entry = entry;
        var info = entry.Info;
        m_Head.Show(info.HeadId, info.HeadFrameId, info.Level);
        m_TxtName.Value = Markup.Escape(info.NickName);
        m_TxtPower.Value = $"{info.PowerAll ?? 0}";
        m_Mark.ActiveSelf = FriendRules.IsNeighbour(info.UserId);
        m_ImgVip.Show(info.VipLevel);
        m_EpithetParent.Show(info.EpithetId);
        string gifts = string.Join(
            Texts.Get("Common/ListComma"),
            entry.GiftData.Select(gift => Texts.Get("UI/Friends/GaveThing", ThingOf(entry, gift) ?? "", gift.Quantity))
        );
        m_GiftDecs.SetText($"{LastSeen.DescribeGift(entry.Time)} {gifts}");
    }

    private void ReturnGift() => FriendManager.Instance.OpenGifts(m_Entry.Info.UserId);
}
