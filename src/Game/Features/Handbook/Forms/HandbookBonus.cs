/*
 * Adds up the RewardAttr gains of the handbook levels reached so far and turns them into a bonus
 * on elf power and on backpack places, which CreatePills shows as two pills.
 */
namespace Vantry.Game;

/// <summary>The total effects of the handbook's levels.</summary>
internal static class HandbookBonus
{
    public static (int Power, int Places) Of(int level)
    {
        // Level rows add up: at level 3 the gains of rows 1, 2 and 3 count together. At level 0 no
        // row passes the filter.
        AttrNumGroup[] gains =
        [
            .. GameEntry
                .ConfigTable.Tables.DTHandbookLevel.DataList.Where(row => row.Level > 0 && row.Level <= level)
                .SelectMany(static row => row.RewardAttr),
        ];
        return (
            Sum(gains, AttrType.ElfPower, UserDataManager.Instance.GetBaseElfPower()),
            Sum(gains, AttrType.BackpackCapacity, BackpackMgr.Instance.TravellingBagItemBaseUpperLimit)
        );
    }

    public static UINode[] CreatePills(int level)
    {
        var (power, places) = Of(level);
        return
        [
            Ui.Pill("EntityUI/Power", $"+{power}").Explained("Tips/HandbookBonus"),
            Ui.Pill("MainUI/Function/Backpack", $"+{places}").Explained("Tips/HandbookBonus"),
        ];
    }

    /// <summary>
    /// A gain whose Attr_Ref is null matches no type and is left out.
    /// </summary>
    private static int Sum(AttrNumGroup[] gains, AttrType type, int baseValue) =>
        (int)UserDataManager.CalculateAttrBonus([.. gains.Where(gain => gain.Attr_Ref?.AttrType == type)], baseValue);
}
