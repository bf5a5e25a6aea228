/*
 * Plays star-ups, a house's shy guest, its minigame and its weather call through the running
 * client, with taps and waits in place of direct calls wherever a button exists. Each test first
 * lays known things on the island, then closes the reward form that their existing stars bring,
 * since that form would otherwise cover what is tapped next. Results are read from the client's
 * managers, and two tests also call AssertServerAgrees to compare them with the server's side.
 * Items are looked up by coordinates or id, because a star-up changes what stands at a place.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class StarsTest : PlayTest
{
    private const int c_LuckyHouse = 500305;
    private const int c_Diamond = (int)CurrencyType.Diamond;

    /// <summary>
    /// Five ponds are used up in steps: one meal leaves four and gives 100 experience, the
    /// automatic choice takes two more and brings the next star, and the last spare is eaten
    /// afterwards, which leaves one.
    /// </summary>
    [Fact]
    public void A_pond_is_fed_to_its_next_star_which_pays_and_stays()
    {
        EnterIslandWith(
            (ThingId.Pond, -14, 13),
            (ThingId.Pond, -13, 13),
            (ThingId.Pond, -12, 13),
            (ThingId.Pond, -11, 13),
            (ThingId.Pond, -10, 13)
        );
        Hand.WaitFor("what the first star brings", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Assert.All(GameEntry.ConfigTable.Tables.DTRightsTotal.DataList, static right => Assert.DoesNotContain('|', right.Desc));
        // Read only after the first reward form is closed, so the 20 diamonds checked later can
        // only come from the new star.
        int diamonds = UserDataManager.Instance.GetCurrencyOrProps(c_Diamond);
        ItemAt(-14, 13)!.StarUp!.OpenStarUpForm();
        Hand.WaitForNode("StarUpForm");
        // Something else turns the view; the form can be closed all the same.
        GameEntry.CameraManager.SetCameraMove(default, 0.1f);
        Hand.Wait(1);
        // Far beside it, in a wide window.
        Screen.Resize(1920, 1080);
        Hand.TapAt(new System.Numerics.Vector2(60, 500));
        Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.StarUpForm));
        // Taken while the form is closed. Opening it must change this size, and the star-up must
        // bring it back to exactly this value.
        float view = Camera.Main.OrthographicSize;
        // Locked before the upgrade, so the later check shows that the lock passes to the thing
        // with the next star's id.
        ItemAt(-14, 13)!.Entity!.AsMergeItem!.SetLock(true);
        ItemAt(-14, 13)!.StarUp!.OpenStarUpForm();
        Hand.Wait(1);
        Assert.NotEqual(view, Camera.Main.OrthographicSize);
        Hand.Tap("m_BtnStarUp");
        Hand.Wait(1);
        // One is not enough, and says so.
        Hand.Tap("m_BtnSelect");
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("one that is gone", static () => ItemMgr.Instance.ItemDic.Count == 4);
        Assert.Equal(100, ItemAt(-14, 13)!.Info.CurrStarLevelExp);
        // The automatic choice fills up what the single meal left open: 4 ponds become 2, and the
        // one at (-14, 13) turns from Pond into Pond + 1.
        Hand.Tap("BtnAuto");
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the next star", static () => ItemAt(-14, 13)?.ItemDef.ID == ThingId.Pond + 1);
        Assert.Equal((2, true, view), (ItemMgr.Instance.ItemDic.Count, ItemAt(-14, 13)!.Info.IsLock, Camera.Main.OrthographicSize));
        Hand.WaitFor("its reward", () => UserDataManager.Instance.GetCurrencyOrProps(c_Diamond) == diamonds + 20);
        AssertServerAgrees();
        // The highest star is kept under 5001 and also reached through the item; both ways must
        // give 2.
        Assert.Equal((2, 2), (StarUpMgr.Instance.GetOrAddStarUpInfo(5001).HighestStar, ItemAt(-14, 13)!.StarUp!.Info.HighestStar));

        // After the last meal it tells where more of its kind are.
        Hand.CloseForms();
        GameEntry.UI.OpenUIForm(UIFormId.ItemStarUpForm, ItemAt(-14, 13)!);
        Hand.Wait(1);
        Hand.Tap("BtnAuto");
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the last meal", static () => ItemMgr.Instance.ItemDic.Count == 1);
        // With no other pond left, confirming must answer with the NoFood text, and the automatic
        // choice must lead to the access form instead of feeding.
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode(Texts.Get("UI/StarUp/NoFood"));
        Hand.Tap("BtnAuto");
        Hand.WaitForNode(nameof(ItemAccessForm));
    }

    /// <summary>It leans out of the mirror, over whatever stands behind the house.</summary>
    [Fact]
    public void The_rascal_is_caught_where_it_shows()
    {
        const int mirrors = 500401;
        EnterIslandAfter(static player =>
        {
            // The elf is set to interacting and tied to the house before the island is entered, so
            // the client finds the pair already together when it loads.
            var elf = Vantry.Server.Elves.Add(player, 100501, new CommonMap.RESOURCE());
            elf.Action = Vantry.Server.Elves.Interacting;
            player.Island.Create(mirrors, new CommonMap.COORD { X = -14, Y = 13 }).InteractElfId = elf.ElfId;
        });
        Hand.WaitFor("what its stars bring", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        var house = ItemMgr.Instance.ItemDic.Values.Single(static item => item.ItemDef.ID == mirrors);
        // It shows itself for four seconds. On a busy machine the tap may come too late, and the next one is caught.
        Hand.WaitFor(
            "the catch",
            () =>
            {
                // The condition also acts: each poll taps only when the figure is almost at full
                // size and no click mask lies over it. The position is converted to the screen at
                // that moment, because the view or the figure may have moved since the last poll.
                if (Rascal() is { LocalScale.X: > 0.9f } rascal && Hand.Find("m_ClickMask") == null)
                {
                    Hand.TapAt(Camera.Main.WorldToScreen(rascal.Position.ToVector2()));
                    Hand.Wait(0.5f);
                }

                return FormText.Of(Hand.Find("Toast")).Contains("Got the rascal.", StringComparison.Ordinal);
            }
        );
        // Once caught, it must be gone from the house or shrunk to nearly nothing.
        Assert.True(Rascal() is null or { LocalScale.X: < 0.1f });

        // Searches the house's nodes anew at each call and gives null while the house has no
        // entity or no such node is there, so callers must expect null.
        SpriteNode? Rascal()
        {
            List<SpriteNode> all = [];
            house.Entity?.Node.GetAllInChildren(all);
            return all.Find(static each => each.Name == "Rascal");
        }
    }

    /// <summary>
    /// Which house is refused depends on the clock, so the test picks its houses by the coming time
    /// of day. If night comes next, the house for days is opened and must answer OnlyDay, and the
    /// one for nights must then ask before calling; if day comes next, the two change places.
    /// </summary>
    [Fact]
    public void A_house_says_when_its_weather_cant_come()
    {
        const int forNights = 500205;
        const int forDays = 500605;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Weather);
            // ToList takes a copy first, so that removing items doesn't disturb the list being
            // walked.
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            player.Island.Create(forNights, new CommonMap.COORD { X = -14, Y = 13 });
            player.Island.Create(forDays, new CommonMap.COORD { X = -12, Y = 13 });
        });
        Hand.WaitFor("what their stars bring", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        bool isNight = GameTimeMgr.Instance.NextTimeIsNight();
        ItemMgr.Instance.GetItems(isNight ? forDays : forNights)![0].StarUp!.OpenStarUpForm();
        Hand.Wait(1);
        Hand.Tap("m_BtnSummonWeather");
        Hand.WaitForNode(Texts.Get(isNight ? "UI/Weather/OnlyDay" : "UI/Weather/OnlyNight"));
        // The other one asks first, and says how long its weather would stay.
        GameEntry.UI.CloseUIForm(UIFormId.StarUpForm);
        Hand.Wait(1);
        ItemMgr.Instance.GetItems(isNight ? forNights : forDays)![0].StarUp!.OpenStarUpForm();
        Hand.Wait(1);
        Hand.Tap("m_BtnSummonWeather");
        Assert.Contains(Texts.Get("UI/WeatherCall/Calling"), FormText.Of(Hand.WaitForNode("DialogForm")));
    }

    [Fact]
    public void A_house_with_all_its_stars_thanks_once_plays_and_calls_the_weather()
    {
        EnterIslandWith((c_LuckyHouse, -14, 13));
        Hand.WaitFor("what its stars bring", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        var stars = ItemAt(-14, 13)!.StarUp!;
        int diamonds = UserDataManager.Instance.GetDiamond();
        // Both rounds expect the same sum: the first play pays 20 diamonds, and the second must
        // add nothing.
        for (int times = 0; times < 2; times++)
        {
            stars.PlayInteractiveAnim();
            Hand.Wait(9);
            Assert.Equal(diamonds + 20, UserDataManager.Instance.GetDiamond());
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        }

        // A good game is paid when the player asks, and a better one again.
        stars.PlayMinigame(MiniGameRating.C, static () => { });
        Hand.WaitFor("its rating", () => stars.Info.HighestMinigameRating == MiniGameRating.C);
        GameEntry.UI.OpenUIForm(UIFormId.StarUpMinigameEntranceForm, stars);
        Hand.Wait(1);
        Hand.Tap("m_BtnDailyTask");
        // The received rating catches up with the highest one only after the tap. Once both are C
        // nothing is owed, so the button must be missing from the form.
        Hand.WaitFor("its pay", () => stars.Info.ReceivedRewardMinigameRating == MiniGameRating.C);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Assert.Null(Hand.Find("m_BtnDailyTask"));
        GameEntry.UI.CloseUIForm(UIFormId.StarUpMinigameEntranceForm);

        // The call is given its one item beforehand.
        Hand.Give((int)CurrencyType.QingTianZhaoHuan, 1);
        stars.SummonWeather();
        Hand.WaitForNode(nameof(WeatherSummonAnimForm));
        // Checked while the animation is still shown, so the coming weather must be settled before
        // the form closes.
        Assert.NotEqual(0, WeatherMgr.Instance.SummonNextWeatherId);
        Hand.WaitFor("the end of the call", static () => !GameEntry.UI.HasUIForm(UIFormId.WeatherSummonAnimForm));
        AssertServerAgrees();
        Assert.Equal(
            (MiniGameRating.C, MiniGameRating.C),
            (ItemAt(-14, 13)!.StarUp!.Info.HighestMinigameRating, ItemAt(-14, 13)!.StarUp!.Info.ReceivedRewardMinigameRating)
        );
        Assert.Empty(Errors);
    }
}
