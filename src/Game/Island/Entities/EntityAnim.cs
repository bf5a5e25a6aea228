namespace Vantry.Game;

/// <summary>Plays the animations and effects of the entity whose node it is attached to.</summary>
public class EntityAnim : Behaviour
{
    private const int c_Priority = 100;

    public virtual void Init(Entity owner) { }

    /// <summary>Attaches an effect to a node of an entity. The effect stays as long as the entity.</summary>
    /// <param name="path">The folder of the effect, such as "Item/{0}".</param>
    /// <param name="assetName">The name of the effect; "" for none.</param>
    /// <param name="parentEntity">The entity that owns the effect.</param>
    /// <param name="parentTrans">The node that carries the effect.</param>
    public static void ShowMountEffect(string path, string? assetName, Entity parentEntity, Node parentTrans)
    {
        if (!SettingManager.Instance.Resolution || string.IsNullOrEmpty(assetName))
        {
            return;
        }

        var data = new EffectEntityData(GameEntry.Entity.GenerateSerialId(), parentEntity.Node.LocalPosition)
        {
            ExistenceTime = 0,
            IsNotChangeSortingLayer = true,
            OnShow = effect => GameEntry.Entity.AttachEntity(effect, parentEntity, parentTrans),
        };

        GameEntry.Entity.ShowEntity<EffectEntity>(string.Format(CultureInfo.InvariantCulture, path, assetName), "Effect", c_Priority, data);
    }
}

/// <summary>Plays the animations of an entity that has a figure with bones.</summary>
public class EntitySpineAnim : EntityAnim
{
    /// <summary>The first figure of the entity; null if there is none.</summary>
    public FigureNode? skeletonAnimation { get; private set; }

    public override void Init(Entity owner) => skeletonAnimation = Node.GetInChildren<FigureNode>(true);

    /// <summary>
    /// Plays a second animation, which moves its own bones until <see cref="EndOverlay"/>. The first one moves the others.
    /// </summary>
    internal void PlayOverlay(string name) => skeletonAnimation?.Figure.SetAnimation(name, loops: true, track: 1);

    internal void EndOverlay() => skeletonAnimation?.Figure.SetEmptyAnimation(track: 1);

    /// <summary>Sets how fast the figure steps, by the speed at which it walks.</summary>
    public void SetWalkSpeed(float unitsPerSecond) => skeletonAnimation?.Figure.Current?.TimeScale = 0.4f + 0.15f * unitsPerSecond;

    public void UpdateSpineSpeed(float speed) => skeletonAnimation?.Figure.TimeScale = speed;

    /// <summary>The duration in seconds; 0 if the figure doesn't have the animation.</summary>
    public float GetAnimDuration(string animName) => skeletonAnimation?.Figure.GetDuration(animName) ?? 0;
}
