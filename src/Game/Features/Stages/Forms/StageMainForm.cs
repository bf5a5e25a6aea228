namespace Vantry.Game;

/// <summary>The form around a stage: the stars for the fog, the items to make next, and the selected item.</summary>
public sealed class StageMainForm : UGuiForm
{
    private const int c_MaxTasks = 3;
    private const int c_ReadingSeconds = 3;
    private const int c_FirstReadingSeconds = 8;
    private const string c_Pencil = "Item/270301";
    private const float c_HintWidth = 330;
    private const float c_CameraSeconds = 0.5f;

    private readonly UIEntityAnchoring m_InfoBarElf = new();
    private InfoPanel m_InfoBarPanelTrans = null!;
    private Bar m_TaskProgress = null!;
    private Image m_TaskIcon = null!;
    private UINode m_BottomBtnCanvasGroup = null!;
    private LinearBox m_TaskMainTrans = null!;
    private Button m_BtnFog = null!;
    private TextButton m_BtnSell = null!;
    private TextButton m_BtnPack = null!;
    private TextButton m_BtnOpen = null!;
    private TextButton m_IllustratedFeaturesBtn = null!;
    private LinearBox m_ElfTagGroup = null!;
    private Text m_EntityWorkCapacity = null!;
    private Entity? m_Selected;
    private bool m_OpensFirstWish;

    protected override UINode Build()
    {
        m_TaskMainTrans = Ui.Column();
        m_TaskMainTrans.Gap = 8;
        m_TaskMainTrans.CrossAlign = Align.Start;
        m_InfoBarPanelTrans = new InfoPanel(
            m_InfoBarElf,
            [
                Ui.Row(Ui.Picture("MainUI/main_wpxx_bq_icon_3", 34), Ui.Text("", Role.Body).As(out m_EntityWorkCapacity))
                    .As(out m_ElfTagGroup),
                InfoPanel.Square("MainUI/Function/Illustrated", OpenHandbook).As(out m_IllustratedFeaturesBtn),
            ],
            [
                Ui.Button(Texts.Get("Stage/Jar/Open"), Theme.Go, OpenJar).As(out m_BtnOpen).Sized(190, InfoPanel.RowHeight),
                Ui.Button(Texts.Get("Stage/Pack"), Theme.Calm, Pack).As(out m_BtnPack).Sized(130, InfoPanel.RowHeight),
                Ui.Button("", Theme.Buy, Sell, CurrencyType.Gold.Picture).As(out m_BtnSell).Sized(140, InfoPanel.RowHeight),
            ]
        );
        return Ui.Stack(
                new Surface("Purse", Surfaces.Purse, 3)
                    .Sized(330, 54)
                    .AtAnchor(0, 1, 24, -24)
                    .With(
                        Ui.Picture("EntityUI/Prism", 64).As(out m_TaskIcon).AtAnchor(0, 0.5f, -8),
                        new Bar(Theme.Buy).As(out m_TaskProgress).Stretched(62, 10, 14, 10),
                        new Button().OnClicked(ShowNextFog).As(out m_BtnFog).Stretched()
                    ),
                m_TaskMainTrans.Sized(440, 300).AtAnchor(0, 1, 24, -92),
                new RoundButton("MainUI/Function/MainMap", Texts.Get("Stage/Home"), Theme.PaperLine, 84)
                    .OnClicked(OnBackHome)
                    .OnEscape(GoBack)
                    .Named("BtnBackHome")
                    .AtAnchor(1, 1, -24, -20),
                Ui.Row(
                        Tool("MainUI/Function/ItemShop", "Shop", Theme.Buy, OnShopBtn),
                        Tool("MainUI/Function/Illustrated", "Book", Theme.Calm, OnIllustratedBtn),
                        Tool("MainUI/Function/Backpack", "Bag", Theme.Go, OnPropsBtn)
                    )
                    .As(out m_BottomBtnCanvasGroup)
                    .Sized(360, 100)
                    .AtAnchor(0.5f, 0, 0, 44),
                m_InfoBarPanelTrans
            )
            .StretchedOverWindow();
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<SetInfoBarPanelStateEventArgs>(SetInfoBarPanelState);
        WhileOpen.Subscribe<ElfStrengthUpdateEventArgs>(OnElfStrengthUpdate);
        WhileOpen.Subscribe<SetStageTaskInfoStateEventArgs>(_ => RefreshTasks());
        WhileOpen.EachFrame(LowerInfoBarIfNothingIsSelected);
        m_OpensFirstWish = true;
        RefreshTasks();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_TaskMainTrans.DestroyChildren();
        m_InfoBarElf.Clear();
        m_Selected = null;
        base.OnClose(isShutdown, userData);
    }

