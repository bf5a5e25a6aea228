namespace Vantry.Game;

/// <summary>The kinds of pictures in forms.</summary>
public enum UIEnumType
{
    UIEntity,
    UIEffect,
    UIEntityHead,
    UIEntityGlassPot,
    UIEntityImage,
    UIEntityGameObject,
    UIEntityCookbook,
}

/// <summary>The pictures of items and effects in forms.</summary>
public sealed class UIEntityComponent(TemplateComponent templates) : ViewComponent<UIEntityLogic>(templates)
{
    private const int c_Priority = 90;

    /// <summary>Opens the picture for a configuration id of any kind.</summary>
    public int OpenUIEntity(int configId, UIEntityItemParam param)
    {
        param.configID = configId;
        var type = param is UIEntityItemGlassPotParam ? UIEnumType.UIEntityGlassPot : KindOf(configId);
        return OpenUIEntity(UIExtension.GetUIEntityAssetName(configId), param, type);
    }

    public int OpenUIEntity(int configId, UINode parent) => OpenUIEntity(configId, new UIEntityItemParam { parent = parent });

    public int OpenUIEntity(string assetName, UIEntityItemParam param, UIEnumType type = UIEnumType.UIEntity) =>
        Open(AssetUtility.GetUIEntityAssetPath(assetName), $"{type}:{assetName}", c_Priority, param, node => Adopt((UINode)node, type));

    public int OpenUIEffect(string assetName, UIEffectItemParam param) =>
        Open(
            AssetUtility.GetUIEntityAssetPath(assetName),
            $"{UIEnumType.UIEffect}:{assetName}",
            c_Priority,
            param,
            static node => node as UIEntityLogic
        );

    /// <summary>The open picture with this serial id; null if there is none.</summary>
    public UIEntityLogic? GetUIEnitty(int serialId) => Get(serialId);

    public bool HasUIEnitty(int serialId) => Get(serialId) != null;

    public bool IsLoadingUIEntity(int serialId) => IsLoading(serialId);

    public void CloseAllLoadedUIEntity() => CloseAllLoaded();

    /// <summary>Closes a picture, even if it is still loading. Ids that aren't in use are ignored.</summary>
    public void TryCloseUIEntity(int serialId) => TryClose(serialId);

    private static UIEnumType KindOf(int configId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.UserPersonalityId
                when tables.DTUserPersonality.GetOrDefault(configId) is { PersonalityType: UserPersonalityType.Head } =>
                UIEnumType.UIEntityHead,
            ConfigIdType.HomeItemId
                when tables.DTHomeItemDef.GetOrDefault(configId)
                    is { HomeItemType: HomeItemType.Food or HomeItemType.PerfectFood or HomeItemType.Cookbook } =>
                UIEnumType.UIEntityCookbook,
            ConfigIdType.ClothItemId => UIEnumType.UIEntityImage,
            _ => UIEnumType.UIEntity,
        };
    }

    private static UIEntityItem Adopt(UINode picture, UIEnumType type) =>
        type switch
        {
            UIEnumType.UIEntityHead => new UIEntityItemHead(picture),
            UIEnumType.UIEntityGlassPot => new UIEntityItemGlassPot(picture),
            UIEnumType.UIEntityCookbook => new UIEntityItemCookbook(picture),
            _ => new UIEntityItem(picture),
        };
}

public static class UIEntityExtension
{
    /// <summary>Opens a picture that is closed with the scope, if not earlier.</summary>
    public static int OpenUIEntity(this Scope scope, int configId, UIEntityItemParam param)
    {
        int serialId = GameEntry.UIEntity.OpenUIEntity(configId, param);
        scope.OnEnd(() => GameEntry.UIEntity.TryCloseUIEntity(serialId));
        return serialId;
    }

    public static int OpenUIEntity(this Scope scope, int configId, UINode parent) =>
        scope.OpenUIEntity(configId, new UIEntityItemParam { parent = parent });

    public static int OpenUIEffect(this Scope scope, string assetName, UIEffectItemParam param)
    {
        int serialId = GameEntry.UIEntity.OpenUIEffect(assetName, param);
        scope.OnEnd(() => GameEntry.UIEntity.TryCloseUIEntity(serialId));
        return serialId;
    }
}
