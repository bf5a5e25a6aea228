namespace Vantry.Game;

/// <summary>A button that opens an explanation.</summary>
public static class HelpButton
{
    /// <param name="chapter">The name of the texts that are shown.</param>
    /// <param name="name">The label below the button; "" for none.</param>
    public static Button To(string chapter, string name = "")
    {
        var button = name == "" ? new RoundButton("UserInfo/help", "", Theme.PaperLine, 56) : new RoundButton("HUD/help", name, Theme.Calm);
        return button.OnClicked(() => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, chapter)).Named("BtnHelp");
    }
}
