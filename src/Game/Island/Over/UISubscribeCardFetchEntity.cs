namespace Vantry.Game;

public sealed class UISubscribeCardFetchEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation)
{
    public int SubcsribeId { get; set; }
    public int Day { get; set; }
}

/// <summary>Shows the days of a subscription that a card has brought.</summary>
public sealed class UISubscribeCardFetchEntity : UIFetchEntity
{
    private const float c_IconScale = 0.48f;

    private Text m_TxtDay = null!;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            Ui.Row(Ui.Box(48, 48, new Image().Named("ImgIcon")).Named("Icon"), Ui.Text("", Role.Label).Named("TxtDay"))
                .Named("Bg")
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnInit(object? userData)
    {
        m_TxtDay = Find<Text>("Bg/TxtDay");
        base.OnInit(userData);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UISubscribeCardFetchEntityData)userData!;
        m_TxtDay.Value = "+" + Texts.Get("Common/Day", data.Day);
        if (GameEntry.ConfigTable.Tables.DTSubscribe.GetOrDefault(data.SubcsribeId) is not { } row)
        {
            Log.Error($"订阅表不存在id为 {data.SubcsribeId} 数据表行");
            HideSelf();
            return;
        }

        var icon = Find<Image>("Bg/Icon/ImgIcon");
        var picture = Sprites.Get("Common/" + row.Icon);
        icon.Sprite = picture;
        icon.LocalScale = new Vector3(c_IconScale);
        icon.SizeDelta = new Vector2(picture.Bounds.Width, picture.Bounds.Height);
        Rise();
    }

    protected override void UIReset()
    {
        base.UIReset();
        m_TxtDay.Value = "";
    }
}
