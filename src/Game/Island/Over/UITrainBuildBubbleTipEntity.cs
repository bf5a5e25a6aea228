namespace Vantry.Game;

public sealed class UITrainBuildBubbleTipEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    /// <summary>0 if goods are missing, 1 if the carriage can be loaded, 2 if it is loaded.</summary>
    public int Status { get; set; }
    public int ConfigId { get; set; }
    public int Num { get; set; }
    public bool NeedHelp { get; set; }
    public Action? OnBubbleClick { get; set; }
    public Action<UITrainBuildBubbleTipEntity>? OnShow { get; set; }
}

/// <summary>Shows what a carriage has to carry, and whether the player has it.</summary>
public sealed class UITrainBuildBubbleTipEntity : EntityUI
{
    private readonly UIEntityAnchoring m_UIEntityAnchoring = new();
    private Surface m_Bubble = null!;
    private UINode m_CompletionStatus = null!;
    private UINode m_HelpIcon = null!;
    private Action? m_OnBubbleClick;
    private int m_ConfigId;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            EntityUITemplates
                .Bubble()
                .Named("Bubble")
                .Sized(62, 70)
                .AtAnchor(0.5f, 0)
                .With(
                    Ui.Picture("Attribute/Gift", 48).Named("CompletionStatus").AtAnchor(0.5f, 1, 0, -6),
                    Ui.Picture("EntityUI/help", 32).Named("HelpIcon").AtAnchor(0, 1, -8, 8)
                )
        );

    public void Refresh(int status, int configId, int num, bool needHelp)
    {
        m_Bubble.Variant = status >= CarriageState.Loadable ? 1 : 0;
        m_CompletionStatus.ActiveSelf = status == CarriageState.Loaded;
        m_HelpIcon.ActiveSelf = needHelp;
        if (configId == m_ConfigId)
        {
            return;
        }

        m_ConfigId = configId;
        m_UIEntityAnchoring.Clear();
        if (configId != 0)
        {
            m_UIEntityAnchoring.Show(configId);
        }
    }

    public override void OnClick() => m_OnBubbleClick?.Invoke();

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Bubble = Find<Surface>("Bubble");
        m_CompletionStatus = Find<UINode>("Bubble/CompletionStatus");
        m_HelpIcon = Find<UINode>("Bubble/HelpIcon");
        m_Bubble.Add(m_UIEntityAnchoring.Stretched(7, 14, 7, 7));
        m_UIEntityAnchoring.SiblingIndex = 0;
        AddButton(m_Bubble);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UITrainBuildBubbleTipEntityData)userData!;
        m_OnBubbleClick = data.OnBubbleClick;
        Refresh(data.Status, data.ConfigId, data.Num, data.NeedHelp);
        UpdateUISize();
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_ConfigId = 0;
        m_UIEntityAnchoring.Clear();
        m_OnBubbleClick = null;
        base.OnHide(isShutdown, userData);
    }

    protected override void UpdateUISize() => Rescale(0.62f);
}

/// <summary>Shows that a load is paid twice.</summary>
public sealed class UIDoubleBubbleEntity : EntityUI
{
    internal static UINode Build() => EntityUITemplates.DesignWidget(new Badge("x2", Theme.Buy).Sized(72, 46).AtAnchor(0.5f, 0));

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        UpdateUISize();
    }

    protected override void UpdateUISize() => Rescale(1.2f);
}
