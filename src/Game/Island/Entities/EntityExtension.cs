namespace Vantry.Game;

/// <summary>Shows and hides the entities of a map. Their ids are negative and never reused; 0 means that there is no entity.</summary>
public static class EntityExtension
{
    private static int s_SerialId;

    public static int GenerateSerialId(this EntityComponent _) => --s_SerialId;

    /// <param name="entityComponent">The component that holds all entities.</param>
    /// <param name="assetName">The template's short name, such as "EntityUI/UITimer".</param>
    /// <param name="entityGroup">The group that the entity belongs to.</param>
    /// <param name="priority">Entities with a higher priority are built first.</param>
    /// <param name="data">The data of the entity.</param>
    public static void ShowEntity<T>(
        this EntityComponent entityComponent,
        string assetName,
        string entityGroup,
        int priority,
        EntityData? data
    )
        where T : Entity => entityComponent.ShowEntity(typeof(T), assetName, entityGroup, priority, data);

    public static void ShowEntity(
        this EntityComponent entityComponent,
        Type logicType,
        string assetName,
        string entityGroup,
        int priority,
        EntityData? data
    )
    {
        if (data == null)
        {
            Log.Warning("Data is invalid.");
            return;
        }

        entityComponent.ShowEntity(data.Id, logicType, AssetUtility.GetEntityAssetPath(assetName), entityGroup, priority, data);
    }

    /// <summary>Hides an entity, even if it is still loading. Ids of no entity are ignored.</summary>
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

    /// <summary>Shows an item of the board with the template of its row, or with the one named.</summary>
    public static void ShowItemEntity(this EntityComponent entityComponent, Type itemEntityType, ItemEntityData? data, string? name = null)
    {
        if (data == null)
        {
            Log.Warning(name == null ? "Data is invalid." : "ShowItemEntity()方法报错，ItemEntityData is invalid.");
            return;
        }

        entityComponent.ShowEntity(itemEntityType, $"Item/{name ?? data.ItemCtrl.ItemDef.Prefab}", "Item", 110, data);
    }

    /// <summary>Shows an elf. Flying elves have a group of their own.</summary>
    public static void ShowElfEntity(this EntityComponent entityComponent, ElfEntityData data)
    {
        string group = data.ElfInfo.DRElf.MoveType == "Fly" ? "FlyElf" : "Elf";
        entityComponent.ShowEntity<ElfEntity>(GetElfEntityAssetPath(data.ElfInfo), group, 100, data);
    }

    public static string GetElfEntityAssetPath(ElfInfo elfInfo) => $"Elf/{elfInfo.Figure}";

    /// <summary>The template of an item on the map; "" if it has none.</summary>
    public static string GetEntityAssetPath(int configId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        var constants = tables.DTGlobalConstant.Data;
        return configId < 1
            ? ""
            : tables.GetConfigIdType(configId) switch
            {
                ConfigIdType.ElfId => $"Elf/{tables.DTElfConfig[configId].FigureName}",
                ConfigIdType.ItemId => $"Item/{tables.DTItemDef[configId].Prefab}",
                ConfigIdType.StageItemId => $"Item/{tables.DTStageItemDef[configId].Prefab}",
                ConfigIdType.RoleId => configId == constants.PlayerRoleId ? EntityTemplates.Avatar : "",
                ConfigIdType.ElfClothId => $"Elf/{tables.DTElfCloth[configId].Prefab}",
                ConfigIdType.ClothSuitId => EntityTemplates.Avatar,
                ConfigIdType.EmojiId => $"Emoji/{tables.DTEmoji[configId].Prefab}",
                ConfigIdType.InnItemId => $"Renovate/{tables.DTInnItemDef[configId].Prefab}",
                _ => "",
            };
    }
}