    private static Button Tool(string picture, string name, SKColor color, Action clicked) =>
        new RoundButton(picture, Texts.Get("Stage/" + name), color, 96).OnClicked(clicked).Named("Btn" + name);

    // Stars are only needed for fog. When all of it has gone, only the outlines are left to fill.
    private void RefreshTasks()
    {
        var fog = StageFogMgr.Instance;
        m_TaskMainTrans.DestroyChildren();
        m_BtnFog.ActiveSelf = fog.HaveShowUnlockUIFogAreas;
        if (fog.HaveShowUnlockUIFogAreas)
        {
            Fill("EntityUI/Prism", fog.GetCurStar, fog.GetMaxStar);
            if (fog.NextFogArea?.FitsUnlockCondition() == true)
            {
                m_TaskProgress.Caption = Texts.Get("UI/Fog/CanOpen");
            }

            foreach (var item in StageLevelIllustratedMgr.Instance.Tasks.Take(c_MaxTasks))
            {
                AddTask(item, $"+{item.Star}");
            }

            return;
        }

        var outlines = StageTileMgr
            .Instance.All.Where(static tile => tile.OutlineDef != null)
            .ToLookup(static tile => tile.CanFill, static tile => tile.OutlineDef!);
        Fill(c_Pencil, outlines[false].Count(), outlines.Sum(static each => each.Count()));
        foreach (var missing in outlines[true].GroupBy(static item => item).Take(c_MaxTasks))
        {
            AddTask(missing.Key, $"x{missing.Count()}");
        }
    }

    private static void ShowNextFog()
    {
        if (StageFogMgr.Instance.NextFogArea?.UIFogUnlockSignPos is { } sign)
        {
            GameEntry.CameraManager.SetCameraMove(sign.ToVector2(), c_CameraSeconds);
        }
    }

    private void Fill(string icon, int done, int all)
    {
        m_TaskIcon.Sprite = Sprites.Get(icon);
        if ((float)done / Math.Max(1, all) > m_TaskProgress.FillAmount)
        {
            Motions.EndAll(m_TaskIcon);
            m_TaskIcon.LocalScale = new Vector3(1.6f);
            m_TaskIcon.ScaleTo(1, 0.5f).SetEase(Eases.OutElastic);
        }

        m_TaskProgress.FillAmount = (float)done / Math.Max(1, all);
        m_TaskProgress.Caption = $"{done}/{all}";
    }

    // A tap shows a hint that names the item to make.
    private void AddTask(DRStageItemDef item, string number)
    {
        var row = m_TaskMainTrans.Add(new UINode("Task", 440, 84));
        var hint = Ui.Card().Sized(c_HintWidth, 64).AtAnchor(0, 0.5f, 60);
        hint.Add(Ui.Paragraph(Texts.Get("Stage/Wanted", item.Name, item.Level), Role.Note).Stretched(44, 4, 10, 4));
        var slot = new Slot(Sprites.Get("Item/" + item.Prefab), (int)item.Quality, number).Sized(86, 84).AtAnchor(0, 0.5f);
        slot.Clicked += () => ShowHint(c_ReadingSeconds);
        row.With(hint.Hidden(), slot);
        // When the stage begins, the first one says what they all are.
        if (m_OpensFirstWish && StageMapMgr.Instance.MapDataLoadComplete && StageLevelIllustratedMgr.Instance.IsGetDataComplete)
        {
            m_OpensFirstWish = false;
            ShowHint(c_FirstReadingSeconds);
        }

        void ShowHint(float seconds)
        {
            hint.ActiveSelf = true;
            Motions.EndAll(hint);
            hint.LocalScale = new Vector3(0, 1, 1);
            hint.Scope.Sequence()
                .Append(hint.ScaleTo(1, 0.3f).SetEase(Eases.OutCubic))
                .AppendInterval(seconds)
                .OnComplete(() => hint.ActiveSelf = false);
        }
    }

