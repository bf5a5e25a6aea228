namespace Vantry.Game;

/// <summary>Loads single files for the game. The callbacks run in a later frame.</summary>
public static class ResourceExtension
{
    private const int c_ConfigPriority = 100;

    /// <summary>Loads a picture as a sprite with the pivot in its middle.</summary>
    public static void LoadSpriteAsset(
        this ResourceComponent resource,
        string assetName,
        int priority,
        Action<Sprite> onSuccess,
        Action<string>? onFailure = null
    ) => resource.LoadAsset<SKImage>(assetName, priority, picture => onSuccess(picture.ToSprite(0.5f, 0.5f)!), onFailure);

    /// <summary>Finds a picture of an atlas; null if there is none. The atlases are part of the build, so the name is enough.</summary>
    public static void LoadSpriteAssetFromSpriteAtlas(
        this ResourceComponent resource,
        string atlasAssetName,
        string spriteName,
        int priority,
        Action<Sprite?> onSuccess
    ) => MainThread.Post(() => onSuccess(Sprites.Find(spriteName)));

    public static void LoadGuideConfigAsset(this ResourceComponent resource, string path, int priority, Action<string> onSuccess) =>
        resource.LoadAsset(path, priority, onSuccess);

    /// <summary>Loads a text file with the settings of a feature. If it doesn't exist, <c>onLoaded</c> isn't called.</summary>
    public static void LoadConfig(string path, Action<string> onLoaded) =>
        GameEntry.Resource.LoadGuideConfigAsset(path, c_ConfigPriority, onLoaded);
}
