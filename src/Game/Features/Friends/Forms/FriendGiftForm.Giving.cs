using GameExpand;

namespace Vantry.Game;

// The page with gifts that the player owns or can buy.
public sealed partial class FriendGiftForm
{
    private readonly Dictionary<int, int> m_Selected = [];
    private readonly GridBox m_SelectItemContainer = Ui.Grid(FriendGiftSelectItem.c_Width, FriendGiftSelectItem.c_Height);
    private readonly GridBox m_ExchangeItemContainer = Ui.Grid(216, 300);
    private Dictionary<int, int> m_Owned = [];
    private bool m_IsCounted;
    private Text giftCount = null!;
    private UINode giftEmptyObj = null!;
    private UINode m_Closest = null!;
    private UINode m_Gifts = null!;
    private UINode m_Giving = null!;
    private TextButton m_Submit = null!;

    // How much closer the two can still be.
    private int Missing => Tables.DTIntimacyLevel.DataList[^1].IntimacyCount - dInfo.Intimacy;

    private int ClosenessOfSelected =>
        m_Selected.Sum(static each => each.Value * GiftRules.ClosenessOf(Tables.DTItemDef.GetOrDefault(each.Key)));

    private int Remaining => GiftRules.DailyLimit(Tables, dInfo.IntimacyLevel) - dInfo.GiftCount;

    private UINode[] BuildGiving()
    {
        m_SelectItemContainer.Columns = 4;
        m_SelectItemContainer.MainAlign = Align.Center;
        return
        [
            Ui.Text("", Role.Soft, 0.5f).As(out giftCount).Sized(0, 34),
            Ui.Scroll(m_SelectItemContainer).As(out m_Gifts).Flexible(),
            Ui.EmptyState(
                    new ElfView(Species.Shellaby, ElfBody.Idle, 180),
                    Texts.Get("UI/Friends/NothingToGive"),
                    Ui.Button(
                        Texts.Get("Common/Btn/HaveALook"),
                        Theme.Calm,
                        static () => GameEntry.UI.OpenItemAccessForm(Friends.FriendGiftConfigId[0])
                    )
                )
                .As(out giftEmptyObj)
                .Flexible(),
            Ui.EmptyState(new ElfView(Species.Shellaby, ElfBody.Idle, 180), Texts.Get("UI/Friends/Closest")).As(out m_Closest).Flexible(),
            Ui.Row(
                    Ui.Spacer(),
                    Ui.Button(Texts.Get("UI/Friends/Give"), Theme.Go, SubmitOnClick).As(out m_Submit).Sized(420, 90),
                    Ui.Spacer()
                )
                .As(out m_Giving)
                .Sized(0, 96),
        ];
    }

    // The gifts lie on the merge map, so the server counts them wherever the player is.
    private void CountGifts() =>
        ItemMgr.Instance.GetItemCountByServer(
            Friends.FriendGiftConfigId,
            (onLand, bag) =>
            {
                var owned = onLand
                    .Concat(bag)
                    .GroupBy(static each => each.ConfigId)
                    .ToDictionary(static same => same.Key, static same => same.Sum(static each => each.Num));
                // If nothing has changed the list isn't rebuilt, since the player may be pressing one of its items.
                if (!Available || m_IsCounted && owned.Count == m_Owned.Count && !owned.Except(m_Owned).Any())
                {
                    return;
                }

                m_Owned = owned;
                m_IsCounted = true;
                ShowGifts();
            }
        );

