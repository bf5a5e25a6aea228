using Home;

namespace Vantry.Game;

/// <summary>The school.</summary>
public sealed class TechTreeBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    public TechTreeBuildingInfo TechTreeInfo => (TechTreeBuildingInfo)BuildInfo;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.TechTreeForm, this);

    /// <summary>Begins to study a level, or collects it.</summary>
    public void Study(int techTreeId)
    {
    }

    /// <summary>The record knows it already.</summary>
    public void OnStudy(int techTreeId, WAIT_UNLOCK_TECH_TREE_DATA? study)
    {
        if (GameEntry.ConfigTable.Tables.DTTechTree.GetOrDefault(techTreeId) is { } row && TechTreeInfo.TechTreeNodes.TryGetValue(row.TechID, out var node))
        {
            GameEntry.Event.Fire(this, TechTreeUpdateEventArgs.Create(node));
        }
    }
}
