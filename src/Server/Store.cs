using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Vantry.Server;

/// <summary>The accounts on disk. Secrets and tokens are kept as hashes only.</summary>
internal sealed class Store : IDisposable
{
    private const int c_FirstUserId = 1000001;
    private const int c_ReadOnly = 8, c_DiskError = 10, c_Damaged = 11, c_DiskFull = 13, c_NoDatabase = 26;
    private readonly FileStream m_Hold;
    private readonly SqliteConnection m_Connection, m_Reading;
    private readonly Lock m_Lock = new();

    public Store(string file)
    {
        string kept = file + ".kept";
        m_Hold = FileLock.Take(file + ".lock", $"Another game server already works with {file}.");
        try
        {
            Recover(file, kept);
            m_Connection = Open(file);
            Run("PRAGMA journal_mode = WAL");
            // A confirmed action survives even a power cut.
            Run("PRAGMA synchronous = FULL");
            Run("CREATE TABLE IF NOT EXISTS player (id INTEGER PRIMARY KEY, channel TEXT NOT NULL UNIQUE, secret BLOB NOT NULL, token BLOB, data BLOB NOT NULL)");
            Run("CREATE INDEX IF NOT EXISTS player_token ON player (token)");
            if (MendRecords(kept))
            {
                Keep(kept);
            }
            m_Reading = Open(file);
        }
        catch (Exception error)
        {
            m_Reading?.Dispose();
            m_Connection?.Dispose();
            m_Hold.Dispose();
            if (IsOfDisk(error))
            {
                throw new IOException($"The island can't be opened. Is the disk full? ({error.Message})", error);
            }
            throw;
        }
    }

    /// <summary>Whether the disk, not the request, is why something wasn't written.</summary>
    public static bool IsOfDisk(Exception error) => error is SqliteException { SqliteErrorCode: c_ReadOnly or c_DiskError or c_DiskFull };

    /// <summary>The player behind a channel account, made at the first login; 0 when the secret is another.</summary>
    public int Login(string channel, string secret)
    {
        lock (m_Lock)
        {
            byte[] hash = Hash(secret);
            using var find = Command("SELECT id, secret FROM player WHERE channel = $channel", ("$channel", channel));
            using (var reader = find.ExecuteReader())
            {
                if (reader.Read())
                {
                    return CryptographicOperations.FixedTimeEquals(reader.GetFieldValue<byte[]>(1), hash) ? reader.GetInt32(0) : 0;
                }
            }
            using var add = Command(
                $"INSERT INTO player (id, channel, secret, data) SELECT COALESCE(MAX(id) + 1, {c_FirstUserId}), $channel, $secret, $data FROM player RETURNING id",
                ("$channel", channel), ("$secret", hash), ("$data", World.NewPlayer().ToByteArray()));
            return Convert.ToInt32(add.ExecuteScalar(), System.Globalization.CultureInfo.InvariantCulture);
        }
    }

    /// <summary>A new token; the one before no longer counts.</summary>
    public string NewToken(int userId)
    {
        string token = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
        lock (m_Lock)
        {
            Run("UPDATE player SET token = $token WHERE id = $id", ("$token", Hash(token)), ("$id", userId));
        }
        return token;
    }

    public int FindByToken(string token)
    {
        lock (m_Lock)
        {
            using var find = Command("SELECT id FROM player WHERE token = $token", ("$token", Hash(token)));
            return find.ExecuteScalar() is long id ? (int)id : 0;
        }
    }

    public bool Has(int userId) => Read("SELECT 1 FROM player WHERE id = $id", userId).Count > 0;

    public byte[]? Find(int userId) => Read("SELECT data FROM player WHERE id = $id", userId).FirstOrDefault() as byte[];

    /// <summary>Everybody whose number is above another.</summary>
    public int[] Ids(int above) => [.. Read("SELECT id FROM player WHERE id > $id", above).Select(static id => (int)(long)id)];

    /// <summary>All of it, or nothing. Whoever isn't there yet has no account, and no channel that anybody could name.</summary>
    public void Write(IReadOnlyDictionary<int, byte[]> players)
    {
        lock (m_Lock)
        {
            using var all = m_Connection.BeginTransaction();
            foreach (var (id, data) in players)
            {
                Run("INSERT INTO player (id, channel, secret, data) VALUES ($id, CAST($id AS BLOB), x'', $data) ON CONFLICT (id) DO UPDATE SET data = excluded.data",
                    ("$id", id), ("$data", data));
            }
            all.Commit();
        }
    }

    public void Dispose()
    {
        m_Reading.Dispose();
        m_Connection.Dispose();
        m_Hold.Dispose();
    }

