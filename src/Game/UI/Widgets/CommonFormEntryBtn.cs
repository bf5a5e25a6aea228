namespace Vantry.Game;

/// <summary>How an entrance that belongs to no function stands in a form.</summary>
/// <param name="CloseTime">When it closes by itself; 0 for never.</param>
public sealed record CommonFormEntryBtnParam(UINode Parent, string IconPath, string EntryName, int Order, Action ClickAction, int CloseTime = 0, params string[] RedDotPaths);

/// <summary>A free entrance, with a countdown where it closes.</summary>
public sealed class CommonFormEntryBtn : EntryButton
{
    private CommonFormEntryBtnParam? m_Param;

    protected internal override void OnOpen(object? userData)
    {
        m_Param = (CommonFormEntryBtnParam)userData!;
        Show(m_Param.Parent, m_Param.Order, m_Param.IconPath, m_Param.EntryName);
        SetGray(false);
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

    protected override void OnClick() => m_Param!.ClickAction();

    private void ShowTimeUI()
    {
        if (!TimeUtility.JudgeTime(m_Param!.CloseTime))
        {
            GameEntry.UISubView.TryCloseUISubView(SerialId);
            return;
        }
        TxtEntrance.Value = TimeUtility.FormatNowLeftTime_DayCh(m_Param.CloseTime);
    }
}
