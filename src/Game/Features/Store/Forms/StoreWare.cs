/*
 * Draws one place of a stall and handles taps on it. OnInit takes over the shelf's data and
 * decides between goods, which show a price, an advert or a sold-out label, and a place without
 * goods, which ShowPlace draws as openable or locked. A tap goes to OnBuyItem, which branches on
 * the same status and leads to a dialog, an advert or a tip. Purchases and openings are only
 * requested from StoreManager here; the new state comes back through another OnInit.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>A place on a stall's shelf: goods for coins or an advert, or a place that opens later.</summary>
public sealed class StoreWare : Ware
{
    /// <summary>
    /// Stands in for the future goods of a place when the table doesn't know them.
    /// </summary>
    private const string c_GiftPicture = "Item/230104";
    private const float c_HandX = 78;

    private readonly Image m_TrainOrderNeed;
    private readonly Image m_OrderNeed;
    private readonly PointingHand m_Hand;
    /// <summary>
    /// Field, Goods, Left and the prices are all read through this shelf, so they mean something
    /// only after OnInit has set it.
    /// </summary>
    private SHOP_FIELD m_shop = new();

    public StoreWare()
        : base(nameof(StoreWare))
    {
        // A tap anywhere on the ware does the same as its buy button.
        Clicked += OnBuyItem;
        m_BtnBuy.LeadingAway();
        m_TrainOrderNeed = Add(Ui.Picture("MainUI/Function/Train", 44).AtAnchor(0, 1, 12, -4));
        m_OrderNeed = Add(Ui.Picture("MainUI/Function/Restaurant", 44).AtAnchor(1, 1, -12, -4));
        // The hand points from the right, where it hides nothing.
        m_Hand = Add(new PointingHand { LocalEulerAngles = new Vector3(0, 0, -90), LocalScale = new Vector3(0.8f) }.AtAnchor(0.5f, 1));
        m_Hand.Pivot = new Vector2(0.5f);
        m_Hand.AnchoredPosition = new Vector2(c_HandX, -c_ThingSize / 2);
    }

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static UserDataManager Player => UserDataManager.Instance;

    private DRStoreField Field => Tables.DTStoreField[m_shop.FieldId];
    /// <summary>
    /// Null for a place that has no goods yet. OnInit and FullPrice use this to tell an unopened
    /// place from goods.
    /// </summary>
    private DRStoreGoods? Goods => Tables.DTStoreGoods.GetOrDefault(m_shop.GoodsId);
    private int Left => ShopRules.PurchasesLeft(Goods?.BuyLimit ?? 0, m_shop.BuyCount);
    /// <summary>
    /// A shelf without a currency, that is with a value below 1, is paid for by watching an advert.
    /// </summary>
    private bool IsForAdvert => m_shop.CostCurrency < 1;

    // The price of the next purchase, or of opening the place.
    private int UnitPrice =>
        Field.StoreType != TukStoreType.MockSpecial
            ? FullPrice
            : StallRules.Discounted(FullPrice, Player.GetEffectiveRightsValue((RightsType.MockStoreDiscount, 0)));
    /// <summary>
    /// Opening a place costs what its table row says, while goods cost what the shelf's data says,
    /// whatever the goods' row holds.
    /// </summary>
    private int FullPrice => Goods == null ? Field.ConsumeNum : m_shop.Price;

    /// <param name="sought">The item that the player is looking for. The hand points at it if it can be bought.</param>
    public void OnInit(SHOP_FIELD shop, int sought = 0)
    {
        // Set before anything else, because the properties used below read it.
        m_shop = shop;
        var goods = Goods;
        bool isStreetStall = Field.StoreType == TukStoreType.MockSpecial;
        m_Hand.ActiveSelf = sought > 0 && goods?.ItemID == sought && shop.Status == StallRules.OnSale && Left > 0;
        // The same ware is bound again with other data, so quota and demand signs of the former
        // goods are cleared before the early return for places without goods.
        m_QuotaText.Value = "";
        m_TrainOrderNeed.ActiveSelf = false;
        m_OrderNeed.ActiveSelf = false;
        if (goods == null)
        {
            ShowPlace();
            return;
        }

        var reward = ThingOf(goods);
        Show(reward, GameResourceMgr.GetResourceName(reward.configId));
        // Sold out comes before the advert, so a used-up advert offer doesn't look free.
        if (Left == 0)
        {
            ShowLabel(Texts.Get("Common/SoldOut"), Theme.Off);
        }
        else if (IsForAdvert)
        {
            ShowLabel(Texts.Get("Common/Free"), Theme.Go, Sprites.Get(AdMgr.Sign));
        }
        else
        {
            ShowPrice(goods.CostCurrency, UnitPrice);
        }

        if (isStreetStall)
        {
            // Counts what the player owns together with what is still in bubbles: 3 owned and 2 in
            // bubbles show as 5. This takes the place of the purchase quota that other stalls
            // show.
            m_QuotaText.Value = Texts.Get(
                "Common/HaveCount",
                GameResourceMgr.GetResourceNum(goods.ItemID) + BubbleMgr.Instance.CountOf(goods.ItemID)
            );
            (m_TrainOrderNeed.ActiveSelf, m_OrderNeed.ActiveSelf) = BuildingMgr.Instance.GetDemand(goods.ItemID);
        }
        else
        {
            ShowQuota(Left, goods.BuyLimit);
        }
    }

    // A place that isn't open yet shows its future goods, if they are known.
    private void ShowPlace()
    {
        Show(
            Tables.DTStoreGoods.GetOrDefault(Field.StoreItem) is { } later
                ? UIExtension.ItemPicture(ThingOf(later).configId, c_ThingSize)
                : Ui.Picture(c_GiftPicture, c_ThingSize),
            Texts.Get("UI/StoreNewUnlock"),
            isPale: true
        );
        // Any status but Locked means that the player can open the place now, so the price for it
        // is shown instead of a condition.
        if (m_shop.Status != StallRules.Locked)
        {
            ShowPrice(Field.UnlockConsume, UnitPrice);
            return;
        }

        var condition = Field.UnlockCondition;
        // Picks the text for the condition's kind, into which its value C is inserted. A kind
        // without a text of its own leaves the key empty and gets the general message below.
        string tip = condition.Condition switch
        {
            Condition.Power => "StoreForm/Unlock/Enegry",
            Condition.Level => "StoreForm/Unlock/Level",
            Condition.FriendLevel => "UI/Friends/FriendStoreUnlock",
            Condition.TravelLevel => "UI/Travel/TravelLevel/Unlock",
            Condition.KitchenLevel => "UI/Kitchen/KitchenLevel",
            _ => "",
        };
        Lock(tip == "" ? Texts.Get("Common/NotOpenYet") : Texts.Get(tip, condition.C));
    }

    // Of a group of rewards, the first is shown.
    private static CommonRewardInfo ThingOf(DRStoreGoods goods) =>
        Tables.GetConfigIdType(goods.ItemID) == ConfigIdType.RewardGroupId
            ? RewardInfoManager.GetRewardInfoByRewardGroupId(goods.ItemID)[0]
            : new CommonRewardInfo(goods.ItemID, goods.BuyNum);

    protected override void OnBuyItem()
    {
        // The order of the cases matters: sold out is ruled out first, then adverts, and only what
        // remains is bought with currency.
        switch (m_shop.Status)
        {
            case StallRules.OnSale when Left == 0:
                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.SoldOut);
                break;
            case StallRules.OnSale when IsForAdvert:
                WatchAdvert();
                break;
            case StallRules.OnSale:
                AskHowMany(Goods!);
                break;
            case StallRules.Openable:
                // Place, price and currency are noted now, because OnInit can give this ware
                // another shelf while the dialog is open. The confirmation must still open the
                // place that was tapped.
                int field = m_shop.FieldId;
                int price = UnitPrice;
                int currency = Field.UnlockConsume;
                GameEntry.UI.OpenDialog(
                    new DialogParams
                    {
                        ContentMode = DialogContent.Price,
                        Title = Texts.Get("Common/Tips"),
                        Amount = $"{price}",
                        Message = Texts.Get("StoreForm/UnlockColumns"),
                        ItemEntityID = currency,
                        OnClickConfirm = _ =>
                        {
                            if (Prices.EnsureCanPay(currency, price))
                            {
                                StoreManager.Instance.C_USER_SHOP_UNLOCK(field);
                            }
                        },
                    }
                );
                break;
            // Locked places end here, as does any status without a case above.
            default:
                TipsForm.ShowMessage(Texts.Get("Tips/NotMeetingRequirements"));
                break;
        }
    }

    private void AskHowMany(DRStoreGoods goods)
    {
        // Kept for the callback, as the ware may show another shelf by the time the player
        // confirms.
        var shelf = m_shop;
        int price = UnitPrice;
        int currency = goods.CostCurrency;
        // The form gets the highest count that the balance, the purchases left and the rising
        // price allow, worked out when it opens.
        GameEntry.UI.OpenUIForm(
            UIFormId.ItemInterfaceForm,
            new ItemInterfaceFormParam(
                goods.ItemID,
                ItemInterfaceFormParam.Buys,
                CurrencyConfigId: currency,
                ExchangeBuyUnitPrice: price,
                MaxExchangeBuyNum: StallRules.AffordableCount(
                    Player.GetCurrencyOrProps(currency),
                    Left,
                    price,
                    goods.CostIncrease,
                    goods.CostLimit
                ),
                Pieces: goods.BuyNum,
                CostIncrease: goods.CostIncrease,
                IsCostIncrease: goods.CostIncrease > 0,
                CostLimit: goods.CostLimit,
                OnExchangeBuy: count =>
                {
                    // Checked again on confirmation, since the balance can have changed while the
                    // form was open.
                    if (!Prices.EnsureCanPay(currency, price))
                    {
                        return;
                    }

                    // The space needed is purchases times pieces: 3 purchases of 5 pieces need
                    // room for 15. A BuyNum of 0 counts as one piece, so the check still asks for
                    // some space.
                    if (count < 1)
                    {
                        TipsForm.ShowMessage(Texts.Get("Tips/BuyCountZero"));
                    }
                    else if (MapMgr.Instance.HasSpaceOnMap(goods.ItemID, count * Math.Max(1, goods.BuyNum), isShowErrorCode: true))
                    {
                        StoreManager.Instance.C_USER_SHOP_BUY(shelf, count);
                    }
                }
            )
        );
    }

    private void WatchAdvert()
    {
        const string tag = "StoreAds";
        var shelf = m_shop;
        var goods = Goods!;
        // Checked before the video, so the player doesn't watch an advert for goods that have no
        // room.
        if (MapMgr.Instance.HasSpaceOnMap(goods.ItemID, 1, isShowErrorCode: true))
        {
            GameEntry.AdMgr.ShowRewardedVideo(
                tag,
                isWatched =>
                {
                    // Adverts that were broken off are reported too, but only a watched one leads
                    // to the purchase.
                    ThinkingAnalyticsMgr.PlayAds(tag, goods.ID, isWatched);
                    if (isWatched)
                    {
                        StoreManager.Instance.C_USER_SHOP_BUY(shelf, 1);
                    }
                }
            );
        }
    }
}
