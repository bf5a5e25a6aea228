namespace Vantry.Game;

/// <summary>A prize and its chance in percent.</summary>
public readonly record struct ItemWeightList(int ItemID, float m_ItemGaiLv, int ItemNum = 0, bool Xianding = false);

/// <summary>The content of <c>DrawCardPoolDetailsForm</c>: the rules, and the odds of the prizes.</summary>
public sealed class PoolDetails
{
    /// <summary>The keys of the two pages' titles.</summary>
    public string Toggles1Name = "Common/Rules";
    public string Toggles2Name = "UI/DrawCardPoolDetail/ElfProbability";

    /// <summary>The number of rules, and the beginnings of their keys, which a number from 1 on follows.</summary>
    public int DetailsCount = 4;
    public string LocalText = "UI/DrawCardHelp/Title";
    public string LocalContentText = "UI/DrawCardHelp/Content";

    /// <summary>Whether there is a page of odds.</summary>
    public bool IsOpenTog;
    public Dictionary<Quality, List<ItemWeightList>> QualityDic = [];

    /// <summary>The details of a pool, with the same weights that the server uses.</summary>
    public static PoolDetails Of(DRPrizePool pool)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return new PoolDetails
        {
            IsOpenTog = true,
            QualityDic = DrawRules
                .OddsOf(tables, pool)
                .GroupBy(each => tables.GetItemQuality(each.Prize.ItemID))
                .ToDictionary(
                    static same => same.Key,
                    static same =>
                        same.Select(static each => new ItemWeightList(
                                each.Prize.ItemID,
                                each.Chance,
                                each.Prize.ItemCount,
                                each.Prize.IfLimited
                            ))
                            .ToList()
                ),
        };
    }
}