    private void ShowGifts()
    {
        foreach (int id in m_Selected.Keys.ToArray())
        {
            m_Selected[id] = Math.Min(m_Selected[id], m_Owned.GetValueOrDefault(id));
        }

        m_SelectItemContainer.DestroyChildren();
        int[] gifts = [.. Friends.FriendGiftConfigId.Where(id => m_Owned.GetValueOrDefault(id) > 0)];
        foreach (int id in gifts)
        {
            m_SelectItemContainer.Add(
                new FriendGiftSelectItem(id, m_Owned[id], m_Selected.GetValueOrDefault(id), count => Select(id, count))
            );
        }

        m_Closest.ActiveSelf = m_Page == c_Give && Missing <= 0;
        bool isShown = m_Page == c_Give && Missing > 0;
        giftCount.ActiveSelf = isShown;
        giftEmptyObj.ActiveSelf = isShown && m_IsCounted && gifts.Length == 0;
        m_Gifts.ActiveSelf = isShown && gifts.Length > 0;
        m_Giving.ActiveSelf = m_Gifts.ActiveSelf;
        giftCount.Value = $"{Texts.Get("UI/Friend/GiveTimes")}  {Remaining}/{GiftRules.DailyLimit(Tables, dInfo.IntimacyLevel)}";
        int closer = ClosenessOfSelected;
        if (closer > 0)
        {
            m_Submit.Color = Theme.Go;
            m_Submit.Label = $"{Texts.Get("UI/Friends/Give")}  +{closer}";
        }
        else
        {
            m_Submit.Color = Theme.Off;
            m_Submit.Label = Texts.Get("UI/Friends/Give");
        }

        m_Submit.Icon = closer > 0 ? Sprites.Get("Particle/heart") : null;
    }

    private void Select(int id, int count)
    {
        bool isMore = count > m_Selected.GetValueOrDefault(id);
        if (isMore && ClosenessOfSelected >= Missing)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Friends/Closest"));
            return;
        }

        if (isMore && m_Selected.Values.Sum() >= Remaining)
        {
            TipsForm.ShowMessage(Texts.Get("Common/LeftToday", Math.Max(0, Remaining)));
            return;
        }

        m_Selected[id] = Math.Clamp(count, 0, m_Owned.GetValueOrDefault(id));
        ShowGifts();
    }

    private void SubmitOnClick()
    {
        FRIEND_GIFT_ITEM[] gifts =
        [
            .. m_Selected
                .Where(static each => each.Value > 0)
                .Select(static each => new FRIEND_GIFT_ITEM { ItemConfigId = each.Key, Quantity = each.Value }),
        ];
        if (gifts.Length == 0)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Friend/NoSelect"));
            return;
        }

        var friend = dInfo;
        Friends.C_FRIEND_GIFT(
            GiftRules.Own,
            0,
            gifts,
            friend.UserId,
            0,
            intimacy =>
            {
                foreach (var gift in gifts)
                {
                    friend.GiftCount += gift.Quantity;
                    m_Owned[gift.ItemConfigId] = m_Owned.GetValueOrDefault(gift.ItemConfigId) - gift.Quantity;
                }

                m_Selected.Clear();
                IntimacyAdd(friend, intimacy);
            }
        );
    }

    private void ShowExchange()
    {
        m_ExchangeItemContainer.DestroyChildren();
        foreach (var row in Tables.DTFriendsGift.DataList.Where(static row => row.ConsumedCurrency != null))
        {
            m_ExchangeItemContainer.Add(new FriendGiftExchangeItem(row, () => OpenExchangeForm(row)));
        }
    }

    private void OpenExchangeForm(DRFriendsGift row)
    {
        if (Missing <= 0)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Friends/Closest"));
            return;
        }

        var price = row.ConsumedCurrency!;
        int payable = price.Num > 0 ? UserDataManager.Instance.GetCurrencyOrProps(price.ID) / price.Num : 0;
        GameEntry.UI.OpenUIForm(
            UIFormId.ItemInterfaceForm,
            new ItemInterfaceFormParam(
                row.ItemID,
                ItemInterfaceFormParam.Buys,
                CurrencyConfigId: price.ID,
                ExchangeBuyUnitPrice: price.Num,
                MaxExchangeBuyNum: Math.Min(payable, (Missing + row.AddIntimacy - 1) / row.AddIntimacy),
                OnExchangeBuy: count => Buy(row, count),
                doNotShowHaveCount: true
            )
        );
    }

    private void Buy(DRFriendsGift row, int count)
    {
        var price = row.ConsumedCurrency!;
        if (Prices.EnsureCanPay(price.ID, Math.Max(1, count) * price.Num) && count > 0)
        {
            var friend = dInfo;
            Friends.C_FRIEND_GIFT(GiftRules.Bought, row.ID, [], friend.UserId, count, intimacy => IntimacyAdd(friend, intimacy));
        }
    }
}
