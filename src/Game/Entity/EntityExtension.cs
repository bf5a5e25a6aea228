namespace Vantry.Game;

/// <summary>Shows and hides what stands on a map. Ids are negative and never used twice; 0 means that there is no entity.</summary>
public static class EntityExtension
{
    private static int s_SerialId;

    public static int GenerateSerialId(this EntityComponent _) => --s_SerialId;

    /// <param name="entityComponent">The program's entities.</param>
    /// <param name="assetName">The template's short name, such as "EntityUI/UITimer".</param>
    /// <param name="entityGroup">The group in which it is kept.</param>
    /// <param name="priority">The most urgent are built first.</param>
    /// <param name="data">What it is shown with.</param>
    public static void ShowEntity<T>(this EntityComponent entityComponent, string assetName, string entityGroup, int priority, EntityData? data) where T : Entity =>
        entityComponent.ShowEntity(typeof(T), assetName, entityGroup, priority, data);

    public static void ShowEntity(this EntityComponent entityComponent, Type logicType, string assetName, string entityGroup, int priority, EntityData? data)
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

    public static Entity? GetGameEntity(this EntityComponent entityComponent, int entityId) => entityComponent.GetEntity(entityId) as Entity;
}
