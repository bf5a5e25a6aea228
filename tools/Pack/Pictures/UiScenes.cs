namespace Vantry.Packing;

/// <summary>Small scenes of the interface, cut out like stickers. They need painters from everywhere, so they have albums of their own.</summary>
internal static class UiScenes
{
    public static IEnumerable<Album> Albums(IEnumerable<TsvRow> icons, TsvRow[] elves)
    {
        var things = new SceneThings(elves.ToDictionary(static row => row["name"], static row => ElfDress.Parse(row["look"])));
        return
            from folder in icons.Where(static row => row["kind"] == "scene").GroupBy(static row => row["name"].Split('/')[0])
            select Album.Of(folder.Key + "Scenes", [.. folder, .. elves], folder.Select(row => new Picture(row["name"], UiPictures.Area,
                canvas => UiPictures.Sticker(canvas, sticker => things.Draw(sticker, SceneThings.Parse(row, "picture"))))));
    }
}
