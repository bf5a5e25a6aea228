namespace Vantry.Game;

/// <summary>The game for pastries: dough is rolled out to the right thickness.</summary>
public sealed class MakingPastriesMiniGameForm : HoldMiniGameForm
{
    private const float c_RollingSpeed = 7;
    private const float c_DoughHeight = 190;
    private const float c_Flattening = 0.5f;

    private UINode m_FlourDough = null!;
    private UINode m_Hand = null!;
    private Vector2 m_HandPlace;

    protected override int HoldSound => SoundId.Knead;

    protected override UINode BuildScenery() => Backdrops.Country("house", 2, -60);

    protected override void BuildTools(UINode stage)
    {
        stage.Add(new ElfView(Species.Lilybell, ElfBody.Gather, 330).StandingAt(150, 856));
        m_FlourDough = new Surface("Dough", KitchenSurfaces.Dough, 20).Sized(300, c_DoughHeight).AtAnchor(0.5f, 0);
        m_Hand = new Surface("RollingPin", KitchenSurfaces.RollingPin, 20).Sized(420, 76).AtAnchor(0.5f, 1, 0, 40);
        m_HandPlace = m_Hand.AnchoredPosition;
        stage.Add(Ui.Box(300, c_DoughHeight, m_FlourDough, m_Hand).StandingAt(440, 842));
    }

    protected override void ShowTools(bool isHeld)
    {
        // The dough becomes flatter from above, so that it stays on the counter and the rolling pin stays on the dough.
        float thin = MathF.Min(1.3f, m_Progress) * c_Flattening;
        float roll = isHeld ? MathF.Sin((float)Clock.Now * c_RollingSpeed) : 0;
        m_FlourDough.LocalScale = new Vector3(1 + thin * 0.8f, 1 - thin, 1);
        m_Hand.AnchoredPosition = m_HandPlace - new Vector2(0, c_DoughHeight * thin - roll * 10);
        m_Hand.LocalEulerAngles = new Vector3(0, 0, roll * 4);
    }
}
