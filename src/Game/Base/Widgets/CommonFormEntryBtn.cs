namespace Vantry.Game;

/// <summary>Data for an entrance that doesn't belong to a function.</summary>
/// <param name="CloseTime">When the entrance closes; 0 for never.</param>
public sealed record CommonFormEntryBtnParam(
    UINode Parent,
    string IconPath,
    string EntryName,
    int Order,
    Action? ClickAction,
    int CloseTime = 0,
    params string[] RedDotPaths
)
{
    /// <summary>The node for the name; null to show it on the button.</summary>
    public UINode? TextParent { get; init; }

    /// <summary>Whether the button is over the map. It is smaller there, with a dark plate behind its name.</summary>
    public bool IsOverMap { get; init; }
}

/// <summary>The button of an entrance that doesn't belong to a function, with a countdown if it closes.</summary>
public sealed class CommonFormEntryBtn : EntryButton
{
    private static readonly SKColor s_Cream = new(255, 252, 231);
    private CommonFormEntryBtnParam m_Param = null!;

    protected internal override void OnOpen(object? userData)
    {
        m_Param = (CommonFormEntryBtnParam)userData!;
        PlaceByOrder(m_Param.Parent, m_Param.Order, m_Param.IsOverMap);
        ShowIcon(m_Param.IconPath);
        LoadText(m_Param.EntryName, m_Param.TextParent);
        SetTextColor(s_Cream, Theme.Ink);
        if (m_Param.CloseTime > 0)
        {
            WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTimeUI());
            ShowTimeUI();
        }

        if (m_Param.RedDotPaths.Length > 0)
        {
            LoadRedDot(m_Param.RedDotPaths);
        }
    }

    protected override void OnClick() => m_Param.ClickAction?.Invoke();

    private void ShowTimeUI()
    {
        if (TimeUtility.JudgeTime(m_Param.CloseTime))
        {
            string left = TimeUtility.FormatNowLeftTime_DayCh(m_Param.CloseTime);
            SetText(m_Param.EntryName == "" ? left : $"{m_Param.EntryName}\n{left}");
        }
        else
        {
            GameEntry.UISubView.TryCloseUISubView(SerialId);
        }
    }
}
