/*
 * Draws one product and leads a tap to the right way of paying. OnInit stores the advert key and
 * the callback, and Show redraws the card from Currentpack, also when a refresh event brings a new
 * purchase count. Both the card and its button end in Buy, which chooses between a prompt, an
 * advert, real money, a choice of count and a confirmation. Coins pass through Pay and adverts
 * through WatchAdvert before CallBuyHandle; real money goes to PaymentManager instead.
 */
namespace Vantry.Game;

/// <summary>
/// A product on a card: its picture, its rewards and its price. A tap on the card shows details, the button buys. Shops that take coins
/// override <see cref="CallBuyHandle"/>, or give a callback when they fill the card.
/// </summary>
public class ShopBaseItem : Button
{
    public const float c_Width = 216;
    public const float c_Height = 290;
    private const int c_MaxThings = 3;
    private const float c_ThingSize = 60;
    private const float c_SingleThingSize = 122;

    private readonly Surface m_Card;
    private readonly Surface m_Tag;
    private readonly Image m_Picture;
    private readonly LinearBox m_Things;
    private readonly UINode m_Alone;
    private readonly UINode redDotParent;
    private readonly Text m_Name;
    private readonly Text QuotaText;
    private readonly Text m_RebateText;
    private readonly TextButton m_BtnBuy;
    private Action<int, int>? m_OnBuyPack;
    private string m_adKey = "";
    /// <summary>
    /// The open red dot, or 0 if the card was filled without a node.
    /// </summary>
    private int redDotUIID;

    public ShopBaseItem()
        : base(nameof(ShopBaseItem))
    {
        Preferred = SizeDelta = new Vector2(c_Width, c_Height);
        m_Card = Add(new Surface("Ware", ShopSurfaces.Ware).Stretched());
        m_Picture = Add(new Image().Named("Picture").Sized(144, 80).AtAnchor(0.5f, 1, 0, -20));
        m_Alone = Add(new UINode("Alone", c_SingleThingSize, c_SingleThingSize).AtAnchor(0.5f, 1, 0, -28));
        m_Things = Add(Ui.Row().Named("Things").Sized(c_Width - 16, c_ThingSize).AtAnchor(0.5f, 0, 0, 128));
        m_Things.Gap = 8;
        m_Things.MainAlign = Align.Center;
        m_Name = Add(Ui.Text("", Role.Note, 0.5f).Named("Name").Sized(c_Width - 18, 28).AtAnchor(0.5f, 0, 0, 94));
        // Currentpack is read at the tap, not here, so the button sells what the card shows by
        // then. Nothing has been confirmed yet, hence isSure is false.
        m_BtnBuy = Add(
            Ui.Button("", Theme.Buy, () => Buy(Currentpack, isSure: false))
                .LeadingAway()
                .Named("BtnBuy")
                .Sized(c_Width - 24, 54)
                .AtAnchor(0.5f, 0, 0, 14)
        );
        QuotaText = Add(Ui.Text("", Role.Tiny, 0.5f).Named("QuotaText").Sized(c_Width - 24, 24).AtAnchor(0.5f, 0, 0, 70));
        m_Tag = Add(new Surface("Tag", Surfaces.Tag) { Color = Theme.Stop }.AtAnchor(0, 1, -6, 8));
        m_RebateText = m_Tag.Add(
            new Text
            {
                Style = new TextStyle(19, SKColors.White) { Outline = Theme.Stop.Darken(0.55f), Align = 0.5f },
            }.Stretched(4, 2, 12, 0)
        );
        redDotParent = Add(new UINode("RedDot", 1, 1).AtAnchor(1, 1, -8, -8));
        Clicked += OpenPreviewOrBuy;
        // Only the count changes, so the card is redrawn from a copy, and its advert key, callback
        // and red dot stay. A card that was never filled has no id to match.
        Scope.Subscribe<RefreshShopItemEventArgs>(e =>
        {
            if (Active && e.ProductId == Currentpack?.Id)
            {
                Show(Currentpack with { BuyCount = e.BuyCount });
            }
        });
        // The id is read when the scope ends, so this closes the red dot opened last.
        Scope.OnEnd(() => GameEntry.UISubView.TryCloseUISubView(redDotUIID));
    }

