/*
 * Advertises the claw machine with a button that opens its activity page and closes this form.
 * Build connects the check box to a handler that stores the coming midnight as a time stamp in the
 * settings, and OnOpen derives the state of the box from that stamp.
 */
namespace Vantry.Game;

/// <summary>Announces the claw machine. It opens by itself, unless the player has switched that off for today.</summary>
public sealed class ClawPopForm : UGuiForm
{
    private readonly Check Toggle = new(Texts.Get("UI/ClawMainchView/NotAgainToday")) { Name = "Toggle" };

    protected override UINode Build()
    {
        Toggle.Changed += OnValueChangeTog;
        return AnimatePanel(
            Ui.Window(
                    Texts.Get("Function/ClawMachine"),
                    620,
                    640,
                    Ui.Column(
                        Ui.Picture("ZarIrIzezaZov/icon_ClawMachine", 260),
                        Ui.Paragraph(Texts.Get("Event/About/ClawMachine"), Role.Heading, 0.5f),
                        Ui.Spacer(),
                        Ui.Row(Ui.Spacer(), Toggle.Sized(300, 44), Ui.Spacer()),
                        Ui.Button(Texts.Get("Common/Btn/Go"), Theme.Go, OpenActivityRegularContainerForm).Named("BtnToMachine").Sized(0, 90)
                    ),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The stored stamp equals the next midnight only on the day it was written. After midnight
        // the next one is a day later, so the box shows unticked again without any reset.
        Toggle.SetSilently(SettingManager.OpenClawPopForm == TimeUtility.GetNextDayZeroTimeStamp());
    }

    private static void OnValueChangeTog(bool isOn)
    {
        if (isOn)
        {
            SettingManager.OpenClawPopForm = TimeUtility.GetNextDayZeroTimeStamp();
        }
    }

    private void OpenActivityRegularContainerForm()
    {
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(GameFunctionType.ClawMachine));
        Close();
    }
}
