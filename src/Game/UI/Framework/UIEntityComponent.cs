/*
 * Opens pictures and effects and returns serial ids, by which callers close them. A configuration
 * id is first resolved to an asset name and a type, then takes the same path as a picture opened
 * by name, where Adopt wraps the node in its logic. The Scope extensions add a closing at the
 * scope's end.
 */
namespace Vantry.Game;

/// <summary>What a picture does beyond being one.</summary>
public enum UIEnumType
{
    UIEntity,
    UIEffect,
    UIEntityHead,
    UIEntityGlassPot,
    UIEntityImage,
    UIEntityGameObject,
    UIEntityCookbook
}

/// <summary>Pictures of things and effects within forms.</summary>
public sealed class UIEntityComponent(TemplateComponent templates) : ViewComponent<UIEntityLogic>(templates)
{
    private const int c_Priority = 90;

    /// <summary>Opens the picture of any thing that a configuration id names.</summary>
    public int OpenUIEntity(int configId, UIEntityItemParam param)
    {
        // Both must hold: the jar's id with an ordinary parameter still opens a plain picture.
        var type = configId == GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID && param is UIEntityItemGlassPotParam ? UIEnumType.UIEntityGlassPot : UIEnumType.UIEntity;
        return OpenUIEntity(UIExtension.GetUIEntityAssetName(configId), param, type);
    }

    /// <summary>
    /// The type is part of the name passed to Open, so one asset is named differently as a picture
    /// and as a pot.
    /// </summary>
    public int OpenUIEntity(string assetName, UIEntityItemParam param, UIEnumType type = UIEnumType.UIEntity) =>
        Open(AssetUtility.GetUIEntityAssetPath(assetName), $"{type}:{assetName}", c_Priority, param, node => Adopt((UINode)node, type));

    /// <summary>
    /// Effects aren't wrapped: the node must itself be a UIEntityLogic, or the cast gives null.
    /// </summary>
    public int OpenUIEffect(string assetName, UIEffectItemParam param) =>
        Open(AssetUtility.GetUIEntityAssetPath(assetName), $"{UIEnumType.UIEffect}:{assetName}", c_Priority, param, static node => node as UIEntityLogic);

    public void TryCloseUIEntity(int serialId) => TryClose(serialId);

    /// <summary>
    /// Types other than the glass pot get the plain item.
    /// </summary>
    private static UIEntityItem Adopt(UINode picture, UIEnumType type) => type switch
    {
        UIEnumType.UIEntityGlassPot => new UIEntityItemGlassPot(picture),
        _ => new UIEntityItem(picture)
    };
}

public static class UIEntityExtension
{
    /// <summary>Opens a picture that closes with the scope at the latest.</summary>
    public static int OpenUIEntity(this Scope scope, int configId, UIEntityItemParam param)
    {
        int serialId = GameEntry.UIEntity.OpenUIEntity(configId, param);
        // The caller may close it sooner; the scope then merely tries the same id again.
        scope.OnEnd(() => GameEntry.UIEntity.TryCloseUIEntity(serialId));
        return serialId;
    }

    public static int OpenUIEffect(this Scope scope, string assetName, UIEffectItemParam param)
    {
        int serialId = GameEntry.UIEntity.OpenUIEffect(assetName, param);
        scope.OnEnd(() => GameEntry.UIEntity.TryCloseUIEntity(serialId));
        return serialId;
    }
}
