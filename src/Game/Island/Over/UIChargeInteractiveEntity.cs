namespace Vantry.Game;

public sealed class UIChargeInteractiveEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    /// <summary>Whether the item is fully charged, and its reward can be taken.</summary>
    public bool IsFull { get; set; }
    public required CommonRewardInfo NeedChargeItemData { get; set; }
    public required CommonRewardInfo ChargeRewardItemData { get; set; }
    public MergeItemEntity? ClickItemEntity { get; set; }

    /// <summary>Charges the item, or takes the reward.</summary>
    public Action<bool>? ClickToUse { get; set; }
    public Action<UIChargeInteractiveEntity>? OnShow { get; set; }
}

/// <summary>Shows what an item needs to be charged, how much it has, and finally its reward.</summary>
public sealed class UIChargeInteractiveEntity : EntityUI
{
    private const float c_ButtonHeight = 60;
    private const float c_Height = 96;

    private UINode m_Charge = null!;
    private UINode m_Reward = null!;
    private UINode m_Bg = null!;
    private UINode m_Content = null!;
    private UINode m_BtnCharge = null!;
    private Bar m_Bar = null!;
    private UIChargeInteractiveEntityData? m_Data;

    internal static UINode Build() =>
        EntityUITemplates.Widget(
            EntityUITemplates.Part(
                "Charge",
                EntityUITemplates.Bubble().Named("Bg").AtAnchor(0.5f, 0, 0, 36),
                Ui.Box(
                        0,
                        0,
                        Ui.Box(70, 70).Named("Icon").AtAnchor(0.5f, 0, -54, 52 + c_ButtonHeight),
                        CreateCountText().AtAnchor(0.5f, 0, -36, 62 + c_ButtonHeight),
                        Ui.Bar(Theme.Calm, 104, 26).Named("Bar").AtAnchor(0.5f, 0, 38, 72 + c_ButtonHeight)
                    )
                    .Named("Content"),
                Ui.Button(Texts.Get("Common/Btn/PutIn"), Theme.Go).Named("Btn").Sized(160, 54).AtAnchor(0.5f, 0, 0, 54)
            ),
            EntityUITemplates.Part(
                "Reward",
                new Button("Btn").Sized(104, 112).With(EntityUITemplates.Bubble(true).Stretched()).AtAnchor(0.5f, 0, 0, 78),
                Ui.Box(74, 74).Named("Icon").AtAnchor(0.5f, 0, 0, 102),
                CreateCountText().AtAnchor(0.5f, 0, 20, 98)
            )
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Charge = Find<UINode>("Charge");
        m_Reward = Find<UINode>("Reward");
        m_Bg = Find<UINode>("Charge/Bg");
        m_Content = Find<UINode>("Charge/Content");
        m_BtnCharge = Find<UINode>("Charge/Btn");
        m_Bar = Find<Bar>("Charge/Content/Bar");
        AddMask(m_Bg);
        AddButton(m_BtnCharge);
        AddButton(Find<UINode>("Reward/Btn"));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIChargeInteractiveEntityData)userData!;
        m_Data = data;
        UpdateUISize();
        m_Charge.ActiveSelf = !data.IsFull;
        m_Reward.ActiveSelf = data.IsFull;
        if (data.IsFull)
        {
            ShowItem("Reward", data.ChargeRewardItemData);
        }
        else
        {
            ShowItem("Charge/Content", data.NeedChargeItemData);
            int charged = data.ClickItemEntity?.Info.ChargedValue ?? 0;
            int needed = data.NeedChargeItemData.Count;
            m_Bar.FillAmount = charged / (float)Math.Max(1, needed);
            m_Bar.Caption = $"{charged}/{needed}";

            // A currency charges the item as soon as the player gets it, so no button is needed.
            var kind = GameEntry.ConfigTable.Tables.GetConfigIdType(data.NeedChargeItemData.configId);
            m_BtnCharge.ActiveSelf = kind != ConfigIdType.CurrencyId;
            float button = m_BtnCharge.ActiveSelf ? c_ButtonHeight : 0;
            m_Content.LocalPosition = new Vector3(0, button - c_ButtonHeight, 0);
            m_Bg.SizeDelta = new Vector2(190, c_Height + button);
        }

        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Charge.ActiveSelf = false;
        m_Reward.ActiveSelf = false;
        m_Data = null;
        base.OnHide(isShutdown, userData);
    }

    public override void OnClick()
    {
        GameEntry.Sound.PlaySound(SoundId.Tap, Node);
        m_Data?.ClickToUse?.Invoke(m_Charge.ActiveSelf);
    }

    protected override void UpdateUISize()
    {
        Rescale(1);
        m_Charge.LocalPosition = new Vector3(0, -80 - 55 * ZoomRatio, 0);
        m_Reward.LocalPosition = new Vector3(0, -175 - 40 * ZoomRatio, 0);
    }

    private static Text CreateCountText() => Ui.Text("", Role.Label, 0.5f).Named("ItemCount");

    private void ShowItem(string part, CommonRewardInfo item)
    {
        WhileShown.OpenUIEntity(item.configId, new UIEntityItemParam { configID = item.configId, parent = Find<UINode>($"{part}/Icon") });
        Find<Text>($"{part}/ItemCount").Value = item.Count.ToString(CultureInfo.InvariantCulture);
    }
}
