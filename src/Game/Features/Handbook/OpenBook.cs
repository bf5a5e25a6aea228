namespace Vantry.Game;

/// <summary>A book that lies open before whoever reads in it.</summary>
public static class OpenBook
{
    /// <param name="cover">Its colour.</param>
    /// <param name="pictures">Four, two on each page.</param>
    public static UINode Create(SKColor cover, params ReadOnlySpan<string> pictures)
    {
        var book = new Surface("Book", HomeSurfaces.Book, 16) { Color = cover }.Sized(400, 264);
        for (int i = 0; i < pictures.Length; i++)
        {
            book.Add(Ui.Picture(pictures[i], 104).Around((i / 2 == 0 ? -1 : 1) * 93, (i % 2 == 0 ? -1 : 1) * 56));
        }
        return book.At(0.5f, 0, -30, 20);
    }
}
