/*
 * Shows one land pack at a time with its tile, elf, items, gifts and price, and lets the player
 * page through the packs for sale and buy one. The selection lives in LandparcelGiftManager:
 * OnOpen updates the manager's list and selects a product, the arrows move the selection, and
 * RefreshLandparcelGift redraws the form from the manager's current values. Selecting needs a list
 * that isn't empty, so OnOpen closes the form early when nothing is for sale. OnClose ends the
 * selection.
 */
namespace Vantry.Game;

/// <summary>Sells a piece of land together with an elf and an item.</summary>
public sealed class LandparcelGiftForm : UGuiForm
{
    private const float c_Height = 500;
    /// <summary>
    /// This is 834, and most parts of the scene are placed relative to it: the middle of the tile
    /// picture lies at 834 - 300 = 534. A change of c_Height therefore moves them along.
    /// </summary>
    private const float c_Top = 1334 - c_Height;
    private const float c_CameraTime = 0.5f;
    private const float c_ThingSize = 132;

    private UINode m_UIEffectParent = null!;
    private UINode m_Reweards = null!;
    private UINode m_ElfUIEntityAnchoring = null!;
    private Image m_ImgTile = null!;
    private Text m_TxtTileNum = null!;
    private Text m_TxtOriginalPrice = null!;
    private Text m_TxtElfName = null!;
    private WorthTag m_TxtSubtitles = null!;
    private RoundButton m_BtnLeftArrow = null!;
    private RoundButton m_BtnRightArrow = null!;
    private GridBox m_Gifts = null!;
    private TextButton m_BtnBuy = null!;
    private ScenePage m_Page = null!;

    private static LandparcelGiftManager Land => LandparcelGiftManager.Instance;

