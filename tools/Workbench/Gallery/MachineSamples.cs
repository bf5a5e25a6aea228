using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.CollectionGatherForm)]
    private static object Machine() => MachineOf(221003, 210104);

    [Sample(UIFormId.SelectCollectionForm)]
    private static object Candidates() =>
        new SelectCollectionFormParam(
            ItemMgr
                .Instance.ItemConfigDic.Where(static each => each.Key.KeyChain != 0)
                .ToDictionary(static each => each.Key, static each => each.Value),
            static _ => { }
        );

    [Sample(UIFormId.SpeedUpTimeUsageForm)]
    private static object Hurry()
    {
        UserDataManager.Instance.SetCurrencyOrProps((int)CurrencyType.SpeedUpTime, 3600);
        return new SpeedUpTimeUsageFormParam((int)TimeUtility.GetClientEpochTimestamp() + 600, null, static _ => { });
    }

    [Sample(UIFormId.ItemInterfaceForm)]
    private static object ToSell() =>
        new ItemInterfaceFormParam(
            210104,
            ItemInterfaceFormParam.Sells,
            CurrencyConfigId: 1,
            ExchangeBuyUnitPrice: 12,
            MaxExchangeBuyNum: 8
        );

    private static AutoMachineItemCtrl MachineOf(int machine, int main)
    {
        var record = new CommonMap.ITEM
        {
            ItemId = "machine",
            ConfigId = (uint)machine,
            MapId = 1,
            Location = 1,
            MasterConfigId = main,
            BreedMaxQuantity = 20,
            BreedQuantity = 7,
            BreedCd = 240,
            AutoStartTime = (int)TimeUtility.GetClientEpochTimestamp() - 100,
        };
        var ctrl = (AutoMachineItemCtrl)ItemCtrl.Create(ItemMgr.AnalysisServerItemData(record)!, 1, notNew: false)!;
        return ctrl;
    }
}
