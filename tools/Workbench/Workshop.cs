using Vantry.Config;

namespace Vantry.Workbench;

/// <summary>What a page needs of the game's content, read from the files that the build packed.</summary>
internal static class Workshop
{
    public static void Open()
    {
        Framework.Register(new Motions());
        SpriteFile.Read(Read(SpriteFile.Index)!, Read);
        Effects.Register([.. EffectFile.Read(Read("Effects.json"))]);
    }

    private static byte[]? Read(string path) => File.ReadAllBytes(Path.Combine(ContentFolder.Path, path));
}