    private void SetInfoBarPanelState(SetInfoBarPanelStateEventArgs e)
    {
        if (e.SetStateValue is InfoBarState.Shown or InfoBarState.Updated && e.Entity is { Available: true } entity)
        {
            m_BottomBtnCanvasGroup.ActiveSelf = false;
            Fill(entity);
            m_InfoBarPanelTrans.SlideIn();
        }
        else if (m_Selected != null || e.IsForced)
        {
            (m_Selected as ElfEntity)?.m_InfoBarShowStatus = false;
            m_Selected = null;
            m_InfoBarPanelTrans.SlideOut(() => m_BottomBtnCanvasGroup.ActiveSelf = m_Selected == null);
        }
    }

    // What was selected may have been used up.
    private void LowerInfoBarIfNothingIsSelected()
    {
        if (m_Selected != null && GameEntry.GameEntityMoverManager.PreviousObject == null)
        {
            SetInfoBarPanelState(SetInfoBarPanelStateEventArgs.Create(InfoBarState.Hidden));
        }
    }

    private void Fill(Entity entity)
    {
        (m_Selected as ElfEntity)?.m_InfoBarShowStatus = false;
        m_Selected = entity;
        m_BtnPack.ActiveSelf = m_BtnSell.ActiveSelf = false;
        m_BtnOpen.ActiveSelf = entity is StageGlassPotEntity;
        m_IllustratedFeaturesBtn.ActiveSelf =
            entity is StageItemEntity { ItemDef: var item } && StageLevelIllustratedMgr.Instance.Has(item);
        m_ElfTagGroup.ActiveSelf = entity is ElfEntity;
        switch (entity)
        {
            case ElfEntity elf:
                elf.m_InfoBarShowStatus = true;
                ShowWords(elf.ElfInfo);
                ShowPicture(elf.ElfInfo.DRElf.ID);
                m_InfoBarElf.Show(elf.ElfInfo.GetDressIdOrConfigId());
                break;
            case StageItemEntity { ItemDef: var row }:
                Fill(
                    row.ID,
                    row.Name,
                    row.Level,
                    row.Quality,
                    entity is StageGlassPotEntity { ContentItemDef: { } content }
                        ? Texts.Get("UI/GlassPotForm/ItemDesc", content.Name)
                        : row.Desc
                );
                m_BtnPack.ActiveSelf = row.CanStorage;
                m_BtnSell.ActiveSelf = row.SellValue != null;
                m_BtnSell.Label = $"{Texts.Get("UI/ItemInterface/Sell")} {row.SellValue?.Num}";
                break;
            case StageTreeItemEntity { ItemDef: var tree }:
                Fill(0, tree.Name, 0, Quality.C, Texts.Get("Stage/Tree"));
                m_InfoBarPanelTrans.Slot.Picture.Sprite = Sprites.Get("Item/" + tree.Prefab);
                break;
        }
    }

    private void OnElfStrengthUpdate(ElfStrengthUpdateEventArgs e)
    {
        if (m_Selected is ElfEntity { ElfInfo: var elf } && elf == e.ElfInfo)
        {
            ShowWords(elf);
        }
    }

