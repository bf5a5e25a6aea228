/*
 * Builds three cards of the production overview: the harvest target, the magnets and the priority
 * elves. Each constructor lays out the nodes once, and OnOpen fills them with values read from the
 * game's managers. Taps go out to the managers or open other forms. A harvest choice that has
 * changed comes back through SelectCollect, which redraws the whole card.
 */
namespace Vantry.Game;

/// <summary>The choice of what the elves harvest first, for players who have the right to it.</summary>
internal sealed class ProductionOverViewFormFocusHarvest : ProductionOverViewFormSubItem
{
    private readonly UIEntityAnchoring m_Target = new();
    private readonly Text m_TxtState;
    private readonly TextButton m_BtnGet;
    private readonly Switch m_Switch;
    private readonly Surface m_Add;
    /// <summary>
    /// Copied from HasRight by Show and read by Refresh and the tap handler, so a right gained
    /// while the card is open takes effect at the next Show.
    /// </summary>
    private bool m_IsGetRights;

    private static SelectCollectionManager Focus => SelectCollectionManager.Instance;

    public ProductionOverViewFormFocusHarvest()
    {
        var card = Add(Ui.Card().Stretched());
        card.Add(new Slot().OnClicked(OnBtnTarget).Named("BtnTarget").FromTopLeft(16, 18, 98, 96))
            .With(m_Target.Stretched(10, 11, 10, 9), new Surface("Plus", Surfaces.Plus, 4).As(out m_Add).FromTopLeft(23, 22, 52, 52));
        card.Add(Ui.Paragraph(Texts.Get("Rights/Name/FocusHarvest")).FromTopLeft(132, 14, 360, 66));
        card.Add(Ui.Text("", Role.Soft).As(out m_TxtState).FromTopLeft(132, 82, 360, 34));
        card.Add(new Switch().As(out m_Switch).FromTopLeft(550, 42, 100, 48));
        card.Add(Ui.Button(Texts.Get("UI/Overview/GetIt"), Theme.Calm, OnBtnGet).As(out m_BtnGet).FromTopLeft(500, 34, 162, 64));
        m_Switch.Changed += OnSwitch;
    }

    /// <summary>Called when the choice has changed on the server.</summary>
    public void SelectCollect() => Show();

    public override void Refresh(int now)
    {
        // Without the right, the text that Show wrote stays. The time left is worked out from the
        // end alone, not from now, which is why Show can pass 0.
        if (m_IsGetRights)
        {
            int end = UserDataManager.Instance.GetRightsInfo((RightsType.FocusHarvest, 0)).RefreshTime;
            // The right has no end if it comes from a star building.
            m_TxtState.Value =
                end > 0
                    ? Texts.Get("UI/OverView/MonthCardLeftDay", TimeUtility.FormatNowLeftTime_Day_Ultra(end))
                    : Texts.Get("Common/Have");
        }
    }

    protected override void OnOpen(OverViewItemModel model) => Show();

    protected override void OnClose() => m_Target.Clear();

    private void Show()
    {
        m_IsGetRights = SelectCollectionManager.HasRight;
        // Without the right the target counts as 0 even if one is stored, so the plus sign shows
        // and no entity is opened.
        int target = m_IsGetRights ? Focus.FOCUS_ConfigId : 0;
        m_Switch.ActiveSelf = m_IsGetRights;
        m_BtnGet.ActiveSelf = !m_IsGetRights;
        m_Add.ActiveSelf = target == 0;
        // Refresh overwrites this for players with the right, so it has to run after this line.
        m_TxtState.Value = Texts.Get("Common/NotHave");
        // Changed leads to OnSwitch, which sends a request or opens a form, so the stored state is
        // put in without raising it.
        m_Switch.SetSilently(Focus.FOCUS_Status != 0);
        m_Target.Clear();
        if (target > 0)
        {
            m_Target.Show(target);
        }

        Refresh(0);
    }

    // The right can also be gained with a star building.
    private static void OnBtnGet()
    {
        // A star building that rewards the right is offered only while the month cards are closed.
        // With no such building, or with the month cards open, the jump goes to the month cards.
        var starBuilding = GameEntry.ConfigTable.Tables.DTStarUpDef.DataList.Find(static star =>
            star.RewardRights_Ref.Exists(static right => right?.RightsType == RightsType.FocusHarvest)
        );
        if (starBuilding != null && !ChannelListManager.IsOpen(Way.MonthCards))
        {
            GameEntry.UI.OpenItemAccessForm(starBuilding.ID);
        }
        else
        {
            ChannelListManager.Instance.JumpUIForm(Way.MonthCards, 0, 0);
        }
    }

    private void OnBtnTarget()
    {
        if (m_IsGetRights)
        {
            ToSelectCollectionForm();
        }
        else
        {
            OnBtnGet();
        }
    }

    private void OnSwitch(bool isOn)
    {
        if (isOn && Focus.FOCUS_ConfigId == 0)
        {
            // The switch turns on only after a target was chosen.
            m_Switch.SetSilently(false);
            ToSelectCollectionForm();
        }
        else
        {
            // Sends the stored target along with the new state. With target 1203, switching off
            // sends (1203, 0), so the choice is still there when the player switches on again.
            Focus.C_FOCUS_ITEM_SET_MASTER(Focus.FOCUS_ConfigId, isOn ? 1 : 0);
        }
    }

