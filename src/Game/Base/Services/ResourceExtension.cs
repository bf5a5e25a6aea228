namespace Vantry.Game;

/// <summary>Single files as what the game needs them for. Each answer comes in a later frame.</summary>
public static class ResourceExtension
{
    private const int c_ConfigPriority = 100;

    /// <summary>A picture file as a sprite about its middle.</summary>
    public static void LoadSpriteAsset(
        this ResourceComponent resource, string assetName, int priority, Action<Sprite> onSuccess, Action<string>? onFailure = null) =>
        resource.LoadAsset<SKImage>(assetName, priority, picture => onSuccess(picture.ToSprite(0.5f, 0.5f)!), onFailure);

    /// <summary>A picture of an atlas, or null. The build has baked all atlases, so a name alone finds it.</summary>
    public static void LoadSpriteAssetFromSpriteAtlas(
        this ResourceComponent resource, string atlasAssetName, string spriteName, int priority, Action<Sprite?> onSuccess) =>
        MainThread.Post(() => onSuccess(Sprites.Find(spriteName)));

    public static void LoadGuideConfigAsset(this ResourceComponent resource, string path, int priority, Action<string> onSuccess) =>
        resource.LoadAsset(path, priority, onSuccess);

    /// <summary>A text file that configures a feature; without it nothing is called.</summary>
    public static void LoadConfig(string path, Action<string> onLoaded) =>
        GameEntry.Resource.LoadGuideConfigAsset(path, c_ConfigPriority, onLoaded);
}
