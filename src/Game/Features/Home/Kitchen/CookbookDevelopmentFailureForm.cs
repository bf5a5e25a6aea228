namespace Vantry.Game;

/// <summary>Shows that the guessed ingredients were wrong, or that a dish was burnt.</summary>
public sealed class CookbookDevelopmentFailureForm : UGuiForm
{
    private DishShow m_Dish = null!;
    private Text m_TxtDesc = null!;
    private UINode m_CookingFailure = null!;

    protected override UINode Build()
    {
        var page = new ScenePage("", Backdrops.Country("house", 1.72f, -20), 470, SheetStyle.Wood) { MinHeight = 240, MaxZoom = 1.08f };
        m_Dish = page.Scene.Add(new DishShow(true)).FromTopLeft(0, 70, 750, 900);
        page.Scene.Add(new Smoke(5).As(out m_CookingFailure).CenteredAt(490, 470));
        page.SetContent(Ui.Column(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtDesc))).Padding = new Padding(80, 0);
        page.SetButtons(OkButton());
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (CookbookDevelopmentFailureFormParam)userData!;
        m_CookingFailure.ActiveSelf = param.Status != CookingFailure.WrongGuess;
        m_TxtDesc.Value = Texts.Get(
            param.Status == CookingFailure.WrongGuess ? "UI/Kitchen/CookbookDevelopmentFailure" : "UI/Kitchen/CookFoodFailure"
        );
        m_Dish.Show(
            GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(param.ConfigId)!,
            shape: param.Status == CookingFailure.WrongGuess ? Ui.UnknownColor : Theme.Ink
        );
        m_Dish.Avatar!.SetAnimation(AvatarBody.Disappoint, loops: true);
    }
}
