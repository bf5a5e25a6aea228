/*
 * Stacks four buttons in the middle of the screen and keeps the last one, because OnOpen decides
 * by platform whether it is visible. A click on it doesn't end the game yet: it opens a dialog,
 * and only that dialog's confirm callback calls GameEntry.Shutdown.
 */
namespace Vantry.Game;

/// <summary>A menu before the game, of which only the button to quit does something.</summary>
public sealed class MenuForm : UGuiForm
{
    private TextButton m_QuitButton = null!;

    /// <summary>
    /// The buttons take 4 * 72 = 288 of the 324 in height, which leaves 36 for the gaps. Another
    /// button needs a larger height.
    /// </summary>
    protected override UINode Build() =>
        Ui.Column(
                Ui.Button(Texts.Get("Common/Btn/Start"), Theme.Go).Sized(0, 72),
                Ui.Button(Texts.Get("UI/SetOptions/Title"), Theme.Calm).Sized(0, 72),
                Ui.Button(Texts.Get("UI/Menu/About"), Theme.Calm).Sized(0, 72),
                Ui.Button(Texts.Get("Common/Btn/Quit"), Theme.Stop, OnQuitButtonClick).As(out m_QuitButton).Sized(0, 72)
            )
            .Sized(360, 324)
            .AtAnchor(0.5f, 0.5f);

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Programs on iOS must not end themselves.
        m_QuitButton.ActiveSelf = !OperatingSystem.IsIOS();
    }

    private static void OnQuitButtonClick() =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("UI/AskQuitGame.Title"),
                Message = Texts.Get("UI/AskQuitGame.Message"),
                OnClickConfirm = static _ => GameEntry.Shutdown(ShutdownType.Quit),
            }
        );
}
