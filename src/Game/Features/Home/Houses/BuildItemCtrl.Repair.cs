using CommonMap;

namespace Vantry.Game;

// The repair of a ruin.
public partial class BuildItemCtrl
{
    public override void UpdateInfo(ITEM? server)
    {
        bool wasRuin = Info.IsBuildingToBeRepaired;
        base.UpdateInfo(server);
        if (wasRuin && !Info.IsBuildingToBeRepaired)
        {
            BuildInfo.IsBuildingToBeRepaired = false;
            OnRestorationBuild();
        }
    }

    /// <summary>Called after the repair. The building's record already says that it is repaired.</summary>
    public virtual void OnRestorationBuild()
    {
        IsBuildRestoring = false;
        if (MetaTile is { } place)
        {
            // The repaired building appears where the ruin stood.
            Pos = place.Center;
            int id = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<EffectEntity>("Effect/FieldUnlockEff", "Effect", 100, new EffectEntityData(id, place.Center));
        }

        GameEntry.Sound.PlayUISound(SoundId.Repaired);
        HideEntity();
        ShowEntity(isInit: false, entity => OnRestorationBuildToChackGuide((MockItemEntity)entity));
        RefreshLevelUp();
        RefreshWorkInBuildElfRedDot();
        GameEntry.Event.Fire(this, BuildUnlockEventArgs.Create(this));
    }

    /// <summary>Called when the repaired building is visible, to start the guide that some buildings have.</summary>
    protected virtual void OnRestorationBuildToChackGuide(MockItemEntity entity)
    {
        if (
            MetaTile is { Dead: false }
            && Info.ItemDef is { FirstGetGuide: not GuideID.None } row
            && GuideManager.Instance.JustCheckGuide(row.FirstGetGuide) != GuideID.None
        )
        {
            entity.CheckGuideShowUI(
                Texts.Get(row.FirstGetGuideTXT == "" ? "UIGuideTips/Tags/TapCreate" : row.FirstGetGuideTXT),
                row.GuideShowTime
            );
            GameEntry.CameraManager.SetCameraMove(entity.Node.Position.ToVector2(), 0.5f);
        }
    }
}
