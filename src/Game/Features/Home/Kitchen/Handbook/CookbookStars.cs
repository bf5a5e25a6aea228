namespace Vantry.Game;

/// <summary>Draws the stars of a recipe: up to five, which stars of another colour replace from the sixth on.</summary>
internal static class CookbookStars
{
    private const int c_StarsPerColor = 5;

    public static LinearBox Create(int star, float size)
    {
        int count = star > c_StarsPerColor ? star - c_StarsPerColor : star;
        var stars = Ui.Stars(count, count, size);
        if (star > c_StarsPerColor)
        {
            foreach (var mark in stars.Children.OfType<Image>())
            {
                mark.Color = Theme.Stop.Lighten(0.4f);
            }
        }

        return stars;
    }
}
