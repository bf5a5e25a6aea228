using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;
using Vantry.Engine;

namespace Vantry.Server;

/// <summary>
/// The accounts on disk. Secrets and tokens are kept as hashes only, and each row has a checksum, the seal, which shows whether it is damaged.
/// </summary>
internal sealed class PlayerDatabase : IDisposable
{
    private const int c_FirstUserId = 1000001;
    private const int c_IdsSkippedAfterRepair = 10000;

    // Error codes of SQLite.
    private const int c_Busy = 5;
    private const int c_ReadOnly = 8;
    private const int c_DiskError = 10;
    private const int c_DiskFull = 13;
    private const int c_CantOpen = 14;
    private const int c_ShortRead = 522;

    private readonly string m_BackupFile;
    private readonly FileStream m_LockFile;
    private readonly SqliteConnection m_Connection;
    private readonly SqliteConnection m_Reading;
    private readonly Lock m_Lock = new();

    public PlayerDatabase(string file)
    {
        m_BackupFile = file + ".kept";
        m_LockFile = FileLock.Take(file + ".lock", $"Another game server already works with {file}.");
        try
        {
            IsRestored = DatabaseRepair.RepairIfDamaged(file, m_BackupFile);
            m_Connection = Open(file);
            Run("PRAGMA journal_mode = WAL");
            // Confirmed actions must survive a power cut.
            Run("PRAGMA synchronous = FULL");
            EnsureSchema(m_Connection);
            CreateBackup();
            m_Reading = Open(file);
        }
        catch (Exception error)
        {
            m_Reading?.Dispose();
            m_Connection?.Dispose();
            m_LockFile.Dispose();
            if (IsDiskError(error))
            {
                throw new IOException($"The island can't be opened. Is the disk full? ({error.Message})", error);
            }

            throw;
        }
    }

    /// <summary>Whether players go on as at the last start, because what was saved since then can't be read any more.</summary>
    public bool IsRestored { get; }

    /// <summary>Whether a record belongs to a player. The neighbours, the town and the clubs have lower numbers.</summary>
    public static bool IsPlayer(long id) => id >= c_FirstUserId;

    /// <summary>Whether writing failed because of the disk, and not because of the request. A file that was cut short is damaged, not the disk.</summary>
    public static bool IsDiskError(Exception error) =>
        error
            is SqliteException
            {
                SqliteErrorCode: c_Busy or c_ReadOnly or c_DiskError or c_DiskFull or c_CantOpen,
                SqliteExtendedErrorCode: not c_ShortRead,
            };

    /// <summary>The player of a channel account, created at the first login; 0 if the secret is wrong.</summary>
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

