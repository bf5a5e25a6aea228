using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Actions of players that change others, who may be connected or not, or the town.</summary>
public sealed class PeopleTest : TownTest
{
    [Fact]
    public async Task What_happens_to_others_is_kept_whole_or_not_at_all()
    {
        var one = await Enter("one");
        var two = await Enter("two");
        await Server.People.Act(one.UserId, player =>
        {
            Mail.Send(player.People[two.UserId], 12);
            player.People.Town.Of<NeighboursData>().Next = 7;
            return true;
        });
        // The letter is sent without a request.
        byte[] push = (await two.Receive())!;
        Assert.Equal("Three in a row", S_USER_NEW_MAIL.Parser.ParseFrom(push, 4, push.Length - 4).UserMailData[0].Title);
        await Assert.ThrowsAsync<Refused>(() => Server.People.Act(one.UserId, player =>
        {
            Mail.Send(player.People[two.UserId], 2);
            player.Pay(CurrencyType.Diamond, 99999, new CommonMap.RESOURCE());
            return true;
        }));
        Assert.DoesNotContain((await two.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData, static letter => letter.Title == "Thirty other islands");
        // Many actions at once, each of which changes two players.
        int[] ids = [one.UserId, two.UserId, 900001, 900002];
        await Parallel.ForAsync(0, 200, async (i, _) => await Server.People.Act(ids[i % 4], player => player.People[ids[(i + 1) % 4]].Of<NeighboursData>().Next++));
        Assert.Equal(7, await Server.People.Act(one.UserId, static player => player.People.Town.Of<NeighboursData>().Next));
        Assert.Equal(200, await Server.People.Act(one.UserId, player => ids.Sum(id => player.People[id].Of<NeighboursData>().Next % 600)));
    }

    [Fact]
    public async Task Whoever_never_stops_asking_holds_up_nobody()
    {
        var (one, two) = (await Enter("one"), await Enter("two"));
        int asked = 0;
        bool isOver = false;
        var flood = Task.Run(async () =>
        {
            while (!Volatile.Read(ref isOver))
            {
                await Ask(one, () => Thread.Sleep(++asked % 2));
            }
        });
        List<int> ahead = [];
        for (int i = 0; i < 9; i++)
        {
            await Task.Delay(5);
            int before = Volatile.Read(ref asked);
            await Ask(two, () => ahead.Add(asked - before));
        }
        Volatile.Write(ref isOver, true);
        await flood;
        // One request is being answered, and another may have come before.
        Assert.InRange(ahead.Order().ElementAt(ahead.Count / 2), 0, 3);

        Task Ask(TestPlayer who, Action act) => Server.People.Answer(who.UserId, _ =>
        {
            act();
            return true;
        }, static _ => { }, isQuestion: true);
    }

    [Fact]
    public async Task Who_is_only_told_something_hears_it_unless_it_was_refused()
    {
        var one = await Enter("one");
        var two = await Enter("two");
        Task<bool> Tell(string title, bool isRefused) => Server.People.Act(one.UserId, player =>
        {
            player.People.See(two.UserId).Pushes.Add(new S_USER_NEW_MAIL { UserMailData = { new MAIL_INFO { Title = title } } });
            Refused.Unless(!isRefused, Refusal.NotNow, "No.");
            return true;
        });
        await Assert.ThrowsAsync<Refused>(() => Tell("refused", true));
        await Tell("told", false);
        byte[] push = (await two.Receive())!;
        Assert.Equal("told", S_USER_NEW_MAIL.Parser.ParseFrom(push, 4, push.Length - 4).UserMailData[0].Title);
    }

    [Fact]
    public async Task Whoever_is_back_before_the_old_connection_has_ended_still_hears_everything()
    {
        var one = await Enter("one");
        // The first letter comes between these answers.
        await one.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO());
        await one.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO());
        Server.People.Leave(one.UserId, new PlayerConnection(Server.People, one.UserId, default));
        await Act(one, static player =>
        {
            Mail.Send(player, 12);
            return true;
        });
        Assert.NotNull(await one.Receive().WaitAsync(TimeSpan.FromSeconds(10)));
    }

    [Fact]
    public async Task Whoever_has_left_takes_no_memory_and_comes_back_with_everything()
    {
        var (one, two) = (await Enter("one"), await Enter("two"));
        await Act(two, static player => player.Data.NickName = "Two");
        var memory = await Act(two, static player => new WeakReference(player));
        World.Ahead += 3600;
        // Records are let go of when others are written.
        for (int i = 0; i < 100 && memory.IsAlive; i++)
        {
            await Act(one, static player => player.Data.Level++);
            await Task.Delay(20);
            GC.Collect();
        }
        Assert.False(memory.IsAlive);
        Assert.Equal("Two", await Act(two, static player => player.Data.NickName));
    }

    [Fact]
    public async Task Nobody_fills_the_disk()
    {
        var one = await Enter("one");
        Task<bool> Remember(int bytes) => Server.People.Act(one.UserId, player =>
        {
            player.Data.Memories["Much"] = Google.Protobuf.ByteString.CopyFrom(new byte[bytes]);
            return true;
        });
        await Remember(1 << 20);
        await Assert.ThrowsAsync<Refused>(() => Remember(1 << 22));
        await Remember(1 << 10);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Nobody_hears_of_what_isnt_on_disk(bool isKept)
    {
        var one = await Enter("one");
        var two = await Enter("two");
        var three = await Enter("three");
        Task<int> Raise(TestPlayer who) => Server.People.Act(who.UserId, player =>
        {
            Mail.Send(player.People[two.UserId], 12);
            return ++player.Data.Level;
        });
        Task<int> LevelOf(TestPlayer who) => Server.People.Act(who.UserId, static player => player.Data.Level, isQuestion: true);
        int before = await LevelOf(one);
        using var disk = new Microsoft.Data.Sqlite.SqliteConnection($"Data Source={Path.Combine(Folder, "server.db")};Pooling=False");
        disk.Open();
        // The first commit is blocked. Changes made meanwhile are in the next one, and if the first fails, both are lost.
        using (var hold = disk.BeginTransaction())
        {
            Task[] all = [Raise(one), Raise(one), LevelOf(two), LevelOf(one)];
            var heard = two.Receive();
            Assert.Equal(before, await LevelOf(three));
            await Task.Delay(100);
            Assert.DoesNotContain(all.Append(heard), static each => each.IsCompleted);
            if (!isKept)
            {
                using var fail = disk.CreateCommand();
                fail.CommandText = "CREATE TRIGGER full BEFORE UPDATE OF data ON player BEGIN SELECT RAISE(ABORT, 'full'); END";
                fail.ExecuteNonQuery();
            }
            hold.Commit();
            await Task.WhenAny(Task.WhenAll(all));
            Assert.All(all, each => Assert.Equal(isKept, each.IsCompletedSuccessfully));
            await Task.WhenAny(heard, Task.Delay(isKept ? 5000 : 100));
            Assert.Equal(isKept, heard.IsCompleted);
        }
        Assert.Equal(before + (isKept ? 2 : 0), await LevelOf(one));
    }
}
