/*
 * Shows one product building: its worker, a slot for each place in its queue and, when unfolded,
 * its recipes. OnOpen draws every part from the building's controller, the update methods redraw
 * the part that changed, and Refresh moves only what depends on time. Taps go to the controller,
 * which sends the requests, and the card is redrawn when the updates come back. WhileShown holds
 * the entities in the queue and m_WhileUnfolded the recipe views; a redraw restarts the scope
 * before it destroys the nodes.
 */
namespace Vantry.Game;

/// <summary>A building of Cloudrow in the overview: its worker, its batches and its products.</summary>
internal sealed class ProductionOverViewFormProductBuild : ProductionOverViewFormSubItem
{
    private const float c_QueueWidth = 340;
    private const float c_MaxSlotSize = 84;

    /// <summary>
    /// Receives the model and the wished state. The card doesn't flip IsExpand itself, and the list
    /// changes only when SetShowFormula is called.
    /// </summary>
    private readonly Action<OverViewItemModel, bool> m_OnUnfoldFormula;
    private readonly UIEntityAnchoring m_Icon = new();
    private readonly UIEntityAnchoring m_Elf = new();
    private readonly Text m_TxtTitle;
    private readonly Text m_TxtTime;
    private readonly Text m_TxtAttr;
    private readonly Image m_ImgAttr;
    private readonly Surface m_AddElf;
    private readonly LinearBox m_Queue;
    private readonly ScrollView m_Formulas;
    private readonly TextButton m_BtnUnfold;
    private readonly TextButton m_BtnReceive;
    private readonly Button m_BtnJump;
    /// <summary>
    /// Kept apart from WhileShown so that redrawing the queue leaves the recipe views open, and the
    /// other way round.
    /// </summary>
    private readonly Scope m_WhileUnfolded = new("Formulas");
    private readonly List<Slot> m_Slots = [];

    public ProductionOverViewFormProductBuild(Action<OverViewItemModel, bool> onUnfoldFormula)
    {
        m_OnUnfoldFormula = onUnfoldFormula;
        var card = Add(Ui.Card().Stretched());
        card.Add(m_Icon.FromTopLeft(12, 52, 112, 110));
        card.Add(
            new Button("BtnJump")
                .OnClicked(OnBtnJump)
                .As(out m_BtnJump)
                .FromTopLeft(12, 52, 112, 156)
                .With(new Surface("Arrow", Surfaces.Arrow, 4).FromTopLeft(38, 116, 36, 36))
        );
        card.Add(Ui.Text("", Role.Heading).As(out m_TxtTitle).FromTopLeft(20, 10, 350, 40));
        card.Add(Ui.Text("", Role.Soft, 1).As(out m_TxtTime).FromTopLeft(366, 12, 290, 34));
        card.Add(
            new Slot()
                .OnClicked(OnBtnSelectElf)
                .Named("BtnSelectElf")
                .FromTopLeft(132, 56, 92, 90)
                .With(m_Elf.Stretched(8, 10, 8, 8), new Surface("Plus", Surfaces.Plus, 4).As(out m_AddElf).FromTopLeft(22, 20, 48, 48))
        );
        card.Add(new Image().As(out m_ImgAttr).FromTopLeft(132, 154, 40, 40));
        card.Add(Ui.Text("", Role.Tiny).As(out m_TxtAttr).FromTopLeft(176, 156, 54, 36));
        card.Add(Ui.Row().As(out m_Queue).FromTopLeft(238, 56, c_QueueWidth, 90));
        m_Queue.Gap = 6;
        card.Add(
            Ui.Button(Texts.Get("UI/Overview/Collect"), Theme.Buy, OnBtnReceive)
                .As(out m_BtnReceive)
                .Named("BtnReceive")
                .FromTopLeft(238, 156, 198, 56)
        );
        card.Add(Ui.Button(Texts.Get("UI/Overview/Make"), Theme.Go, OnBtnUnfoldFormula).As(out m_BtnUnfold).FromTopLeft(444, 156, 212, 56));
        card.Add(new ScrollView(false).As(out m_Formulas).FromTopLeft(16, 226, 640, 104));
    }

