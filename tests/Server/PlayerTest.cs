using Google.Protobuf;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The base of tests that send requests as a new player, without a connection.</summary>
public abstract class PlayerTest : IDisposable
{
    // Each test has another player number, because the server remembers some things outside the record, such as watched adverts.
    private static int s_LastId;

    private protected readonly Player m_Player;

    private protected PlayerTest(int level = 1)
    {
        TestTime.Reset();
        // What is reckoned in seconds is the same however long a test takes. Only World.ClockOffset moves on here.
        WallClock.Stop();
        World.Load(ContentFolder.Path);
        m_Player = new Player(Interlocked.Increment(ref s_LastId), World.NewPlayerData()) { Data = { Level = level } };
    }

    /// <summary>The player has just got this function.</summary>
    private protected PlayerTest(GameFunctionType function)
        : this() => m_Player.Data.Level = Levels.Of(function);

    public void Dispose()
    {
        WallClock.Resume();
        World.ClockOffset = 0;
        GC.SuppressFinalize(this);
    }

    /// <summary>Removes all items from the island.</summary>
    private protected void ClearIsland()
    {
        foreach (var item in m_Player.Island.Items.ToArray())
        {
            m_Player.Island.Remove(item);
        }
    }

    /// <summary>Leaves no free land, and as many bubbles as may float.</summary>
    private protected void FillIsland()
    {
        const int pond = 500101;
        foreach (
            var tile in m_Player
                .Data.Tiles.Where(tile => m_Player.Island.HasRoomAt(new Footprint(tile.X!.Value, tile.Y!.Value, 1, 1)))
                .ToArray()
        )
        {
            m_Player.Island.Create(pond, new CommonMap.COORD { X = tile.X, Y = tile.Y });
        }

        m_Player.Island.Bubbles.AddRange(
            Enumerable.Range(0, World.Tables.DTGlobalConstant.Data.BubbleLimit).Select(static i => new BubbleData { BubbleId = $"b{i}" })
        );
    }

    /// <summary>The player has just taken this task of the clubs' contest.</summary>
    private protected TaskData TakeContestTask(int id)
    {
        var clubber = m_Player.Get<ClubberData>();
        clubber.Contest = Clubs.ContestAt(World.Now).Start;
        clubber.TaskEndsAt = World.Now + 60;
        return clubber.Task = new TaskData { TaskId = id };
    }

    /// <summary>Creates a thing on the first land with room for it.</summary>
    private protected CommonMap.ITEM CreateItem(int kind) => CreateItem(m_Player, kind);

    internal static CommonMap.ITEM CreateItem(Player player, int kind)
    {
        var row = World.ItemDefOf((uint)kind);
        var place = player.Data.Tiles.First(tile => player.Island.HasRoomAt(new Footprint(tile.X!.Value, tile.Y!.Value, row.W, row.H)));
        return player.Island.Create(kind, new CommonMap.COORD { X = place.X, Y = place.Y });
    }

    private protected IMessage Ask(IMessage request) =>
        Feature.Answer(m_Player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());

    private protected TReply Ask<TReply>(IMessage request)
        where TReply : IMessage => (TReply)Ask(request);

    private protected bool TrySend(IMessage request)
    {
        try
        {
            Ask(request);
            return true;
        }
        catch (Refused)
        {
            return false;
        }
    }

    /// <summary>Sends a request, and checks that the player has got exactly the promised things.</summary>
    private protected TReply AssertBrings<TReply>(IMessage request, Func<TReply, IEnumerable<Goods>> promised)
        where TReply : IMessage
    {
        var amounts = m_Player.Data.Amounts.Clone();
        var things = m_Player.Island.Items.CountBy(static item => (int)item.ConfigId).ToDictionary();
        var reply = Ask<TReply>(request);
        var goods = promised(reply).GroupBy(static each => each.ID, static each => each.Count).ToArray();
        Assert.NotEmpty(goods);
        foreach (var (id, count) in goods.Select(static same => (same.Key, same.Sum())))
        {
            int gained = World.Tables.GetConfigIdType(id) switch
            {
                ConfigIdType.ItemId => m_Player.Island.Items.Count(item => item.ConfigId == id) - things.GetValueOrDefault(id),
                // These currencies aren't added to the purse.
                ConfigIdType.CurrencyId
                    when (CurrencyType)id is not (CurrencyType.ChargingPower or CurrencyType.HealPower or CurrencyType.Exp) =>
                    m_Player.CountOf(id) - amounts.GetValueOrDefault(id),
                _ => count,
            };
            Assert.Equal((id, count), (id, gained));
        }

        return reply;
    }

    private protected void AssertRefused(IMessage request) => Assert.Throws<Refused>(() => Ask(request));
}
