namespace Vantry.Game;

public sealed class UICurrencyFetchEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation)
{
    public int CurrencyId { get; set; }
    public int CurrencyCount { get; set; }
}

/// <summary>Shows money that was collected.</summary>
public sealed class UICurrencyFetchEntity : UIFetchEntity
{
    private Text m_TxtNumber = null!;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            Ui.Row(
                    Ui.Box(44, 44, Ui.Stack().Named("CurruencyTransfParent").Stretched()).Named("Icon"),
                    Ui.Text("", Role.Label).Named("TxtNumber")
                )
                .Named("Bg")
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnInit(object? userData)
    {
        m_TxtNumber = Find<Text>("Bg/TxtNumber");
        base.OnInit(userData);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UICurrencyFetchEntityData)userData!;
        UpdateUISize();
        m_TxtNumber.Value = $"+{data.CurrencyCount}";
        var parent = Find<UINode>("Bg/Icon/CurruencyTransfParent");
        WhileShown.OpenUIEntity(data.CurrencyId, new UIEntityItemParam { configID = data.CurrencyId, parent = parent });
        Rise();
    }

    protected override void UIReset()
    {
        base.UIReset();
        m_TxtNumber.Value = "";
    }
}
