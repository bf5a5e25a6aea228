using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The base of tests with a server of their own and several players.</summary>
public abstract class TownTest : IAsyncLifetime
{
    private readonly List<TestPlayer> m_Players = [];

    private protected GameServer Server { get; private set; } = null!;
    protected string Folder { get; } = Directory.CreateTempSubdirectory("vantry-town").FullName;

    public async Task InitializeAsync()
    {
        TestTime.Begin();
        // Neighbours throw their dice by the second. Only World.Ahead moves on here, so that they do the same however long a test takes.
        WallClock.Stop();
        Server = await GameServer.Start(ContentFolder.Path, Path.Combine(Folder, "server.db"));
    }

    public async Task DisposeAsync()
    {
        WallClock.GoOn();
        World.Ahead = 0;
        m_Players.ForEach(static player => player.Dispose());
        await Server.DisposeAsync();
        Directory.Delete(Folder, true);
    }

    private protected async Task<TestPlayer> Enter(string channel)
    {
        var player = new TestPlayer(Server.Url, channel);
        m_Players.Add(player);
        Assert.Equal(200, await player.Login());
        await player.Connect();
        return player;
    }

    /// <summary>Changes a player, or reads something, in an action of that player.</summary>
    private protected Task<T> Act<T>(TestPlayer who, Func<Player, T> act) => Server.People.Act(who.UserId, act);
}
