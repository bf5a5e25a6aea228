namespace Vantry.Game;

/// <summary>Celebrates the first time that the last item of a chain was made in a stage.</summary>
public sealed class LevelCongratulationReceiveForm : UGuiForm
{
    private UINode m_Hero = null!;
    private Text m_TxtDefName = null!;
    private Text m_TxtDefGetStar = null!;
    private Text m_ClickText = null!;

    protected override UINode Build()
    {
        var form = new UINode("Find");
        form.Stretch();
        form.With(
            new Rays(Theme.Lamp, 900).AtAnchor(0.5f, 0.5f, 0, 60),
            new UINode("Hero", 320, 320).As(out m_Hero).AtAnchor(0.5f, 0.5f, 0, 60),
            Ui.OutlinedText("", 48, Theme.Title.Darken(0.55f)).As(out m_TxtDefName).Sized(700, 70).AtAnchor(0.5f, 0.5f, 0, -190),
            Ui.Row(Ui.Picture("EntityUI/Prism", 64), Ui.OutlinedText("", 44, Theme.Ink).As(out m_TxtDefGetStar).Sized(90, 60))
                .Sized(160, 64)
                .AtAnchor(0.5f, 0.5f, 0, -270),
            Ui.Text(Texts.Get("Common/ClickContinue"), Role.Label, 0.5f).As(out m_ClickText).Sized(600, 40).AtAnchor(0.5f, 0.5f, 0, -350)
        );
        return AnimatePanel(form);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var item = (DRStageItemDef)userData!;
        m_Hero.DestroyChildren();
        m_Hero.Add(
            Ui.Hero(new Image(Sprites.Get("Item/" + item.Prefab)) { PreserveAspect = true }.Sized(260), (int)item.Quality)
                .AtAnchor(0.5f, 0.5f)
        );
        m_TxtDefName.Value = item.Name;
        m_TxtDefGetStar.Value = $"x{item.Star}";
        WhileOpen.EachFrame(() => m_ClickText.ActiveSelf = !IsShielded);
        Effects.PlayInForm("Common/CongratEff", this, new Vector2(0, 60));
    }
}