    /// <summary>
    /// Null until OnInit; Buy then does nothing.
    /// </summary>
    public SeverShopData? Currentpack { get; private set; }

    /// <param name="adKey">The key under which adverts for this product are counted.</param>
    /// <param name="node">The parent of the card's red dot, which is named "Shop.{id}" below the node and the path.</param>
    /// <param name="onBuyPack">Buys a product (id, count) that is paid with coins or an advert.</param>
    public void OnInit(string adKey, SeverShopData pack, RedDotNode? node = null, string nodePath = "", Action<int, int>? onBuyPack = null)
    {
        m_adKey = adKey;
        m_OnBuyPack = onBuyPack;
        Show(pack);
        // A card can be filled again, so the previous product's red dot is closed before its id is
        // overwritten. For product 7 the new path is "Shop.7", or "Mall.Shop.7" with the node path
        // "Mall".
        GameEntry.UISubView.TryCloseUISubView(redDotUIID);
        string path = $"Shop.{pack.Id}";
        redDotUIID =
            node == null
                ? 0
                : GameEntry.UISubView.OpenUISubView(
                    UISubViewId.CommonRedDotUI,
                    new CommonRedDotUIParam(redDotParent, nodePath == "" ? path : $"{nodePath}.{path}") { StartNode = node }
                );
    }

    /// <summary>Buys the product with coins, or for an advert that was watched.</summary>
    /// <param name="pack">The product that was tapped. The card may show another one by now.</param>
    protected virtual void CallBuyHandle(SeverShopData pack, int count) => m_OnBuyPack?.Invoke(pack.Id, count);

    private void Show(SeverShopData pack)
    {
        Currentpack = pack;
        var gains = pack.Gains;
        // A single reward is drawn large, but only if no picture takes its place.
        bool isAlone = pack.Image == "" && gains.Count == 1;
        bool isOver = pack.Left < 1;
        bool isLocked = pack.Lock != "";
        m_Name.Value = Texts.Get(pack.Product.KeyName);
        // The best quality among all rewards colours the card, including rewards beyond the three
        // that are drawn. Max would throw on an empty list, so that case uses 0.
        m_Card.Color = Theme.Quality[
            gains.Count == 0 ? 0 : gains.Max(static gain => (int)GameEntry.ConfigTable.Tables.GetItemQuality(gain.configId))
        ];
        m_Card.Variant = pack.IsRecommended && !isOver ? 1 : 0;
        m_Picture.ActiveSelf = pack.Image != "";
        m_Things.ActiveSelf = !isAlone;
        m_Alone.ActiveSelf = isAlone;
        m_Things.AtAnchor(0.5f, 0, 0, pack.Image == "" ? 170 : 128);
        m_Picture.Sprite = pack.Image == "" ? null : Sprites.Get("Shop/" + pack.Image);
        // Show runs again on each refresh, so without this the gifts would pile up.
        m_Things.DestroyChildren();
        m_Alone.DestroyChildren();
        foreach (var gain in gains.Take(isAlone ? 1 : c_MaxThings))
        {
            (isAlone ? m_Alone : m_Things).Add(UIExtension.Gift(gain, isAlone ? c_SingleThingSize : c_ThingSize, showsOne: false));
        }

        m_RebateText.Value =
            pack.Flag != "" ? pack.Flag
            : pack.Subtitles != "" ? Texts.Get("UI/ShopTag/Rebates", pack.Subtitles)
            : "";
        m_Tag.ActiveSelf = m_RebateText.Value != "" && !isOver && !isLocked;
        // The width follows the text set above, so the order matters. A text 80 wide gives 108,
        // one of 20 is raised to 58, and one of 200 is cut to 150.
        m_Tag.SizeDelta = new Vector2(Math.Clamp(m_RebateText.PreferredSize.X + 28, 58, 150), 32);
        QuotaText.Value = isOver || isLocked ? "" : pack.Quota;
        Alpha = isOver || isLocked ? 0.7f : 1;
        ShowPrice(pack);
    }

