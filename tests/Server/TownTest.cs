using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The base of tests with a server of their own and several players.</summary>
public abstract class TownTest : IAsyncLifetime
{
    private readonly List<TestPlayer> m_Players = [];

    private protected GameServer Server { get; private set; } = null!;
    protected string Folder { get; } = Directory.CreateTempSubdirectory("vantry-town").FullName;
    private string Database => Path.Combine(Folder, "server.db");

    public async Task InitializeAsync()
    {
        TestTime.Reset();
        // Neighbours throw their dice by the second. Only World.ClockOffset moves on here, so that they do the same however long a test takes.
        WallClock.Stop();
        await Start();
    }

    public async Task DisposeAsync()
    {
        WallClock.Resume();
        World.ClockOffset = 0;
        m_Players.ForEach(static player => player.Dispose());
        await Server.DisposeAsync();
        Directory.Delete(Folder, recursive: true);
    }

    private async Task Start() => Server = await GameServer.Start(ContentFolder.Path, Database);

    /// <summary>Closes the server, changes its database, which is left without a copy, and starts it again.</summary>
    private protected async Task Restart(string sql = "")
    {
        await Server.DisposeAsync();
        File.Delete(Database + ".kept");
        using (var disk = new Microsoft.Data.Sqlite.SqliteConnection($"Data Source={Database};Pooling=False"))
        {
            disk.Open();
            using var change = disk.CreateCommand();
            change.CommandText = sql;
            change.ExecuteNonQuery();
        }

        try
        {
            await Start();
        }
        catch (IOException)
        {
            // What can't be read any more is told once.
            await Start();
        }
    }

    private protected async Task<TestPlayer> ConnectPlayer(string channel)
    {
        var player = new TestPlayer(Server.Url, channel);
        m_Players.Add(player);
        Assert.Equal(200, await player.Login());
        await player.Connect();
        return player;
    }

    /// <summary>Changes a player, or reads something, in an action of that player.</summary>
    private protected Task<T> Act<T>(TestPlayer who, Func<Player, T> act) => Server.People.RunTransaction(who.UserId, act);
}
