namespace Vantry.Game;

/// <summary>The player's hut. While it can't have a new level, the mark over it shows that the production manual has rewards.</summary>
public sealed class PlayerHutBuildItemEntity : BuildItemEntity
{
    public override void RefreshBuildRedDotEntityUI()
    {
        if (BuildCtrl.CanLevelUp)
        {
            base.RefreshBuildRedDotEntityUI();
        }
        else
        {
            ShowBuildRedDot(ProductionManualMgr.Instance.RedDot, Texts.Get("UI/PlayerHut/BtnProductionManual"));
        }
    }
}
