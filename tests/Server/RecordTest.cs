using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Players whose record comes from another version, or was saved long ago.</summary>
public sealed class RecordTest : PlayerTest
{
    [Fact]
    public void An_elf_that_only_another_version_has_stays_away_until_then()
    {
        var elf = m_Player.Data.Elfs[0];
        (int? known, int all) = (elf.ConfigId, m_Player.Data.Elfs.Count);
        elf.ConfigId = 199999;
        var here = new Player(1, m_Player.GetSaveData().Clone()).Data;
        Assert.Equal(all - 1, here.Elfs.Count);
        here.UnknownElfs.Single().ConfigId = known;
        Assert.Equal(all, new Player(1, here).Data.Elfs.Count);
    }

    [Fact]
    public void A_thing_that_only_another_version_has_keeps_nobody_out_and_comes_back_with_it()
    {
        var thing = m_Player.Island.Items[0];
        (uint known, int all) = (thing.ConfigId, m_Player.Island.Items.Count);
        thing.ConfigId = 299999;
        var here = new Player(1, m_Player.GetSaveData().Clone());
        Assert.Equal(all - 1, here.Island.Items.Count);
        here.UnknownItems.Single().ConfigId = known;
        var back = new Player(1, here.GetSaveData().Clone()).Island;
        Assert.Equal((all, ItemLocation.Waiting), (back.Items.Count, back.Get(thing.ItemId).Location));
    }

    [Fact]
    public void Whoever_played_a_year_ahead_still_gets_what_each_day_brings()
    {
        int before = World.ClockOffset;
        LateGame.WinStagesBefore(m_Player, 3);
        m_Player.Data.Level = 40;
        try
        {
            World.ClockOffset = before + 365 * World.Day;
            Feature.RunDueEvents(m_Player);
            m_Player.Get<StagesData>().TicketAt = World.Now;
            for (int days = 0; days < 2; days++)
            {
                World.ClockOffset = before + days * World.Day;
                m_Player[CurrencyType.StageTicket] = m_Player[CurrencyType.TravelTicket] = 0;
                Feature.RunDueEvents(m_Player);
            }

            Assert.Equal(World.Today, m_Player.Get<TasksData>().Day);
            Assert.NotEqual(0, m_Player[CurrencyType.TravelTicket]);
            Assert.NotEqual(0, m_Player[CurrencyType.StageTicket]);
        }
        finally
        {
            World.ClockOffset = before;
        }
    }
}
