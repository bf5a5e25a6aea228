/*
 * Runs the features' due events and queries against players made directly in memory, without a
 * connection. The constructor resets the test time and loads the content before each test. The
 * tests move the shared World.ClockOffset to simulate clocks that were wrong, and set it back to 0
 * in a finally block so that later tests don't inherit it.
 */
using Google.Protobuf;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Rules that all features of the server must keep.</summary>
public sealed class FeaturesTest
{
    public FeaturesTest()
    {
        TestTime.Reset();
        World.Load(ContentFolder.Path);
    }

    [Fact]
    public void A_clock_that_was_ten_years_ahead_holds_nothing_up()
    {
        const int tenYears = 315_360_000;
        const int twoMonths = 5_184_000;
        World.ClockOffset = tenYears;
        try
        {
            var player = new Player(1, World.NewPlayerData());
            LateGame.WinStagesBefore(player, 2);
            LateGame.PrepareStreet(player, 10);
            // The first pass runs ten years ahead and stores whatever times the features set
            // there. The second runs after the offset is back at 0 and has to bring those times
            // back within reach.
            for (int i = 0; i < 2; i++)
            {
                Feature.RunDueEvents(player);
                foreach (int id in Feature.Queries)
                {
                    try
                    {
                        Feature.Answer(player, id, []);
                    }
                    catch (Refused)
                    {
                        // Some functions aren't open to the player.
                    }
                }

                World.ClockOffset = 0;
            }

            // Two months are 60 days of 86,400 seconds. An event due later than that would still
            // be waiting for the wrong clock.
            Assert.All(Feature.DueEvents, due => Assert.True(due.When(player) <= World.Now + twoMonths, due.Name));
        }
        finally
        {
            World.ClockOffset = 0;
        }
    }

    [Fact]
    public void Whoever_played_a_year_ahead_still_gets_what_each_day_brings()
    {
        var player = new Player(1, World.NewPlayerData()) { Data = { Level = 40 } };
        LateGame.WinStagesBefore(player, 3);
        try
        {
            World.ClockOffset = 365 * World.Day;
            Feature.RunDueEvents(player);
            // The ticket time is stored a year ahead, so it lies far in the future once the clock
            // returns.
            player.Get<StagesData>().TicketAt = World.Now;
            for (int days = 0; days < 2; days++)
            {
                World.ClockOffset = days * World.Day;
                // Both tickets are emptied before the events run, so what is found after the loop
                // came from the last pass, one day on.
                player[CurrencyType.StageTicket] = player[CurrencyType.TravelTicket] = 0;
                Feature.RunDueEvents(player);
            }

            Assert.Equal(World.Today, player.Get<TasksData>().Day);
            Assert.NotEqual(0, player[CurrencyType.TravelTicket]);
            Assert.NotEqual(0, player[CurrencyType.StageTicket]);
        }
        finally
        {
            World.ClockOffset = 0;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_only_looks_changes_nothing_and_what_was_due_has_happened(bool hasEverything)
    {
        var player = new Player(1, World.NewPlayerData());
        if (hasEverything)
        {
            LateGame.WinStagesBefore(player, 2);
            LateGame.PrepareStreet(player, 10);
        }

        Feature.RunDueEvents(player);
        // False means that nothing was left to do: the first call has to settle everything that
        // was due.
        Assert.False(Feature.RunDueEvents(player));
        List<string> writers = [];
        foreach (int id in Feature.Queries)
        {
            try
            {
                // The first request may create the things of the day.
                Feature.Answer(player, id, []);
                // The clone keeps the state before the second answer. Without a copy, the
                // comparison could look at the same changed object twice.
                var before = player.GetSaveData().Clone();
                Feature.Answer(player, id, []);
                if (!player.GetSaveData().Equals(before))
                {
                    // Names are collected instead of failing at once, so one run reports each
                    // query that writes.
                    writers.Add(MessageTypes.RequestOf(id)!.Name);
                }
            }
            catch (Refused)
            {
                // A refused request can't have changed anything.
            }
        }

        Assert.Empty(writers);
    }
}
