/*
 * Plays the weather horn and the weather change on a friend's island through the running client,
 * with the server's player data set up beforehand. The first test is one long sequence: a refused
 * call, an accepted one, the rain starting and ending, then a call without a whistle, each stage
 * relying on the state left by the last. Time moves by skipping WallClock, and the helpers at the
 * end find the horn by its fixed coordinate, so it must stay at (-14, 13).
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class WeatherTest : PlayTest
{
    private const int c_Horn = 222001;
    private const int c_RainWhistle = 203;
    private const int c_Rain = 3;

    [Fact]
    public void A_horn_calls_one_weather_after_the_other()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 12;
            player.Data.Amounts[c_RainWhistle] = 1;
            // Clears the cell the helpers look at; ToList finishes the query before Remove changes
            // the collection it reads.
            player.Island.Items.Where(static item => (item.Coord.X, item.Coord.Y) == (-14, 13)).ToList().ForEach(player.Island.Remove);
            player.Island.Create(c_Horn, new CommonMap.COORD { X = -14, Y = 13 });
            player.Island.Create(c_Horn);
        });
        Hand.WaitFor("the weather", static () => WeatherMgr.Instance.CurrDRWeather != null);
        Use();
        Hand.WaitFor("the form", static () => GameEntry.UI.HasUIForm(UIFormId.WeatherSummonForm));
        Hand.Wait(1);
        // Whoever was refused can call again.
        ActOnServer(static player => player.Data.Amounts[c_RainWhistle] = 0);
        CallRain();
        WaitForAnswers();
        ActOnServer(static player => player.Data.Amounts[c_RainWhistle] = 1);
        Hand.CloseForms();
        Use();
        Hand.WaitFor("the form again", static () => GameEntry.UI.HasUIForm(UIFormId.WeatherSummonForm));
        Hand.Wait(1);
        // Read before the call, so the label and the later end minus start are checked against the
        // same duration.
        int stays = GameTimeMgr.Instance.SecondsOfCall;
        Hand.WaitForNode(Texts.Get("UI/WeatherCall/Calling") + TimeUtility.SecondToHHMMSS(stays));
        CallRain();
        Hand.WaitFor("its sky", static () => GameEntry.UI.HasUIForm(UIFormId.WeatherSummonAnimForm));
        Hand.WaitFor("the island again", static () => !GameEntry.UI.HasUIForm(UIFormId.WeatherSummonAnimForm));
        Assert.Equal(0, UserDataManager.Instance.GetCurrencyOrProps(c_RainWhistle));
        var rain = GameEntry.ConfigTable.Tables.DTWeatherCall[c_Rain];
        int called = WeatherMgr.Instance.SummonNextWeatherId;
        // Either variant passes, since the test does not fix whether it is day or night.
        Assert.Contains(called, (int[])[rain.DayWeather, rain.NightWeather]);
        Assert.Equal(stays, WeatherMgr.Instance.SummonNextWeatherEndTime - WeatherMgr.Instance.SummonNextWeatherStartTime);

        // One at a time; it comes with the next hour, and after it another can be called.
        Use();
        Hand.Wait(1);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.WeatherSummonForm));
        WallClock.Skip(TimeSpan.FromMinutes(6));
        Hand.WaitFor("the rain", () => WeatherMgr.Instance.CurrDRWeather!.ID == called);
        WaitForSound(SoundId.Rain);
        Assert.Equal("Work", Movement());
        // The other horn doesn't wait for one that is gone.
        ItemMgr.Instance.RemoveItem(
            ItemMgr.Instance.GetItems(c_Horn)!.Single(static horn => horn != ItemAt(-14, 13)),
            default,
            isRelease: true
        );
        WallClock.Skip(TimeSpan.FromHours(1));
        Hand.WaitFor("its end", static () => WeatherMgr.Instance.StartWeatherSummonFlagValue == 0);
        Assert.Equal("Idle", Movement());
        Use();
        Hand.WaitFor("the next choice", static () => GameEntry.UI.HasUIForm(UIFormId.WeatherSummonForm));
        // Without a whistle nobody is asked.
        Hand.Wait(1);
        bool isAsked = false;
        // Subscribed only now, so the earlier calls don't count; once set, the flag stays true.
        GameEntry.WebSocket.Sent += id => isAsked |= id == Vantry.Protocol.ProtoDef.WEATHER_CALL;
        CallRain();
        Hand.WaitForNode("Toast");
        Assert.False(isAsked);
    }

    [Fact]
    public void On_a_friends_island_the_weather_changes_with_the_hour()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        FriendManager.Instance.VisitFriendMap(900001, []);
        Hand.WaitFor(
            "its weather",
            static () => MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true } && WeatherMgr.Instance.CurrDRWeather != null
        );
        Hand.Wait(1);
        int asked = 0;
        GameEntry.WebSocket.Sent += id => asked += id == Vantry.Protocol.ProtoDef.FRIEND_WEATHER_INFO ? 1 : 0;
        for (int hour = 1; hour <= 2; hour++)
        {
            // Skips just the remaining seconds: with the next update at 1000 and the clock at 940,
            // 60.
            WallClock.Skip(TimeSpan.FromSeconds(GameTimeMgr.Instance.NextUpdateWeatherTime - TimeUtility.GetClientEpochTimestamp()));
            Hand.WaitFor("the question", () => asked == hour);
            // Leaves time for a surplus request, which would push the final count past 2.
            Hand.Wait(1);
        }

        Assert.Equal(2, asked);
        Assert.Empty(Errors);
    }

    private void CallRain() =>
        Hand.TapAt(Hand.ScreenPointOf(((ListView)Hand.WaitForNode("m_Adapter")).Cells[2].GetInChildren<TextButton>(true)!));

    private static string Movement() => ((SpriteNode)ItemAt(-14, 13)!.Entity!.AnimComponent.AnimTarget.Find("Body")!).Mover!.Current!.Name;

    private static void Use() => ((MergeItemEntity)ItemAt(-14, 13)!.Entity!).UseItem();
}