    // Whoever reads doesn't wait for what is being written.
    private List<object> Read(string sql, int id)
    {
        lock (m_Reading)
        {
            using var find = m_Reading.CreateCommand();
            find.CommandText = sql;
            find.Parameters.AddWithValue("$id", id);
            using var reader = find.ExecuteReader();
            List<object> values = [];
            while (reader.Read())
            {
                values.Add(reader.GetValue(0));
            }
            return values;
        }
    }

    // Players are never removed: a database without any has lost them.
    private static void Recover(string file, string kept)
    {
        int players = CountPlayers(file);
        bool isKept = players <= 0 && CountPlayers(kept) > 0;
        if (players >= 0 && !isKept)
        {
            return;
        }
        ServerLog.Write($"{file} is damaged or has lost its players. What is left of it is set aside as {Path.GetFileName(file)}.broken"
            + (isKept ? ", and what was kept at the last start takes its place." : "."));
        foreach (string part in (ReadOnlySpan<string>)["", "-wal", "-shm"])
        {
            if (File.Exists(file + part))
            {
                File.Move(file + part, file + ".broken" + part, true);
            }
        }
        if (isKept)
        {
            File.Copy(kept, file + ".new", true);
            File.Move(file + ".new", file);
        }
    }

    // Below 0: it can't be read.
    private static int CountPlayers(string file)
    {
        if (!File.Exists(file))
        {
            return 0;
        }
        try
        {
            using var connection = Open(file);
            using var command = connection.CreateCommand();
            command.CommandText = "PRAGMA quick_check(1)";
            if (command.ExecuteScalar() is not "ok")
            {
                return -1;
            }
            command.CommandText = "SELECT COUNT(*) FROM sqlite_master WHERE name = 'player'";
            if (command.ExecuteScalar() is 0L)
            {
                return 0;
            }
            command.CommandText = "SELECT COUNT(*) FROM player";
            return Convert.ToInt32(command.ExecuteScalar(), System.Globalization.CultureInfo.InvariantCulture);
        }
        catch (SqliteException error) when (error.SqliteErrorCode is c_Damaged or c_NoDatabase)
        {
            return -1;
        }
    }

    // A sound database may hold a record that isn't. False when one can't be had back; then the copy must stay as it is.
    private bool MendRecords(string kept)
    {
        bool isSound = true;
        foreach (int id in FindDamaged())
        {
            if (File.Exists(kept) && ReadKept(kept, id) is { } data)
            {
                ServerLog.Write($"Player {id} can't be read; what was kept at the last start takes its place.");
                Run("UPDATE player SET data = $data WHERE id = $id", ("$data", data), ("$id", id));
            }
            else
            {
                ServerLog.Write($"Player {id} can't be read.");
                isSound = false;
            }
        }
        return isSound;
    }

    private List<int> FindDamaged()
    {
        List<int> damaged = [];
        using var all = Command("SELECT id, data FROM player");
        using var reader = all.ExecuteReader();
        while (reader.Read())
        {
            if (!IsPlayer(reader.GetFieldValue<byte[]>(1)))
            {
                damaged.Add(reader.GetInt32(0));
            }
        }
        return damaged;
    }

    private static byte[]? ReadKept(string kept, int id)
    {
        using var connection = Open(kept);
        using var find = connection.CreateCommand();
        find.CommandText = "SELECT data FROM player WHERE id = $id";
        find.Parameters.AddWithValue("$id", id);
        return find.ExecuteScalar() is byte[] data && IsPlayer(data) ? data : null;
    }

    private static bool IsPlayer(byte[] data)
    {
        try
        {
            return PlayerData.Parser.ParseFrom(data).Level > 0;
        }
        catch (InvalidProtocolBufferException)
        {
            return false;
        }
    }

    // The old copy stays until the new one is whole.
    private void Keep(string kept)
    {
        string next = kept + ".new";
        try
        {
            File.Delete(next);
            using (var copy = Open(next))
            {
                m_Connection.BackupDatabase(copy);
                // One file, with nothing beside it.
                using var command = copy.CreateCommand();
                command.CommandText = "PRAGMA journal_mode = DELETE";
                command.ExecuteNonQuery();
            }
            File.Move(next, kept, true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException || IsOfDisk(error))
        {
            ServerLog.Write($"No copy of the players is kept: {error.Message}");
        }
    }

    private static SqliteConnection Open(string file)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        connection.Open();
        return connection;
    }

    private static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));

    private void Run(string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        using var command = Command(sql, values);
        command.ExecuteNonQuery();
    }

    private SqliteCommand Command(string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        var command = m_Connection.CreateCommand();
        command.CommandText = sql;
        foreach (var (name, value) in values)
        {
            command.Parameters.AddWithValue(name, value);
        }
        return command;
    }
}
