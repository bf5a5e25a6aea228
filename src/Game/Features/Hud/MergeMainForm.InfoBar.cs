namespace Vantry.Game;

// The buttons for the selected item or elf.
public sealed partial class MergeMainForm
{
    private const int c_SellLevel = 5;

    private TextButton m_InfoBarPanel_LockFeaturesBtn_Obj = null!;
    private TextButton m_InfoBarPanel_BackpackBtn_Obj = null!;
    private TextButton m_InfoBarPanel_MagnetBtn_Obj = null!;
    private TextButton m_InfoBarPanel_DeleteFeaturesBtn_Obj = null!;
    private TextButton m_InfoBarPanel_SoldFeaturesBtn_Obj = null!;
    private TextButton m_InfoBarPanel_MergeBtn_Obj = null!;
    private int m_InfoBarPanel_ElfMergeCount;

    private MergeItemEntity? m_MergeItemEntity => m_ItemEntity as MergeItemEntity;

    protected override void UpdateInfoBarPanel(Entity? entity)
    {
        base.UpdateInfoBarPanel(entity);
        m_Tags.Show(m_MergeItemEntity?.Info);
        ShowButtons();
    }

    private void ShowButtons()
    {
        if (IsAvailable(m_ElfEntity))
        {
            ShowButtonsFor(m_ElfEntity);
        }
        else if (IsAvailable(m_MergeItemEntity))
        {
            ShowButtonsFor(m_MergeItemEntity.Info);
        }
    }

    // The buttons are aligned to the right, in an order that keeps each one at its place whatever is selected.
    private void BuildInfoBarButtons() =>
        InfoBarButtons.With(
            Ui.Button("", Theme.Go, InfoBar_MergeBtn).Costly().As(out m_InfoBarPanel_MergeBtn_Obj).Sized(190, InfoPanel.RowHeight),
            Ui.Button("", Theme.Buy, InfoBar_SoldFeaturesBtn, CurrencyType.Gold.Picture)
                .As(out m_InfoBarPanel_SoldFeaturesBtn_Obj)
                .Sized(140, InfoPanel.RowHeight),
            // When the purse is full, it takes the place of selling. Whoever sells one thing after the other throws nothing away by that.
            Ui.Button(Texts.Get("UI/InfoBar/Discard"), Theme.Stop, InfoBar_DeleteFeaturesBtn)
                .Costly()
                .As(out m_InfoBarPanel_DeleteFeaturesBtn_Obj)
                .Sized(130, InfoPanel.RowHeight),
            InfoPanel.Square("Common/tj_icon_xn", InfoBar_BackpackBtn).As(out m_InfoBarPanel_BackpackBtn_Obj),
            InfoPanel.Square(CurrencyType.Magnet.Picture, InfoBar_MagnetBtn).As(out m_InfoBarPanel_MagnetBtn_Obj),
            InfoPanel.Square("Common/unlocked", InfoBar_LockFeaturesBtn).As(out m_InfoBarPanel_LockFeaturesBtn_Obj)
        );

    private void ShowButtonsFor(ElfEntity elf)
    {
        for (int i = 0; i < InfoBarButtons.ChildCount; i++)
        {
            InfoBarButtons.Children[i].ActiveSelf = false;
        }

        InfoBarTags.ActiveSelf = false;
        m_InfoBarPanel_ElfMergeCount = ElfListManager.Instance.GetElfMergeCount(elf.ElfInfo);
        m_InfoBarPanel_MergeBtn_Obj.ActiveSelf = m_InfoBarPanel_ElfMergeCount > 0;
        m_InfoBarPanel_MergeBtn_Obj.Label = Texts.Get("UI/ElfList/Btn/Merge", m_InfoBarPanel_ElfMergeCount);
    }

