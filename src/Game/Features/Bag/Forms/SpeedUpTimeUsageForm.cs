namespace Vantry.Game;

/// <summary>Spends a part of the player's speed-up time on something that takes time.</summary>
public sealed class SpeedUpTimeUsageForm : UGuiForm
{
    private SpeedUpTimeUsageFormParam? m_Param;
    private Text m_TxtTimeLeft = null!;
    private Text m_TxtSelectTime = null!;
    private AmountPicker m_Slider = null!;
    private TextButton m_BtnUse = null!;
    private int m_RemainingSpeedUpTime;
    private int m_LastUpdateTime;

    protected override UINode Build()
    {
        var window = Ui.Window(
            Texts.Get("UI/SpeedUp/Title"),
            600,
            470,
            Ui.Column(
                Ui.Row(
                        Ui.Picture(CurrencyType.SpeedUpTime.Picture, 96),
                        Ui.Column(Ui.Text(Texts.Get("UI/SpeedUp/Left"), Role.Soft), Ui.Text("", Role.Heading).As(out m_TxtTimeLeft))
                            .Flexible()
                    )
                    .Sized(0, 110),
                new AmountPicker().As(out m_Slider),
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSelectTime).Sized(0, 46),
                Ui.Box(0, 4),
                Ui.Button(Texts.Get("UI/SpeedUp/Use"), Theme.Go, OnBtnUse).As(out m_BtnUse).Costly().Named("m_BtnUse").Sized(0, 76)
            ),
            Close
        );
        m_Slider.Changed += seconds =>
            m_TxtSelectTime.Value =
                $"<color=#5E9A3A>{TimeUtility.FormatSecToHMS_Ch(seconds)}</color>/{TimeUtility.FormatSecToHMS_Ch(m_RemainingSpeedUpTime)}";
        return AnimatePanel(window.FitHeight(220).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (SpeedUpTimeUsageFormParam)userData!;
        m_RemainingSpeedUpTime = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.SpeedUpTime);
        Refresh((int)TimeUtility.GetClientEpochTimestamp(), int.MaxValue);
        m_Param.OnOpen?.Invoke();
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (now > m_LastUpdateTime)
        {
            Refresh(now, m_Slider.Count);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_LastUpdateTime = 0;
        m_Param = null;
        base.OnClose(isShutdown, userData);
    }

    // The selected time stays, unless less than that is left.
    private void Refresh(int now, int chosen)
    {
        m_LastUpdateTime = now;
        int left = Math.Max(0, (m_Param?.EndTime ?? 0) - now);
        m_TxtTimeLeft.Value = TimeUtility.SecondToHHMMSS(left);
        m_Slider.Set(Math.Min(m_RemainingSpeedUpTime, left), chosen);
        m_BtnUse.Color = m_Slider.Count > 0 ? Theme.Go : Theme.Off;
    }

    private void OnBtnUse()
    {
        if (m_Slider.Count > 0)
        {
            m_Param?.OnUse(m_Slider.Count);
        }

        Close();
    }
}
