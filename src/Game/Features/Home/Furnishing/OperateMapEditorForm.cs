/*
 * Builds the toolbar of edit mode and keeps it in step with OperateMgr, which holds which modes
 * are on. A tap on a tool runs a handler that changes the editor. The editor's setting event then
 * reaches OnOperateEditSettingUpdate, which copies the state into the toggles, the save button and
 * the tray with the paving or storage panel. OnOpen switches edit mode on and OnClose switches it
 * off. The buttons leave one mode at a time through TryLeaveMode, and an event that reports the
 * end of edit mode closes the form.
 */
namespace Vantry.Game;

/// <summary>
/// The toolbar of edit mode: the tools along the lower edge, the items of the stores above them, and at the top the buttons that save or cancel the edit.
/// Moving a single item after a long press doesn't need this form.
/// </summary>
public sealed partial class OperateMapEditorForm : UGuiForm
{
    private const float c_DockHeight = 138;
    private const float c_TrayHeight = 372;
    private const float c_SlideSeconds = 0.2f;
    /// <summary>
    /// 138 - 372 - 40 puts the tray at -274, so its upper edge, at 98, lies 40 below the upper edge
    /// of the dock.
    /// </summary>
    private static readonly Vector2 m_DownHidePos = new(0, c_DockHeight - c_TrayHeight - 40);
    /// <summary>
    /// At 118 the lowest 20 of the tray overlap the dock, and its upper edge reaches 490.
    /// </summary>
    private static readonly Vector2 m_DownShowPos = new(0, c_DockHeight - 20);

    private UINode m_Content = null!;
    private UINode m_Top = null!;
    private UINode m_RectTransformDown = null!;
    private UINode m_PavingObj = null!;
    private UINode m_StorageObj = null!;
    private EditTool m_ToggleMultiSelect = null!;
    private EditTool m_ToggleFoundation = null!;
    private EditTool m_ToggleMerge = null!;
    private EditTool m_ToggleBorder = null!;
    private EditTool m_ToggleQuickStorage = null!;
    private EditTool m_BtnPaving = null!;
    private EditTool m_BtnStorage = null!;
    private TextButton m_BtnSaveEdit = null!;
    private TextButton m_BtnCancelEdit = null!;
    private Tween? m_DownSequence;

    private static OperateMgr Editor => OperateMgr.Instance;

    /// <summary>The lowest and the highest part of the screen between which no tools lie over the street.</summary>
    public (float Bottom, float Top) FreeHeight
    {
        get
        {
            // During a quick edit ShowSettings hides the whole toolbar, so the full height is
            // free.
            if (Editor.EnabledQuickEdit)
            {
                return (0, Screen.Height);
            }

            // The tray counts only where it rises above the dock: hidden, its 98 loses to 138;
            // open, the result is 490. During a slide the value follows the tray.
            float tools = MathF.Max(c_DockHeight, m_RectTransformDown.AnchoredPosition.Y + c_TrayHeight);
            // FromUI is given heights measured from the middle of the screen, hence the half
            // height. With a UI height of 1600 and a safe area of 40, the lower edge of the top
            // buttons is 800 - 40 - 68 = 692.
            float top = Screen.UISize.Y / 2;
            return (
                Screen.FromUI(new Vector2(0, tools - top)).Y,
                Screen.FromUI(new Vector2(0, top + m_Top.AnchoredPosition.Y - m_Top.Height)).Y
            );
        }
    }

    public override bool ClosesOnEscape => true;

    /// <summary>
    /// Called when the player leaves without using a button: ends the selection of several items, or else saves the edit and closes the
    /// form. If an item stands where it can't, only the current step is cancelled.
    /// </summary>
    public override void UIMaskClose()
    {
        if (Editor.EnabledMultiSelect)
        {
            // Runs OnToggleMultiSelectChanged, which also tries to save what was moved.
            m_ToggleMultiSelect.IsOn = false;
        }
        else if (Editor.SaveEdit(null) || Editor.EnabledQuickEdit)
        {
            // After a successful save no edits are left, so the CancelEdit in here has nothing to
            // restore. A quick edit whose save was refused comes here too, and is undone. If the
            // paving or storage panel is open, only that is closed and the form stays.
            OnBtnCancelEdit();
        }
        else
        {
            // Steps confirmed earlier stay in the edit; this undoes just the one that is still
            // open.
            Editor.CancelEditStep();
            GameEntry.GameEntityMoverManager.DeSelect();
        }
    }

