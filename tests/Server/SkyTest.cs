using CommonMap;
using GameExpand;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>Weather, and what it brings.</summary>
public sealed class SkyTest : PlayerTest
{
    private const int c_GameHour = 300;

    public SkyTest()
        : base(12) => ClearIsland();

    [Fact]
    public void A_called_sky_comes_with_the_next_hour_and_lasts_six_or_until_the_evening()
    {
        const int horn = 222001;
        const int whistle = 203;
        const int rain = 4;
        m_Player[(CurrencyType)whistle] = 2;
        var call = new C_WEATHER_CALL { ItemId = m_Player.Island.Create(horn, new COORD { X = -14, Y = 13 }).ItemId, CallId = "3" };
        int nine = m_Player.Data.RegisteredAt + c_GameHour;
        var called = Ask<S_WEATHER_CALL>(call);
        Assert.Equal((rain, nine, nine + 6 * c_GameHour), (called.WeatherId, called.WeatherStartTime, called.WeatherEndTime));
        AssertRefused(call);
        World.ClockOffset += c_GameHour + 90;
        // The client's hours begin with these.
        Assert.Equal(nine, Ask<User.S_INIT_GAME_TIME>(new User.C_INIT_GAME_TIME()).SystemTime);
        var sky = Ask<S_GET_WEATHER_INFO>(new C_GET_WEATHER_INFO());
        Assert.Equal((rain, called.WeatherEndTime), (sky.WeatherID, sky.WeatherNextRefreshTime));
        World.ClockOffset += 6 * c_GameHour;
        // It is three o'clock in the afternoon, and the night begins at six.
        called = Ask<S_WEATHER_CALL>(call);
        Assert.Equal(2 * c_GameHour, called.WeatherEndTime - called.WeatherStartTime);
        Assert.Equal(0, m_Player[(CurrencyType)whistle]);
        // Called weather also comes after the clock was set back to a time before the player's first login.
        World.ClockOffset -= World.Day;
        m_Player[(CurrencyType)whistle] = 1;
        Ask(call);
        World.ClockOffset += c_GameHour;
        Assert.Equal(rain, Ask<S_GET_WEATHER_INFO>(new C_GET_WEATHER_INFO()).WeatherID);
    }

    [Fact]
    public void The_wind_brings_eight_things_in_six_hours_and_takes_away_what_nobody_caught()
    {
        const int next = 6 * c_GameHour / 8;
        const int gone = 150;
        m_Player.Get<FlotagesData>().Adverts = 99;
        m_Player.Get<FlotagesData>().AdvertsOn = m_Player.Today;
        string first = Assert.Single(Drifting());
        Assert.Equal(first, Assert.Single(Drifting()));
        World.ClockOffset += gone;
        Assert.Empty(Drifting());
        AssertRefused(new C_CLICK_FLOTAGE { FlotageID = first });
        World.ClockOffset += next - gone;
        var second = new C_CLICK_FLOTAGE { FlotageID = Assert.Single(Drifting()) };
        Assert.True(Ask<S_CLICK_FLOTAGE>(second).Resource.CalculateSize() > 0);
        AssertRefused(second);

        IEnumerable<string> Drifting() => Ask<S_GET_FLOTAGE>(new C_GET_FLOTAGE()).Flotages.Select(static each => each.FlotageID).ToArray();
    }

    [Fact]
    public void Adverts_that_drift_by_unseen_dont_count()
    {
        var data = m_Player.Get<FlotagesData>();
        data.Adverts = 0;
        data.AdvertsOn = m_Player.Today;
        for (int i = 0; i < 500; i++)
        {
            World.ClockOffset += 6 * c_GameHour / 8;
            Ask<S_GET_FLOTAGE>(new C_GET_FLOTAGE());
            data.AdvertsOn = m_Player.Today;
        }

        Assert.Equal(0, data.Adverts);
        Flotages.Add(m_Player, Flotage.Advert, 60);
        var advert = new C_CLICK_FLOTAGE { FlotageID = data.Flotages[^1].FlotageID };
        AssertRefused(advert);
        Adverts.Show(m_Player.UserId, "5419135991235046");
        World.ClockOffset += 10;
        Ask(advert);
        Assert.Equal(1, data.Adverts);
    }

    [Fact]
    public void Clouds_hang_beside_each_other_and_have_two_large_drops_each()
    {
        const int cloud = 830002;
        const int drops = 2;
        const int dew = 200403;
        const int moment = 20;
        var given = new RESOURCE();
        m_Player.Give(cloud, 3, given);
        Assert.Equal(3, given.AddFlyItems.Select(static each => (each.X, each.Y)).Distinct().Count());
        var tap = new C_FLY_ITEM_CLICK { FlyItemId = given.AddFlyItems[0].FlyItemId };
        for (int i = 0; i < drops; i++)
        {
            Ask(tap);
            AssertRefused(tap);
            World.ClockOffset += moment;
        }

        AssertRefused(tap);
        Assert.Equal(drops, m_Player.Island.Items.Count(static item => item.ConfigId == dew));
        Assert.Equal(2, FlyItems.ItemsOf(m_Player).Count);
    }

    [Fact]
    public void Carps_pay_for_the_best_game_once_and_mirrors_catch_something_every_ten_minutes()
    {
        const int carps = 500104;
        const int mirrors = 500401;
        const int bestButOne = 2;
        var pond = m_Player.Island.Create(carps, new COORD { X = -14, Y = 13 });
        var house = m_Player.Island.Create(mirrors, new COORD { X = -14, Y = 11 });
        Assert.Equal(bestButOne, Use(pond, 4, bestButOne).Rank);
        Assert.Equal(bestButOne, Use(pond, 4, bestButOne + 1).Rank);
        Assert.Throws<Refused>(() => Use(pond, 4, 0, 1));
        Assert.True(Pays(Use(pond, 4, 0, bestButOne)));
        Assert.Throws<Refused>(() => Use(pond, 4, 0, bestButOne));
        // The thanks are given only once. Calling the weather needs five stars.
        Assert.True(Pays(Use(pond, 3)));
        Assert.False(Pays(Use(pond, 3)));
        Assert.Throws<Refused>(() => Use(pond, 5));

        Assert.True(Pays(Use(house, 1)));
        Assert.False(Pays(Use(house, 1)));
        World.ClockOffset += 600;
        Assert.True(Pays(Use(house, 1)));

        static bool Pays(S_ITEM_STAR_UP_EFFECT reply) => reply.Resource.CalculateSize() > 0;

        S_ITEM_STAR_UP_EFFECT Use(ITEM item, int star, int rank = 0, int rewardRank = 0) =>
            Ask<S_ITEM_STAR_UP_EFFECT>(
                new C_ITEM_STAR_UP_EFFECT
                {
                    ItemId = item.ItemId,
                    Star = star,
                    Rank = rank,
                    RewardRank = rewardRank,
                }
            );
    }
}
