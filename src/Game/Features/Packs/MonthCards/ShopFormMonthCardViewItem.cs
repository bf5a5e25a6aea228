/*
 * Builds the ticket of one month card and keeps its price and time current. The constructor lays
 * out what comes from the config tables and then calls Refresh for what depends on the player's
 * card. Refresh stores the end time in m_End, and ShowTime formats it again at each tick of the
 * game timer, without asking the manager.
 */
namespace Vantry.Game;

/// <summary>A month card for sale: its rewards at once and every day, its privileges, its duration and its price.</summary>
internal sealed class ShopFormMonthCardViewItem : Surface
{
    private const float c_Width = 702;
    private const float c_Left = 300;
    private const float c_GiftSize = 92;
    private const float c_PrivilegesTop = 180;
    private const float c_PrivilegeHeight = 36;
    private const float c_FooterHeight = 170;

    private readonly DRSubscribePack m_Row;
    private readonly Text m_TxtDetails;
    private readonly Text m_TxtPrice;
    private readonly TextButton m_BtnBuy;
    private int m_End;

    /// <param name="buy">Called with the product.</param>
    /// <param name="hasIcons">Whether privileges have pictures in place of ticks.</param>
    public ShopFormMonthCardViewItem(DRSubscribePack row, Action<int> buy, bool hasIcons)
        : base("Ticket", ShopSurfaces.Ticket, 24)
    {
        m_Row = row;
        ProductId = row.ID;
        var card = row.SubscribeID_Ref!;
        var product = GameEntry.ConfigTable.Tables.DTProduct[row.ID];
        // The height grows with the privileges: five of them give 180 + 5 * 36 + 170 = 530. It is
        // needed before the children are added, since the lower ones are placed from the bottom
        // edge.
        float height = c_PrivilegesTop + card.SubscribeRights_Ref.Count * c_PrivilegeHeight + c_FooterHeight;
        this.Sized(c_Width, height);
        Color = row.SubscribeID == Card.WindowSeat ? Theme.Buy : Theme.Calm;
        this.With(
            PackParts.CreateCardPicture(row.SubscribeID, 340).CenteredAt(131, height / 2),
            Ui.OutlinedText(Texts.Get(product.KeyName), 30, Color.Darken(0.58f)).FromTopLeft(14, 24, 234, 44),
            Ui.OutlinedText(Texts.Get("Common/Day", row.SubscribeTime), 26, Color.Darken(0.58f)).FromTopLeft(14, height - 104, 234, 36),
            Ui.Text("", Role.Label, 0.5f).As(out m_TxtDetails).FromTopLeft(14, height - 64, 234, 32),
            Ui.Text(Texts.Get("Pack/Card/Daily"), Role.Soft).FromTopLeft(c_Left, 26, 200, 30),
            Gifts(card.DailyReward).FromTopLeft(c_Left, 60, 200, c_GiftSize),
            Ui.Text(Texts.Get("Pack/Card/AtOnce"), Role.Soft).FromTopLeft(c_Left + 216, 26, 170, 30),
            Gifts(product.ItemReward).FromTopLeft(c_Left + 216, 60, 170, c_GiftSize)
        );
        var rights = card.SubscribeRights_Ref.OfType<DRRightsTotal>().ToArray();
        for (int i = 0; i < rights.Length; i++)
        {
            // Row i starts at 180 + i * 36, so the third one is at 252.
            Add(
                Ui.Row(hasIcons ? Ui.Picture(rights[i].Icon, 34) : Ui.Tick(26), Ui.Text(rights[i].Name, Role.Note).Flexible())
                    .FromTopLeft(c_Left, c_PrivilegesTop + i * c_PrivilegeHeight, 374, c_PrivilegeHeight)
            );
        }

        this.With(
            Ui.Text("", Role.Soft, 0.5f).As(out m_TxtPrice).FromTopLeft(c_Left - 4, height - 150, 382, 30),
            Ui.Button("", Theme.Buy, () => buy(ProductId)).As(out m_BtnBuy).FromTopLeft(c_Left - 4, height - 112, 382, 76)
        );
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => ShowTime());
        // Must come after the texts and the button were created, since it writes to them.
        Refresh();
    }

    public int ProductId { get; }

    public void Refresh()
    {
        // Without details the ticket keeps what it showed before; right after creation that is an
        // empty price and an empty button.
        if (MonthCardMgr.Instance.GetProductDetails(ProductId) is not { } card)
        {
            return;
        }

        m_End = card.IsValid ? card.EndAt : 0;
        string price = Texts.Get("Common/YuanCount", card.Price);
        // Both are needed: with a FirstPrize of 0, even a first purchase gets the label of later
        // ones.
        bool isFirst = card.IsFirst && m_Row.FirstPrize > 0;
        // Entry 0 is the term for the first purchase and entry 1 the one for later purchases. A
        // missing entry gives an empty label.
        string label = m_Row.Subtitles.ElementAtOrDefault(isFirst ? 0 : 1) is { } term ? Texts.Get(term) : "";
        // If the first purchase is cheaper, the later price is shown too.
        string later = Texts.Get("Common/YuanCount", GameEntry.ConfigTable.Tables.DTProduct[ProductId].Count);
        // The last subtitle is read only for a first purchase, and the list must not be empty
        // then. With two entries it is the same one as entry 1.
        m_TxtPrice.Value = isFirst ? Texts.Get("UI/MonthCard/LaterPrice", label, Texts.Get(m_Row.Subtitles[^1]), later) : label;
        m_BtnBuy.Label = card.IsValid ? $"{Texts.Get("UI/MonthCard/Renew")}  {price}" : price;
        m_BtnBuy.Color = card.IsValid ? Theme.Go : Theme.Buy;
        ShowTime();
    }

    private void ShowTime() =>
        m_TxtDetails.Value = TimeUtility.JudgeTime(m_End)
            ? Texts.Get("Common/RemainTime") + TimeUtility.FormatNowLeftTime_Day_Ultra(m_End)
            : Texts.Get("UI/MonthCard/NoGet");

    /// <summary>
    /// Shows no more than three gifts; further ones are left out without a hint.
    /// </summary>
    private static LinearBox Gifts(List<int> groups)
    {
        var row = Ui.Row();
        row.Gap = 8;
        PackParts.ShowGifts(row, RewardInfoManager.GetRewardInfoByRewardGroupIdList(groups).Take(3), c_GiftSize);
        return row;
    }
}