    protected override UINode Build()
    {
        m_BtnCancelEdit = Ui.Button("", Theme.Calm, OnBtnCancelEdit).Named("BtnCancelEdit").Sized(170, 68);
        m_BtnSaveEdit = Ui.Button(Texts.Get("UI/Furnish/Keep"), Theme.Go, OnBtnSave).Named("m_BtnSaveEdit").Sized(230, 68);
        m_ToggleBorder = new EditTool("EntityUI/grid", Texts.Get("UI/Furnish/Grid"), OnToggleBorderChanged);
        m_ToggleFoundation = new EditTool("EntityUI/plots", Texts.Get("UI/Furnish/Plots"), OnToggleFoundationChanged);
        m_ToggleMultiSelect = new EditTool("EntityUI/finger", Texts.Get("UI/Furnish/Several"), OnToggleMultiSelectChanged);
        m_ToggleMerge = new EditTool("EntityUI/merge", Texts.Get("UI/Furnish/Merge"), OnToggleMergeChanged);
        m_ToggleQuickStorage = new EditTool("Common/tj_icon_xn", Texts.Get("UI/Furnish/PutAway"), OnToggleQuickStorageChanged);
        // The two tabs ignore the new value of the toggle, since OnTab sets it again from the
        // panel that is open.
        m_BtnPaving = new EditTool("EntityUI/rows", Texts.Get("UI/Furnish/InRows"), _ => OnTab(OnBtnPaving));
        m_BtnStorage = new EditTool("MainUI/Function/Warehouse", Texts.Get("UI/Furnish/Stores"), _ => OnTab(OnBtnStorage));
        var buttons = Ui.Row(m_BtnCancelEdit, Ui.Spacer(), m_BtnSaveEdit);
        m_Top = new UINode("Top", Screen.DesignSize.X, 68) { IsWindowWide = true }
            .With(buttons.Stretched(30, 0, 30))
            .AtAnchor(0.5f, 1);
        m_RectTransformDown = Ui.Box(Screen.DesignSize.X, c_TrayHeight, Wood(), BuildStorage(), BuildPaving()).AtAnchor(0.5f, 0);
        var dock = Ui.Box(
                Screen.DesignSize.X,
                c_DockHeight,
                Wood(),
                Ui.Row(
                        m_BtnStorage,
                        m_ToggleQuickStorage,
                        m_ToggleMultiSelect,
                        m_BtnPaving,
                        m_ToggleMerge,
                        m_ToggleFoundation,
                        m_ToggleBorder
                    )
                    .Stretched(14, 6, 14, 22)
            )
            .AtAnchor(0.5f, 0);
        return m_Content = Ui.Stack(m_RectTransformDown, dock, m_Top).Stretched();

        static ScenePage.Ground Wood() => new ScenePage.Ground(SheetStyle.Wood, Theme.Title) { IsPressTarget = true }.StretchedOverWindow();
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The anchor is the upper edge, so a negative offset moves the buttons down, below the
        // safe area.
        m_Top.AnchoredPosition = new Vector2(0, -GetTopHeightOfSafeArea());
        Editor.SetEditModeEnabled(enabled: true, fireEvent: true);
        // Runs OnToggleBorderChanged, so the grid is switched on in the editor as well.
        m_ToggleBorder.IsOn = true;
        // The form may have closed with the tray open, so the tray starts hidden again, without a
        // slide.
        m_RectTransformDown.AnchoredPosition = m_DownHidePos;
        m_PavingObj.ActiveSelf = false;
        m_StorageObj.ActiveSelf = false;
        m_BtnStorageTypeOrder.ActiveSelf = true;
        m_BtnStorageQualityOrder.ActiveSelf = false;
        // Called directly, because the handler that otherwise calls it is subscribed only below.
        ShowSettings();
        WhileOpen.Subscribe<OperateEditSettingUpdateEventArgs>(_ => OnOperateEditSettingUpdate());
        WhileOpen.Subscribe<StorageItemUpdateEventArgs>(OnStorageItemUpdate);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            // No event is fired, since OnOperateEditSettingUpdate would answer it by calling Close
            // while the form is already closing.
            Editor.SetEditModeEnabled(enabled: false, fireEvent: false);
            m_PavingAdapter.SetItems([]);
            m_StorageAdapter.SetItems([]);
            foreach (
                var toggle in (ReadOnlySpan<EditTool>)
                    [
                        m_ToggleMultiSelect,
                        m_ToggleFoundation,
                        m_ToggleMerge,
                        m_ToggleBorder,
                        m_ToggleQuickStorage,
                        m_BtnPaving,
                        m_BtnStorage,
                    ]
            )
            {
                // Setting IsOn instead would run the handlers, which save the edit and switch
                // modes in the editor.
                toggle.SetSilently(false);
            }
        }

