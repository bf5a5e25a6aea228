using GameExpand;

namespace Vantry.Game;

/// <summary>The gifts that the player has received, the latest first. A tap opens the gifts for that friend.</summary>
public sealed class FriendGiftLogForm : UGuiForm
{
    private const float c_Sheet = 846;

    private readonly List<FRIEND_GIFT_LOG_INFO> curLogList = [];
    private ListView giftLog = null!;
    private UINode emptyObj = null!;

    protected override UINode Build()
    {
        var place = new Place(Texts.Say("收礼记录"), SocialPlaces.Jetty.Over(0, c_Sheet - 70), c_Sheet) { Least = 380, Close = Close };
        place.Stage.With(new ElfView("1009", ElfBody.Cute, 236).Stand(262, 440), new ElfView("1005", ElfBody.Gather, 250).Stand(490, 450));
        giftLog = new ListView(static () => new FriendGiftLogHolder(), (row, i) => ((FriendGiftLogHolder)row).UpdataData(curLogList[i]))
        {
            Cell = new Vector2(0, FriendGiftLogHolder.c_Height), Inner = new Padding(8, 6)
        };
        place.Lay(Ui.Column(giftLog.Growing(), Ui.Nothing(new ElfView("1010", ElfBody.Idle, 230), Texts.Say("还没收到过礼物。")).As(out emptyObj)));
        return place;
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
        curLogList.AddRange(entries.Where(static entry => entry.GiftData.All(gift => FriendGiftLogHolder.ThingOf(entry, gift) != null))
            .OrderByDescending(static entry => entry.Time));
        giftLog.SetCount(curLogList.Count, keepsPlace: true);
        giftLog.ActiveSelf = curLogList.Count > 0;
        emptyObj.ActiveSelf = curLogList.Count == 0;
    }
}

/// <summary>An entry of the list: the friend, the gifts and the time.</summary>
internal sealed class FriendGiftLogHolder : Button
{
    public const float c_Height = 126;

    private readonly PlayerHead m_Head = new(94) { IsTarget = false };
    private readonly Text m_TxtName = Ui.Text("", Role.Body);
    private readonly Text m_TxtPower = Ui.Text("", Role.Soft);
    private readonly Badge m_Mark = WhenSeen.Mark(0);
    private readonly VipBadge m_ImgVip = new();
    private readonly TitleSlot m_EpithetParent = new();
    private readonly MarqueeTextLoop m_GiftDecs = new("", Ui.StyleOf(Role.Soft));
    private FRIEND_GIFT_LOG_INFO m_Entry = new();

    public FriendGiftLogHolder() : base(nameof(FriendGiftLogHolder))
    {
        Clicked += Return;
        var words = Ui.Column(Ui.Row(m_TxtName, m_ImgVip, m_Mark).Sized(0, 36), m_GiftDecs.Sized(0, 32),
            Ui.Row(m_EpithetParent, Ui.Picture("Item/Currency/6", 28), m_TxtPower).Sized(0, 30));
        words.Gap = 2;
        Add(Ui.CardRow(c_Height, m_Head, words.Growing(), new RoundButton("Friends/Gift/1", Texts.Say("送礼"), Theme.Buy, 70).OnClicked(Return).Named("ReturnGift")).Over());
    }

    /// <summary>The name of a gift; null if the tables don't have it.</summary>
    public static string? ThingOf(FRIEND_GIFT_LOG_INFO entry, FRIEND_GIFT_LOG_INFO_DATA gift)
    {
        var tables = GameEntry.ConfigTable.Tables;
        int thing = entry.GiftType == GiftRules.Bought ? tables.DTFriendsGift.GetOrDefault(gift.Id)?.ItemID ?? 0 : gift.Id;
        return tables.DTItemDef.GetOrDefault(thing)?.Name;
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
        string gifts = string.Join(Texts.Say("、"), entry.GiftData.Select(gift => Texts.Say("赠送了{0}x{1}", ThingOf(entry, gift) ?? "", gift.Quantity)));
        m_GiftDecs.SetText($"{WhenSeen.TellGift(entry.Time)} {gifts}");
    }

    private void Return() => FriendManager.Instance.OpenGifts(m_Entry.Info.UserId);
}