    public override void Refresh(int now)
    {
        if (Model?.BuildCtrl is not { } build)
        {
            return;
        }

        // The latest end among the unfinished batches, so the text counts down to the end of the
        // whole queue. With ends at 1000 and 1600 and now at 900 it shows 700 seconds. If no batch
        // is unfinished, DefaultIfEmpty makes this 0, which reads as idle.
        int end = build
            .ProductInfo.ProductQueue.Values.Where(static batch => !batch.IsComplete)
            .Select(static batch => batch.EndTime)
            .DefaultIfEmpty()
            .Max();
        // Only the colour changes. The button stays clickable, and ReapAllProduct shows a message
        // when nothing is ready.
        m_BtnReceive.Color = build.ProductInfo.ProductQueue.Values.Any(batch => now >= batch.EndTime) ? Theme.Buy : Theme.Off;
        m_TxtTime.Value = now >= end ? Texts.Get("UI/Overview/HouseIdle") : TimeUtility.SecondToHHMMSS(end - now);
        foreach (var slot in m_Slots.OfType<QueueSlot>())
        {
            slot.Refresh(now);
        }
    }

    /// <summary>Called when a batch was started or collected.</summary>
    public void OnProductBuildUpdate() => RefreshProductQueue();

    public void OnBuildWorkElfUpdate() => RefreshElf();

    public void OnProductionCompletion(ProductQueueItem? batch)
    {
        if (batch != null)
        {
            RefreshProductQueue();
        }
    }

    /// <summary>Shows or hides what the building can make, including the products of higher levels.</summary>
    public void SetShowFormula(bool isShow)
    {
        m_Formulas.ActiveSelf = isShow;
        m_BtnUnfold.Label = Texts.Get(isShow ? "UI/Overview/Fold" : "UI/Overview/Make");
        // Closes the old recipe views and the old subscription before their parent nodes go. This
        // happens on folding too, so nothing listens while the list is hidden.
        m_WhileUnfolded.Restart();
        m_Formulas.Content.DestroyChildren();
        if (!isShow || Model?.BuildCtrl is not { } build)
        {
            return;
        }

        foreach (int id in build.ProductInfo.Formulas.Keys)
        {
            AddFormula(id, isUnlock: true);
        }

        // Levels above the present one give the locked recipes. At level 3 of 5, rows 4 and 5 are
        // read; a missing row adds nothing, and at the highest level the loop doesn't run.
        for (int level = build.BuildInfo.Level + 1; level <= build.BuildDef.MaxLevel; level++)
        {
            foreach (int id in GameEntry.ConfigTable.Tables.DTBuildLevel.Get(build.BuildDef.BuildID, level)?.UnlockItem ?? [])
            {
                AddFormula(id, isUnlock: false);
            }
        }

        // Redraws the list after an update of this building, so the stock numbers follow. The call
        // restarts the scope that holds this subscription and then subscribes anew, so they don't
        // pile up.
        m_WhileUnfolded.Follow<ProductBuildUpdateEventArgs>(() => SetShowFormula(true), e => e.BuildCtrl == build);
    }

    protected override void OnOpen(OverViewItemModel model)
    {
        // Needs a model with a building. The methods called below read Model rather than the
        // parameter, so Model must be set before OnOpen runs.
        var build = model.BuildCtrl!;
        m_TxtTitle.Value = Texts.Get("Common/BuildItemName", build.Info.ItemDef.Name, build.BuildInfo.Level);
        m_Icon.Show(build.BuildDef.BuildID);
        m_BtnJump.ActiveSelf = MapMgr.Instance.IsInHomeMap;
        RefreshElf();
        RefreshProductQueue();
        SetShowFormula(model.IsExpand);
    }

    protected override void OnClose()
    {
        // Restarted rather than ended, since the next opening uses the same scope; OnDestroy ends
        // it.
        m_WhileUnfolded.Restart();
        m_Formulas.Content.DestroyChildren();
        m_Queue.DestroyChildren();
        m_Slots.Clear();
        m_Icon.Clear();
        m_Elf.Clear();
    }