    /// <summary>
    /// Texts and containers start empty here, because no product is selected yet.
    /// RefreshLandparcelGift fills them through the fields.
    /// </summary>
    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", PackParts.HighUp with { HorizonHeight = 120 }, c_Height) { Close = Close };
        m_Page.Scene.With(
            new UINode("Effects").As(out m_UIEffectParent).Stretched(),
            new UINode("Rewards").As(out m_Reweards).Stretched(),
            new Image().As(out m_ImgTile).Sized(500).CenteredAt(375, c_Top - 300).Bobbing(8, 2.4f),
            new UINode("Elf", 1, 1).As(out m_ElfUIEntityAnchoring).CenteredAt(368, c_Top - 180),
            Ui.OutlinedText("", 26, Theme.Green.Darken(0.6f)).As(out m_TxtElfName).FromTopLeft(218, c_Top - 122, 300, 36)
        );
        m_Page.Overlay.With(
            PageArrow.Create(-1, OnBtnArrow).As(out m_BtnLeftArrow).CenteredAt(60, c_Top - 290),
            PageArrow.Create(1, OnBtnArrow).As(out m_BtnRightArrow).CenteredAt(690, c_Top - 290),
            new WorthTag().As(out m_TxtSubtitles).FromTopLeft(548, c_Top - 90)
        );
        m_Gifts = Ui.Grid(96, 96);
        m_Gifts.MainAlign = Align.Center;
        m_Page.SetContent(
            Ui.Column(
                Ui.Row(Ui.Picture("MainUI/Function/MainMap", 62), Ui.Text("", Role.Heading).As(out m_TxtTileNum).Flexible()).Sized(0, 62),
                Ui.Paragraph(Texts.Get("Pack/Land/Brave"), Role.Soft),
                m_Gifts,
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtOriginalPrice).Sized(0, 28)
            )
        );
        m_BtnBuy = m_Page.SetButtons(Ui.Button("", Theme.Buy, OnBtnBuy).Named(nameof(m_BtnBuy)));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Must come first, since IsForSale and UnlockGroup below read the list that this call
        // rebuilds.
        Land.IsLockProduct();
        // Applies only to a LandparcelGiftParam with a product. A plain product number, as the
        // manager's popups pass it, goes on to the selection, and so does a product that belongs
        // to no area.
        if (userData is LandparcelGiftParam { m_BuyProduct: { } wanted } && !Land.IsForSale(wanted) && AreaOf(wanted) is { } area)
        {
            // This land isn't for sale, so the power of the elves is enough to open it.
            FogMgr.UnlockFogArea(area);
            Close();
            return;
        }

        // SelectProduct reads the first and last entry of this list, so it mustn't run while the
        // list is empty.
        if (Land.UnlockGroup.Count == 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoLandPack"));
            Close();
            return;
        }

        var param = userData as LandparcelGiftParam;
        // The product comes from the param, else from a plain number; with neither, the manager
        // takes the lowest product id. A product that isn't in the list leaves the manager's index
        // where it was, clamped to the list.
        Land.SelectProduct(param?.m_BuyProduct ?? userData as int?, param?.m_GetBuyCallback);
        m_UIEffectParent.DestroyChildren();
        RefreshLandparcelGift();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // Resets the selected product to 0 and drops the purchase callback, so neither outlives
        // the form.
        Land.Clear();
        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// Null if no area is sold by this product; if several are, the last one counts.
    /// </summary>
    private static FogArea? AreaOf(int product) =>
        FogMgr.Instance.FogAreaDic.Values.LastOrDefault(area => area.DRFogArea.BuyProduct == product);

    private void OnBtnArrow(int direction)
    {
        // The manager uses only the sign of the direction and clamps the index, so a step past
        // either end stays on the same pack.
        Land.SelectNext(direction);
        RefreshLandparcelGift();
    }

    private void RefreshLandparcelGift()
    {
        // With three packs, index 0 shows only the right arrow, 1 shows both and 2 only the left.
        // A single pack shows neither.
        m_BtnLeftArrow.ActiveSelf = Land.CurrentIndex > 0;
        m_BtnRightArrow.ActiveSelf = Land.CurrentIndex < Land.UnlockGroup.Count - 1;
        // Needs a selection made by SelectProduct or SelectNext, and a row for the product in both
        // config tables.
        var row = Land.GroudPack!;
        var product = Land.Product!;
        m_Page.Sign.SetTitle(Texts.Get(product.KeyName));
        m_ImgTile.Sprite = Sprites.Get($"PackageLandparcelBig/ffdk_zsdk_{row.GroundType}");
        m_TxtTileNum.Value = Texts.Get("Pack/Land/Tiles", row.GroundNum);
        m_ElfUIEntityAnchoring.DestroyChildren();
        m_ElfUIEntityAnchoring.Add(PackParts.Elf(row.ElfID, 200).AtAnchor(0.5f, 0));
        m_TxtElfName.Value = GameResourceMgr.GetResourceName(row.ElfID);
        PackParts.ShowGifts(m_Gifts, RewardInfoManager.GetRewardInfoByRewardGroupIdList(product.ItemReward), 96);
        m_TxtOriginalPrice.Value = Texts.Get("Pack/Single", row.OriginalPrice);
        m_TxtSubtitles.Worth = row.Subtitles;
        m_BtnBuy.Label = Texts.Get("Common/YuanCount", Land.CurrentInfo!.Product.Price);
        InitRewardUIEntity(row);
        // The camera moves only if the area has a position for its sign; otherwise it stays where
        // it is.
        if (AreaOf(Land.m_BuyProduct) is { UIFogUnlockSignPos: { } sign })
        {
            GameEntry.CameraManager.SetCameraMove(sign.ToVector2(), c_CameraTime);
        }
    }

    // The longer board has room for two rewards.
    private void InitRewardUIEntity(DRGroundPack row)
    {
        // An image of "1" plays "Appear2" and "Idle2" on the frame; other values play "Appear" and
        // "Idle".
        string board = row.GroundImage == "1" ? "2" : "";
        m_UIEffectParent.DestroyChildren();
        m_UIEffectParent.With(
            PackParts.Play("Trigger/LandparcelAppear", "Appear", "Idle").FromTopLeft(0, c_Top - 580, 750, 540),
            PackParts.Play("Trigger/LandparcelAppearFrame", "Appear" + board, "Idle" + board).FromTopLeft(75, 36, 600, 300)
        );
        // This runs for each pack that is paged to, so the things of the pack before must go
        // first.
        m_Reweards.DestroyChildren();
        foreach (string[] thing in row.GroundItem.Select(static thing => thing.ToArray()))
        {
            // The first part of an entry is an offset "x,y" from the point (375, 256), with y
            // counting upwards: "40,-20" stands at (415, 276). The invariant culture keeps the
            // decimal point independent of the device's language.
            float[] place = [.. thing[0].Split(',').Select(static part => float.Parse(part, CultureInfo.InvariantCulture))];
            m_Reweards.Add(
                Ui.Picture(UIExtension.GetUIEntityAssetName(int.Parse(thing[1], CultureInfo.InvariantCulture)), c_ThingSize * row.Scale)
                    .StandingAt(375 + place[0], 256 - place[1])
            );
        }
    }

    private void OnBtnBuy() =>
        PaymentManager.Instance.C_PACK_CREATE_ORDER(
            Land.m_BuyProduct,
            isBought =>
            {
                // Called after a failed purchase too, and before Close, because closing clears the
                // callback in the manager.
                Land.OnClickUnlock?.Invoke();
                // After a failure the form stays open on the same pack.
                if (isBought)
                {
                    TipsForm.ShowMessage(Texts.Get("Tips/LandUnlock"));
                    Close();
                }
            }
        );
}