    private void ShowWords(ElfInfo elf)
    {
        m_InfoBarPanelTrans.Fill(
            elf.DRElf.Name,
            elf.DRElf.Level,
            elf.DRElf.Quality,
            elf.ElfWorkCapacityLeft == 0 ? Texts.Get("Stage/Tired") : elf.DRElf.Desc
        );
        m_EntityWorkCapacity.Value = $"{elf.ElfWorkCapacityLeft}/{elf.DRElf.WorkCapacity}";
    }

    private void Fill(int configId, string name, int level, Quality quality, string desc)
    {
        m_InfoBarPanelTrans.Fill(name, level, quality, desc);
        ShowPicture(configId);
    }

    private void ShowPicture(int configId)
    {
        m_InfoBarElf.Clear();
        m_InfoBarPanelTrans.Slot.Picture.Sprite = configId == 0 ? null : Sprites.Find(UIExtension.GetUIEntityAssetName(configId));
    }

    private void Pack()
    {
        if (m_Selected is StageItemEntity { AvailableForGeneralUse: true } item && StageBackpackMgr.Instance.HasRoom())
        {
            StageBackpackMgr.Instance.NotifySTAGE_MAP_ITEM_ADD_PACK(item.Ctrl.ItemId);
            SetInfoBarPanelState(SetInfoBarPanelStateEventArgs.Create(InfoBarState.Hidden));
        }
    }

    private void OpenJar()
    {
        if (m_Selected is StageGlassPotEntity { IsClosed: true } jar)
        {
            GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, jar);
        }
    }

    private void OpenHandbook()
    {
        if (m_Selected is StageItemEntity { ItemDef: var item } && StageLevelIllustratedMgr.Instance.IsGetDataComplete)
        {
            GameEntry.UI.OpenUIForm(UIFormId.LevelIllustratedForm, item);
        }
    }

    private void Sell()
    {
        if (m_Selected is StageItemEntity { AvailableForGeneralUse: true } item)
        {
            StageItemMgr.SellItem(item.Ctrl);
            SetInfoBarPanelState(SetInfoBarPanelStateEventArgs.Create(InfoBarState.Hidden));
        }
    }

    private static void OnShopBtn()
    {
        if (StageStoreMgr.Instance.IsGetDataComplete)
        {
            GameEntry.UI.OpenUIForm(UIFormId.StageStoreForm);
        }
    }

    private static void OnIllustratedBtn()
    {
        if (StageLevelIllustratedMgr.Instance.IsGetDataComplete)
        {
            GameEntry.UI.OpenUIForm(UIFormId.LevelIllustratedForm);
        }
    }

    private static void OnPropsBtn()
    {
        if (StageBackpackMgr.Instance.IsGetDataComplete && StageStoreMgr.Instance.IsGetDataComplete)
        {
            GameEntry.UI.OpenUIForm(UIFormId.StageBackpackForm);
        }
    }

    // As at home, what is selected is put down first.
    private static void GoBack()
    {
        if (!GameEntry.GameEntityMoverManager.TryDeSelect())
        {
            OnBackHome();
        }
    }

    // Elves may stay in the stage, which then goes on with them.
    private static void OnBackHome()
    {
        bool hasElves = StageElves.HaveStageElf;
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = hasElves ? DialogButtons.CancelOtherConfirm : DialogButtons.CancelConfirm,
                Title = Texts.Get("Stage/Break"),
                Message = hasElves ? Texts.Get("Stage/BreakText") + "\n" + Texts.Get("Stage/HomeCosts") : Texts.Get("Stage/HomeAlone"),
                ConfirmText = Texts.Get("Stage/BackSoon"),
                OtherText = Texts.Get("Stage/AllGoHome"),
                OnClickConfirm = static _ => Leave(),
                OnClickOther = static _ =>
                {
                    StageElves.C_STAGE_ELF_RETURN();
                    Leave();
                },
            }
        );
    }

    private static void Leave() => GameEntry.UI.OpenUIForm(UIFormId.LevelLeaveForm, (Action)StageMapMgr.BackMergeMap);
}
