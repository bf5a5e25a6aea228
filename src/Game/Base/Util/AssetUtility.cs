/*
 * Puts a folder under one common root, and for some kinds an extension, around an asset name.
 * Nothing is looked up or loaded, so a wrong name still gives a path. Where a method adds no
 * extension, the name goes in as it is and has to bring its own. Only the dictionary path depends
 * on anything besides its arguments.
 */
namespace Vantry.Game;

/// <summary>The paths of each kind of asset.</summary>
public static class AssetUtility
{
    private const string c_Root = "Assets/GameMain/";

    public static string GetConfigAssetPath(string assetName, bool fromBytes) =>
        $"{c_Root}Configs/{assetName}.{(fromBytes ? "bytes" : "txt")}";

    public static string GetDataTableAssetPath(string assetName, bool fromBytes) =>
        $"{c_Root}DataTables/{assetName}.{(fromBytes ? "bytes" : "txt")}";

    /// <summary>
    /// The dot is added here, so the suffix comes without one: "Item" and "json" give
    /// "ConfigTables/Item.json" below the root.
    /// </summary>
    public static string GetConfigTableAssetPath(string assetName, string suffix) => $"{c_Root}ConfigTables/{assetName}.{suffix}";

    /// <summary>
    /// The language is read at the time of the call, so a path kept from before a change of
    /// language still points to the old folder.
    /// </summary>
    public static string GetDictionaryAssetPath(string assetName, bool fromBytes) =>
        $"{c_Root}Localization/{GameEntry.Localization.Language}/Dictionaries/{assetName}.{(fromBytes ? "bytes" : "xml")}";

    public static string GetFontAssetPath(string assetName) => $"{c_Root}Fonts/{assetName}.ttf";

    public static string GetSceneAssetPath(string assetName) => $"{c_Root}Scenes/{assetName}";

    public static string GetMusicAssetPath(string assetName) => $"{c_Root}Music/{assetName}.ogg";

    public static string GetSoundAssetPath(string assetName) => $"{c_Root}Sounds/{assetName}.ogg";

    public static string GetEntityAssetPath(string assetName) => $"{c_Root}Entities/{assetName}";

    public static string GetUIEntityAssetPath(string assetName) => $"{c_Root}UI/UIEntities/{assetName}";

    public static string GetUIFormAssetPath(string assetName) => $"{c_Root}UI/UIForms/{assetName}";

    public static string GetUISubViewAssetPath(string assetName) => $"{c_Root}UI/UISubView/{assetName}";

    public static string GetUISpriteAssetPath(string assetName) => $"{c_Root}UI/UISprites/{assetName}.png";

    public static string GetUISpriteAtlasAssetPath(string assetName) => $"{c_Root}UI/UISprites/{assetName}";

    /// <summary>
    /// The flag changes only the extension; atlases and single pictures share the folder.
    /// </summary>
    public static string GetTextureAssetPath(string assetName, bool fromSpriteatlas) =>
        $"{c_Root}Textures/{assetName}.{(fromSpriteatlas ? "spriteatlas" : "png")}";

    public static string GetPostProcessingProfilePath(string assetName) => $"{c_Root}PostProcessingProfiles/{assetName}";

    public static string GetLanguagesPath(string assetName) => $"{c_Root}Languages/{assetName}";
}
