using GameExpand;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Players and neighbours become friends by the same rules.</summary>
public sealed class FriendsTest : IAsyncLifetime
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-friends").FullName;
    private GameServer m_Server = null!;

    public async Task InitializeAsync() => m_Server = await GameServer.Start(ContentFolder.Path, Path.Combine(m_Folder, "server.db"));

    public async Task DisposeAsync()
    {
        World.Ahead = 0;
        await m_Server.DisposeAsync();
        Directory.Delete(m_Folder, true);
    }

    [Fact]
    public async Task Two_players_find_each_other_and_part_again()
    {
        using var one = await Enter("one", "Ada");
        using var two = await Enter("two", "Ben");
        var found = (await one.Ask<S_FRIEND_SEARCH_LIST>(new C_FRIEND_SEARCH_LIST { SearchContent = "be" })).Reply!.UserList;
        Assert.Contains(found, each => each.UserId == two.UserId && each is { NickName: "Ben", IsFriend: false, IsApplyFriend: false, OfflineTime: 0 });
        Assert.Equal(two.UserId, (await Apply(one, two.UserId)).Reply!.FriendUserId);
        Assert.Equal(1, (await Hear<S_USER_RED_POINT_UPDATE>(two)).Info.Count);
        // Once is enough, and nobody is their own friend, or the town's.
        foreach (int id in (int[])[two.UserId, one.UserId, 0, -1, 5])
        {
            Assert.NotEqual(0, (await Apply(one, id)).Error);
        }
        var waiting = Assert.Single((await two.Ask<S_FRIEND_APPLY_LIST>(new C_FRIEND_APPLY_LIST())).Reply!.UserList);
        Assert.Equal((one.UserId, "Ada", true), (waiting.UserId, waiting.NickName, waiting.FriendApplyTime > 0));
        Assert.Equal([one.UserId], (await two.Ask<S_FRIEND_APPLY_AUTH>(new C_FRIEND_APPLY_AUTH { Type = 3 })).Reply!.FriendUserIds);
        var push = await Hear<S_FRIEND_APPLY_AGREE_PUSH>(one);
        Assert.True(push.UserProfileInfo is { NickName: "Ben", IsFriend: true, IntimacyLevel: 1 });
        Assert.Equal([two.UserId], await FriendsOf(one));
        Assert.Equal([one.UserId], await FriendsOf(two));
        await m_Server.People.Act(one.UserId, player =>
        {
            Friends.BringCloser(player, player.People[two.UserId], 40);
            return true;
        });
        Assert.Equal((one.UserId, "Ada", 2), await Hear<S_FRIEND_INTIMACY_LEVEL_UP_PUSH>(two) is var closer
            ? (closer.TriggerUserId, closer.FriendNickName, closer.IntimacyLevel) : default);
        Assert.Equal(0, (await one.Ask<S_FRIEND_DELETE>(new C_FRIEND_DELETE { FriendUserId = two.UserId })).Error);
        Assert.Equal(one.UserId, (await Hear<S_FRIEND_DEL_PUSH>(two)).FriendUserId);
        Assert.Empty(await FriendsOf(two));
        Assert.NotEqual(0, (await one.Ask<S_FRIEND_DELETE>(new C_FRIEND_DELETE { FriendUserId = two.UserId })).Error);
        var card = (await two.Ask<S_USER_DETAIL_INFO>(new C_USER_DETAIL_INFO { TargetUserId = one.UserId })).Reply!.Info;
        Assert.Equal((false, 40, 2), (card.IsFriend, card.Intimacy, card.IntimacyLevel));
    }

    [Fact]
    public async Task Neighbours_ask_and_answer_each_in_their_way()
    {
        using var one = await Enter("one", "Ada");
        var suggested = (await one.Ask<S_FRIEND_SEARCH_LIST>(new C_FRIEND_SEARCH_LIST())).Reply!.UserList;
        Assert.All(suggested, static each => Assert.True(FriendRules.IsNeighbour(each.UserId) && each is { Level: > 7, HeadId: > 0, PowerAll: > 0, NickName: not "" }));
        Assert.Equal(10, suggested.DistinctBy(static each => each.UserId).Count());
        int accepts = 900001, applies = 900004, silent = 900009;
        Assert.Equal(0, (await Apply(one, accepts)).Error + (await Apply(one, silent)).Error);
        Assert.Empty(await FriendsOf(one));
        World.Ahead = 25;
        Assert.Equal([accepts], await FriendsOf(one));
        World.Ahead = 400;
        await FriendsOf(one);
        var waiting = (await one.Ask<S_FRIEND_APPLY_LIST>(new C_FRIEND_APPLY_LIST())).Reply!.UserList;
        Assert.Equal([applies, 900005], waiting.Select(static each => each.UserId).Order());
        // Whoever is asked back has agreed already.
        Assert.Equal(0, (await Apply(one, applies)).Error);
        Assert.Equal([accepts, applies], (await FriendsOf(one)).Order());
    }

    private static Task<(S_FRIEND_APPLY? Reply, int Error)> Apply(TestPlayer player, int id) => player.Ask<S_FRIEND_APPLY>(new C_FRIEND_APPLY { FriendUserId = $"{id}" });

    private static async Task<int[]> FriendsOf(TestPlayer player) =>
        [.. (await player.Ask<S_FRIEND_LIST>(new C_FRIEND_LIST())).Reply!.UserList.Select(static friend => friend.UserId)];

    private static async Task<T> Hear<T>(TestPlayer player) where T : class, IMessage<T>, new()
    {
        while (true)
        {
            byte[] push = (await player.Receive())!;
            if (System.Buffers.Binary.BinaryPrimitives.ReadInt32BigEndian(push) == MessageTypes.IdOf<T>())
            {
                var message = new T();
                message.MergeFrom(push.AsSpan(4).ToArray());
                return message;
            }
        }
    }

    private async Task<TestPlayer> Enter(string channel, string name)
    {
        var player = new TestPlayer(m_Server.Url, channel);
        Assert.Equal(200, await player.Login());
        await m_Server.People.Act(player.UserId, each => (each.Data.NickName, each.Data.Level) = (name, 99));
        await player.Connect();
        return player;
    }
}
