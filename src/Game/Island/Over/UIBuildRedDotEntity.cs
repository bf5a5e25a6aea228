namespace Vantry.Game;

public sealed class UIBuildRedDotEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required RedDotNode RedDotNode { get; set; }
    public required string Text { get; set; }
    public Action<UIBuildRedDotEntity>? OnShow { get; set; }

    /// <summary>Called when the mark is tapped.</summary>
    public Action? Clicked { get; set; }
}

/// <summary>The mark over a building that has something to do. A tap on it enters the building.</summary>
public sealed class UIBuildRedDotEntity : EntityUI
{
    // Marks with words are wider than a dot, so they are moved inwards, or they would seem to belong to the next building.
    private static readonly Vector2 s_DotOffset = new(-50, -56);

    private UINode m_RedDot = null!;
    private Text m_TxtRedDot = null!;
    private RedDotNode? m_RedDotNode;
    private Action? m_Clicked;

    internal static UINode Build() =>
        EntityUITemplates.SteadyWidget(
            Ui.Stack(
                    EntityUITemplates
                        .Plate(Theme.Buy, Ui.Text("", Role.Note).Named("TxtRedDot"))
                        .Named("BG")
                        .AtAnchor(0.5f, 0, s_DotOffset.X, s_DotOffset.Y)
                )
                .Named("RedDot")
        );

    public override void OnClick() => m_Clicked?.Invoke();

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_RedDot = Find<UINode>("RedDot");
        m_TxtRedDot = Find<Text>("RedDot/BG/TxtRedDot");
        AddButton(Find<UINode>("RedDot/BG"));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIBuildRedDotEntityData)userData!;
        m_Clicked = data.Clicked;
        SerRedDot(data.RedDotNode, data.Text);
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_RedDotNode?.RemoveListener(OnRedDotUpdate);
        m_RedDotNode = null;
        m_Clicked = null;
        base.OnHide(isShutdown, userData);
    }

    public void SerRedDot(RedDotNode redDotNode, string redDotText)
    {
        m_RedDotNode?.RemoveListener(OnRedDotUpdate);
        m_RedDotNode = redDotNode;
        redDotNode.AddListener(OnRedDotUpdate);
        m_TxtRedDot.Value = redDotText;
        Refresh();
    }

    public void Refresh() => m_RedDot.ActiveSelf = m_RedDotNode?.Value > 0;

    private void OnRedDotUpdate(int value) => Refresh();
}
