namespace Vantry.Game;

public sealed class UIBuildRedDotEntityData(
    int entityId, Vector3 position, Vector2 offset, int sortingLayerID, int sortingOrder, Quaternion? rotation = null)
    : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required RedDotNode RedDotNode { get; set; }

    /// <summary>Without one an arrow says that the building can be made better.</summary>
    public string Text { get; set; } = "";
    public Action<UIBuildRedDotEntity>? OnShow { get; set; }
}

/// <summary>The mark over a building where something waits.</summary>
public sealed class UIBuildRedDotEntity : EntityUI
{
    private UINode m_RedDot = null!, m_Arrow = null!, m_Plate = null!;
    private Text m_TxtRedDot = null!;
    private RedDotNode? m_RedDotNode;

    internal static UINode Build() => EntityUITemplates.SteadyWidget(
        Ui.Stack(EntityUITemplates.Plate(Theme.Alarm, Ui.Text("", Role.Label).Named("TxtRedDot")).Named("BG").At(0.5f, 0),
            new Surface("Disc", Furniture.Disc, 14) { Color = Theme.Buy }.Sized(52).Named("Arrow").At(0.5f, 0).With(Ui.Picture("HUD/packUp", 32).At(0.5f, 0.5f, 0, 2)))
            .Named("RedDot"));

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        (m_RedDot, m_Arrow, m_Plate, m_TxtRedDot) =
            (Find<UINode>("RedDot"), Find<UINode>("RedDot/Arrow"), Find<UINode>("RedDot/BG"), Find<Text>("RedDot/BG/TxtRedDot"));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIBuildRedDotEntityData)userData!;
        SerRedDot(data.RedDotNode, data.Text);
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_RedDotNode?.RemoveListener(OnRedDotUpdate);
        m_RedDotNode = null;
        base.OnHide(isShutdown, userData);
    }

    public void SerRedDot(RedDotNode redDotNode, string redDotText)
    {
        m_RedDotNode?.RemoveListener(OnRedDotUpdate);
        m_RedDotNode = redDotNode;
        redDotNode.AddListener(OnRedDotUpdate);
        (m_TxtRedDot.Value, m_Arrow.ActiveSelf, m_Plate.ActiveSelf) = (redDotText, redDotText == "", redDotText != "");
        Refresh();
    }

    public void Refresh() => m_RedDot.ActiveSelf = m_RedDotNode?.Value > 0;

    private void OnRedDotUpdate(int value) => Refresh();
}