    private void ShowButtonsFor(ItemInfo info)
    {
        var row = info.ItemDef;
        var setting = SettingManager.Instance;
        var player = UserDataManager.Instance;
        var functions = FunctionUnlockMgr.Instance;
        bool isPot = row.CustomFunction == Categories.GlassPot;
        m_InfoBarPanel_LockFeaturesBtn_Obj.ActiveSelf = !row.CantLock;
        m_InfoBarPanel_LockFeaturesBtn_Obj.Color = info.IsLock ? Theme.Stop : Theme.Calm;
        m_InfoBarPanel_LockFeaturesBtn_Obj.Icon = Sprites.Get(info.IsLock ? "Common/qrhd_ts_lock" : "Common/unlocked");
        m_InfoBarPanel_MagnetBtn_Obj.ActiveSelf =
            !setting.Magnet_BtnShowSetting && !row.CantMagnet && functions.IsUnlocked(GameFunctionType.Magnet);
        m_InfoBarPanel_BackpackBtn_Obj.ActiveSelf =
            !setting.Backpack_BtnShowSetting && !row.CantStorage && !info.IsLock && functions.IsUnlocked(GameFunctionType.Backpack);
        // If the purse is full, selling brings no gold, so the item can be thrown away.
        bool mayDrop = !isPot && row.CouldSell && !info.IsLock && player.GetCurrencyOrProps((int)CurrencyType.Gold) >= player.GetMaxGold();
        bool maySell = isPot ? player.GetRightsInfoIsUnLock((RightsType.GlassSellEnble, 0)) : row.CouldSell;
        m_InfoBarPanel_DeleteFeaturesBtn_Obj.ActiveSelf = mayDrop;
        m_InfoBarPanel_SoldFeaturesBtn_Obj.ActiveSelf = !mayDrop && maySell && !info.IsLock && player.GetLevel() >= c_SellLevel;
        m_InfoBarPanel_SoldFeaturesBtn_Obj.Label = $"{Texts.Get("UI/ItemInterface/Sell")} {ToPlainText(row.SellValue)}";
        m_InfoBarPanel_MergeBtn_Obj.ActiveSelf = false;
    }

    private void InfoBar_LockFeaturesBtn()
    {
        if (!IsAvailable(m_MergeItemEntity))
        {
            return;
        }

        var item = m_MergeItemEntity;
        if (item.Info.CurInteractElfId != "")
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1203094"));
            return;
        }

        item.SetLock(!item.Info.IsLock);
        UpdateInfoBarPanel(item);
        item.RefreshHighlight();
        string locked = Texts.Get("Tips/PadlockOn");
        string unlocked = Texts.Get("Tips/PadlockOff");
        TipsForm.ShowMessage(item.Info.IsLock ? locked : unlocked, outdated: item.Info.IsLock ? unlocked : locked);
    }

    private void InfoBar_MagnetBtn()
    {
        if (IsAvailable(m_MergeItemEntity))
        {
            m_MergeItemEntity.CheckUsePropInteractiveShowUI();
        }
    }

    private void InfoBar_BackpackBtn()
    {
        if (IsAvailable(m_MergeItemEntity) && ItemMgr.Instance.CanRemoveItem(m_MergeItemEntity.Ctrl, showTip: true))
        {
            ItemMgr.Instance.PutInTravellingBag(m_MergeItemEntity.ItemId, showTips: true);
            HideInfoBarPanel(false);
        }
    }

    private void InfoBar_DeleteFeaturesBtn() => Sell("UI/InfoBar/DropConfirm");

    private void InfoBar_SoldFeaturesBtn() => Sell("UI/InfoBar/SellConfirm");

    // The server treats throwing away as a sale.
    private void Sell(string question)
    {
        if (!IsAvailable(m_MergeItemEntity) || !ItemMgr.Instance.CanRemoveItem(m_MergeItemEntity.Ctrl, showTip: true))
        {
            return;
        }

        var item = m_MergeItemEntity.Ctrl;
        var row = m_MergeItemEntity.ItemDef;
        void SellNow(object? _)
        {
            ItemMgr.SellItem(item);
            HideInfoBarPanel(false);
        }

        if (!row.ConfirmSell)
        {
            SellNow(null);
            return;
        }

        // A building site is named by the house that would stand there, since that is lost, too.
        var lost = (m_MergeItemEntity as ConstructionSiteEntity)?.PostConstructionItemDef ?? row;
        GameEntry.UI.OpenDialogImg(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get(question, lost.Name, ToPlainText(row.SellValue)),
                HasPriceInText = true,
                ItemEntityID = lost.ID,
                ItemName = lost.Name,
                OnClickConfirm = SellNow,
            }
        );
    }

    private void InfoBar_MergeBtn()
    {
        if (IsAvailable(m_ElfEntity))
        {
            var elf = m_ElfEntity.ElfInfo;
            ElfListManager.Instance.AddJudgeNewElfFormShowByConfigIds(elf.DRElf.CombosObj1);
            ElfMgr.Instance.NotifyELF_MERGE(m_InfoBarPanel_ElfMergeCount, elf.DRElf.ID, elf.ElfServerId);
        }
    }
}
