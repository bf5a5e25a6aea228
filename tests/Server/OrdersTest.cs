/*
 * Buys one product a hundred times from a server that is interrupted at random, then checks the
 * diamonds, the purchases and the sum paid. Each request goes through Insist, which runs it as a
 * transaction and may drop the answer or kill the server before it repeats the request. Kill and
 * Start replace m_Store and m_People together, and the folder of the running server is the last
 * one in m_Folders.
 */
using Google.Protobuf;
using Pack;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Orders are paid at most once and delivered exactly once, even if requests are repeated or the server is killed.</summary>
public sealed class OrdersTest : IDisposable
{
    private const int c_Diamonds = 10005;
    private const int c_Price = 128;
    private const int c_Rounds = 100;
    private readonly List<string> m_Folders = [];
    /// <summary>
    /// The fixed seed gives the same sequence of interruptions in each run, though not the same
    /// timing of writes.
    /// </summary>
    private readonly Random m_Dice = new(5);
    private readonly int m_Id;
    private PlayerDatabase m_Store;
    private People m_People;
    private int m_Interruptions;

    public OrdersTest()
    {
        TestTime.Reset();
        World.Load(ContentFolder.Path);
        (m_Store, m_People) = Start(null);
        m_Id = m_Store.Login("one", "a secret of some length");
    }

    public void Dispose()
    {
        // Writes are flushed before their store is disposed, and the folders are deleted last.
        m_People.Flush().Wait();
        m_Store.Dispose();
        m_Folders.ForEach(static folder => Directory.Delete(folder, recursive: true));
    }

    [Fact]
    public async Task What_is_paid_arrives_once_however_often_all_ends_in_between()
    {
        int before = await Insist(static player => player[CurrencyType.Diamond]);
        for (int round = 0; round < c_Rounds; round++)
        {
            string order = (
                await Insist(static player => Answer<S_PACK_CREATE_ORDER>(player, new C_PACK_CREATE_ORDER { ProductId = c_Diamonds }))
            ).OrderId;
            Assert.False(await Insist(player => Orders.MarkAsPaid(player, order, 1)));
            // A repeat after a dropped answer must be true as well, although the order may be paid
            // by then.
            Assert.True(await Insist(player => Orders.MarkAsPaid(player, order, c_Price)));
            // Some orders are delivered only later.
            if (round % 2 == 0)
            {
                await Deliver(order);
            }
        }

        foreach (
            var waiting in (
                await Insist(static player => Answer<S_WAIT_DELIVER_ORDER_LIST>(player, new C_WAIT_DELIVER_ORDER_LIST()))
            ).WaitDeliverOrderList
        )
        {
            await Deliver(waiting.OrderId);
        }

        Assert.Empty(
            (await Insist(static player => Answer<S_WAIT_DELIVER_ORDER_LIST>(player, new C_WAIT_DELIVER_ORDER_LIST()))).WaitDeliverOrderList
        );
        // Adds up the first entry of each draw, in the groups of the product and of its pack, as
        // the diamonds that one order brings.
        int each = World
            .Tables.DTProduct[c_Diamonds]
            .ItemReward.Concat(World.Tables.DTYubiPack[c_Diamonds].ItemReward)
            .Sum(static group => World.Tables.DTRewardGroup[group].RewardList.Sum(static draw => draw[0].Num));
        Assert.Equal(
            (before + c_Rounds * each, c_Rounds, c_Rounds * c_Price),
            await Insist(static player =>
                (player[CurrencyType.Diamond], Purchases.CountOf(player, World.Tables.DTProduct[c_Diamonds]), player.Get<OrdersData>().Sum)
            )
        );
        // About 404 calls of Insist with two interruptions each on average make some 800, so fewer
        // than 200 would mean that the test hardly tested anything.
        Assert.True(m_Interruptions > 200, $"Only {m_Interruptions} interruptions.");
    }

    private async Task Deliver(string order)
    {
        var reply = await Insist(player => Answer<S_PACK_ORDER_DELIVER>(player, new C_PACK_ORDER_DELIVER { OrderId = order }));
        Assert.Equal((order, c_Diamonds), (reply.OrderId, reply.ProductId));
        Assert.NotEqual(0, reply.Resource.ChangeCurrency.Diamond);
    }

    private static T Answer<T>(Player player, IMessage request) =>
        (T)Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());

    // Repeats the request until there is an answer.
    private async Task<T> Insist<T>(Func<Player, T> act)
    {
        // One throw in three returns the answer, one waits for it and drops it, and one kills the
        // server without waiting, so that the transaction may or may not be in the copied files.
        while (true)
        {
            var told = m_People.RunTransaction(m_Id, act);
            switch (m_Dice.Next(3))
            {
                case 0:
                    return await told;
                case 1:
                    await told;
                    break;
                default:
                    Kill();
                    break;
            }

            m_Interruptions++;
        }
    }

    // Starts another server with a copy of the files as they are at this moment.
    private void Kill()
    {
        var old = m_Store;
        var people = m_People;
        (m_Store, m_People) = Start(m_Folders[^1]);
        // The copy was taken before this flush, so what the old server still writes doesn't reach
        // the new one. The continuation disposes the store even if the flush fails.
        people.Flush().ContinueWith(_ => old.Dispose()).Wait();
    }

    private (PlayerDatabase Store, People People) Start(string? from)
    {
        string folder = Directory.CreateTempSubdirectory("vantry-orders").FullName;
        foreach (
            string file in from == null
                ? []
                : Directory.EnumerateFiles(from).Where(static file => !file.EndsWith("lock", StringComparison.Ordinal))
        )
        {
            File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
        }

        m_Folders.Add(folder);
        var store = new PlayerDatabase(Path.Combine(folder, "server.db"));
        return (store, new People(store));
    }
}
