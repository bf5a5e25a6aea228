namespace Vantry.Game;

/// <summary>The scene in which an elf calls the weather. The sky changes a few times before the called weather appears.</summary>
public sealed class WeatherSummonAnimForm : UGuiForm
{
    // Faster flicker can make people ill.
    private const float c_IconSeconds = 1 / 6f;
    private const float c_PulseSeconds = 0.18f;
    private const float c_SettleSeconds = 0.5f;
    private const int c_IconChanges = 100;
    private const int c_ElfCalls = 4;

    private Image m_WeatherIcon = null!;
    private UINode m_Elf = null!;
    private int m_TargetId;
    private int m_SummonElfAnimCount;
    private Owned? m_Anim;
    private Owned? m_Pulse;

    protected override UINode Build()
    {
        var page = new ScenePage("", Scenery.Shore);
        page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(95, 180, 560),
            new Image().As(out m_WeatherIcon).FromTopLeft(215, 300, 320, 320),
            new UINode("Elf").As(out m_Elf).Stretched()
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_TargetId = userData is int id ? id : 0;
        m_SummonElfAnimCount = 0;
        var calls = GameEntry.ConfigTable.Tables.DTWeatherCall.DataList;
        m_Pulse = WhileOpen.Own(m_WeatherIcon.ScaleTo(1.2f, c_PulseSeconds).SetEase(Eases.OutCubic).SetLoops(-1, LoopType.Yoyo));
        ShowIcon(calls[Random.Shared.Next(calls.Count)].ID);
        m_Anim = WhileOpen.Repeat(c_IconSeconds, () => ShowIcon(calls[Random.Shared.Next(calls.Count)].ID), c_IconChanges);
        var elf = m_Elf.Add(new ElfView(Species.Petalpip, ElfBody.Idle, 420).StandingAt(375, 1120));
        PlayIdleAnim(elf.Figure);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Elf.DestroyChildren();
        m_WeatherIcon.LocalScale = Vector3.One;
        base.OnClose(isShutdown, userData);
    }

    // The elf turns around after each call.
    private void PlayIdleAnim(Figure elf) =>
        elf.SetAnimation(ElfBody.Cute, loops: false)!.Complete += _ =>
        {
            if (++m_SummonElfAnimCount < c_ElfCalls)
            {
                elf.ScaleX = -elf.ScaleX;
                PlayIdleAnim(elf);
                return;
            }

            m_Anim?.End();
            m_Pulse?.End();
            ShowIcon(m_TargetId);
            elf.SetAnimation(ElfBody.Idle, loops: true);
            WhileOpen.Own(m_WeatherIcon.ScaleTo(1, c_SettleSeconds).OnComplete(Close));
        };

    private void ShowIcon(int callId) => m_WeatherIcon.Sprite = Sprites.Get($"WeatherIcon/Summon_{callId}");
}
