/*
 * Lets a player meet things through Handbook and Elves and then sends claims, which either pay or
 * are refused. The constructor empties the island, the elves and the book first, so a test is paid
 * only for what it adds itself. Points and levels are read back from the player that PlayerTest
 * provides.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Points for new things in the handbook, and the rewards of its levels.</summary>
public sealed class HandbookTest : PlayerTest
{
    /// <summary>
    /// No test marks this thing as met, so a claim for it has to be refused.
    /// </summary>
    private const int c_Unknown = 220102;

    private readonly HandbookData m_Book;

    public HandbookTest()
        : base(10)
    {
        ClearIsland();
        m_Player.Data.Elfs.Clear();
        m_Book = m_Player.Get<HandbookData>();
        m_Book.Met.Clear();
        m_Book.Claimed.Clear();
    }

    [Fact]
    public void A_claim_pays_for_all_finds_and_for_each_once()
    {
        int points = m_Player[CurrencyType.HandbookPoint];
        Handbook.MarkAsMet(m_Player, ThingId.Shell);
        Handbook.MarkAsMet(m_Player, ThingId.ElfHouse);
        Elves.Add(m_Player, Elf.Petalpip, new CommonMap.RESOURCE());
        AssertRefused(Claim(c_Unknown));
        var paid = Ask<S_GET_HANDBOOK_UNLOCK_REWARD>(Claim(ThingId.Shell));
        // One claim for the shell pays for the other two finds as well. The elf is among them
        // because Elves.Add enters it in the book.
        Assert.Equal([Elf.Petalpip, ThingId.Shell, ThingId.ElfHouse], paid.ConfigIds);
        int worth = paid.ConfigIds.Sum(static id => HandbookRules.PointsOf(World.Tables, id));
        // Without this the next check would also pass if the three finds were worth nothing.
        Assert.True(worth >= 3);
        Assert.Equal(points + worth, m_Player[CurrencyType.HandbookPoint]);
        AssertRefused(Claim(ThingId.Shell));
        AssertRefused(Claim(ThingId.ElfHouse));
        // Meeting the same kind again brings no points.
        Handbook.MarkAsMet(m_Player, ThingId.Shell);
        AssertRefused(Claim(ThingId.Shell));
        Assert.Equal(3, Ask<S_GET_HANDBOOK_INFO>(new C_GET_HANDBOOK_INFO()).RewardConfigIds.Count);

        static C_GET_HANDBOOK_UNLOCK_REWARD Claim(int id) =>
            new()
            {
                ConfigId = id,
                HandbookType = 1,
                Type = "2",
            };
    }

    [Theory, InlineData(3), InlineData(0)]
    public void All_levels_that_are_due_come_together_and_the_fourth_makes_the_bag_larger(int level)
    {
        const int fourth = 52;
        const int diamonds = 5;
        m_Book.Level = level;
        // Nine points aren't enough for a next level, neither from level 0 nor from level 3.
        m_Player[CurrencyType.HandbookPoint] = 9;
        AssertRefused(new C_GET_HANDBOOK_LEVEL_REWARD());
        m_Player[CurrencyType.HandbookPoint] = fourth;
        int before = m_Player[CurrencyType.Diamond];
        float places = m_Player.Bonuses.Of(AttrType.BackpackCapacity).Amount;
        var reply = Ask<S_GET_HANDBOOK_LEVEL_REWARD>(new C_GET_HANDBOOK_LEVEL_REWARD());
        // The points are only a threshold and aren't spent. The bag grows by 1 from either start,
        // so that place belongs to the fourth level alone.
        Assert.Equal(
            (4, fourth, places + 1),
            (reply.UserHandbookLevel, m_Player[CurrencyType.HandbookPoint], m_Player.Bonuses.Of(AttrType.BackpackCapacity).Amount)
        );
        // From level 3 this is 5 * 1 = 5 diamonds, and from level 0 it is 5 * 4 = 20.
        Assert.Equal(before + diamonds * (4 - level), m_Player[CurrencyType.Diamond]);
        AssertRefused(new C_GET_HANDBOOK_LEVEL_REWARD());
    }
}
