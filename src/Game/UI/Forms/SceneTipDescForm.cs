/*
 * Converts the map place from its parameter to a UI position once, on opening, and shows the text
 * there. After a quarter of a second the text rises by 50 and fades, then the form closes itself.
 */
namespace Vantry.Game;

public readonly record struct SceneTipDescFormParam(string TipDescTxt, Vector3 CreatePos);

/// <summary>A few words that rise from a place on the map and fade.</summary>
public sealed class SceneTipDescForm : UGuiForm
{
    private readonly TipInstance m_Bg = new();

    protected override UINode Build()
    {
        var form = new UINode("Tip");
        form.Stretch();
        form.Add(m_Bg.At(0.5f, 0.5f));
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (SceneTipDescFormParam)userData!;
        var start = Camera.Main.WorldToUI(param.CreatePos.ToVector2());
        m_Bg.Initialize(param.TipDescTxt, start);
        WhileOpen.Delay(0.25f, () =>
        {
            WhileOpen.Tween(1, 0, 2, value => m_Bg.Alpha = value).SetEase(Eases.InCubic);
            // The rise closes the form because it outlasts the fade, 2.2 s against 2 s.
            WhileOpen.Tween(start.Y, start.Y + 50, 2.2f, y => m_Bg.AnchoredPosition = new Vector2(start.X, y)).SetEase(Eases.OutCubic).OnComplete(Close);
        });
    }
}
