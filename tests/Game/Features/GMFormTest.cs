/*
 * Works the testers' panel and the commands behind it: things are searched, given and taken, elves
 * and islands cleaned, and a house raised. The panel's labels carry the count, as in "Gold (200)",
 * so tapping or finding a label also checks the number. GiveAndTake does this for one kind of
 * thing; the other tests tap through the form or call GMManager directly and read the managers
 * afterwards.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class GMFormTest : PlayTest
{
    [Fact]
    public void Testers_find_things_by_category_and_give_or_take_them()
    {
        EnterIsland();
        Hand.Open(UIFormId.GMForm);
        Hand.Tap("Search_InputField");
        // Part of the name in lower case has to be enough to find the category HuoBi.
        Hand.Type("huob");
        Hand.Wait(0.2f);
        Hand.Tap("HuoBi");
        Hand.Tap("Gold (200)");
        Hand.Tap("Cacle_NumInputField");
        Hand.Type("25");
        Hand.Tap("BtnCacleIncrease");
        Hand.WaitFor("the gold", () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold) == 225);
        Hand.WaitFor("the reward", () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(GameEntry.UI.GetUIForm(UIFormId.RewardInfoForm)!);

        Hand.Tap("Gold (225)");
        // The field still holds 25, so the reduction leads from 225 back to 200.
        Hand.Tap("BtnCacleReduce");
        Hand.WaitFor("less gold", () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold) == 200);
    }

    [Fact]
    public void Elves_and_goods_go_as_they_came()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        GiveAndTake(nameof(HomeItemType.Crop), HomeItemId.Carrot);
        GiveAndTake(nameof(Categories.HuaBao), 100101);
        int things = ItemMgr.Instance.ItemDic.Count;
        GMManager.C_GM_CLEAN(GMManager.CleanElves);
        // Only elves without work are removed. Those with a WorkBuildItemId have to stay, and no
        // thing on the map may vanish with them.
        Hand.WaitFor("no idle elves", static () => ElfMgr.Instance.AllElfDic.Values.All(static elf => elf.WorkBuildItemId != ""));
        Assert.NotEmpty(ElfMgr.Instance.AllElfDic);
        Assert.Equal(things, ItemMgr.Instance.ItemDic.Count);
        GMManager.C_GM_CLEAN(GMManager.CleanIslands);
        Hand.WaitFor(
            "an empty island",
            static () => ItemMgr.Instance.ItemDic.Values.All(static item => item.Info.ItemDef.IsElfHouse || item.Info.MapId == Map.Cloudrow)
        );
    }

    [Fact]
    public void A_house_rises_as_high_as_it_can()
    {
        const int bakery = 600012;
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 2));
        Hand.GoTo(Map.Cloudrow);
        var house = BuildingMgr.Instance.GetBuildingInfo(bakery)!;
        int highest = house.BuildDef.MaxLevel;
        Hand.Open(UIFormId.GMForm);
        Hand.Wait(0.5f);
        Hand.Tap(Texts.Get("UI/GM/Progress"));
        Hand.Wait(0.2f);
        ((InputField)Hand.WaitForNode(Texts.Get("UI/GM/Building"))).Value = $"{bakery}";
        // 2 is the present level and highest + 1 is beyond the last one, so neither may change
        // anything: the next round still finds level 2. Only the third value raises the house.
        foreach (int level in (int[])[2, highest + 1, highest])
        {
            ((InputField)Hand.WaitForNode(Texts.Get("UI/GM/Level"))).Value = $"{level}";
            Assert.Equal(2, house.Level);
            Hand.Tap(Texts.Get("Common/Btn/Raise"));
            Hand.Wait(0.5f);
        }

        Hand.WaitForNode(nameof(BuildCongratulationLevelUpForm));
        Assert.Equal(highest, house.Level);
        Assert.Empty(Errors);
    }

    // The row in the panel counts along.
    private void GiveAndTake(string kind, int id)
    {
        Hand.Open(UIFormId.GMForm);
        ((InputField)Hand.WaitForNode("Search_InputField")).Value = kind;
        Hand.Wait(0.5f);
        Hand.Tap("BtnSearch");
        Hand.Wait(0.2f);
        // Single demands exactly one row with this id in the search result. The label is built as
        // the panel shows it, with the level only if there is one.
        var (name, count, _, level) = GMManager.Instance.listPar.Single(row => row.ConfigId == id);
        name = level == 0 ? name : Texts.Get("Common/BuildItemName", name, level);
        Hand.Tap($"{name} ({count})");
        GMManager.C_GM_Reward(id, 3, GMManager.Add);
        Hand.WaitFor("more", () => Hand.Find($"{name} ({count + 3})") != null);
        GMManager.C_GM_Reward(id, 2, GMManager.Remove);
        // Three more and two fewer leave one more than at the start.
        Hand.WaitFor("fewer", () => Hand.Find($"{name} ({count + 1})") != null);
        Hand.Give(id, 0);
    }

    /// <summary>
    /// A text in any other form yields 0 and does not throw.
    /// </summary>
    [Theory]
    [InlineData("2024-01-02 03:04:05", true)]
    [InlineData("2024-1-2 3:04:05", false)]
    [InlineData("", false)]
    public void A_time_is_read_in_one_form_only(string text, bool isRead) =>
        Assert.Equal(isRead ? TimeUtility.ToEpochSeconds(new DateTime(2024, 1, 2, 3, 4, 5)) : 0, GMManager.GetTimeStamp(text));
}
