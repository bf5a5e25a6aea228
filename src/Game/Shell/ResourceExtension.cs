namespace Vantry.Game;

/// <summary>Single files as what the game needs them for. Baked pictures need no loading: <see cref="Sprites"/> knows them by name.</summary>
public static class ResourceExtension
{
    private const int c_ConfigPriority = 100;

    /// <summary>A picture file as a sprite about its middle.</summary>
    public static void LoadSpriteAsset(this ResourceComponent resource, string assetName, int priority, Action<Sprite> onSuccess, Action<string>? onFailure = null) =>
        resource.LoadAsset<SKImage>(assetName, priority, picture => onSuccess(ToSprite(assetName, picture)), onFailure);

    public static void LoadGuideConfigAsset(this ResourceComponent resource, string path, int priority, Action<string> onSuccess) =>
        resource.LoadAsset(path, priority, onSuccess);

    /// <summary>A text file that configures a feature; without it nothing is called.</summary>
    public static void LoadConfig(string path, Action<string> onLoaded) => GameEntry.Resource.LoadGuideConfigAsset(path, c_ConfigPriority, onLoaded);

    private static Sprite ToSprite(string name, SKImage picture)
    {
        float width = picture.Width / Sprites.Scale, height = picture.Height / Sprites.Scale;
        return new Sprite(name, new SpritePage(() => picture), picture.Info.Rect, SKRect.Create(-width / 2, -height / 2, width, height));
    }
}
