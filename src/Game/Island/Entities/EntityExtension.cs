namespace Vantry.Game;

/// <summary>Shows and hides what stands on a map. Ids are negative and never used twice; 0 means that there is no entity.</summary>
public static class EntityExtension
{
    private const string c_Avatar = "Avatar/Avatar";

    private static int s_SerialId;

    public static int GenerateSerialId(this EntityComponent _) => --s_SerialId;

    /// <param name="entityComponent">The program's entities.</param>
    /// <param name="assetName">The template's short name, such as "EntityUI/UITimer".</param>
    /// <param name="entityGroup">The group in which it is kept.</param>
    /// <param name="priority">The most urgent are built first.</param>
    /// <param name="data">What it is shown with.</param>
    public static void ShowEntity<T>(
        this EntityComponent entityComponent, string assetName, string entityGroup, int priority, EntityData? data) where T : Entity =>
        entityComponent.ShowEntity(typeof(T), assetName, entityGroup, priority, data);

    public static void ShowEntity(
        this EntityComponent entityComponent, Type logicType, string assetName, string entityGroup, int priority, EntityData? data)
    {
        if (data == null)
        {
            Log.Warning("Data is invalid.");
            return;
        }
        entityComponent.ShowEntity(data.Id, logicType, AssetUtility.GetEntityAssetPath(assetName), entityGroup, priority, data);
    }

    /// <summary>Hides it also while it still loads. An id that shows nothing is no fault.</summary>
    public static void TryHideEntity(this EntityComponent entityComponent, int entityId, object? userData = null, bool isShutdown = false)
    {
        if (!isShutdown && (entityComponent.IsLoadingEntity(entityId) || entityComponent.HasEntity(entityId)))
        {
            entityComponent.HideEntity(entityId, userData);
        }
    }

    public static void TryHideEntity(this EntityComponent entityComponent, Entity? entity, object? userData = null, bool isShutdown = false)
    {
        if (!isShutdown && entity is { Node.IsDestroyed: false } && entityComponent.HasEntity(entity.Id))
        {
            entityComponent.HideEntity(entity, userData);
        }
    }

    public static Entity? GetGameEntity(this EntityComponent entityComponent, int entityId) =>
        entityComponent.GetEntity(entityId) as Entity;

    /// <summary>Shows a thing of the board as its row says, or with another template.</summary>
    public static void ShowItemEntity(this EntityComponent entityComponent, Type itemEntityType, ItemEntityData? data, string? name = null)
    {
        if (data == null)
        {
            Log.Warning(name == null ? "Data is invalid." : "ShowItemEntity()方法报错，ItemEntityData is invalid.");
            return;
        }
        entityComponent.ShowEntity(itemEntityType, $"Item/{name ?? data.ItemCtrl.ItemDef.Prefab}", "Item", 110, data);
    }

    /// <summary>Those that fly are kept apart from those that walk.</summary>
    public static void ShowElfEntity(this EntityComponent entityComponent, ElfEntityData data)
    {
        string group = data.ElfInfo.DRElf.MoveType == "Fly" ? "FlyElf" : "Elf";
        entityComponent.ShowEntity<ElfEntity>(GetElfEntityAssetPath(data.ElfInfo), group, 100, data);
    }

    public static string GetElfEntityAssetPath(ElfInfo elfInfo) => $"Elf/{elfInfo.Figure}";

    /// <summary>The template that shows a thing on the map; "" for what has none.</summary>
    public static string GetEntityAssetPath(int configId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        var constants = tables.DTGlobalConstant.Data;
        return configId < 1 ? "" : tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.ElfId => $"Elf/{tables.DTElfConfig[configId].Prefab}",
            ConfigIdType.ItemId => $"Item/{tables.DTItemDef[configId].Prefab}",
            ConfigIdType.StageItemId => $"Item/{tables.DTStageItemDef[configId].Prefab}",
            ConfigIdType.RoleId => configId == constants.PlayerRoleId ? c_Avatar : "",
            ConfigIdType.ElfClothId => $"Elf/{tables.DTElfCloth[configId].Prefab}",
            ConfigIdType.ClothSuitId => c_Avatar,
            ConfigIdType.EmojiId => $"Emoji/{tables.DTEmoji[configId].Prefab}",
            ConfigIdType.InnItemId => $"Renovate/{tables.DTInnItemDef[configId].Prefab}",
            _ => ""
        };
    }
}
