namespace Vantry.Game;

/// <summary>A recipe has another star, and what that changes.</summary>
public sealed class CookbookCongratulationsStarUpForm : UGuiForm
{
    private const float c_First = 0.2f, c_Next = 0.15f, c_Pop = 0.3f;

    private readonly PopIns m_Show = new();
    private DishShow m_Dish = null!;
    private UINode m_Stars = null!, m_Price = null!, m_Percent = null!;
    private Button m_BtnSkipAnim = null!;

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("UI/Kitchen/StarredUp"), Scenery.Garden, 460);
        m_Dish = place.Stage.Add(new DishShow(false)).Put(0, 110, 750, 900);
        var lines = Ui.Column(Ui.Row().As(out m_Stars).Sized(0, 70), Ui.Row().As(out m_Price).Sized(0, 60), Ui.Row().As(out m_Percent).Sized(0, 60));
        place.Lay(lines);
        place.Act(OkButton());
        place.Add(new Button().OnClicked(OnBtnSkipAnim).As(out m_BtnSkipAnim).Over());
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var cookbook = (CookbookCtrl)userData!;
        var before = GameEntry.ConfigTable.Tables.DTCookbookStarUp.Get(cookbook.CookbookDef.CookbookID, cookbook.Star - 1);
        m_Dish.Show(cookbook.CookbookDef);
        m_Show.Clear();
        Show(m_Stars, CookbookStars.Create(cookbook.Star - 1, 40), CookbookStars.Create(cookbook.Star, 50));
        Show(m_Price, Ui.Pill(UIExtension.GetUIEntityAssetName((int)CurrencyType.CopperCoin), $"{before?.SellValue}"), Ui.Pill(UIExtension.GetUIEntityAssetName((int)CurrencyType.CopperCoin), $"{cookbook.StarDef?.SellValue}"));
        Show(m_Percent, Ui.Pill("Common/jy_cp_wmgl_icon", CookbookStarUpForm.PercentOf(before)), Ui.Pill("Common/jy_cp_wmgl_icon", CookbookStarUpForm.PercentOf(cookbook.StarDef)));
        Effects.PlayInForm("Common/CongratEff", this, new Vector2(0, 190));
        m_BtnSkipAnim.ActiveSelf = true;
        WhileOpen.Delay(c_First + c_Next * m_Show.Count + c_Pop, OnBtnSkipAnim);
    }

    // Everything at once for those in a hurry.
    private void OnBtnSkipAnim()
    {
        m_BtnSkipAnim.ActiveSelf = false;
        m_Show.Finish();
    }

    private void Show(UINode line, UINode before, UINode after)
    {
        line.DestroyChildren();
        line.With(Ui.Spacer(), before, Ui.Text("→", Role.Heading, 0.5f).Sized(60, 50), after, Ui.Spacer());
        m_Show.Add(after, c_First + c_Next * m_Show.Count, c_Pop);
    }
}
