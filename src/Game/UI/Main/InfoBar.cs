/*
 * Shows one selected item in a bar that slides up from the bottom, with buttons to lock or sell
 * it. Show is the way in: a new item restarts the scope that holds its picture and event
 * subscriptions, and null slides the bar out. While an item is shown, item and currency events
 * lead to Refresh, which rewrites texts and buttons from the item's info and config row. A sale
 * ends in Show(null), so the bar lets go of the sold item.
 */
namespace Vantry.Game;

/// <summary>What is selected on the board: its picture, name and story, how it gives, and what can be done with it.</summary>
public sealed class InfoBar : Surface
{
    private const float c_Height = 200;
    /// <summary>
    /// Player level from which selling is open without a full purse.
    /// </summary>
    private const int c_SellLevel = 5;
    private readonly UINode m_Picture;
    private readonly Text m_EntityName, m_EntityLevel, m_EntityInfoDesc, m_Tags;
    private readonly Badge m_Quality;
    private readonly FaceButton m_Lock, m_Sold;
    private readonly Scope m_WhileShown = new("InfoBar");
    private ItemCtrl? m_Item;
    /// <summary>
    /// The latest slide; Show ends it before starting another, so that two don't move the bar at
    /// once.
    /// </summary>
    private Owned? m_Motion;

    public InfoBar() : base("Panel", Surfaces.Panel, 36)
    {
        IsTarget = true;
        (AnchorMin, AnchorMax, Pivot, SizeDelta) = (Vector2.Zero, new Vector2(1, 0), new Vector2(0.5f, 0), new Vector2(-16, c_Height + 40));
        m_Picture = Add(new UINode("UIEntityAnchoring").Sized(136, 133).At(0, 1, 30, -32));
        Add(Ui.Row(
            Ui.Text("", Role.Heading).As(out m_EntityName), Ui.Text("", Role.Note).As(out m_EntityLevel), new Badge("", Theme.Quality[0]).Sized(44, 30).As(out m_Quality))
            .Over(186, 172, 24, 28));
        Add(Ui.Paragraph("", Role.Note).As(out m_EntityInfoDesc).Over(186, 98, 24, 74));
        Add(Ui.Text("", Role.Tiny).As(out m_Tags).Over(186, 52, 330, 146));
        Add(Ui.Row(
            Ui.Button("", Theme.Calm, OnLock).As(out m_Lock, "BtnLock").Sized(126, 50), Ui.Button("", Theme.Buy, OnSold, "Item/Currency/1").As(out m_Sold, "BtnSell").Sized(150, 50))
            .Sized(290, 50).At(1, 0, -24, 50)).Main = Align.End;
        Place(0);
        ActiveSelf = false;
    }

    public void Show(ItemCtrl? item)
    {
        // The same item again only needs fresh values; its picture, subscriptions and slide are
        // left alone.
        if (item == m_Item && item != null)
        {
            Refresh();
            return;
        }
        m_Item = item;
        // Restarted before anything is opened for the new item, so that the scope holds only what
        // belongs to the current selection.
        m_WhileShown.Restart();
        m_Motion?.End();
        if (item == null)
        {
            // The bar is switched off only when the slide is over, or it would vanish at once
            // instead of moving out.
            m_Motion = Scope.Tween(Shown, 0, 0.3f, Place).SetEase(Eases.InCubic).OnComplete(() => ActiveSelf = false);
            return;
        }
        ActiveSelf = true;
        m_WhileShown.Subscribe<ItemUpdateEventArgs>(_ => Refresh());
        m_WhileShown.Subscribe<CurrencyUpdateEventArgs>(_ => Refresh());
        ShowPicture(item);
        Refresh();
        m_Motion = Scope.Tween(Shown, 1, 0.3f, Place).SetEase(Eases.OutCubic);
    }

    // Nothing more goes in: a sale brings nothing.
    private static bool IsPurseFull => UserDataManager.Instance.CurrencyOrPropsCeiling((int)CurrencyType.Gold);

    private float Shown => 1 + AnchoredPosition.Y / (c_Height + 60);

    /// <summary>
    /// At 0 the bar's lower edge lies 260 below its parent's, which hides all 240 of its height; at
    /// 1 it lies 34 below, which leaves 206 in view.
    /// </summary>
    private void Place(float shown) => AnchoredPosition = new Vector2(0, (shown - 1) * (c_Height + 60) - 34 * shown);

