namespace Vantry.Game;

/// <summary>Draws the stars of a recipe: up to five, which stars of another colour replace from the sixth on.</summary>
internal static class CookbookStars
{
    private const int c_Tier = 5;

    public static LinearBox Create(int star, float size)
    {
        int count = star > c_Tier ? star - c_Tier : star;
        var stars = Ui.Stars(count, count, size);
        if (star > c_Tier)
        {
            foreach (var mark in stars.Children.OfType<Image>())
            {
                mark.Color = Theme.Stop.Light(0.4f);
            }
        }

        return stars;
    }
}