            // Not only players have rows: see IsPlayer.
            using var add = Command(
                $"""
                INSERT INTO player (id, channel, secret, data, seal) SELECT next, $channel, $secret, $data, sealed(next, $channel, $secret, $data)
                FROM (SELECT MAX({c_FirstUserId}, IFNULL(MAX(id) + 1, 0)) AS next FROM player) RETURNING id
                """,
                ("$channel", channel),
                ("$secret", hash),
                ("$data", World.NewPlayerData().ToByteArray())
            );
            return Convert.ToInt32(add.ExecuteScalar(), System.Globalization.CultureInfo.InvariantCulture);
        }
    }

    /// <summary>Creates a new token; the one before becomes invalid.</summary>
    public string NewToken(int userId)
    {
        string token = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
        lock (m_Lock)
        {
            Run("UPDATE player SET token = $token WHERE id = $id", ("$token", Hash(token)), ("$id", userId));
        }

        return token;
    }

    public int FindByToken(string token) =>
        Read("SELECT id FROM player WHERE token = $key", Hash(token)).FirstOrDefault() is long id ? (int)id : 0;

    public bool Has(int userId) => Read("SELECT 1 FROM player WHERE id = $key AND data != x''", userId).Count > 0;

    public byte[]? Find(int userId) => Read("SELECT data FROM player WHERE id = $key AND data != x''", userId).FirstOrDefault() as byte[];

    // The record of a club has its number with a minus: see People.Club.
    public int[] ClubIds() => [.. Read("SELECT -id FROM player WHERE id < $key", 0).Select(static id => (int)(long)id)];

    /// <summary>The numbers of all players, without the places that <see cref="SkipNumbers"/> has marked.</summary>
    public int[] PlayerIds() =>
        [.. Read("SELECT id FROM player WHERE id >= $key AND data != x''", c_FirstUserId).Select(static id => (int)(long)id)];

    /// <summary>Writes all records, or none.</summary>
    public void Write(IReadOnlyDictionary<int, byte[]> players)
    {
        lock (m_Lock)
        {
            using var all = m_Connection.BeginTransaction();
            foreach (var (id, data) in players)
            {
                if (
                    Run(
                        "UPDATE player SET data = $data, seal = sealed(id, channel, secret, $data) WHERE id = $id",
                        ("$id", id),
                        ("$data", data)
                    ) == 0
                )
                {
                    Add(m_Connection, id, data);
                }
            }

            all.Commit();
        }
    }

    public void Dispose()
    {
        if (!File.Exists(m_BackupFile))
        {
            CreateBackup();
        }

        m_Reading.Dispose();
        m_Connection.Dispose();
        m_LockFile.Dispose();
    }

    // Reading has a connection of its own, so it doesn't wait for writing.
    private List<object> Read(string sql, object key)
    {
        lock (m_Reading)
        {
            using var find = Command(m_Reading, sql, ("$key", key));
            using var reader = find.ExecuteReader();
            List<object> values = [];
            while (reader.Read())
            {
                values.Add(reader.GetValue(0));
            }

            return values;
        }
    }

    // Neighbours, the town and clubs have no account: their channel is a blob, which no login can match.
    private static void Add(SqliteConnection connection, long id, byte[] data)
    {
        using var add = Command(
            connection,
            """
            INSERT INTO player (id, channel, secret, data, seal)
            SELECT $id, none, x'', $data, sealed($id, none, x'', $data) FROM (SELECT CAST($id AS BLOB) AS none)
            """,
            ("$id", id),
            ("$data", data)
        );
        add.ExecuteNonQuery();
    }

    /// <summary>
    /// Lets new players get ids far above the last known one, because others may still refer to the ids of players whose records are lost. An empty record
    /// marks the place.
    /// </summary>
    public static void SkipNumbers(SqliteConnection connection, long last) =>
        Add(connection, Math.Max(last, c_FirstUserId) + c_IdsSkippedAfterRepair, []);

    /// <summary>Creates missing tables and columns.</summary>
    public static void EnsureSchema(SqliteConnection connection)
    {
        using var all = connection.BeginTransaction();
        Run(
            "CREATE TABLE IF NOT EXISTS player (id INTEGER PRIMARY KEY, channel TEXT NOT NULL UNIQUE, secret BLOB NOT NULL, token BLOB, data BLOB NOT NULL, seal BLOB)"
        );
        Run("CREATE INDEX IF NOT EXISTS player_token ON player (token)");
        using (var isSealed = Command(connection, "SELECT 1 FROM pragma_table_info('player') WHERE name = 'seal'"))
        {
            if (isSealed.ExecuteScalar() == null)
            {
                Run("ALTER TABLE player ADD COLUMN seal BLOB");
                Run("UPDATE player SET seal = sealed(id, channel, secret, data)");
            }
        }

        all.Commit();

        void Run(string sql)
        {
            using var command = Command(connection, sql);
            command.ExecuteNonQuery();
        }
    }

    public static SqliteConnection Open(string file)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        connection.Open();
        connection.CreateFunction("sealed", Seal, isDeterministic: true);
        return connection;
    }

    public static SqliteCommand Command(SqliteConnection connection, string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        var command = connection.CreateCommand();
        command.CommandText = sql;
        foreach (var (name, value) in values)
        {
            command.Parameters.AddWithValue(name, value);
        }

        return command;
    }

    /// <summary>The files that belong to a database, with itself as the last.</summary>
    public static string[] PartsOf(string file) => [.. ((string[])["-shm", "-wal", ""]).Select(end => file + end).Where(File.Exists)];

    // Copies the database for DatabaseRepair. The old copy stays until the new one is complete. An empty database isn't copied.
    private void CreateBackup()
    {
        string next = m_BackupFile + ".new";
        try
        {
            using (var any = Command("SELECT 1 FROM player WHERE data != x'' LIMIT 1"))
            {
                if (any.ExecuteScalar() == null)
                {
                    return;
                }
            }

            File.Delete(next);
            using (var copy = Open(next))
            {
                m_Connection.BackupDatabase(copy);
                // Without a write-ahead log the copy is a single file.
                using var command = Command(copy, "PRAGMA journal_mode = DELETE");
                command.ExecuteNonQuery();
            }

            FileReplacer.Replace(next, m_BackupFile);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException || IsDiskError(error))
        {
            ServerLog.Write($"No copy of the players is kept: {error.Message}");
        }
    }

    private static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));

    private static byte[] Seal(object?[] values)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (object? value in values)
        {
            byte[] bytes = value as byte[] ?? Encoding.UTF8.GetBytes($"{value}");
            hash.AppendData(BitConverter.GetBytes(bytes.Length));
            hash.AppendData(bytes);
        }

        return hash.GetHashAndReset();
    }

    private int Run(string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        using var command = Command(sql, values);
        return command.ExecuteNonQuery();
    }

    private SqliteCommand Command(string sql, params ReadOnlySpan<(string Name, object Value)> values) =>
        Command(m_Connection, sql, values);
}
