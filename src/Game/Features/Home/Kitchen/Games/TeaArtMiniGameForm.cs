/*
 * Draws the holding game as tea poured into a glass. The base form runs the game and calls
 * ShowTools with the state of the button, and this class turns the base's progress into the
 * glass's fill, the stream and the tilt of the pot.
 */
namespace Vantry.Game;

/// <summary>The game for drinks: a glass is filled to the right height.</summary>
public sealed class TeaArtMiniGameForm : HoldMiniGameForm
{
    private GlassView m_Teacup = null!;
    private UINode m_Teapot = null!;
    private UINode m_Stream = null!;

    protected override int HoldSound => SoundId.Pour;

    protected override UINode BuildScenery() => Backdrops.Country("house", 1.85f, -100);

    protected override void BuildTools(UINode stage)
    {
        stage.Add(new ElfView(Species.Frostplum, ElfBody.Cute, 330).StandingAt(620, 856));
        m_Stream = stage.Add(
            new Surface("Tea", static (canvas, rect, _) => canvas.DrawRoundRect(rect, 7, 7, Pen.Fill(Colors.Rgb(0xE39A4C))), 0)
                .Sized(14, 322)
                .StandingAt(246, 824)
        );
        m_Teacup = stage.Add(new GlassView().StandingAt(246, 842));
        m_Teapot = new Surface("Teapot", KitchenSurfaces.Teapot, 30).Sized(320, 240).AtAnchor(0.5f, 0.5f);
        stage.Add(Ui.Box(320, 240, m_Teapot).CenteredAt(400, 470));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        GuideManager.Instance.CheckGuide(GuideID.BuildGuide_ChaGaoFang4, GuideID.None);
    }

    protected override void ShowTools(bool isHeld)
    {
        m_Teacup.SetFill(m_Progress);
        // The pot tilts as soon as the button is held, but the stream waits until the lead-in is
        // over and progress rises above 0. On release it stops, while the fill keeps the level
        // reached unless the touch was interrupted.
        m_Stream.ActiveSelf = isHeld && m_Progress > 0;
        m_Teapot.LocalEulerAngles = new Vector3(0, 0, isHeld ? 24 : 0);
    }
}
