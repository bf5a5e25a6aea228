namespace Vantry.Game;

/// <summary>Dough is rolled out until it is just thin enough.</summary>
public sealed class MakingPastriesMiniGameForm : HoldMiniGameForm
{
    private const float c_Rolling = 7;

    private UINode m_FlourDough = null!, m_Hand = null!;

    protected override int HoldSound => 24102;

    protected override UINode BuildScenery() => Backdrops.Country("house", 2, -60);

    protected override void BuildTools(UINode stage)
    {
        stage.Add(new ElfView("1201", ElfBody.Gather, 330).Stand(150, 856));
        m_FlourDough = stage.Add(new Surface("Dough", KitchenSurfaces.Dough, 20).Sized(300, 190).Stand(440, 842));
        m_Hand = stage.Add(new Surface("RollingPin", KitchenSurfaces.RollingPin, 20).Sized(420, 76).Mid(440, 690));
    }

    protected override void ShowTools(bool isHeld)
    {
        float thin = MathF.Min(1.3f, m_Progress);
        m_FlourDough.LocalScale = new Vector3(1 + thin * 0.42f, 1 - thin * 0.5f, 1);
        float roll = isHeld ? MathF.Sin((float)Clock.Now * c_Rolling) : 0;
        m_Hand.AnchoredPosition = new Vector2(m_Hand.AnchoredPosition.X, (isHeld ? -720 - (1 - thin * 0.5f) * -40 : -652) + roll * 14);
        m_Hand.LocalEulerAngles = new Vector3(0, 0, roll * 4);
    }
}
