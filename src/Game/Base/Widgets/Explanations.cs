namespace Vantry.Game;

/// <summary>What signs without words mean: a letter, a star, a figure beside a picture. Players tap them to ask.</summary>
public static class Explanations
{
    /// <summary>Lets a tap on the sign tell what it means. A drag that begins there still scrolls what lies below.</summary>
    /// <param name="term">The name of the text.</param>
    public static T Explained<T>(this T sign, string term)
        where T : UINode => sign.With(new Button("BtnExplain").OnClicked(() => TipsForm.ShowMessage(Texts.Get(term))).Stretched());
}
