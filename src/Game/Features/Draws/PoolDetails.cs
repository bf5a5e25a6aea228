namespace Vantry.Game;

/// <summary>A prize and how likely it is, in percent.</summary>
public readonly record struct ItemWeightList(int ItemID, float m_ItemGaiLv, int ItemNum = 0, bool Xianding = false);

/// <summary>What <c>DrawCardPoolDetailsForm</c> tells: rules, and the odds of what can be won.</summary>
public sealed class PoolDetails
{
    /// <summary>Terms of the two pages.</summary>
    public string Toggles1Name = "UI/DrawCardPoolDetail/Rules", Toggles2Name = "UI/DrawCardPoolDetail/ElfProbability";

    /// <summary>The rules, and what their terms begin with; a number from 1 on follows.</summary>
    public int DetailsCount = 4;
    public string LocalText = "UI/DrawCardHelp/Title", LocalContentText = "UI/DrawCardHelp/Content";

    /// <summary>Otherwise there is no page of odds.</summary>
    public bool IsOpenTog;
    public Dictionary<Quality, List<ItemWeightList>> QualityDic = [];

    /// <summary>As the server draws.</summary>
    public static PoolDetails Of(DRPrizePool pool)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return new PoolDetails
        {
            IsOpenTog = true,
            QualityDic = DrawRules.OddsOf(tables, pool).GroupBy(each => tables.GetItemQuality(each.Prize.ItemID)).ToDictionary(static same => same.Key,
                static same => same.Select(static each => new ItemWeightList(each.Prize.ItemID, each.Chance, each.Prize.ItemCount, each.Prize.IfLimited)).ToList())
        };
    }
}
