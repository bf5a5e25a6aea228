using Google.Protobuf;
using Microsoft.Data.Sqlite;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Damaged or missing files: all players who can be restored are restored.</summary>
public sealed class PlayerDatabaseTest : IDisposable
{
    private const string c_Secret = "a secret of some length";
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-store").FullName;

    public PlayerDatabaseTest()
    {
        TestTime.Reset();
        World.Load(ContentFolder.Path);
    }

    private string Database => Path.Combine(m_Folder, "server.db");

    public void Dispose() => Directory.Delete(m_Folder, recursive: true);

    private static readonly Dictionary<string, Action<PlayerDatabaseTest>> s_Damages = new()
    {
        ["missing"] = static test => File.Delete(test.Database),
        ["empty"] = static test => File.WriteAllText(test.Database, ""),
        ["damaged"] = static test => File.WriteAllText(test.Database, new string('?', 9000)),
        ["cut short"] = static test => CutShort(test.Database),
        ["with a copy cut short"] = static test => CutShort(test.Database + ".kept"),
        ["without players"] = static test => test.Run("DELETE FROM player"),
        ["with a damaged record"] = static test => test.Run("UPDATE player SET data = x'FFFFFFFF'"),
    };

    public static TheoryData<string> Damages => [.. s_Damages.Keys];

    [Theory]
    [MemberData(nameof(Damages))]
    public void A_lost_island_comes_back_and_its_copy_stays(string database)
    {
        int id = Name("Momo");
        // The copy is made when the server starts.
        Assert.Equal("Momo", NameOf(id));
        s_Damages[database](this);
        for (int start = 0; start < 2; start++)
        {
            Assert.Equal("Momo", NameOf(id));
        }
    }

    [Fact]
    public void A_damaged_record_never_takes_the_place_of_a_copy()
    {
        int id = Name("Momo");
        Assert.Equal("Momo", NameOf(id));
        byte[] kept = File.ReadAllBytes(Database + ".kept");
        File.Move(Database + ".kept", Database + ".away");
        Run("UPDATE player SET data = x'FFFFFFFF'");
        // The first start fails with a message, so that nobody loses an island without being told.
        Assert.Contains(
            "server.db.broken1",
            Assert.Throws<IslandLostException>(() => new PlayerDatabase(Database)).Message,
            StringComparison.Ordinal
        );
        Assert.True(File.Exists(Database + ".broken1"));
        using (new PlayerDatabase(Database)) { }

        Assert.False(File.Exists(Database + ".kept"));
        File.WriteAllBytes(Database + ".kept", kept);
        Assert.Equal("Momo", NameOf(id));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_has_only_a_damaged_copy_left_is_told_once(bool isEmpty)
    {
        int id = Name("Momo");
        Assert.Equal("Momo", NameOf(id));
        File.WriteAllText(Database + ".kept", new string('?', 9000));
        File.Delete(Database);
        if (isEmpty)
        {
            File.WriteAllText(Database, "");
        }

        Assert.True(File.Exists(Assert.Throws<IslandLostException>(() => new PlayerDatabase(Database)).KeptAs));
        using var next = new PlayerDatabase(Database);
        Assert.False(next.IsRestored);
    }

    /// <summary>The town and the neighbours may be left in the copy.</summary>
    [Fact]
    public void Whoever_is_damaged_in_the_copy_too_is_missed_among_others()
    {
        const int neighbour = 1;
        int id = Name("Momo");
        using (var store = new PlayerDatabase(Database))
        {
            store.Write(new Dictionary<int, byte[]> { [neighbour] = [1] });
        }

        Assert.Equal("Momo", NameOf(id));
        Run($"UPDATE player SET data = x'FFFFFFFF' WHERE id = {id}", Database + ".kept");
        File.WriteAllText(Database, new string('?', 9000));
        Assert.Throws<IslandLostException>(() => new PlayerDatabase(Database));
        using var next = new PlayerDatabase(Database);
        Assert.Equal((true, false), (next.Has(neighbour), next.Has(id)));
    }

    [Fact]
    public void Who_played_before_there_were_seals_goes_on()
    {
        int id = Name("Momo");
        File.Delete(Database + ".kept");
        Run("ALTER TABLE player DROP COLUMN seal");
        Assert.Equal("Momo", NameOf(id));
        Run("UPDATE player SET data = CAST(replace(CAST(data AS TEXT), 'Momo', 'Mama') AS BLOB)");
        Assert.Equal("Momo", NameOf(id));
    }

    [Fact]
    public void Wherever_bytes_are_garbled_the_island_comes_back()
    {
        var (now, before, _, lost) = Vantry.Workbench.DamageBench.DamageRepeatedly(80, new Random(7));
        Assert.Empty(lost);
        Assert.True(now > 0 && before > 0);
    }

    [Fact]
    public void Two_servers_never_work_with_one_database()
    {
        using var store = new PlayerDatabase(Database);
        Assert.Contains("already", Assert.Throws<IOException>(() => new PlayerDatabase(Database)).Message, StringComparison.Ordinal);
    }

    [Fact]
    public void A_folder_that_cant_be_written_isnt_called_taken()
    {
        string file = Path.Combine(m_Folder, "file");
        File.WriteAllText(file, "");
        Assert.StartsWith(
            "Nothing can be written",
            Assert.Throws<IOException>(() => FileLock.Take(Path.Combine(file, "lock"), "taken")).Message
        );
    }

    private static void CutShort(string file)
    {
        using var stream = File.OpenWrite(file);
        stream.SetLength(stream.Length - 500);
    }

    private int Name(string name)
    {
        using var store = new PlayerDatabase(Database);
        int id = store.Login("one", c_Secret);
        var data = PlayerData.Parser.ParseFrom(store.Find(id));
        data.NickName = name;
        store.Write(new Dictionary<int, byte[]> { [id] = data.ToByteArray() });
        return id;
    }

    private string NameOf(int id)
    {
        using var store = new PlayerDatabase(Database);
        Assert.Equal(id, store.Login("one", c_Secret));
        return PlayerData.Parser.ParseFrom(store.Find(id)).NickName;
    }

    private void Run(string sql, string? file = null)
    {
        using var connection = new SqliteConnection($"Data Source={file ?? Database};Pooling=False");
        connection.Open();
        using var command = connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }
}
