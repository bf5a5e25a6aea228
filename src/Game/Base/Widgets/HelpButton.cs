namespace Vantry.Game;

/// <summary>Tells how something goes.</summary>
public static class HelpButton
{
    /// <param name="chapter">Of what can be read about the game.</param>
    /// <param name="name">Below it, where it stands among others that have one.</param>
    public static Button To(string chapter, string name = "")
    {
        var button = name == "" ? new RoundButton("UserInfo/help", "", Theme.PaperLine, 56) : new RoundButton("HUD/help", name, Theme.Calm);
        return button.OnClicked(() => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, chapter)).Named("BtnHelp");
    }
}
