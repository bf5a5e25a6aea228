namespace Vantry.Server;

/// <summary>A street on which everything stands, for whoever wants to see or test what comes late.</summary>
internal static class Furnished
{
    private const int c_PlayerLevel = 40, c_Goods = 30, c_Copper = 50000, c_SpeedUp = 36000;

    /// <summary>Opens all floats, repairs all houses, lets an elf work in each, and fills the cupboard.</summary>
    public static void Street(Player player, int level)
    {
        var nobody = new RESOURCE();
        player.Data.Level = c_PlayerLevel;
        Feature.HappenDue(player);
        foreach (var area in World.Tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Comfort1))
        {
            Server.Street.OpenArea(player.Street, area.Id);
        }
        player.Of<HomeData>().IsGreeted = true;
        foreach (var house in House.All(player).ToArray())
        {
            if (house.IsRuin)
            {
                house.Item.Location = HomeRules.OnStreet;
                Houses.Reward(house);
                Facility.Of(house)?.OnRepaired(house, nobody);
            }
            while (house.Data.Level < Math.Min(level, house.Row.MaxLevel))
            {
                house.Data.Level++;
                Houses.Reward(house);
            }
            if (World.Tables.DTElfConfig.DataList.Find(elf => elf.WorkPlace == house.Row.BuildID) is { } worker)
            {
                player.Give(worker.ID, 2, nobody);
                var elf = player.Data.Elfs.Last(each => each.ConfigId == worker.ID);
                (elf.Action, elf.BuildItemId, house.Data.ElfId) = (Elves.Working, house.Item.ItemId, elf.ElfId);
            }
        }
        foreach (var good in World.Tables.DTHomeItemDef.DataList)
        {
            player.Give(good.ID, c_Goods, nobody);
        }
        Recipes.FindOutAll(player, level);
        Server.Street.RefreshComfort(player, nobody);
        player.Give((int)CurrencyType.CopperCoin, c_Copper, nobody);
        player.Give((int)CurrencyType.SpeedUpTime, c_SpeedUp, nobody);
        player.Give((int)CurrencyType.Diamond, c_Copper, nobody);
        player.News.Clear();
        player.Pushes.Clear();
    }
}
