using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Things of the board that do something of their own when they are used.</summary>
public sealed class SpecialThingsTest : PlayTest
{
    [Fact]
    public void A_trial_card_lends_its_rights()
    {
        const int card = 230601;
        EnterWith((card, -14, 13));
        Assert.False(UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.ExemptADs, 0)));
        Use();
        Hand.WaitFor("its rights", static () => UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.ExemptADs, 0)));
        Assert.Null(On(-14, 13));
        AssertServerAgrees();
    }

    [Fact]
    public void What_has_a_padlock_asks_to_take_it_off_before_anything_begins()
    {
        const int card = 230601, chest = 230201, games = 590001;
        EnterWith((card, -14, 13), (chest, -13, 13), (games, -12, 13));
        foreach (int x in (int[])[-14, -13, -12])
        {
            var thing = On(x, 13)!.Entity!.AsMergeItem!;
            thing.SetLock(true);
            thing.UseItem();
            Hand.Get(Texts.Get("Tips/Padlock"));
            Hand.WaitFor("the end of the tip", static () => Workbench.Hand.Find("Toast") == null);
            Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
        }
    }

    [Fact]
    public void A_key_flies_to_the_door_of_the_stages()
    {
        int key = StageRules.Keys[0];
        EnterWith((key, -14, 13));
        var camera = GameEntry.CameraManager;
        var (view, size) = (camera.Position2D, camera.OrthographicSize);
        Use();
        Hand.WaitFor("the door", static () => GameEntry.UI.HasUIForm(UIFormId.GameLevelUnlockForm) || GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        Assert.True(StageChapterMgr.Instance.isGetUnlockItem(key));
        Assert.False(camera.IsLocked);
        Assert.Equal(0, ItemMgr.Instance.GetItemCount(key));
        Hand.WaitFor("the view from before", () => camera.IsAt(view) && MathF.Abs(camera.OrthographicSize - size) < 0.1f);
    }

    [Fact]
    public void A_stand_in_shows_where_it_is_missing()
    {
        const int standIn = 310101, coin = 200101, wood = 200201;
        EnterWith((standIn, -14, 13), (coin, -12, 13), (coin, -12, 12), (coin, -10, 13), (wood, -12, 11));
        On(-14, 13)!.Entity!.ShowMergableItemHighlight();
        Hand.Wait(0.3f);
        Assert.Equal([(-12, 12), (-12, 13)], GameEntry.Entity.All.OfType<HighlightEntity>().Where(static each => each.Available)
            .Select(static each => GameUtility.GetCoordByTilePos(each.Node.Position.ToVector2())).Order());
    }

    [Fact]
    public void Dew_and_clouds_that_come_on_Cloudrow_wait_on_the_island()
    {
        const int cloud = 830002;
        EnterAfter(static player => player.Data.Level = 10);
        Hand.GoTo(Map.Cloudrow);
        Hand.Give((int)CurrencyType.HealPower, 7);
        Hand.Give(cloud, 1);
        Assert.Empty(GameEntry.Entity.All.OfType<FlyItemEntity>());
        Hand.GoTo(Map.Island);
        Hand.WaitFor("the dew", static () => GameEntry.Entity.All.OfType<HealingBubbleEntity>().Any());
        Hand.WaitFor("the cloud", static () => GameEntry.Entity.All.OfType<FlyItemEntity>().Any());
        int thirst = Thirst();
        GameEntry.Entity.All.OfType<HealingBubbleEntity>().Single().OpenBubble(null, true);
        Hand.WaitFor("the end of its bubble", static () => BubbleMgr.Instance.BubbleCount == 0);
        WaitForAnswers();
        Enter();
        Assert.Equal((thirst - 7, 0), (Thirst(), BubbleMgr.Instance.BubbleCount));

        static int Thirst() => TileMgr.Instance.DeadLand.Sum(static tile => tile.Info.CurrHealingPoint);
    }

    [Fact]
    public void Moondew_that_nothing_is_thirsty_for_waits_for_a_clock()
    {
        const int clock = 241001, dew = 10;
        EnterWith();
        Hand.Give((int)CurrencyType.ChargingPower, dew);
        Hand.Give(clock, 1);
        WaitForAnswers();
        Enter();
        Assert.Equal(dew, Assert.Single(ItemMgr.Instance.ItemDic.Values).Info.ChargedValue);
    }

    [Fact]
    public void What_is_used_up_is_used_once()
    {
        const int card = 230601, pile = 200191, coin = 200101;
        EnterAfter(static player =>
        {
            player.Data.Level = 5;
            player.Island.Items.Where(static item => item.Location == 1).ToList().ForEach(player.Island.Remove);
            player.Island.Create(card, new CommonMap.COORD { X = -14, Y = 13 });
            player.Island.Create(pile, new CommonMap.COORD { X = -12, Y = 13 }).OverflowCurrencyQuantity = 7;
            player.Island.Create(coin, new CommonMap.COORD { X = -14, Y = 11 });
            player.Island.Create(coin, new CommonMap.COORD { X = -12, Y = 11 });
        });
        int gold = UserDataManager.Instance.GetGold();
        var (sold, packed) = (On(-14, 11)!, On(-12, 11)!);
        for (int i = 0; i < 2; i++)
        {
            Use();
            ((MergeItemEntity)On(-12, 13)!.Entity!).UseItem();
            ItemMgr.SellItem(sold);
            ItemMgr.Instance.PutInTravellingBag(packed.Info.ItemId, true);
        }
        // A refusal would have the board read anew.
        Hand.WaitFor("an empty island", static () => MapMgr.Instance.IsOutOfDate || (On(-14, 13), On(-12, 13), On(-14, 11), On(-12, 11)) == default);
        Hand.Wait(0.5f);
        Assert.False(MapMgr.Instance.IsOutOfDate);
        Assert.Null(Workbench.Hand.Find("Toast"));
        Assert.Equal(gold + 7 + sold.Info.ItemDef.SellValue, UserDataManager.Instance.GetGold());
    }

    private static void Use() => ((MergeItemEntity)On(-14, 13)!.Entity!).UseItem();
}
