using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.UserAgreementAndPrivacyPolicyForm)]
    private static object Papers() =>
        new UserAgreementAndPrivacyPolicyFormParam { Mode = UserAgreementAndPrivacyPolicyFormParam.PrivacyPolicy };

    [Sample(UIFormId.ElfDisplaySelectForm)]
    private static object? Elfs()
    {
        IllustratedManager.Instance.m_HandbookCollectedConfigIds.AddRange(
            GameEntry
                .ConfigTable.Tables.DTElfConfig.DataList.Where(static row => row.Level == 3)
                .Take(14)
                .Select(static row => row.ID)
                .Except(IllustratedManager.Instance.m_HandbookCollectedConfigIds)
        );
        return null;
    }

    [Sample(UIFormId.BackpackForm)]
    private static object? Bag()
    {
        var bag = BackpackMgr.Instance;
        bag.TravellingBagItemBaseUpperLimit = 30;
        int id = 0;
        foreach (
            var row in GameEntry
                .ConfigTable.Tables.DTItemDef.DataList.Where(static row => !row.CantStorage && row.Level > 2)
                .Take(26 - bag.GetItemTotalCount())
        )
        {
            bag.PutInTravellingBag(new TravellingBagItemInfo($"sample{id++}", row, id));
        }

        return null;
    }

    [Sample(UIFormId.CommonExpansionForm)]
    private static object BiggerBag()
    {
        UserDataManager.Instance.SetCurrencyOrProps((int)CurrencyType.BagExpansionItem, 4);
        return new CommonExpansionFormParams(30, CurrencyType.BagExpansionItem);
    }

    [Sample(UIFormId.CommonExpansionSucceededForm)]
    private static object BiggerBagNow() =>
        new CommonExpansionSucceededFormParams
        {
            ExpansionTitle = Texts.Get("UI/Expansion/Backpack/Title"),
            ExpansionDesc = Texts.Get("UI/Expansion/Backpack/IncreaseDesc2"),
            ExpansionBefore = "30",
            ExpansionAfter = "35",
        };

    [Sample(UIFormId.TreasureChestForm)]
    private static object Chest() => ChestOf(230501);

    [Sample(UIFormId.AdChestForm)]
    private static object AdChest() => new AdChestFormParam(ChestOf(230201));

    private static TreasureChestEntity ChestOf(int configId)
    {
        var chest = new TreasureChestEntity();
        chest.SetCtrl(new MergeItemCtrl(ItemMgr.AnalysisServerItemData(new CommonMap.ITEM { ConfigId = (uint)configId })!));
        return chest;
    }

    [Sample(UIFormId.IllustratedForm)]
    private static object? Handbook()
    {
        var book = IllustratedManager.Instance;
        int[] kinds =
        [
            .. GameEntry.ConfigTable.Tables.DTItemDef.DataList.Where(static row => row.Level is > 0 and < 6).Select(static row => row.ID),
            .. GameEntry.ConfigTable.Tables.DTElfConfig.DataList.Where(static row => row.Level < 4).Select(static row => row.ID),
        ];
        book.m_HandbookCollectedConfigIds.AddRange(kinds.Except(book.m_HandbookCollectedConfigIds).ToArray());
        book.HandbookReceviedRewardConfigIds.UnionWith(kinds.Where(static id => id % 7 != 0));
        book.CheckIllustratedRedTip();
        return null;
    }

    [Sample(UIFormId.IllustratedUpgradeForm)]
    private static object HandbookLevel() => new ParamReward([new CommonRewardInfo(3, 5), new CommonRewardInfo(200101, 1)]);
}
