namespace Vantry.Game;

public sealed class UIBuildRedDotEntityData(
    int entityId, Vector3 position, Vector2 offset, int sortingLayerID, int sortingOrder, Quaternion? rotation = null)
    : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required RedDotNode RedDotNode { get; set; }
    public required string Text { get; set; }
    public Action<UIBuildRedDotEntity>? OnShow { get; set; }
}

/// <summary>The mark over a building where something waits.</summary>
public sealed class UIBuildRedDotEntity : EntityUI
{
    private UINode m_RedDot = null!;
    private Text m_TxtRedDot = null!;
    private RedDotNode? m_RedDotNode;

    internal static UINode Build() => EntityUITemplates.SteadyWidget(
        Ui.Stack(EntityUITemplates.Plate(Theme.Buy, Ui.Text("", Role.Note).Named("TxtRedDot")).Named("BG").At(0.5f, 0)).Named("RedDot"));

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        (m_RedDot, m_TxtRedDot) = (Find<UINode>("RedDot"), Find<Text>("RedDot/BG/TxtRedDot"));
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
        m_TxtRedDot.Value = redDotText;
        Refresh();
    }

    public void Refresh() => m_RedDot.ActiveSelf = m_RedDotNode?.Value > 0;

    private void OnRedDotUpdate(int value) => Refresh();
}
