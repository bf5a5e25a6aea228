namespace Vantry.Game;

/// <summary>Celebrates a recipe's new star and shows its effects.</summary>
public sealed class CookbookCongratulationsStarUpForm : UGuiForm
{
    private Celebration m_Celebration = null!;
    private Text m_TxtName = null!;
    private LinearBox m_Changes = null!;

    protected override UINode Build()
    {
        m_Celebration = new Celebration(
            Scenery.Parlour,
            Texts.Get("UI/Kitchen/StarredUp"),
            OkButton(),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName),
            Ui.Column().As(out m_Changes)
        )
        {
            Number = 0,
        };
        m_Changes.CrossAlign = Align.Center;
        return m_Celebration;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var cookbook = (CookbookCtrl)userData!;
        var before = GameEntry.ConfigTable.Tables.DTCookbookStarUp.Get(cookbook.CookbookDef.CookbookID, cookbook.Star - 1);
        m_TxtName.Value = cookbook.CookbookDef.FoodID_Ref!.Name;
        m_Celebration.Show(DishShow.Served(cookbook.CookbookDef));
        m_Changes.DestroyChildren();
        foreach (
            var change in (ReadOnlySpan<UINode>)
                [
                    Ui.ValueChange(CookbookStars.Create(cookbook.Star - 1, 38), CookbookStars.Create(cookbook.Star, 48), Theme.HeadingSize),
                    Ui.ValueChange(
                        UIExtension.GetUIEntityAssetName((int)CurrencyType.CopperCoin),
                        $"{before?.SellValue}",
                        $"{cookbook.StarDef?.SellValue}",
                        56
                    ),
                    Ui.ValueChange(
                        "Common/jy_cp_wmgl_icon",
                        CookbookStarUpForm.PercentOf(before),
                        CookbookStarUpForm.PercentOf(cookbook.StarDef),
                        56
                    ),
                ]
        )
        {
            m_Celebration.PopIn(m_Changes.Add(change));
        }

        Effects.PlayInForm("Common/CongratEff", this, new Vector2(0, 190));
    }
}
