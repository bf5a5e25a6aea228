namespace Vantry.Game;

/// <summary>Shows a dish on a plate, with a light behind it and its quality.</summary>
internal sealed class DishShow : UINode
{
    private readonly bool m_HasAvatar;
    private readonly UINode m_Food;
    private readonly UINode m_Rays;
    private FigureView? m_Avatar;

    /// <param name="hasAvatar">Whether the player's figure stands beside the dish.</param>
    public DishShow(bool hasAvatar)
        : base("Dish")
    {
        m_HasAvatar = hasAvatar;
        float x = hasAvatar ? 490 : 375;
        this.With(
            new Rays(Theme.Lamp, 900).As(out m_Rays).CenteredAt(x, 400),
            new Surface("Dish", PageSurfaces.Dish).Sized(380, 150).CenteredAt(x, 500),
            Ui.Box(10, 10).As(out m_Food).CenteredAt(x, 440),
            new Smoke(1.7f).CenteredAt(x, 330)
        );
    }

    /// <summary>The dish for forms of celebration, which have a light of their own.</summary>
    public static UINode Served(DRCookbook recipe) =>
        Ui.Box(
                380,
                330,
                new Surface("Dish", PageSurfaces.Dish).Sized(380, 150).AtAnchor(0.5f, 0),
                Ui.Picture(UIExtension.GetUIEntityAssetName(recipe.FoodID), 260).AtAnchor(0.5f, 0, 0, 30),
                Ui.QualityBadge((int)recipe.CookbookID_Ref!.Quality, 52).AtAnchor(1, 1, 0, -20),
                new Smoke(1.7f).AtAnchor(0.5f, 1)
            )
            .AtAnchor(0.5f, 0);

    /// <summary>The player's figure in its current outfit; null if it isn't shown.</summary>
    public Figure? Avatar => m_Avatar?.Figure;

    /// <param name="shape">The colour of the dish's outline, for a dish that failed; transparent for the picture itself.</param>
    public void Show(DRCookbook recipe, bool isPerfect = false, SKColor shape = default)
    {
        m_Food.DestroyChildren();
        var food = m_Food.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(recipe.FoodID), 240).AtAnchor(0.5f, 0.5f, 0, 42));
        food.MoveYTo(food.LocalPosition.Y - 38, 0.3f).SetDelay(0.2f);
        m_Rays.ActiveSelf = shape == default;
        if (shape != default)
        {
            food.IsSilhouette = true;
            food.Color = shape;
        }
        else
        {
            m_Food.Add(Ui.QualityBadge((int)recipe.CookbookID_Ref!.Quality).AtAnchor(0.5f, 0.5f, 150, 110));
        }

        if (isPerfect)
        {
            m_Food.Add(Ui.Picture("Common/jy_cp_wmgl_icon", 72).AtAnchor(0.5f, 0.5f, -150, 110));
        }

        if (m_HasAvatar)
        {
            m_Avatar?.Destroy();
            m_Avatar = Add(
                new FigureView(AvatarBody.Create(UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values))
                    .Sized(360, 400)
                    .FromTopLeft(10, 280)
            );
            m_Avatar.Figure.ScaleX = -1;
        }
    }
}
