/*
 * Shows a red dot on a parent node while the marks on its paths add up to more than 0, with the
 * sum as a number if wanted. OnOpen listens to each path through RedDotComponent for as long as
 * the view is open, then calls Refresh for the first state.
 */
namespace Vantry.Game;

public sealed record CommonRedDotUIParam(UINode Parent, params string[] Paths)
{
    public Vector2 Pos { get; init; }
    public RedDotNode? StartNode { get; init; }
    public bool IsShowNum { get; init; }
}

/// <summary>Shows whether, or how many, marks are set on some paths.</summary>
public sealed class CommonRedDotUI : UISubViewLogic
{
    private readonly RedDot m_ImgRedDot;
    private readonly Text m_TxtNum;
    private CommonRedDotUIParam? m_Param;

    public CommonRedDotUI()
    {
        SizeDelta = Preferred = new Vector2(26, 26);
        m_ImgRedDot = Add(new RedDot().Over());
        m_TxtNum = Add(Ui.Text("", Role.Tiny, 0.5f).Over());
        m_TxtNum.Color = SKColors.White;
    }

    public bool IsShown => m_ImgRedDot.ActiveSelf;

    protected internal override void OnOpen(object? userData)
    {
        var param = m_Param = (CommonRedDotUIParam)userData!;
        PlaceIn(param.Parent);
        AnchoredPosition = param.Pos;
        foreach (string path in param.Paths)
        {
            // Creates the node if it is missing; ChangeValue ignores paths that have none.
            GameEntry.RedDot.AddListener(WhileOpen, path, OnRedDotUpdate, param.StartNode);
        }
        Refresh();
    }

    public int GetValue() => m_Param?.Paths.Sum(path => GameEntry.RedDot.GetValue(path, m_Param.StartNode)) ?? 0;

    /// <summary>
    /// The value given is that of one path, so the total is read anew: paths at 2 and 3 show 5.
    /// </summary>
    private void OnRedDotUpdate(int value) => Refresh();

    private void Refresh()
    {
        int value = GetValue();
        m_ImgRedDot.ActiveSelf = value > 0;
        m_TxtNum.Value = m_Param!.IsShowNum && value > 0 ? value.ToString(CultureInfo.InvariantCulture) : "";
    }
}
