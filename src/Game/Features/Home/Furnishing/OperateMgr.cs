namespace Vantry.Game;

/// <summary>
/// Edit mode on the home island. What is done to the selected items is a step, which is confirmed or cancelled as a whole; all confirmed steps
/// form the edit, which is saved or cancelled as a whole.
/// </summary>
public sealed partial class OperateMgr : MonoSingLeton<OperateMgr>
{
    public bool EnabledEditMode { get; private set; }

    /// <summary>Whether only one item is moved, after which edit mode ends.</summary>
    public bool EnabledQuickEdit { get; private set; }

    /// <summary>Whether the edges of the tiles are shown.</summary>
    public bool EnabledBorder { get; private set; }

    /// <summary>Whether several items can be selected and dragged together.</summary>
    public bool EnabledMultiSelect { get; private set; }

    /// <summary>Whether the tiles and names of all items are shown instead of the items.</summary>
    public bool EnabledFoundation { get; private set; }

    /// <summary>Whether items merge when they are put together.</summary>
    public bool EnabledMerge { get; private set; }

    /// <summary>Whether the stores are open.</summary>
    public bool EnabledStorage { get; private set; }

    /// <summary>Whether a tap puts an item away.</summary>
    public bool EnabledQuickStorage { get; private set; }

    /// <summary>Whether a tap on a free tile places another item of the chosen kind.</summary>
    public bool EnabledPaving { get; private set; }

    // The items of the map, and those that the server doesn't know to be there yet.
    private IEnumerable<MockItemEntity> Entities =>
        ItemMgr
            .Instance.ItemDic.Values.Where(static item => item.Info.MapId == MapMgr.Instance.MapId)
            .Concat(m_EditItemInfos.Values.Select(static edit => edit.ItemCtrl))
            .Distinct()
            .Select(static item => item.Entity)
            .OfType<MockItemEntity>();

