/*
 * Lists the short rules of the claw machine, one row with a picture and a title for each, and
 * offers a button that opens a form with the detailed texts.
 */
namespace Vantry.Game;

/// <summary>Shows the rules of the claw machine.</summary>
public sealed class ClawTipsForm : UGuiForm
{
    /// <summary>
    /// Sets both the number of rows and the count passed to the details form. Pictures and titles
    /// are looked up by numbers from 1, so raising it to 4 also needs a picture ending in _4 and a
    /// text TipsTitle4.
    /// </summary>
    private const int c_Rules = 3;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("Common/RuleExplain"),
                    620,
                    300,
                    Ui.Column([
                        .. Enumerable
                            .Range(1, c_Rules)
                            .Select(static rule =>
                                Ui.CardRow(
                                    104,
                                    Ui.Picture($"Activity/ClawMachine/wwj_wwjl_jl_{rule}", 84),
                                    Ui.Text(Texts.Get($"UI/ClawMainchView/TipsTitle{rule}"), Role.Heading).Flexible()
                                )
                            ),
                        Ui.Button(Texts.Get("Common/Btn/More"), Theme.Calm, OpenTipsDetail).Named("BtnMore").Sized(0, 80),
                    ]),
                    Close
                )
                .FitHeight(300)
                .AtAnchor(0.5f, 0.5f)
        );

    private static void OpenTipsDetail() =>
        GameEntry.UI.OpenUIForm(
            UIFormId.DrawCardPoolDetailsForm,
            new PoolDetails
            {
                DetailsCount = c_Rules,
                LocalText = "UI/ClawMainchView/TipsTitle",
                LocalContentText = "UI/ClawMainchView/TipsContent",
            }
        );
}
