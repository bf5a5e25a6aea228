namespace Vantry.Game;

public sealed record PowerRiseParam(int totalNum, int addNum);

/// <summary>Shows that the power of the elves has risen.</summary>
public sealed class PowerRiseForm : UGuiForm
{
    private const float c_StartY = -225;

    // Below the large number of a new level, whose title is in the middle.
    private const float c_NewLevelStartY = 367;
    private const float c_RiseHeight = 50;

    // In seconds, as the two below.
    private const float fadeInDuration = 1;
    private const float fadeOutDelay = 2;
    private const float fadeOutDuration = 1;
    private Text m_totalNum = null!;
    private Text m_addNum = null!;
    private Surface m_Background = null!;
    private float m_StartY;

    protected override UINode Build()
    {
        m_Background = new Surface("Rise", Surfaces.Purse, 3).Sized(330, 84).AtAnchor(0.5f, 0.5f);
        m_Background.Add(Ui.Picture(CurrencyType.Power.Picture, 92).AtAnchor(0, 0.5f, -14));
        m_Background.Add(
            Ui.Row(Ui.Text("", Role.Heading).As(out m_totalNum), Ui.Text("", Role.Heading).As(out m_addNum)).Stretched(92, 0, 16)
        );
        m_totalNum.Color = SKColors.White;
        m_addNum.Color = Theme.Go.Lighten(0.3f);
        var form = new UINode("PowerRise");
        form.Stretch();
        form.Add(m_Background);
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (PowerRiseParam)userData!;
        // More power may have come while the form was loading, or may come while it is open.
        int before = param.totalNum - param.addNum;
        ShowNumbers(Math.Max(param.totalNum, UserDataManager.Instance.GetElfPower()), before);
        WhileOpen.Subscribe<ElfPowerUpdateEventArgs>(e => ShowNumbers(e.Power, before));
        m_StartY = c_StartY;
        Show(0);
        WhileOpen.Run(Rise());
    }

    private IEnumerator<Wait> Rise()
    {
        yield return Wait.For(WhileOpen.Tween(0, 1, fadeInDuration, Show));
        // A new level may come up meanwhile. After it, the number stays where it is.
        yield return Wait.For(WhileOpen.Tween(1, 1, fadeOutDelay, Show));
        yield return Wait.For(WhileOpen.Tween(1, 2, fadeOutDuration, Show));
        Close();
    }

    private void ShowNumbers(int total, int before)
    {
        m_totalNum.Value = total.ToString(CultureInfo.InvariantCulture);
        m_addNum.Value = (total - before).ToString("+0;-0", CultureInfo.InvariantCulture);
    }

    // 0 when the form appears, 1 when it is fully visible, 2 when it is gone.
    private void Show(float time)
    {
        m_Background.Alpha = 1 - MathF.Abs(1 - time);
        if (GameEntry.UI.HasUIForm(UIFormId.PlayerLevelUpForm))
        {
            m_StartY = c_NewLevelStartY;
        }

        m_Background.AnchoredPosition = new Vector2(0, m_StartY + c_RiseHeight * time);
    }
}