    private static void ToSelectCollectionForm()
    {
        // Groups the harvestable items by kind. A kind is dropped if its HarvestCreate is 0 or
        // none of its items can be harvested, so the form gets no empty group.
        var candidates = ItemMgr
            .Instance.ItemConfigDic.Where(static kind => kind.Key.HarvestCreate != 0)
            .Select(static kind => (kind.Key, Items: kind.Value.FindAll(static item => item.Info.CanHarvest)))
            .Where(static kind => kind.Items.Count > 0)
            .ToDictionary(static kind => kind.Key, static kind => kind.Items);
        // The form hands back null for no choice, which sends (0, 0) and clears target and state
        // together. A chosen item is sent with 1, so choosing also turns the focus on.
        GameEntry.UI.OpenUIForm(
            UIFormId.SelectCollectionForm,
            new SelectCollectionFormParam(
                candidates,
                static chosen => Focus.C_FOCUS_ITEM_SET_MASTER(chosen?.Info.DefId ?? 0, chosen == null ? 0 : 1),
                OverItemType.SelectCollection
            )
        );
    }
}

/// <summary>How many free magnets are left today.</summary>
internal sealed class ProductionOverViewFormMagnet : ProductionOverViewFormSubItem
{
    private readonly Text m_TxtState;

    public ProductionOverViewFormMagnet()
    {
        var card = Add(Ui.Card().Stretched());
        card.Add(Ui.Picture(CurrencyType.Magnet.Picture, 92).FromTopLeft(20, 20, 92, 92));
        card.Add(Ui.Text(Texts.Get("Function/Magnet"), Role.Heading).FromTopLeft(132, 22, 360, 44));
        card.Add(Ui.Text("", Role.Soft).As(out m_TxtState).FromTopLeft(132, 70, 360, 36));
        card.Add(
            Ui.Button(Texts.Get("UI/Overview/GetIt"), Theme.Calm, static () => ChannelListManager.Instance.JumpUIForm(Way.MonthCards, 0, 0))
                .Named("BtnGet")
                .FromTopLeft(500, 34, 162, 64)
        );
    }

    protected override void OnOpen(OverViewItemModel model)
    {
        var free = UserDataManager.Instance.GetRightsInfo((RightsType.MagnetFreeTimePerDay, 0));
        int charges = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Magnet);
        // The free count is shown while the right is active, unless it is used up and charges
        // remain. With 0 free and 3 charges the text tells of the 3 charges; with 0 free and no
        // charges it shows 0 and the full number. Without the right, only charges count.
        m_TxtState.Value =
            free.Status != 0 && (free.Count > 0 || charges == 0) ? Texts.Get("UI/Overview/MagnetTips1", free.Count, free.OriginalNum)
            : charges > 0 ? Texts.Get("Common/HaveCount", charges)
            : Texts.Get("Common/NotHave");
    }
}

/// <summary>The choice of the elves that walk about first, and how many walk at a time.</summary>
internal sealed class ProductionOverViewFormPriorityElf : ProductionOverViewFormSubItem
{
    private readonly Text m_TxtCount;
    /// <summary>
    /// Kept in the order of the tabs, so a place in this list equals the value of
    /// Elf_LimitCountSetting: 0 is few, 1 some, 2 many.
    /// </summary>
    private readonly List<Toggle> m_Toggles = [];

    private static int MaxDisplayedElves => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.OverviewDisplayElfNum;

    public ProductionOverViewFormPriorityElf()
    {
        var card = Add(Ui.Card().Stretched());
        card.Add(Ui.Picture("MainUI/Function/ElfList", 92).FromTopLeft(20, 14, 92, 92));
        card.Add(Ui.Paragraph(Texts.Get("UI/Overview/DisplayElf/Des", MaxDisplayedElves)).FromTopLeft(132, 10, 352, 62));
        card.Add(Ui.Text("", Role.Soft).As(out m_TxtCount).FromTopLeft(132, 74, 370, 34));
        card.Add(
            Ui.Button(
                    Texts.Get("UI/Overview/ChooseElves"),
                    Theme.Go,
                    static () => GameEntry.UI.OpenUIForm(UIFormId.PrioritySpawnElfSelectForm)
                )
                .Named("BtnSelect")
                .FromTopLeft(500, 28, 162, 64)
        );
        card.Add(Ui.Paragraph(Texts.Get("UI/SetOptions/QualityLimitCountDetails"), Role.Tiny).FromTopLeft(20, 120, 330, 88));
        var tabs = card.Add(
            Ui.Tabs(
                    OnValueChageTog_Elf_LimitCount,
                    Texts.Get("UI/Overview/Few"),
                    Texts.Get("UI/Overview/Some"),
                    Texts.Get("UI/Overview/Many")
                )
                .FromTopLeft(346, 130, 314, 64)
        );
        m_Toggles.AddRange(tabs.Children.OfType<Toggle>());
    }

    public void UpdateSelectedCount() =>
        m_TxtCount.Value = Texts.Get("UI/Overview/DisplayElf/SelectNum", ElfMgr.Instance.PrioritySpawnElfIds.Count, MaxDisplayedElves);

    protected override void OnOpen(OverViewItemModel model)
    {
        UpdateSelectedCount();
        // A stored value beyond the tabs finds no toggle, and then none is selected.
        m_Toggles.ElementAtOrDefault(SettingManager.Elf_LimitCountSetting)?.SetSilently(true);
    }

    private static void OnValueChageTog_Elf_LimitCount(int place)
    {
        // Choosing the current tab again does nothing. Otherwise the setting is stored first, so
        // that the check after it works with the new limit.
        if (place != SettingManager.Elf_LimitCountSetting)
        {
            SettingManager.Elf_LimitCountSetting = place;
            ElfMgr.Instance.ElfWorkerLimitCheck();
        }
    }
}
