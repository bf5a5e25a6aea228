/*
 * Ties two switches to the world and club chat flags in SettingManager. Build creates the switches
 * and writes each change to its flag at once, so there is no confirm step. OnOpen copies the flags
 * back into the switches at each opening, which relies on Build having assigned both fields.
 */
namespace Vantry.Game;

/// <summary>Selects the chats whose messages are shown on the island.</summary>
public sealed class ChatSettingForm : UGuiForm
{
    private Switch Tog_World = null!;
    private Switch Tog_Club = null!;

    protected override UINode Build()
    {
        UINode Line(string term, Switch toggle) => Ui.CardRow(88, Ui.Text(Texts.Get(term), Role.Note).Flexible(), toggle);
        Tog_World = new Switch().Named(nameof(Tog_World));
        Tog_Club = new Switch().Named(nameof(Tog_Club));
        // The state is stored without inversion: switching on the line labelled HideWorld writes
        // true.
        Tog_World.Changed += static isOn => SettingManager.WorldChatSetting = isOn;
        Tog_Club.Changed += static isOn => SettingManager.ClubChatSetting = isOn;
        return AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Chat/Title"),
                    620,
                    360,
                    Ui.Column(Line("UI/Chat/HideWorld", Tog_World), Line("UI/Chat/HideClub", Tog_Club)),
                    Close
                )
                .FitHeight(260)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Tog_World.SetSilently(SettingManager.WorldChatSetting);
        Tog_Club.SetSilently(SettingManager.ClubChatSetting);
    }
}
