namespace Vantry.Game;

/// <summary>The school. The mark over it shows the state of its study, not that it can have a new level.</summary>
public sealed class TechTreeBuildItemEntity : BuildItemEntity
{
    public TechTreeBuildItemCtrl? TechTreeBuild => Ctrl as TechTreeBuildItemCtrl;

    public override void RefreshBuildRedDotEntityUI()
    {
        if (TechTreeBuild is not { TechTreeRedDot: { } canStudy, StudyingRedDot: { } studying, StudyEndRedDot: { } done } school)
        {
            HideBuildRedDotEntityUI(false);
            return;
        }

        var (mark, term) = school.TechTreeInfo.StudyingTechTreeNode switch
        {
            null => (canStudy, "UI/TechDef/Btn/CanStudy"),
            { IsStudying: true } => (studying, "UI/TechDef/Btn/Studying"),
            _ => (done, "UI/TechDef/Btn/StudyComplete"),
        };
        ShowBuildRedDot(mark, Texts.Get(term));
    }
}