    // A pot shows what stands in it.
    private void ShowPicture(ItemCtrl item)
    {
        // Only a pot with content takes this way, where a tap on the picture opens the pot's form;
        // an empty pot falls through to the ordinary picture.
        if (item.Entity?.Get<GlassPot>() is { ContentItemDef: { } content } pot)
        {
            m_WhileShown.OpenUIEntity(item.Info.DefId, new UIEntityItemGlassPotParam
            {
                configID = item.Info.DefId, parent = m_Picture, ContentConfigId = content.ID, OnClickEntityFunc = _ => GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, pot)
            });
            return;
        }
        m_WhileShown.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams { ConfigId = item.Info.DefId, Parent = m_Picture, IsShowQualityBg = true });
    }

    private void Refresh()
    {
        // Needs an item. Show sets it before calling, the event subscriptions live in the scope
        // that is restarted when the item goes, and OnLock checks first.
        var (info, row) = (m_Item!.Info, m_Item.Info.ItemDef);
        m_EntityName.Value = row.Name;
        m_EntityLevel.Value = row.Level > 0 ? Texts.Get("Common/Level1", row.Level) : "";
        m_Quality.Label.Value = row.Quality.ToString();
        // The quality is used as an index, so each quality in the config needs a colour in
        // Theme.Quality.
        m_Quality.Color = Theme.Quality[(int)row.Quality];
        m_EntityInfoDesc.Value = row.Desc;
        m_Tags.Value = TagsOf(info, row);
        m_Lock.ActiveSelf = !row.CantLock;
        m_Lock.Label = Texts.Say(info.IsLock ? "解锁" : "锁定");
        // Beginners keep what they have, unless their purse is full anyway.
        bool maySell = IsPurseFull || UserDataManager.Instance.GetLevel() >= c_SellLevel;
        // At level 3 with room in the purse the button is hidden; at level 3 with a full purse it
        // offers to throw the item away, without price or coin; at level 5 with room it shows
        // SellValue. A locked item or a glass pot has no button in any of these cases.
        m_Sold.ActiveSelf = maySell && row.CouldSell && !info.IsLock && row.CustomFunction != Categories.GlassPot;
        m_Sold.Label = IsPurseFull ? Texts.Say("扔掉") : row.SellValue.ToString(CultureInfo.InvariantCulture);
        m_Sold.Icon = IsPurseFull ? null : Sprites.Get("Item/Currency/1");
    }

    // How it gives: how often, and how many times in its life.
    private static string TagsOf(ItemInfo info, DRItemDef row)
    {
        // A tag is added only where the row sets its value: TapMaxCount 10 with 4 clicks left ends
        // in "4/10". An item that matches nothing gives an empty text.
        List<string> tags = [];
        if (row.ClickableGeneration && row.TapMaxCount > 0)
        {
            tags.Add(Texts.Get("InfoBarPanel/Tag/TapMaxCount") + $" {info.RemainingClickNum}/{row.TapMaxCount}");
        }
        if (row.ClickableGeneration && row.TapRechargeCD > 0)
        {
            // The condition tests TapRechargeCD, but the time shown comes from TapRechargeCDTime;
            // the nearby tag below is split the same way.
            tags.Add(Texts.Get("InfoBarPanel/Tag/TapRechargeCD") + " " + TimeUtility.SecondToHHMMSS(row.TapRechargeCDTime));
        }
        if (row.CanNearbyGeneration && row.NearbyCreateCD > 0)
        {
            tags.Add(Texts.Get("InfoBarPanel/Tag/NearbyCreateCD") + " " + TimeUtility.SecondToHHMMSS(row.NearbyCreateCDTime));
        }
        if (row.CanNearbyGeneration && row.NearbyMaxCount > 0)
        {
            tags.Add(Texts.Get("InfoBarPanel/Tag/NearbyMaxCount") + $" {row.NearbyMaxCount}");
        }
        if (row.Lifetime > 0)
        {
            tags.Add(Texts.Get("InfoBarPanel/Tag/WaitTime") + " " + TimeUtility.SecondToHHMMSS(row.Lifetime));
        }
        if (row.IsElfHouse)
        {
            tags.Add(Texts.Get("InfoBarPanel/Tag/ElfHouseLimit") + " " + Texts.Get("Common/ElfHouse", GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BaseElfHouseLimit));
        }
        return string.Join("  ", tags);
    }

    private void OnLock()
    {
        if (m_Item is { } item)
        {
            ItemMgr.SetLock(item, !item.Info.IsLock);
            // Called directly, so that the lock label and the sell button change with the tap
            // itself.
            Refresh();
        }
    }

    private void OnSold()
    {
        // Asked before any dialog opens, so the player isn't asked to confirm a sale that is
        // refused.
        if (m_Item is not { } item || !ItemMgr.Instance.CanRemoveItem(item, true))
        {
            return;
        }
        if (!item.Info.ItemDef.ConfirmSell)
        {
            Sell(item);
            return;
        }
        // The confirm handler keeps the item the dialog was opened for and doesn't read m_Item
        // again.
        GameEntry.UI.OpenDialogImg(new DialogParams
        {
            Mode = 2, Title = Texts.Get("Common/Tips"), Message = Texts.Get(IsPurseFull ? "UI/InfoBar/DropConfirm" : "UI/InfoBar/SellConfirm", item.Info.ItemDef.Name), ItemEntityID = item.Info.DefId,
            ItemName = item.Info.ItemDef.Name, OnClickConfirm = _ => Sell(item)
        });
    }

    private void Sell(ItemCtrl item)
    {
        ItemMgr.SellItem(item);
        GameEntry.GameEntityMoverManager.DeSelect();
        Show(null);
    }
}
