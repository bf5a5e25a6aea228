using CommonMap;
using Merge;
using User;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>What happens to players by itself, and fails.</summary>
public sealed class DueEventsTest : TownTest
{
    private const int c_Shell = 210101, c_Level = 40, c_Row = 13, c_Later = 601;

    // Tests replace events here.
    private static List<DueEvent> Events => (List<DueEvent>)Feature.DueEvents;

    [Fact]
    public async Task Whatever_fails_costs_its_player_only_that_one_thing()
    {
        for (int i = 0; i < Events.Count; i++)
        {
            var (player, works) = (await Enter($"player{i}"), Events[i]);
            ITEM[] shells = await Act(player, static player =>
            {
                Furnished.Garden(player, c_Level);
                player.Island.Items.Where(static item => item.Coord.Y == c_Row).ToList().ForEach(player.Island.Remove);
                return ((int[])[-16, -14, -13]).Select(x => player.Island.Create(c_Shell, new COORD { X = x, Y = c_Row }).Clone()).ToArray();
            });
            int failed = 0;
            // Some fail when they happen, the others already when they are asked for their time.
            Events[i] = i % 2 == 0 ? works with { When = _ => throw new InvalidOperationException($"{failed++}") } : works with
            {
                When = static _ => 1,
                Happen = player =>
                {
                    failed++;
                    works.CatchUp(player);
                    player.Data.Level = 1;
                    throw new InvalidOperationException("It fails for good.");
                }
            };
            try
            {
                // The snapshot comes before everything else, and has what the other events have changed.
                byte[] login = [0, 0, 0, 0];
                System.Buffers.Binary.BinaryPrimitives.WriteInt32BigEndian(login, MessageTypes.IdOf<C_INIT_USER_INFO>());
                await player.Send(login);
                byte[] first = (await player.Receive())!;
                Assert.True(login.SequenceEqual(first[..4]), works.Feature);
                Assert.Equal(c_Level, S_INIT_USER_INFO.Parser.ParseFrom(first, 4, first.Length - 4).Level);
                Assert.Equal(0, (await player.Ask<S_MAP_MERGE_ITEM>(ForgeryTest.MergeOf(shells))).Error);
                Assert.Empty(await Act(player, player => Events.Where(due => due != Events[i] && due.IsDue(player)).Select(static due => due.Feature).ToArray()));
                // It isn't tried again with each request.
                Assert.InRange(failed, 2, 3);
            }
            finally
            {
                Events[i] = works;
            }
            World.Ahead += c_Later;
            Assert.Equal(0, (await player.Ask<S_USER_HEARTBEAT>(new C_USER_HEARTBEAT())).Error);
            Assert.False(await Act(player, works.IsDue));
        }
    }

    [Fact]
    public async Task Who_is_refused_something_keeps_what_was_due_and_costs_no_second_try()
    {
        const int gift = 7;
        var player = await Enter("one");
        await player.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO());
        int tries = 0;
        int Try()
        {
            tries = 0;
            Server.People.Answer<int>(player.UserId, _ =>
            {
                tries++;
                throw new Refused(Refused.NotNow, "No.");
            }, static _ => { }, false);
            return tries;
        }
        Events.Add(new DueEvent("Test", static player => player[CurrencyType.Wood] == gift ? 0 : 1, static player => player[CurrencyType.Wood] = gift));
        try
        {
            Assert.Equal((2, 1), (Try(), Try()));
            Assert.Equal(gift, await Act(player, static player => player[CurrencyType.Wood]));
        }
        finally
        {
            Events.RemoveAt(Events.Count - 1);
        }
    }
}
