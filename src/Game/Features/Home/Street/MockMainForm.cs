/*
 * Extends the main form with comfort, both the player's total and the value of the entity in the
 * info bar. Build creates the texts, so it has to run before the refreshing methods, which write
 * to them without a null check. OnOpen subscribes to the events that update the total, start the
 * flight of dropped items and react to closed menus.
 */
namespace Vantry.Game;

/// <summary>The main form of the home island.</summary>
public sealed class MockMainForm : MainForm
{
    private Text m_TxtComfort = null!;
    private Text m_InfoBarPanel_Comfort_Txt = null!;
    private UINode m_InfoBarPanel_Comfort_Obj = null!;

    protected override UINode Build()
    {
        var form = base.Build();
        m_TxtComfort = AddAttribute(CurrencyType.Comfort);
        InfoBarTags.Add(
            Ui.Row(Ui.Picture("EntityUI/Comfort", 36), Ui.Text("", Role.Body).As(out m_InfoBarPanel_Comfort_Txt))
                .As(out m_InfoBarPanel_Comfort_Obj)
        );
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        OpenPurses(CurrencyType.CopperCoin, CurrencyType.SpeedUpTime, CurrencyType.Diamond);
        WhileOpen.Subscribe<ComfortUpdateEventArgs>(_ => OnComfortUpdate());
        WhileOpen.Subscribe<ActivityDropEventArgs_Mock>(OnPutActivityResInBackpack);
        WhileOpen.Subscribe<CloseUGuiFormEventArgs>(static e => OnMenuClosed(e.UIFormId));
    }

    protected override void RefreshUserInfo()
    {
        base.RefreshUserInfo();
        OnComfortUpdate();
    }

    protected override void UpdateInfoBarPanel(Entity? entity)
    {
        base.UpdateInfoBarPanel(entity);
        int comfort = entity is MockItemEntity item ? item.Info.ItemDef.Comfort : 0;
        m_InfoBarPanel_Comfort_Txt.Value = comfort.ToString(CultureInfo.InvariantCulture);
        // Null, or an entity that isn't a MockItemEntity, counts as 0, which hides both the
        // comfort entry and the row of tags around it.
        InfoBarTags.ActiveSelf = m_InfoBarPanel_Comfort_Obj.ActiveSelf = comfort > 0;
    }

    protected override MainFormUILocation? GetEntranceMainMapUILocation(DREntranceList entrance) => entrance.GetOperateMapUILocation;

    // The main form stays visible below the menus of its own buttons, so their closing doesn't update the popups by itself.
    private static void OnMenuClosed(UIFormId form)
    {
        // The "or" belongs to the pattern, so the idle check applies to both forms.
        if (form is UIFormId.OrderEntranceForm or UIFormId.MockDevelopEntranceForm && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            UpdatePopup(true);
        }
    }

    private void OnPutActivityResInBackpack(ActivityDropEventArgs_Mock e) =>
        FlyActivityDrop(e.DropType, GameFunctionType.Warehouse, e.StartPos, e.Delay);

    /// <summary>
    /// Reads the current total each time, so the event and RefreshUserInfo can both call it in any
    /// order.
    /// </summary>
    private void OnComfortUpdate() => m_TxtComfort.Value = GameUtility.ConversionUnitOfQuantity(UserDataManager.Instance.GetComfort(), 4);
}
