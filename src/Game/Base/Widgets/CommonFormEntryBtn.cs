namespace Vantry.Game;

/// <summary>How an entrance that belongs to no function stands in a form.</summary>
/// <param name="CloseTime">When it closes by itself; 0 for never.</param>
public sealed record CommonFormEntryBtnParam(
    UINode Parent, string IconPath, string EntryName, int Order, Action? ClickAction, int CloseTime = 0, params string[] RedDotPaths)
{
    /// <summary>Where its name stands, if not on the button.</summary>
    public UINode? TextParent { get; init; }

    /// <summary>Over the map it is smaller, with its name on a plate.</summary>
    public bool IsOverMap { get; init; }
}

/// <summary>A free entrance, with a countdown below its name where it closes.</summary>
public sealed class CommonFormEntryBtn : EntryButton
{
    private static readonly SKColor s_Cream = new(255, 252, 231), s_Brown = new(146, 96, 77);
    private CommonFormEntryBtnParam m_Param = null!;

    protected internal override void OnOpen(object? userData)
    {
        m_Param = (CommonFormEntryBtnParam)userData!;
        PlaceByOrder(m_Param.Parent, m_Param.Order, m_Param.IsOverMap);
        ShowIcon(m_Param.IconPath);
        LoadText(m_Param.EntryName, m_Param.TextParent);
        SetTextColor(s_Cream, s_Brown);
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
