/*
 * Presents the outcome of cooking, passed as a CookingCompleteFormParam. Build creates the page
 * with a DishShow that includes the player's figure, and OnOpen looks up the recipe, fills the
 * texts and picks the animation and effect. DishShow.Show has to run before the figure is
 * animated, because it creates the figure.
 */
namespace Vantry.Game;

/// <summary>Shows the dishes that were cooked.</summary>
public sealed class CookingCompleteForm : UGuiForm
{
    private ScenePage m_Page = null!;
    private DishShow m_Dish = null!;
    private Text m_Num = null!;
    private Text m_TxtNormalNum = null!;
    private Text m_TxtPerfectNum = null!;
    private Text m_TxtEnoughExpTip = null!;
    private Text m_TxtDesc = null!;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Parlour, 430) { MinHeight = 300, Close = Close };
        m_Dish = m_Page.Scene.Add(new DishShow(true)).FromTopLeft(0, 70, 750, 900);
        var inside = Ui.Column(
            Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtDesc),
            Ui.Text("", Role.Heading, 0.5f).As(out m_Num),
            Ui.Row(Ui.Spacer(), Ui.Text().As(out m_TxtNormalNum), Ui.Text().As(out m_TxtPerfectNum), Ui.Spacer()),
            Ui.Text(Texts.Get("UI/Kitchen/NowMastered"), Role.Note, 0.5f).As(out m_TxtEnoughExpTip)
        );
        m_Page.SetContent(inside);
        m_Page.SetButtons(OkButton());
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (CookingCompleteFormParam)userData!;
        var row = GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(param.ConfigId)!;
        // A doubled result gets the perfect effect even without perfect dishes. With PerfectNum 0
        // and IsDouble true the figure claps too, but the perfect badge and the perfect count stay
        // hidden.
        bool isPerfect = param.PerfectNum > 0 || param.IsDouble;
        m_Page.Sign.SetTitle(row.FoodID_Ref!.Name);
        m_TxtDesc.Value = row.FoodID_Ref.Desc;
        m_Dish.Show(row, param.PerfectNum > 0);
        if (param.PerfectNum > 0)
        {
            // The transition plays once and the looping clap is queued behind it.
            m_Dish.Avatar!.SetAnimation(AvatarBody.IdleToClap, loops: false);
            m_Dish.Avatar.AddAnimation(AvatarBody.Clap, loops: true);
        }
        else
        {
            m_Dish.Avatar!.SetAnimation(param.IsDouble ? AvatarBody.Clap : ElfBody.Idle, loops: true);
        }

        Effects.PlayInForm(isPerfect ? "CookieGame/CookingPerfectEff" : "CookieGame/CookingCompleteEff", this, new Vector2(100, 200));
        GameEntry.Sound.PlayUISound(SoundId.Dish);
        // Num counts the plain dishes alone, so 3 plain and 2 perfect ones are announced as 5.
        m_Num.Value = Texts.Get("UI/Kitchen/CookRewardNum", param.Num + param.PerfectNum);
        m_TxtNormalNum.Value = Texts.Get("UI/Kitchen/PlainDishes", param.Num);
        m_TxtPerfectNum.Value = Texts.Get("UI/Kitchen/PerfectDishes", param.PerfectNum);
        m_TxtPerfectNum.ActiveSelf = param.PerfectNum > 0;
        m_TxtEnoughExpTip.ActiveSelf = param.IsEnoughExp;
    }
}
