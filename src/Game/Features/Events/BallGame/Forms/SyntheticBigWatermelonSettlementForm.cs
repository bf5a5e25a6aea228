/*
 * Shows points, drops and bonus factor of a finished game, together with the player's total. Build
 * creates the four lines and keeps their text fields; OnOpen fills them from the parameter and
 * then starts the celebration, so the form must be opened with a
 * SyntheticBigWatermelonSettlementFormParam.
 */
namespace Vantry.Game;

/// <summary>The result of a game.</summary>
/// <param name="Rate">The factor for the points, which grows with the length of the game.</param>
public sealed record SyntheticBigWatermelonSettlementFormParam(float Rate, int Point, int StepNum);

/// <summary>Shows the result of a game.</summary>
public sealed class SyntheticBigWatermelonSettlementForm : UGuiForm
{
    private Celebration m_Place = null!;
    private Text m_TxtRate = null!;
    private Text m_TxtPoint = null!;
    private Text m_TxtTotalPoint = null!;
    private Text m_TxtStepNum = null!;

    protected override UINode Build()
    {
        // Each call of Line hands its text out into a field, which OnOpen fills later.
        return m_Place = new Celebration(
            Scenery.Parlour,
            Texts.Get("UI/MatchSuperEleven/AllAwake"),
            OkButton(),
            Line(CurrencyType.MatchSuperElevenPoints.Picture, Texts.Get("UI/MatchSuperEleven/ThisGame"), out m_TxtPoint),
            Line("Activity/MatchSuperEleven/Small/1", Texts.Get("UI/MatchSuperEleven/TuckedIn"), out m_TxtStepNum),
            Line("HUD/star", Texts.Get("UI/MatchSuperEleven/StayedUpLate"), out m_TxtRate),
            Line(CurrencyType.MatchSuperElevenPoints.Picture, Texts.Get("UI/MatchSuperEleven/AllTogether"), out m_TxtTotalPoint)
        );

        static UINode Line(string picture, string name, out Text value) =>
            Ui.CardRow(
                72,
                Ui.Picture(picture, 52),
                Ui.Text(name, Role.Body).Flexible(),
                Ui.Text("", Role.Heading, 1).As(out value).Sized(220, 44)
            );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Taken apart in the order of the record's parameters. Point and StepNum are both int, so
        // swapping them would go unnoticed by the compiler.
        var (rate, points, steps) = (SyntheticBigWatermelonSettlementFormParam)userData!;
        // Shows at most one decimal, with a point in any language: 1.5 gives ×1.5 and 2 gives ×2.
        m_TxtRate.Value = $"×{rate.ToString("0.#", CultureInfo.InvariantCulture)}";
        m_TxtPoint.Value = $"{points}";
        m_TxtStepNum.Value = $"{steps}";
        // The total comes from the player's purse and not from the parameter.
        m_TxtTotalPoint.Value = GameResourceMgr.GetResourceNumText((int)CurrencyType.MatchSuperElevenPoints);
        m_Place.Show(Ui.Picture("Activity/MatchSuperEleven/Small/9", 300).AtAnchor(0.5f, 0));
        m_Place.Number = 0;
    }
}
