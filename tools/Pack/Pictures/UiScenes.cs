namespace Vantry.Packing;

/// <summary>Small scenes of the interface, most of them drawn like stickers. They use painters of many files, so they have albums of their own.</summary>
internal static class UiScenes
{
    public static IEnumerable<Album> Albums(IEnumerable<TsvRow> icons, TsvRow[] elves)
    {
        var things = new SceneThings(elves.ToDictionary(static row => row["name"], static row => ElfDress.Parse(row["look"])));
        return from folder in icons.Where(static row => row["kind"] is "scene" or "thing").GroupBy(static row => row["name"].Split('/')[0])
            select Album.Of(
                folder.Key + "Scenes",
                [.. folder, .. elves],
                folder.Select(row => new Picture(
                    row["name"],
                    UiPictures.Area,
                    canvas => Draw(canvas, row["kind"] == "scene", sheet => things.Draw(sheet, SceneThings.Parse(row, "picture")))
                ))
            );
    }

    private static void Draw(SKCanvas canvas, bool isSticker, Action<SKCanvas> things)
    {
        if (isSticker)
        {
            UiPictures.Sticker(canvas, things);
        }
        else
        {
            things(canvas);
        }
    }
}
