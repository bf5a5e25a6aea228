using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.CollectionGatherForm)]
    private static object Machine() => MachineOf(221003, 210104);

    [Sample(UIFormId.SelectCollectionForm)]
    private static object Candidates() => new SelectCollectionFormParam(ItemMgr.Instance.ItemConfigDic.Where(static each => each.Key.KeyChain != 0)
        .ToDictionary(static each => each.Key, static each => each.Value), static _ => { });

    private static AutoMachineItemCtrl MachineOf(int machine, int main)
    {
        var record = new CommonMap.ITEM
        {
            ItemId = "machine", ConfigId = (uint)machine, MapId = 1, Location = 1, MasterConfigId = main, BreedMaxQuantity = 20, BreedQuantity = 7, BreedCd = 240,
            AutoStartTime = (int)TimeUtility.GetClientEpochTimestamp() - 100
        };
        var ctrl = (AutoMachineItemCtrl)ItemCtrl.Create(ItemMgr.AnalysisServerItemData(record)!, 1, false)!;
        return ctrl;
    }
}