    public override void Init()
    {
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Edit);
        Scope.Handle<Home.S_HOME_ITEM_MOVE>(OnHOME_ITEM_MOVE);
        Scope.Subscribe<MapLoadingStatusEventArgs>(OnMapLoadingStatus);
        MapMgr.Instance.Replacing += OnMapReplacing;
        TileMgr.Instance.Tapped += OnLandTapped;
    }

    public void SetEditModeEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledEditMode == enabled)
        {
            return;
        }

        GameEntry.GameEntityMoverManager.DeSelect();
        EnabledEditMode = enabled;
        // In edit mode a touch selects the picture that it hits, and nobody who walks by.
        GameEntry.InputManager.SetIsProhibitRaycast(enabled);
        if (enabled)
        {
            BuildingMgr.Instance.SetProhibitShowAllBuildEntityUI(true);
            FogMgr.Instance.HideFogUnlockSignUI();
        }
        else
        {
            CancelEdit();
            // All items come to rest before their widgets show again.
            foreach (var entity in Entities)
            {
                entity.SnapToTiles();
            }

            EnabledQuickEdit = false;
            SetBorderEnabled(enabled: false, fireEvent: false);
            SetFoundationEnabled(enabled: false, fireEvent: false);
            SetMultiSelectEnabled(enabled: false, fireEvent: false);
            SetMergeEnabled(enabled: false, fireEvent: false);
            SetStorageEnabled(enabled: false, fireEvent: false);
            SetPavingEnabled(enabled: false, fireEvent: false);
            RemoveAllStorageItemInfo();
            BuildingMgr.Instance.SetProhibitShowAllBuildEntityUI(false);
            FogMgr.Instance.ShowFogUnlockSignUI(false);
        }

        OnSettingsChanged(fireEvent);
    }

    public void SetQuickEditEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledQuickEdit != enabled)
        {
            EnabledQuickEdit = enabled;
            if (enabled)
            {
                SetEditModeEnabled(enabled: true, fireEvent: false);
            }

            OnSettingsChanged(fireEvent);
        }
    }

    public void SetBorderEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledBorder != enabled)
        {
            EnabledBorder = TileMgr.Instance.IsHomeBordered = enabled;
            TileMgr.Instance.UpdateCheckerboard();
            OnSettingsChanged(fireEvent);
        }
    }

    public void SetFoundationEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledFoundation == enabled)
        {
            return;
        }

        EnabledFoundation = enabled;
        if (enabled)
        {
            SetMergeEnabled(enabled: false, fireEvent: false);
        }

        foreach (var entity in Entities)
        {
            if (!enabled)
            {
                entity.HideFoundation();
            }
            else if (entity.IsInADraggableState)
            {
                entity.ShowFoundation();
            }
        }

        OnSettingsChanged(fireEvent);
    }

    public void SetMultiSelectEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledMultiSelect == enabled)
        {
            return;
        }

        GameEntry.GameEntityMoverManager.DeSelect();
        EnabledMultiSelect = enabled;
        if (enabled)
        {
            SetStorageEnabled(enabled: false, fireEvent: false);
            SetPavingEnabled(enabled: false, fireEvent: false);
            SetMergeEnabled(enabled: false, fireEvent: false);
        }
        else
        {
            // Paved items are confirmed, unless one overlaps something else.
            if (IsStepValid)
            {
                SaveEditStep();
            }
            else
            {
                CancelEditStep();
            }

            ReleaseMultiSelectItems();
        }

        OnSettingsChanged(fireEvent);
    }

    public void SetMergeEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledMerge != enabled)
        {
            EnabledMerge = enabled;
            if (enabled)
            {
                SetFoundationEnabled(enabled: false, fireEvent: false);
                SetStorageEnabled(enabled: false, fireEvent: false);
                SetPavingEnabled(enabled: false, fireEvent: false);
                SetMultiSelectEnabled(enabled: false, fireEvent: false);
            }

            OnSettingsChanged(fireEvent);
        }
    }

    public void SetStorageEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledStorage != enabled)
        {
            EnabledStorage = enabled;
            if (enabled)
            {
                InitStorageItemInfo();
                SetPavingEnabled(enabled: false, fireEvent: false);
                SetMultiSelectEnabled(enabled: false, fireEvent: false);
                SetMergeEnabled(enabled: false, fireEvent: false);
            }
            else
            {
                EnabledQuickStorage = false;
            }

            OnSettingsChanged(fireEvent);
        }
    }

    public void SetQuickStorageEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledQuickStorage != enabled)
        {
            EnabledQuickStorage = enabled;
            if (enabled)
            {
                SetStorageEnabled(enabled: true, fireEvent: false);
            }

            OnSettingsChanged(fireEvent);
        }
    }

    public void SetPavingEnabled(bool enabled, bool fireEvent)
    {
        if (EnabledPaving != enabled)
        {
            EnabledPaving = enabled;
            ChoosePavingItem(null, isDismantling: false);
            if (enabled)
            {
                InitStorageItemInfo();
                SetStorageEnabled(enabled: false, fireEvent: false);
                SetMultiSelectEnabled(enabled: false, fireEvent: false);
                SetMergeEnabled(enabled: false, fireEvent: false);
            }

            OnSettingsChanged(fireEvent);
        }
    }

    private void OnSettingsChanged(bool fireEvent)
    {
        if (fireEvent)
        {
            GameEntry.Event.Fire(this, OperateEditSettingUpdateEventArgs.Create());
        }
    }

    private static void OnMapLoadingStatus(MapLoadingStatusEventArgs e)
    {
        const int visible = 3;
        if (
            e.Status == visible
            && MapMgr.Instance is { isFriendMap: false, IsInHomeMap: true }
            && GuideManager.Instance.JustCheckGuide(GuideID.ModelGuide_OperateMap_Plot, GuideID.ModelGuide_OperateMap) != GuideID.None
        )
        {
            GameEntry.UIPopupMgr.AddPopup(GuideID.ModelGuide_OperateMap_Plot, isCheck: false);
        }
    }
}
