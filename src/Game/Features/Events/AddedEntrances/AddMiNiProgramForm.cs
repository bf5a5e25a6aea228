/*
 * Shows the steps for one kind of shortcut and takes the player's word that it was made. The
 * opener passes an AddMiNiProgramParam, whose type selects the text in OnOpen and the launch scene
 * in Add. Add then runs the opener's callback and closes the form.
 */
namespace Vantry.Game;

/// <param name="type">0 for the favourites, 1 for the home screen.</param>
/// <param name="action">Called when the game was added.</param>
public sealed record AddMiNiProgramParam(int type, Action? action = null);

/// <summary>Explains how to add the game to the favourites or to the home screen.</summary>
public sealed class AddMiNiProgramForm : UGuiForm
{
    private UINode text_xiaochengxu = null!;
    private UINode text_zhuomian = null!;
    private AddMiNiProgramParam? param;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("Function/AddMiNiProgram"),
                    620,
                    460,
                    Ui.Column(
                        Ui.Box(
                            0,
                            210,
                            Ui.Paragraph(Texts.Get("UI/AddedEntrance/FavouritesSteps"), Role.Body, 0.5f)
                                .As(out text_xiaochengxu)
                                .Stretched(),
                            Ui.Paragraph(Texts.Get("UI/AddedEntrance/HomeScreenSteps"), Role.Body, 0.5f).As(out text_zhuomian).Stretched()
                        ),
                        Ui.Text(Texts.Get("UI/AddedEntrance/NoSuchApp"), Role.Tiny, 0.5f).Sized(0, 30),
                        Ui.Button(Texts.Get("UI/AddedEntrance/Done"), Theme.Go, Add).Named("BtnAdded").Sized(0, 84)
                    ),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        param = userData as AddMiNiProgramParam;
        // Both texts fill the same box, so at most one may be active. With no parameter, or a type
        // other than 0 and 1, both stay hidden.
        text_xiaochengxu.ActiveSelf = param?.type == 0;
        text_zhuomian.ActiveSelf = param?.type == 1;
    }

    private void Add()
    {
        // The scene is set before the callback runs, because AddMiNiProgramView decides from it
        // whether the reward can be taken. Type 0 gives 1104 and type 1 gives 1023, while other
        // types leave the scene as it was.
        HostApp.Scene = param?.type switch
        {
            0 => HostApp.Favourites,
            1 => HostApp.HomeScreen,
            _ => HostApp.Scene,
        };
        param?.action?.Invoke();
        Close();
    }
}