    protected override void OnDestroy()
    {
        m_WhileUnfolded.End();
        base.OnDestroy();
    }

    private void RefreshElf()
    {
        var elf = Model?.BuildCtrl?.WorkInBuildElfInfo;
        m_Elf.Clear();
        m_AddElf.ActiveSelf = elf == null;
        var work = elf?.DRElf.WorkAttr.FirstOrDefault();
        // Only the first work attribute is shown. Icon and text hide together if there is no elf,
        // no attribute or no row that it refers to.
        m_ImgAttr.ActiveSelf = m_TxtAttr.ActiveSelf = work?.Attr_Ref != null;
        if (elf != null)
        {
            m_Elf.Show(elf.ShowEntityConfigId);
        }

        if (work?.Attr_Ref is { } attribute)
        {
            m_ImgAttr.Sprite = Sprites.Get(attribute.TypeIcon);
            m_TxtAttr.Value = attribute.ValueTxt(work.Num);
        }
    }

    private void RefreshProductQueue()
    {
        // The entities are drawn into the slots, so they are closed before the slots are
        // destroyed.
        WhileShown.Restart();
        m_Queue.DestroyChildren();
        m_Slots.Clear();
        if (Model?.BuildCtrl is not { } build)
        {
            return;
        }

        var batches = build.ProductInfo.ProductQueue.Values.OrderBy(static batch => batch.RequestTime).ToArray();
        int count = build.BuildDef.MaxQueue;
        int open = build.ProductInfo.ProductQueueCount;
        // Shrinks the slots until they fit the row, with 6 for each gap as set in m_Queue.Gap.
        // Three places give (340 - 12) / 3 = 109.3, capped at 84; five give (340 - 24) / 5 = 63.2.
        // Max keeps a count of 0 from dividing by zero.
        float size = Math.Min(c_MaxSlotSize, (c_QueueWidth - 6 * (count - 1)) / Math.Max(1, count));
        for (int i = 0; i < count; i++)
        {
            // Places from open onwards are locked and get no batch. An open place past the last
            // batch gets null and stays empty.
            var batch = i < open ? batches.ElementAtOrDefault(i) : null;
            var slot = new QueueSlot(batch, build.SpeedUp, OnBtnReceive, OpenHouse).Sized(size, size);
            if (batch != null)
            {
                WhileShown.OpenUIEntity(batch.ConfigId, slot.Thing);
            }
            else if (i >= open)
            {
                slot.Add(Ui.Padlock(size * 0.45f).AtAnchor(0.5f, 0.5f));
            }

            m_Slots.Add(m_Queue.Add(slot));
        }

        // A slot's constructor refreshes it before Sized gives it its width, so this pass is what
        // fits the progress bars. It also updates the time and the collect button.
        Refresh((int)TimeUtility.GetClientEpochTimestamp());
    }

    private void AddFormula(int id, bool isUnlock)
    {
        var place = m_Formulas.Content.Add(Ui.Box(96, 94));
        // Both kinds of recipe use the same view. A locked one shows no stock, has no click
        // handler and is dimmed once the view has opened.
        m_WhileUnfolded.OpenUISubView(
            UISubViewId.CommonEntityUIItem,
            new CommonEntityUIItemParams
            {
                ConfigId = id,
                Parent = place,
                IsClickable = true,
                ItemTransfDeltaSize = new Vector2(94, 92),
                TxtEntityNumFontSize = 20,
                EntityNum = isUnlock ? BuildingMgr.Instance.WarehouseInfo?.GetPropCount(id) ?? 0 : 0,
                OnClick = isUnlock ? _ => OnClickFormula(id) : null,
                OnOpen = item =>
                {
                    item.Alpha = isUnlock ? 1 : 0.5f;
                    item.SetLockObjActive(!isUnlock);
                },
            }
        );
    }

