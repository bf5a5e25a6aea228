/*
 * Checks how many things the bag holds and how it grows, and what chests give when opened by
 * choice or by chance. The tests set amounts in the purse directly, send requests as the player
 * would, and then compare the purse with the numbers expected. Pack puts one shell into the bag
 * and is the measure for its size.
 */
using CommonMap;
using GameExpand;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>The size of the bag, and chests in the purse.</summary>
public sealed class BagTest : PlayerTest
{
    /// <summary>
    /// Chests are kept in the purse like money, so their ids are also used as CurrencyType.
    /// </summary>
    private const int c_Chosen = 307;
    private const int c_Random = 308;
    /// <summary>
    /// The wood in one chest, the same for both kinds.
    /// </summary>
    private const int c_Wood = 90;
    private const int c_MorePlaces = 2;

    public BagTest()
        : base(10) => ClearIsland();

    [Fact]
    public void A_full_bag_takes_nothing_until_it_grows()
    {
        // Exactly 20 things fit at first, so the next one must be refused.
        for (int i = 0; i < 20; i++)
        {
            Pack();
        }

        Assert.Throws<Refused>(Pack);
        // The player sees the newest first.
        Assert.All(
            Ask<S_PACK_ITEM_LIST>(new C_PACK_ITEM_LIST()).PackItemList,
            static item => Assert.InRange(item.CreatedAt, World.Now - 60, World.Now)
        );
        // The refused shell was created before the request and still lies on the island, at the
        // place where Pack puts the next one.
        ClearIsland();
        AssertRefused(new C_ADD_PACK_ITEM_COUNT());
        m_Player[CurrencyType.BagExpansionItem] = 3;
        // The pattern always matches and just names the answer. The tuple is evaluated from left
        // to right, so the purse is read after the purchase, which used up all 3 items.
        Assert.Equal(
            (1, 0),
            (
                Ask<S_ADD_PACK_ITEM_COUNT>(new C_ADD_PACK_ITEM_COUNT()) is var grown ? grown.PackItemCountMax : 0,
                m_Player[CurrencyType.BagExpansionItem]
            )
        );
        m_Player.RaiseAttributes([(c_MorePlaces, 2)]);
        // The purchase and the attribute together give 7 more places, 27 in all.
        for (int i = 0; i < 7; i++)
        {
            Pack();
        }

        Assert.Throws<Refused>(Pack);
        // A fraction of a place counts as a whole one.
        Assert.Equal(28, BagRules.Capacity(20, new Bonuses([], static right => right == AttributeId.BagRoom ? 5 : 10)));
    }

    [Fact]
    public void A_chest_gives_the_chosen_thing_as_often_as_it_is_opened()
    {
        const int wood = 3;
        m_Player[(CurrencyType)c_Chosen] = 3;
        int before = m_Player[CurrencyType.Wood];
        // With 3 chests, the counts 4, 0 and -1 are refused, and so are choices outside the list.
        // The request for random chests doesn't open this kind.
        AssertRefused(Open(4, wood));
        AssertRefused(Open(0, wood));
        AssertRefused(Open(-1, wood));
        AssertRefused(Open(1, 4));
        AssertRefused(Open(1, -1));
        AssertRefused(new C_USE_CURRENCY_RANDOM_CHEST { CurrencyId = c_Chosen, Count = 1 });
        m_Player[(CurrencyType)c_Chosen] = 3;
        Ask(Open(2, wood));
        // Two chests give 2 * 90 = 180 wood, and one of the three is left.
        Assert.Equal((before + 2 * c_Wood, 1), (m_Player[CurrencyType.Wood], m_Player[(CurrencyType)c_Chosen]));

        static C_USE_CURRENCY_OPTIONAL_CHEST Open(int count, int index) =>
            new()
            {
                CurrencyId = c_Chosen,
                Count = count,
                OptionalIndexId = index,
            };
    }

    [Fact]
    public void Chance_gives_one_of_its_things_for_each_chest()
    {
        // In 50 draws, a given one of four equal rewards is missing with a chance of (3/4)^50,
        // less than one in a million.
        const int count = 10;
        const int times = 5;
        m_Player[(CurrencyType)c_Random] = count * times + 1;
        RESOURCE all = new();
        for (int i = 0; i < times; i++)
        {
            // A full purse would spill.
            m_Player[CurrencyType.Wood] = 0;
            var gains = Ask<S_USE_CURRENCY_RANDOM_CHEST>(new C_USE_CURRENCY_RANDOM_CHEST { CurrencyId = c_Random, Count = count }).Resource;
            // Each chest gives either a thing or 90 wood: 7 things and 270 wood make 7 + 3 = 10.
            // This works because the wood was set to 0 before.
            Assert.Equal(count, gains.WaitPlaceItems.Count + m_Player[CurrencyType.Wood] / c_Wood);
            // Merging appends the lists, so the things of all rounds are gathered.
            all.MergeFrom(gains);
        }

        Assert.Equal(1, m_Player[(CurrencyType)c_Random]);
        // All four rewards have the same chance.
        Assert.Equal(3, all.WaitPlaceItems.Select(static item => item.ItemConfigId).Distinct().Count());
        Assert.True(all.ChangeCurrency?.Wood > 0);
    }

    private void Pack()
    {
        var item = m_Player.Island.Create(ThingId.Shell, new COORD { X = -14, Y = 12 });
        Ask(new C_MAP_ITEM_ADD_PACK { ItemId = item.ItemId });
    }
}
