using CommonMap;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>What the stars of buildings bring, and how often.</summary>
public sealed class StarsTest : PlayerTest
{
    private const int c_Mirrors = 500401;
    private const int c_LessSleep = 170001;
    private const int c_Focus = 170009;

    public StarsTest()
        : base(10)
    {
        ClearIsland();
        Feature.RunDueEvents(m_Player);
        m_Player.Data.LastLoginAt = World.Now - 60;
    }

    [Fact]
    public void Each_star_pays_once_and_a_later_one_pays_for_those_before_it()
    {
        int diamonds = m_Player[CurrencyType.Diamond];
        var pond = Create(ThingId.Pond + 2);
        Feature.RunDueEvents(m_Player);
        Assert.Equal(diamonds + 10 + 20 + 40, m_Player[CurrencyType.Diamond]);
        Assert.All([c_LessSleep, c_Focus], right => Assert.Contains(right, m_Player.Get<RightsData>().Held.Keys));
        m_Player.Island.Remove(pond);
        Create(ThingId.Pond + 1);
        Create(ThingId.Pond + 2);
        Feature.RunDueEvents(m_Player);
        Assert.Equal(diamonds + 70, m_Player[CurrencyType.Diamond]);
        Create(ThingId.Pond + 3);
        Feature.RunDueEvents(m_Player);
        Assert.Equal(diamonds + 130, m_Player[CurrencyType.Diamond]);
    }

    [Fact]
    public void Its_own_play_is_thanked_for_once()
    {
        var pond = Create(ThingId.Pond + 2);
        int diamonds = m_Player[CurrencyType.Diamond];
        Use(pond, 3);
        Use(pond, 3);
        Assert.Equal(diamonds + 20, m_Player[CurrencyType.Diamond]);
        // The building doesn't have the next star yet, and the first one has no effect of this kind.
        AssertRefused(
            new C_ITEM_STAR_UP_EFFECT
            {
                ItemId = pond.ItemId,
                Star = 4,
                Rank = 1,
            }
        );
        AssertRefused(new C_ITEM_STAR_UP_EFFECT { ItemId = pond.ItemId, Star = 1 });
    }

    [Fact]
    public void What_mirrors_catch_takes_its_time()
    {
        var house = Create(c_Mirrors);
        int gold = m_Player[CurrencyType.Gold];
        Use(house, 1);
        Use(house, 1);
        Assert.Equal(gold + 15, m_Player[CurrencyType.Gold]);
        m_Player.Get<StarsData>().CaughtAt -= 600;
        Use(house, 1);
        Assert.Equal(gold + 30, m_Player[CurrencyType.Gold]);
    }

    [Fact]
    public void A_game_pays_for_each_better_rating_once_it_is_reached()
    {
        const int a = (int)MiniGameRating.A;
        const int b = (int)MiniGameRating.B;
        const int c = (int)MiniGameRating.C;
        var pond = Create(ThingId.Pond + 3);
        int diamonds = m_Player[CurrencyType.Diamond];
        AssertRefused(Claim(c));
        Assert.Equal(b, Play(b));
        // A worse result doesn't change the best rating.
        Assert.Equal(b, Play(c));
        AssertRefused(Claim(a));
        Ask(Claim(b));
        AssertRefused(Claim(b));
        AssertRefused(Claim(c));
        Assert.Equal(diamonds + 8, m_Player[CurrencyType.Diamond]);
        Play(a);
        Ask(Claim(a));
        Assert.Equal(diamonds + 20, m_Player[CurrencyType.Diamond]);
        var info = Ask<S_ITEM_STAR_UP_EFFECT_INFO>(new C_ITEM_STAR_UP_EFFECT_INFO()).InteractInfo.Single();
        Assert.Equal((ThingId.Pond + 3, a, a), (info.ConfigId, info.Rank, info.RewardRank));

        int Play(int rank) =>
            Ask<S_ITEM_STAR_UP_EFFECT>(
                new C_ITEM_STAR_UP_EFFECT
                {
                    ItemId = pond.ItemId,
                    Star = 4,
                    Rank = rank,
                }
            ).Rank;
        C_ITEM_STAR_UP_EFFECT Claim(int rank) =>
            new()
            {
                ItemId = pond.ItemId,
                Star = 4,
                RewardRank = rank,
            };
    }

    private void Use(ITEM item, int star) => Ask(new C_ITEM_STAR_UP_EFFECT { ItemId = item.ItemId, Star = star });

    private ITEM Create(int configId) => m_Player.Island.Create(configId, new COORD { X = -14, Y = 12 + m_Player.Island.Items.Count() });
}
