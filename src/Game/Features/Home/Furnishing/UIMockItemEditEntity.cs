namespace Vantry.Game;

public sealed class UIMockItemEditEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required MockItemEntity ItemEntity { get; set; }
    public Action<UIMockItemEditEntity>? OnShow { get; set; }
}

/// <summary>The buttons around an item in edit mode: cancel, store, flip and confirm.</summary>
public sealed class UIMockItemEditEntity : EntityUI
{
    private UINode m_BtnStorage = null!;
    private MockItemEntity m_ItemEntity = null!;

    internal static UINode Build() =>
        EntityUITemplates.Widget(
            Ui.Stack(
                    EntityUITemplates.Round("[IgnoreUGUIClick]BtnClose", "EntityUI/edit_close", Theme.Stop, -132, 0),
                    EntityUITemplates.Round("[IgnoreUGUIClick]BtnStorage", "MainUI/Function/Warehouse", Theme.Buy, -45, -26),
                    EntityUITemplates.Round("[IgnoreUGUIClick]BtnFlip", "EntityUI/edit_flip", Theme.Calm, 45, -26),
                    EntityUITemplates.Round("[IgnoreUGUIClick]BtnConfirm", "EntityUI/edit_confirm", Theme.Go, 132, 0)
                )
                .Named("Btns")
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_BtnStorage = Find<UINode>("Btns/[IgnoreUGUIClick]BtnStorage");
        AddButton(Find<UINode>("Btns/[IgnoreUGUIClick]BtnClose"), OnBtnClose);
        AddButton(m_BtnStorage, OnBtnStorage);
        AddButton(Find<UINode>("Btns/[IgnoreUGUIClick]BtnFlip"), OnBtnFlip);
        AddButton(Find<UINode>("Btns/[IgnoreUGUIClick]BtnConfirm"), OnBtnConfirm);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIMockItemEditEntityData)userData!;
        m_ItemEntity = data.ItemEntity;
        var step = OperateMgr.Instance.GetEditItemStepInfo(m_ItemEntity.Info.ItemId);
        m_BtnStorage.ActiveSelf = !OperateMgr.Instance.EnabledStorage || step is not { InPlace: true };
        UpdateUISize();
        data.OnShow?.Invoke(this);
    }

    protected override void UpdateUISize() => Rescale(2.5f);

    private static void LeaveQuickEdit()
    {
        if (OperateMgr.Instance.EnabledQuickEdit)
        {
            OperateMgr.Instance.SetEditModeEnabled(enabled: false, fireEvent: true);
        }
    }

    private static void OnBtnClose()
    {
        OperateMgr.Instance.CancelEditStep();
        GameEntry.GameEntityMoverManager.DeSelect();
        LeaveQuickEdit();
    }

    private void OnBtnStorage()
    {
        OperateMgr.Instance.SetStorageEnabled(enabled: true, fireEvent: true);
        GameEntry.GameEntityMoverManager.DeSelect();
        OperateMgr.Instance.ItemStorage(m_ItemEntity.MockItemCtrl);
        if (OperateMgr.Instance.EnabledQuickEdit)
        {
            OperateMgr.Instance.SetQuickEditEnabled(enabled: false, fireEvent: true);
        }
    }

    private void OnBtnFlip() => OperateMgr.Instance.ItemMirrorFlip(m_ItemEntity.MockItemCtrl);

    private void OnBtnConfirm()
    {
        if (m_ItemEntity.Ctrl is { MetaTile: { } place } item && place.IsFullyOccupiedBy(item, requireSizeCheck: true))
        {
            if (OperateMgr.Instance.EnabledStorage)
            {
                OperateMgr.Instance.SaveEditStep();
            }
            else
            {
                OperateMgr.Instance.SaveEdit(null);
            }

            GameEntry.GameEntityMoverManager.DeSelect();
        }
        else
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoRoomHere);
        }

        LeaveQuickEdit();
    }
}
