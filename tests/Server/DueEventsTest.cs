/*
 * Makes scheduled events fail, one after another, and checks that the player can still log in and
 * play. Fail swaps an event for a broken one, LogIn records the messages around the login, and a
 * further event at the end of the list shows that those after the broken one still run. Other
 * tests bring accounts into states that once were trouble, or refuse a request while something is
 * due. The list of events and the clock are shared with the server under test, so changes to the
 * list are taken back in finally blocks.
 */
using System.Buffers.Binary;
using CommonMap;
using Google.Protobuf;
using Merge;
using User;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Scheduled events that fail. They mustn't lock the player out.</summary>
public sealed class DueEventsTest : TownTest
{
    private const int c_Level = 40;
    private const int c_Row = 13;
    /// <summary>
    /// Must be longer than the pause after which a failed event is tried again.
    /// </summary>
    private const int c_RetrySeconds = 601;
    private const int c_Week = 7 * World.Day;
    /// <summary>
    /// User ids from here on stand for applicants who have no account in the test.
    /// </summary>
    private const int c_Nobody = 5_000_000;
    /// <summary>
    /// As an amount of wood this also marks the added test event as done: its time is then 0, which
    /// means not due, and otherwise 1, which is long past.
    /// </summary>
    private const int c_Gift = 7;
    private const int c_Club = 7;

    private static readonly int[] s_Gains =
    [
        MessageTypes.IdOf(typeof(GameExpand.S_RESOURCE_PUSH)),
        MessageTypes.IdOf(typeof(S_PUSH_RESOURCE)),
    ];

    // States in which players couldn't log in with earlier versions, and what must be true after a login now. The second player is another one.
    private static readonly Dictionary<string, (Action<Player, Player> Leave, Func<Player, Player, bool> IsWell)> s_LockedOut = new()
    {
        ["their club is popular"] = (
            static (ada, _) =>
            {
                LateGame.PrepareIsland(ada, c_Level);
                ada.ClubId = c_Club;
                ada.People.Town.Get<ClubsData>().Ids.Add(c_Club);
                // The club has as many applicants as the limit allows and a time to knock that has
                // long passed, so its event is due at the next request. It is well once that time
                // lies in the future again.
                ada.People.Club(c_Club)
                    .Get<ClubData>()
                    .MergeFrom(
                        new ClubData
                        {
                            Id = c_Club,
                            Name = "Full",
                            Level = 1,
                            League = 1,
                            Joining = ClubRules.JoinByApplication,
                            KnockAt = 1,
                            Members =
                            {
                                new ClubMemberData { UserId = ada.UserId, Position = ClubRules.President },
                            },
                            Applicants =
                            {
                                Enumerable
                                    .Range(0, World.Tables.DTGlobalConstant.Data.GuildApplyLimit)
                                    .Select(static i => new ClubApplicantData { UserId = c_Nobody + i, At = 1 }),
                            },
                        }
                    );
            },
            static (ada, _) => Clubs.Of(ada)!.KnockAt > World.Now
        ),
        ["the elf of a home has merged"] = (
            static (ada, _) =>
            {
                LateGame.PrepareIsland(ada, c_Level);
                // Adds ids that no elf has. Afterwards the ids at all homes, sorted, must be the
                // same as those of the player's elves, so none may be left over, missing or
                // doubled.
                ada.Island.Items.First(static item => item.ElfIds.Count > 0).ElfIds.AddRange(["gone", "gone too", "away", "merged"]);
            },
            static (ada, _) =>
                ada
                    .Island.Items.SelectMany(static item => item.ElfIds)
                    .Order()
                    .SequenceEqual(ada.Data.Elfs.Select(static elf => elf.ElfId).Order())
        ),
        ["their pass has a new task"] = (
            static (ada, _) =>
            {
                LateGame.PrepareIsland(ada, c_Level);
                // Must run first, because it sets up the pass with its tasks. Taking one away then
                // looks like a task that was added to the table later, and the next day gives the
                // events a reason to look again.
                Feature.RunDueEvents(ada);
                ada.Get<SeasonData>().Pass.Tasks.RemoveAt(0);
                World.ClockOffset += World.Day;
            },
            static (ada, _) => ada.Get<SeasonData>().Pass.Tasks.Count == World.Tables.DTNormalBPMission.DataList.Count
        ),
    };

