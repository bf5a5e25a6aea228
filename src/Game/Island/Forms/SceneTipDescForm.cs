namespace Vantry.Game;

public readonly record struct SceneTipDescFormParam(string TipDescTxt, Vector3 CreatePos);

/// <summary>A short text that rises from a place on the map and fades.</summary>
public sealed class SceneTipDescForm : UGuiForm
{
    private const float c_AppearSeconds = 0.25f;
    private const float c_FadeSeconds = 2;
    private const float c_RiseSeconds = 2.2f;
    private const float c_RiseHeight = 50;

    private readonly TipInstance m_Bg = new();

    protected override UINode Build() => Ui.Stack(m_Bg.AtAnchor(0.5f, 0.5f)).Stretched();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (SceneTipDescFormParam)userData!;
        var start = Camera.Main.WorldToUI(param.CreatePos.ToVector2());
        m_Bg.SetMessage(param.TipDescTxt);
        m_Bg.AnchoredPosition = start;
        m_Bg.LocalScale = Vector3.Zero;
        WhileOpen
            .Tween(0, 1, c_AppearSeconds, scale => m_Bg.LocalScale = new Vector3(scale, scale, 1))
            .SetEase(Eases.OutBack)
            .OnComplete(() =>
            {
                WhileOpen.Tween(1, 0, c_FadeSeconds, value => Alpha = value).SetEase(Eases.InCubic);
                WhileOpen
                    .Tween(0, c_RiseHeight, c_RiseSeconds, y => m_Bg.AnchoredPosition = start + new Vector2(0, y))
                    .SetEase(Eases.OutCubic)
                    .OnComplete(Close);
            });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        Alpha = 1;
        base.OnClose(isShutdown, userData);
    }
}
