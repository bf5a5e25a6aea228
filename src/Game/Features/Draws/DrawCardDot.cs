namespace Vantry.Game;

/// <summary>The red dot of a prize pool, or of a tab with several pools.</summary>
internal sealed class DrawCardDot(string path) : UINode("RedPoint", 26, 26)
{
    private int m_SerialId;

    protected override void OnEnable() =>
        m_SerialId = GameEntry.UISubView.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(this, path) { StartNode = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.DrawCard)) }
        );

    protected override void OnDisable() => GameEntry.UISubView.TryCloseUISubView(m_SerialId);
}
