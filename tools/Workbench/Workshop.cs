using Vantry.Config;

namespace Vantry.Workbench;

/// <summary>What runs in the workbench: one page of the gallery, or the game itself.</summary>
internal static class Workshop
{
    public static GameLoop Page(Action build) => new(() =>
    {
        Framework.Register(new Motions());
        Framework.Register(new Pointers());
        SpriteFile.Read(Read(SpriteFile.Index), Read);
        Effects.Register([.. EffectFile.Read(Read("Effects.json"))]);
        build();
    });

    private static byte[] Read(string path) => File.ReadAllBytes(Path.Combine(ContentFolder.Path, path));
}