        // Forgets the slide of this opening, so that the first SlideDown of the next one doesn't
        // try to end it.
        m_DownSequence = null;
        m_StorageItemSource = ItemSource.None;
        m_CurrStorageModels.Clear();
        base.OnClose(isShutdown, userData);
    }

    // Whoever moved one thing and let go of it, as by moving the map from another house, has finished.
    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (Editor.EnabledQuickEdit && GameEntry.GameEntityMoverManager is { ActiveObject: null, PreviousObject: null })
        {
            // Here the event is wanted: OnOperateEditSettingUpdate receives it and closes the
            // form.
            Editor.SetEditModeEnabled(enabled: false, fireEvent: true);
        }

        // Checked with each update, since moving an item can add or remove unsaved changes without
        // a call to this form.
        m_BtnCancelEdit.Label = Texts.Get(m_BtnSaveEdit.ActiveSelf || Editor.HasUnsavedChanges ? "UI/Furnish/Cancel" : "Common/Btn/Back");
    }

    private void OnOperateEditSettingUpdate()
    {
        if (!Editor.EnabledEditMode)
        {
            Close();
            return;
        }

        // Setting these toggles from code runs the same handler as a tap.
        m_ToggleBorder.IsOn = Editor.EnabledBorder;
        m_ToggleMultiSelect.IsOn = Editor.EnabledMultiSelect;
        m_ToggleFoundation.IsOn = Editor.EnabledFoundation;
        m_ToggleMerge.IsOn = Editor.EnabledMerge;
        m_ToggleQuickStorage.IsOn = Editor.EnabledQuickStorage;
        ShowSettings();
        // Both panels already match the editor. This also ends the circle when OnBtnPaving or
        // OnBtnStorage has itself caused the update.
        if (m_PavingObj.ActiveSelf == Editor.EnabledPaving && m_StorageObj.ActiveSelf == Editor.EnabledStorage)
        {
            return;
        }

        if (Editor.EnabledPaving)
        {
            OnBtnPaving();
        }
        else if (Editor.EnabledStorage)
        {
            OnBtnStorage();
        }
        else
        {
            HideDown();
        }
    }

    private void ShowSettings()
    {
        m_Content.ActiveSelf = !Editor.EnabledQuickEdit;
        // Merging alone doesn't bring up the save button, because its handler saves whenever the
        // tool is switched.
        m_BtnSaveEdit.ActiveSelf = Editor.EnabledMultiSelect || Editor.EnabledStorage || Editor.EnabledPaving;
        m_BtnDismantle.ActiveSelf = Editor.EnabledPaving;
    }

    private static void OnToggleFoundationChanged(bool isOn) => Editor.SetFoundationEnabled(isOn, fireEvent: true);

    private static void OnToggleBorderChanged(bool isOn) => Editor.SetBorderEnabled(isOn, fireEvent: true);

    private static void OnToggleMultiSelectChanged(bool isOn)
    {
        // Changes made in the old mode are saved before the switch. The mode changes whatever the
        // result is.
        Editor.SaveEdit(null);
        Editor.SetMultiSelectEnabled(isOn, fireEvent: true);
        GameEntry.GameEntityMoverManager.DeSelect();
    }

    private static void OnToggleMergeChanged(bool isOn)
    {
        Editor.SaveEdit(null);
        Editor.SetMergeEnabled(isOn, fireEvent: true);
        GameEntry.GameEntityMoverManager.DeSelect();
        if (isOn)
        {
            TipsForm.ShowMessage(
                Texts.Get(SettingManager.Instance.Five_MergerSetting ? "UI/Furnish/MergeHintFive" : "UI/Furnish/MergeHint")
            );
        }
    }

    private static void OnToggleQuickStorageChanged(bool isOn)
    {
        // Unlike the handlers for several items and for merging, this one doesn't save, so open
        // changes stay part of the edit.
        Editor.SetQuickStorageEnabled(isOn, fireEvent: true);
        GameEntry.GameEntityMoverManager.DeSelect();
    }

    // A second tap on the open tab changes nothing.
    private void OnTab(Action open)
    {
        open();
        // The tap has already flipped the toggle, even on the open tab, where the call above does
        // nothing. This sets the ticks back to the panel that is shown.
        ShowTabs();
    }

    private static void OnBtnSave()
    {
        // A refused save leaves the selection and the mode as they are, so the player can correct
        // the placement. The form stays open either way.
        if (Editor.SaveEdit(null))
        {
            GameEntry.GameEntityMoverManager.DeSelect();
            TryLeaveMode(true);
        }
    }

    private void OnBtnCancelEdit()
    {
        GameEntry.GameEntityMoverManager.DeSelect();
        Editor.CancelEdit();
        // One tap leaves at most one mode, and the form closes only if there was none to leave.
        // Merging is passed over here, so cancelling with only that on closes the form.
        if (!TryLeaveMode(false))
        {
            Close();
        }
    }

    /// <summary>
    /// Leaves the first active mode in the order several items, merging, paving, stores. With
    /// several items being selected while the stores are open, one call ends the selection and the
    /// next closes the stores. The event fired by the setter makes OnOperateEditSettingUpdate hide
    /// the tray.
    /// </summary>
    private static bool TryLeaveMode(bool isMergeLeft)
    {
        bool isLeft = true;
        if (Editor.EnabledMultiSelect)
        {
            Editor.SetMultiSelectEnabled(enabled: false, fireEvent: true);
        }
        else if (isMergeLeft && Editor.EnabledMerge)
        {
            Editor.SetMergeEnabled(enabled: false, fireEvent: true);
        }
        else if (Editor.EnabledPaving)
        {
            Editor.SetPavingEnabled(enabled: false, fireEvent: true);
        }
        else if (Editor.EnabledStorage)
        {
            Editor.SetStorageEnabled(enabled: false, fireEvent: true);
        }
        else
        {
            isLeft = false;
        }

        return isLeft;
    }

    private void OnBtnPaving()
    {
        if (!m_PavingObj.ActiveSelf)
        {
            GameEntry.GameEntityMoverManager.DeSelect();
            // The panel is shown before the editor is told. An update handled during
            // SetPavingEnabled then finds panel and editor equal; in the other order it would call
            // this method again.
            ShowPanel(m_PavingObj);
            Editor.SetPavingEnabled(enabled: true, fireEvent: true);
            RefreshPavingAdapter();
        }
    }

    private void OnBtnStorage()
    {
        if (!m_StorageObj.ActiveSelf)
        {
            GameEntry.GameEntityMoverManager.DeSelect();
            ShowPanel(m_StorageObj);
            Editor.SetStorageEnabled(enabled: true, fireEvent: true);
            // If the chosen store is empty, the items of all stores are listed.
            bool isEmpty = Editor.GetAllStorageItemInfos().GetValueOrDefault(m_StorageItemSource) is { Count: 0 };
            // A store without an entry gives null, which doesn't count as empty, so the choice is
            // kept.
            OnToggleStorageSortChanged(isEmpty ? ItemSource.None : m_StorageItemSource);
        }
    }

    /// <summary>
    /// Shows one panel and hides the other. Null matches neither, so both are hidden and the tray
    /// slides away.
    /// </summary>
    private void ShowPanel(UINode? panel)
    {
        m_PavingObj.ActiveSelf = panel == m_PavingObj;
        m_StorageObj.ActiveSelf = panel == m_StorageObj;
        ShowTabs();
        SlideDown(panel == null ? m_DownHidePos : m_DownShowPos);
    }

    private void ShowTabs()
    {
        // Set silently because the handlers of these two tabs call ShowTabs through OnTab, which
        // would lead back here.
        m_BtnPaving.SetSilently(m_PavingObj.ActiveSelf);
        m_BtnStorage.SetSilently(m_StorageObj.ActiveSelf);
    }

    private void HideDown() => ShowPanel(null);

    private void SlideDown(Vector2 to)
    {
        // The previous slide is ended first, so that two of them don't move the tray at once. The
        // new one reads its start from where the tray is now.
        m_DownSequence?.End();
        m_DownSequence = WhileOpen.Tween(
            () => m_RectTransformDown.AnchoredPosition.Y,
            y => m_RectTransformDown.AnchoredPosition = new Vector2(0, y),
            to.Y,
            c_SlideSeconds
        );
    }
}

/// <summary>A toggle for one tool of edit mode.</summary>
internal sealed class EditTool : Toggle
{
    private readonly UINode m_Mask;

    public EditTool(string picture, string name, Action<bool> changed)
        : base("EditTool")
    {
        this.Sized(0, 100).Flexible();
        Add(Ui.Picture(picture, 56).AtAnchor(0.5f, 1, 0, -4));
        Add(Ui.Text(name, Role.Note, 0.5f).Sized(104, 30).AtAnchor(0.5f, 0, 0, 4));
        m_Mask = Add(Ui.Tick(32).Named("Mask").AtAnchor(0.5f, 1, 30, 0));
        Changed += changed;
        // Nothing has switched yet, so the tick is matched to the starting value of IsOn by hand.
        OnSwitched();
    }

    protected override void OnSwitched() => m_Mask.ActiveSelf = IsOn;
}