    /// <summary>
    /// Hands just the names to the theory, which looks up the two delegates itself.
    /// </summary>
    public static TheoryData<string> LockedOut => [.. s_LockedOut.Keys];

    // Tests replace events here.
    private static List<DueEvent> Events => (List<DueEvent>)Feature.DueEvents;

    [Fact]
    public async Task Whatever_fails_costs_its_player_only_that_one_thing()
    {
        var before = Console.Error;
        var log = new StringWriter();
        // Failures are reported on the error stream, so it is caught here to count them.
        Console.SetError(log);
        // The last event gives the player something, and sends a message about it.
        Events.Add(
            new DueEvent(
                "Test",
                static player => player[CurrencyType.Wood] == c_Gift ? 0 : 1,
                static player =>
                {
                    player[CurrencyType.Wood] = c_Gift;
                    player.Pushes.AddRange([new S_USER_REMIND(), new S_PUSH_RESOURCE { Resource = new RESOURCE() }]);
                }
            )
        );
        try
        {
            // Leaves out the last event, which is the one added above and has to work in every
            // round.
            for (int i = 0; i < Events.Count - 1; i++)
            {
                await Fail(i);
                // Splitting at the name gives one part more than the name occurs. It must occur
                // once, although Fail lets the event fail two or three times. The name stands on
                // both sides so that a failed comparison shows which event it was.
                Assert.Equal((Events[i].Name, 1), (Events[i].Name, log.ToString().Split(Events[i].Name).Length - 1));
            }
        }
        finally
        {
            Events.RemoveAt(Events.Count - 1);
            Console.SetError(before);
        }
    }

    /// <summary>
    /// Breaks the event at this index for a new player, logs in, plays on, then mends the event and
    /// lets it be made up for.
    /// </summary>
    private async Task Fail(int i)
    {
        var player = await ConnectPlayer($"player{i}");
        var works = Events[i];
        ITEM[] shells = await Act(
            player,
            static player =>
            {
                LateGame.PrepareIsland(player, c_Level);
                // The list is copied first, because removing items while going through them would
                // break the enumeration.
                player.Island.Items.Where(static item => item.Coord.Y == c_Row).ToList().ForEach(player.Island.Remove);
                // Clones keep the ids and places as they are now, whatever the server does to its
                // own items later. ToArray makes the shells be created here, while the player may
                // be changed, and not when the result is first read.
                return ((int[])[-16, -14, -13])
                    .Select(x => player.Island.Create(ThingId.Shell, new COORD { X = x, Y = c_Row }).Clone())
                    .ToArray();
            }
        );
        int failed = 0;
        // Some fail when they happen, the others already when they are asked for their time.
        Events[i] =
            i % 2 == 0
                ? works with
                {
                    When = _ => throw new InvalidOperationException($"{failed++}"),
                }
                : works with
                {
                    When = static _ => 1,
                    Happen = player =>
                    {
                        failed++;
                        // Does the real work and then spoils the level before it throws. The login
                        // must still show level 40, so what a failed event has changed has to be
                        // undone.
                        works.CatchUp(player);
                        player.Data.Level = 1;
                        throw new InvalidOperationException("It fails for good.");
                    },
                };
        try
        {
            var (login, told) = await LogIn(player);
            // The wood comes from the event at the end of the list, which proves that the broken
            // one didn't stop those after it.
            Assert.Equal((works.Name, c_Level, c_Gift), (works.Name, login.Level, login.Wood));
            // The answer to the login includes what the events have given, so messages about gains must come before it, and all others after it.
            int at = told.IndexOf(MessageTypes.IdOf<C_INIT_USER_INFO>());
            Assert.DoesNotContain(told[at..], s_Gains.Contains);
            Assert.Contains(told[..at], s_Gains.Contains);
            Assert.Equal(1, told[at..].Count(MessageTypes.PushIdOf(typeof(S_USER_REMIND)).Equals));
            // The player can still merge, so the failure doesn't block ordinary requests either.
            Assert.Equal(0, (await player.Ask<S_MAP_MERGE_ITEM>(CheatingOnIslandTest.MergeOf(shells))).Error);
            // The broken event is left out, because asking it for its time would throw or say that
            // it is due. All others must be done.
            Assert.Empty(
                await Act(
                    player,
                    player => Events.Where(due => due != Events[i] && due.IsDue(player)).Select(static due => due.Name).ToArray()
                )
            );
            // It isn't tried again with each request.
            Assert.InRange(failed, 2, 3);
        }
        finally
        {
            Events[i] = works;
        }

        // The real event is back in its place by now. Once the pause is over, a plain heartbeat is
        // enough to run it, and then it is no longer due.
        World.ClockOffset += c_RetrySeconds;
        Assert.Equal(0, (await player.Ask<S_USER_HEARTBEAT>(new C_USER_HEARTBEAT())).Error);
        Assert.False(await Act(player, works.IsDue));
    }