    private void OnClickFormula(int id)
    {
        if (Model?.BuildCtrl is not { } build)
        {
            return;
        }

        // The worker and the materials are checked here, the recipe and the free places later in
        // Production. Only the first missing material is reported, and the form that opens is for
        // that one.
        if (build.WorkInBuildElfInfo == null)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NobodyWorks);
            return;
        }

        var materials = GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(id)?.ProductNeeded;
        var missing = materials?.Find(static material => !GameResourceMgr.SatisfyResourceNum(material));
        if (missing != null)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.MaterialMissing);
            GameEntry.UI.OpenItemAccessForm(missing.ID);
            return;
        }

        build.Production(id);
    }

    private void OnBtnUnfoldFormula()
    {
        if (Model is { } model)
        {
            m_OnUnfoldFormula(model, !model.IsExpand);
        }
    }

    /// <summary>
    /// The callback runs after the server's answer, so the animation shows the goods received. It
    /// starts at the queue and is left out if the effect form isn't there.
    /// </summary>
    private void OnBtnReceive() =>
        Model?.BuildCtrl?.ReapAllProduct(
            (products, _) => CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(m_Queue.ToWorld(Vector2.Zero), products)
        );

    private void OnBtnSelectElf() => GameEntry.UI.OpenUIForm(UIFormId.BuildDispatchingElfForm, Model?.BuildCtrl);

    private void OnBtnJump()
    {
        if (Model?.BuildCtrl?.Entity is { } entity)
        {
            GameEntry.CameraManager.SetCenterAt(entity.Node.LocalPosition.ToVector2());
        }

        ChannelListManager.Instance.JumpUIForm(Way.Cloudrow, 0, 0);
    }

    // There the player can make something, or open another place with the next level.
    private void OpenHouse()
    {
        if (MapMgr.Instance.IsInHomeMap)
        {
            ChannelListManager.Instance.JumpUIForm(UIFormId.ProductForm, Model?.BuildCtrl);
        }
        else
        {
            ChannelListManager.Instance.JumpUIForm(Way.Cloudrow, 0, 0);
        }
    }

    /// <summary>A place for one batch, with its progress. A tap speeds it up, or collects it. An empty or locked place leads to the house.</summary>
    private sealed class QueueSlot : Slot
    {
        private readonly Bar m_Progress = new(Theme.Buy);
        private readonly Surface m_Done = Ui.Tick(34);
        private readonly ProductQueueItem? m_Batch;

        public UINode Thing { get; } = Ui.Box().Stretched(8, 12, 8, 6);

        public QueueSlot(ProductQueueItem? batch, Action<int> onSpeedUp, Action onReceive, Action onOpenHouse)
        {
            m_Batch = batch;
            With(Thing, m_Progress.AtAnchor(0.5f, 0, 0, 4), m_Done.AtAnchor(1, 1, 2, 2));
            // Goes by what Refresh last made visible, so a tap does what the player sees. The
            // progress bar shows only with a batch, so m_Batch can't be null in the first branch.
            Clicked += () =>
            {
                if (m_Progress.ActiveSelf)
                {
                    onSpeedUp(m_Batch!.Key);
                }
                else if (m_Done.ActiveSelf)
                {
                    onReceive();
                }
                else
                {
                    onOpenHouse();
                }
            };
            Refresh((int)TimeUtility.GetClientEpochTimestamp());
        }

        public void Refresh(int now)
        {
            // A batch waits before RequestTime, runs until EndTime and is done from EndTime on, so
            // at most one of the two marks shows.
            m_Done.ActiveSelf = m_Batch != null && now >= m_Batch.EndTime;
            m_Progress.ActiveSelf = m_Batch != null && now >= m_Batch.RequestTime && now < m_Batch.EndTime;
            // A batch that waits for others can't be hurried yet.
            IsEnabled = m_Batch == null || m_Done.ActiveSelf || m_Progress.ActiveSelf;
            if (m_Progress.ActiveSelf)
            {
                m_Progress.SizeDelta = new Vector2(Width - 12, 16);
                // With RequestTime 100, WaitTime 50 and now at 120 the bar is 20 / 50 = 0.4 full.
                // Max guards against a WaitTime of 0.
                m_Progress.FillAmount = (float)(now - m_Batch!.RequestTime) / Math.Max(1, m_Batch.WaitTime);
            }
        }

        private void With(params ReadOnlySpan<UINode> children) => Ui.With(this, children);
    }
}
