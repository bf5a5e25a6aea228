/*
 * Celebrates a recipe whose id arrives as the form's userData. Build lays out the celebration with
 * empty texts and an empty ingredient row, and OnOpen fills them from the recipe's table row, so
 * nothing can be shown before the id is known. The dish itself comes from DishShow.Served, the
 * variant without its own rays.
 */
namespace Vantry.Game;

/// <summary>Shows a recipe whose ingredients were found out.</summary>
public sealed class CookbookDevelopmentSuccessForm : UGuiForm
{
    private Celebration m_Celebration = null!;
    private Text m_TxtName = null!;
    private Text m_TxtDesc = null!;
    private LinearBox m_Materials = null!;

    protected override UINode Build()
    {
        m_Celebration = new Celebration(
            Scenery.Parlour,
            Texts.Get("UI/Kitchen/FoundOut"),
            OkButton(),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName),
            Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtDesc),
            Ui.Text(Texts.Get("UI/Kitchen/Ingredients"), Role.Note, 0.5f),
            Ui.Row().As(out m_Materials).Sized(0, 150)
        )
        {
            Number = 0,
        };
        m_Materials.MainAlign = Align.Center;
        m_Materials.Gap = 26;
        return m_Celebration;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The id must be passed as a boxed int, because the cast throws on null or another type.
        var row = GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID((int)userData!)!;
        m_TxtName.Value = row.FoodID_Ref!.Name;
        m_TxtDesc.Value = row.FoodID_Ref.Desc;
        m_Celebration.Show(DishShow.Served(row));
        // The row still holds the ingredients of an earlier opening, since closing doesn't clear
        // it. Without this they would pile up.
        m_Materials.DestroyChildren();
        foreach (var need in row.CookbookID_Ref!.ProductNeeded)
        {
            // Add returns the new node, so the ingredient is already in the row when its entrance
            // starts.
            m_Celebration.PopIn(m_Materials.Add(Ingredient(need)));
        }

        Effects.PlayInForm("Common/CongratEff", this, new Vector2(0, 190));
    }

    /// <summary>An ingredient on a dish, with the number needed for a portion.</summary>
    internal static UINode Ingredient(ItemNumGroup need) =>
        Ui.Box(
            120,
            136,
            new Surface("Dish", PageSurfaces.Dish) { Color = Theme.Cream }
                .Sized(116, 90)
                .AtAnchor(0.5f, 1),
            Ui.Picture(UIExtension.GetUIEntityAssetName(need.ID), 84).AtAnchor(0.5f, 1, 0, 2),
            new Text($"×{need.Num}")
            {
                Style = new TextStyle(Theme.HeadingSize, Theme.Ink) { Outline = Theme.Cream, Align = 0.5f },
            }
                .Sized(110, 38)
                .AtAnchor(0.5f, 0)
        );
}
