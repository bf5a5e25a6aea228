namespace Vantry.Game;

/// <param name="Paths">The paths of the red dots whose values are added.</param>
public sealed record CommonRedDotUIParam(UINode Parent, params string[] Paths)
{
    /// <summary>The position from the middle of the parent.</summary>
    public Vector2 Pos { get; init; }

    /// <summary>The position from the upper right corner of the parent, if it is set.</summary>
    public Vector2? Corner { get; init; }

    /// <summary>The node where the paths start; null for the root.</summary>
    public RedDotNode? StartNode { get; init; }
    public bool IsShowNum { get; init; }
}

/// <summary>Shows a dot if anything is set on its paths, or the sum of the values.</summary>
public sealed class CommonRedDotUI : UISubViewLogic
{
    private const float c_Height = 32;

    private readonly RedDot m_ImgRedDot;
    private readonly Surface m_ImgNumRedDot;
    private readonly Text m_TxtNum;
    private CommonRedDotUIParam m_Param = null!;

    public CommonRedDotUI()
    {
        SizeDelta = Preferred = new Vector2(26, 26);
        m_ImgRedDot = Add(new RedDot().Stretched());
        m_ImgNumRedDot = Add(new Surface("NumRedDot", Paint, 2).Sized(c_Height, c_Height).AtAnchor(0.5f, 0.5f));
        m_TxtNum = m_ImgNumRedDot.Add(new Text { Style = new TextStyle(20, SKColors.White) { Align = 0.5f } }.Stretched());
    }

    /// <summary>Whether the dot is shown.</summary>
    public bool IsLit => m_ImgRedDot.ActiveSelf || m_ImgNumRedDot.ActiveSelf;

    protected internal override void OnOpen(object? userData)
    {
        m_Param = (CommonRedDotUIParam)userData!;
        AttachToParent(m_Param.Parent);
        var (anchor, place) = m_Param.Corner is { } corner ? (1, corner) : (0.5f, m_Param.Pos);
        this.AtAnchor(anchor, anchor, place.X, place.Y);
        foreach (string path in m_Param.Paths)
        {
            var node = GameEntry.RedDot.AddListener(path, OnRedDotUpdate, m_Param.StartNode);
            WhileOpen.OnEnd(() => node.RemoveListener(OnRedDotUpdate));
        }

        Refresh();
    }

    public int GetValue() => m_Param.Paths.Sum(path => GameEntry.RedDot.GetValue(path, m_Param.StartNode));

    public void Refresh()
    {
        int value = GetValue();
        m_ImgRedDot.ActiveSelf = value > 0 && !m_Param.IsShowNum;
        m_ImgNumRedDot.ActiveSelf = value > 0 && m_Param.IsShowNum;
        m_TxtNum.Value = value.ToString(CultureInfo.InvariantCulture);
        m_ImgNumRedDot.SizeDelta = new Vector2(MathF.Max(c_Height, m_TxtNum.PreferredSize.X + 16), c_Height);
    }

    private void OnRedDotUpdate(int value) => Refresh();

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawRoundRect(rect, c_Height / 2, c_Height / 2, Pen.Fill(SKColors.White));
        canvas.DrawPlate(rect.Inset(2.5f), c_Height / 2 - 2.5f, Theme.Alarm.Lighten(0.15f), Theme.Alarm);
    }
}
