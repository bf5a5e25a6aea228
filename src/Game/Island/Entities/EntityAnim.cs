namespace Vantry.Game;

/// <summary>How an entity moves and what plays on it. It sits on the entity's node.</summary>
public class EntityAnim : Behaviour
{
    private const int c_Priority = 100;

    public virtual void Init(Entity owner)
    {
    }

    /// <summary>Hangs an effect on a part of an entity. It stays until the entity goes.</summary>
    /// <param name="path">Where effects of this kind lie, such as "Item/{0}".</param>
    /// <param name="assetName">The effect; none for "".</param>
    /// <param name="parentEntity">Whose effect it is.</param>
    /// <param name="parentTrans">The part that carries it.</param>
    public static void ShowMountEffect(string path, string? assetName, Entity parentEntity, Node parentTrans)
    {
        if (!SettingManager.Instance.Resolution || string.IsNullOrEmpty(assetName))
        {
            return;
        }
        var data = new EffectEntityData(GameEntry.Entity.GenerateSerialId(), parentEntity.Node.LocalPosition)
        {
            ExistenceTime = 0, IsNotChangeSortingLayer = true,
            OnShow = effect => GameEntry.Entity.AttachEntity(effect, parentEntity, parentTrans)
        };
        GameEntry.Entity.ShowEntity<EffectEntity>(string.Format(CultureInfo.InvariantCulture, path, assetName), "Effect", c_Priority, data);
    }
}

/// <summary>The same for an entity with a jointed figure.</summary>
public class EntitySpineAnim : EntityAnim
{
    /// <summary>The first figure on the entity, if it has one.</summary>
    public FigureNode? skeletonAnimation { get; private set; }

    public override void Init(Entity owner) => skeletonAnimation = Node.GetBelow<FigureNode>(true);

    /// <summary>Plays over everything else, on the bones that it names, until <see cref="EndOver"/>.</summary>
    public void PlayOver(string name) => skeletonAnimation?.Figure.SetAnimation(name, true, track: 1);

    public void EndOver() => skeletonAnimation?.Figure.SetEmptyAnimation(track: 1);

    /// <summary>Who hurries takes quicker steps.</summary>
    public void SetPace(float unitsPerSecond) => skeletonAnimation?.Figure.Current?.TimeScale = 0.4f + 0.15f * unitsPerSecond;

    public void UpdateSpineSpeed(float speed) => skeletonAnimation?.Figure.TimeScale = speed;

    /// <summary>Seconds; 0 for an animation that it doesn't have.</summary>
    public float GetAnimDuration(string animName) => skeletonAnimation?.Figure.GetDuration(animName) ?? 0;
}
