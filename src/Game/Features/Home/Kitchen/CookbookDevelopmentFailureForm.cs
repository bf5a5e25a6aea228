namespace Vantry.Game;

/// <summary>Shows that the guessed ingredients were wrong, or that a dish was burnt.</summary>
public sealed class CookbookDevelopmentFailureForm : UGuiForm
{
    private const int c_Guess = 1;

    private DishShow m_Dish = null!;
    private Text m_TxtDesc = null!;
    private UINode m_CookingFailure = null!;

    protected override UINode Build()
    {
        var place = new Place("", Backdrops.Country("house", 1.72f, -20), 470, Front.Wood) { Least = 240, Nearest = 1.08f };
        m_Dish = place.Stage.Add(new DishShow(true)).Put(0, 70, 750, 900);
        place.Stage.Add(new Smoke(5).As(out m_CookingFailure).Mid(490, 470));
        place.Lay(Ui.Column(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtDesc))).Padding = new Padding(80, 0);
        place.Act(OkButton());
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (CookbookDevelopmentFailureFormParam)userData!;
        m_CookingFailure.ActiveSelf = param.Status != c_Guess;
        m_TxtDesc.Value = Texts.Get(param.Status == c_Guess ? "UI/Kitchen/CookbookDevelopmentFailure" : "UI/Kitchen/CookFoodFailure");
        m_Dish.Show(GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(param.ConfigId)!, shape: param.Status == c_Guess ? Ui.Unknown : Theme.Ink);
        m_Dish.Avatar!.SetAnimation(AvatarBody.Disappoint, loops: true);
    }
}