    private void ShowPrice(SeverShopData pack)
    {
        // This sets both word and colour, so it must come before the block that overwrites them.
        // Sold out takes precedence over locked.
        pack.ShowPrice(m_BtnBuy);
        if (pack.Left < 1 || pack.Lock != "")
        {
            m_BtnBuy.ShowWord(pack.Left < 1 ? Texts.Get("Common/SoldOut") : pack.Lock);
            m_BtnBuy.Color = Theme.Off;
        }
    }

    // Shows all rewards before the player pays.
    private void OpenPreviewOrBuy()
    {
        // Goods that are locked, sold out or sold by count skip the preview, since Buy answers
        // those with a form or prompt of its own. The preview counts as the confirmation, so it
        // passes isSure as true and no second dialog follows.
        if (Currentpack is { CanChooseCount: false, Lock: "", Left: > 0 } pack)
        {
            GameEntry.UI.OpenUIForm(UIFormId.ShopPreviewForm, new ShopPreviewParam(pack, () => Buy(pack, isSure: true)));
        }
        else
        {
            Buy(Currentpack, isSure: false);
        }
    }

    private void Buy(SeverShopData? pack, bool isSure)
    {
        if (pack == null)
        {
            return;
        }

        // Availability comes first, so no advert or order starts for goods that can't be had. The
        // coin branches must follow those for adverts and money, because whatever reaches them is
        // paid with the product's currency.
        if (pack.Lock != "" || pack.Left < 1)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(pack.Left < 1 ? Prompt.SoldOut : Prompt.OpensLater);
        }
        else if (pack.IsForAdvert)
        {
            WatchAdvert(pack);
        }
        else if (pack.IsForMoney)
        {
            PaymentManager.Instance.C_PACK_CREATE_ORDER(pack.Id);
        }
        else if (pack.CanChooseCount)
        {
            AskForCount(pack);
        }
        else if (isSure)
        {
            Pay(pack, 1);
        }
        else
        {
            AskForConfirmation(pack);
        }
    }

    /// <summary>
    /// The outcome is reported either way, but only a watched advert buys, and just one piece. The
    /// tapped pack is captured, as the card may be refilled during the advert.
    /// </summary>
    private void WatchAdvert(SeverShopData pack) =>
        GameEntry.AdMgr.ShowRewardedVideo(
            m_adKey,
            isWatched =>
            {
                ThinkingAnalyticsMgr.PlayAds(m_adKey, pack.Id, isWatched);
                if (isWatched)
                {
                    CallBuyHandle(pack, 1);
                }
            }
        );

    private void AskForCount(SeverShopData pack)
    {
        // With 250 coins and a price of 60 the player can afford 4; if 3 are left, the form offers
        // at most 3. The divisor is at least 1, so a price below 1 can't divide by zero.
        int affordable = UserDataManager.Instance.GetCurrencyOrProps(pack.Product.CurrencyType) / Math.Max(1, (int)pack.Price);
        GameEntry.UI.OpenUIForm(
            UIFormId.ItemInterfaceForm,
            new ItemInterfaceFormParam(
                pack.Gains[0].configId,
                ItemInterfaceFormParam.Buys,
                CurrencyConfigId: pack.Product.CurrencyType,
                ExchangeBuyUnitPrice: (int)pack.Price,
                MaxExchangeBuyNum: Math.Min(affordable, pack.Left),
                OnExchangeBuy: count => Pay(pack, count)
            )
        );
    }

    private void AskForConfirmation(SeverShopData pack) =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                ContentMode = DialogContent.Price,
                Title = Texts.Get(pack.Product.KeyName),
                Message = Texts.Get("Common/BuyThisCommodity"),
                Amount = $"{pack.Price}",
                ItemEntityID = pack.Product.CurrencyType,
                OnClickConfirm = _ => Pay(pack, 1),
            }
        );

    /// <summary>
    /// Every coin purchase ends here, with 1 from a confirmation or the number chosen in the count
    /// form. If the check of the currency fails, nothing is bought, and a count below 1 only shows
    /// a message.
    /// </summary>
    private void Pay(SeverShopData pack, int count)
    {
        if (!Prices.EnsureCanPay(pack.Product.CurrencyType, pack.Price))
        {
            return;
        }

        if (count < 1)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/BuyCountZero"));
        }
        else
        {
            CallBuyHandle(pack, count);
        }
    }
}