    // What a player is told at the login, and the ids of all messages until a heartbeat is answered, or something refused.
    private static async Task<(S_INIT_USER_INFO Login, List<int> Told)> LogIn(TestPlayer player)
    {
        int login = MessageTypes.IdOf<C_INIT_USER_INFO>();
        int last = MessageTypes.IdOf<C_USER_HEARTBEAT>();
        // Both requests are sent before anything is read. The answer to the heartbeat then marks
        // the end of all that the login has set off.
        foreach (int id in (int[])[login, last])
        {
            // A message is its id in four bytes, big-endian, followed by the body. These two
            // requests have an empty body.
            byte[] request = new byte[4];
            BinaryPrimitives.WriteInt32BigEndian(request, id);
            await player.Send(request);
        }

        var info = new S_INIT_USER_INFO();
        var told = new List<int>();
        while (told.Count == 0 || told[^1] != last && told[^1] != ProtoDef.MESSAGE_ERROR_CODE)
        {
            byte[] message = (await player.Receive())!;
            told.Add(BinaryPrimitives.ReadInt32BigEndian(message));
            // An answer bears the id of its request. Just the body of the login's answer is read;
            // for other messages an empty array is merged, which changes nothing.
            info.MergeFrom(told[^1] == login ? message.AsSpan(4).ToArray() : []);
        }

        return (info, told);
    }

    [Theory]
    [MemberData(nameof(LockedOut))]
    public async Task Accounts_that_were_locked_out_open_again(string why)
    {
        var ada = await ConnectPlayer("ada");
        var ben = await ConnectPlayer("ben");
        var (leave, isWell) = s_LockedOut[why];
        await Act(
            ada,
            player =>
            {
                // Runs on the server's own player objects, so the state is there when the next
                // request comes in.
                leave(player, player.People[ben.UserId]);
                return true;
            }
        );
        Assert.Equal(0, (await ada.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO())).Error);
        Assert.Equal(0, (await ada.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO())).Error);
        Assert.True(await Act(ada, player => isWell(player, player.People[ben.UserId])));
        // An event that fails is put off, and the login would still succeed. Without this line
        // such a hidden failure would pass.
        Assert.Empty(await Act(ada, static player => player.PutOffEvents.Keys.Select(static due => due.Name).ToArray()));
    }

    [Fact]
    public async Task Who_is_refused_something_keeps_what_was_due_and_costs_no_second_try()
    {
        var player = await ConnectPlayer("one");
        // Gets the events of a new account out of the way, so that the one added below is the only
        // reason for a second run.
        await player.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO());
        int tries = 0;
        // Sends a request that is refused each time and returns how often its handler ran. The
        // refusal doesn't come out of Answer, so nothing has to be caught here.
        int Try()
        {
            tries = 0;
            Server.People.Answer<int>(
                player.UserId,
                _ =>
                {
                    tries++;
                    throw new Refused(Refusal.NotNow, "No.");
                },
                static _ => { },
                isQuery: false
            );
            return tries;
        }

        Events.Add(
            new DueEvent(
                "Test",
                static player => player[CurrencyType.Wood] == c_Gift ? 0 : 1,
                static player => player[CurrencyType.Wood] = c_Gift
            )
        );
        try
        {
            // The calls run from left to right. In the first the added event is due, and the
            // handler runs twice; in the second nothing is due, and it runs once.
            Assert.Equal((2, 1), (Try(), Try()));
            // The wood is there although both requests were refused, so a refusal doesn't take
            // back what the event gave.
            Assert.Equal(c_Gift, await Act(player, static player => player[CurrencyType.Wood]));
        }
        finally
        {
            Events.RemoveAt(Events.Count - 1);
        }
    }
}
