using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Vantry.Server;

/// <summary>The accounts on disk. Secrets and tokens are kept as hashes only.</summary>
internal sealed class Store : IDisposable
{
    private const int c_FirstUserId = 1000001;
    private readonly SqliteConnection m_Connection;
    private readonly Lock m_Lock = new();

    public Store(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        string kept = file + ".kept";
        if (!IsSound(file))
        {
            Console.Error.WriteLine($"{file} is damaged. It is set aside as {Path.GetFileName(file)}.broken, "
                + "and what was kept at the last start takes its place.");
            File.Move(file, file + ".broken", true);
            File.Delete(file + "-wal");
            File.Delete(file + "-shm");
            if (File.Exists(kept) && IsSound(kept))
            {
                File.Copy(kept, file);
            }
        }
        m_Connection = Open(file);
        Run("PRAGMA journal_mode = WAL");
        // A confirmed action survives even a power cut.
        Run("PRAGMA synchronous = FULL");
        Run("CREATE TABLE IF NOT EXISTS player (id INTEGER PRIMARY KEY, channel TEXT NOT NULL UNIQUE, secret BLOB NOT NULL, token BLOB, data BLOB NOT NULL)");
        Run("CREATE INDEX IF NOT EXISTS player_token ON player (token)");
        using (var copy = Open(kept + ".new"))
        {
            m_Connection.BackupDatabase(copy);
        }
        File.Move(kept + ".new", kept, true);
    }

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

    public PlayerData Read(int userId)
    {
        lock (m_Lock)
        {
            using var find = Command("SELECT data FROM player WHERE id = $id", ("$id", userId));
            return PlayerData.Parser.ParseFrom((byte[])find.ExecuteScalar()!);
        }
    }

    public void Write(int userId, PlayerData data)
    {
        lock (m_Lock)
        {
            Run("UPDATE player SET data = $data WHERE id = $id", ("$data", data.ToByteArray()), ("$id", userId));
        }
    }

    public void Dispose() => m_Connection.Dispose();

    private static SqliteConnection Open(string file)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        connection.Open();
        return connection;
    }

    private static bool IsSound(string file)
    {
        if (!File.Exists(file))
        {
            return true;
        }
        try
        {
            using var connection = Open(file);
            using var check = connection.CreateCommand();
            check.CommandText = "PRAGMA quick_check(1)";
            return check.ExecuteScalar() is "ok";
        }
        catch (SqliteException error) when (error.SqliteErrorCode is 11 or 26)
        {
            // Damaged, or no database at all.
            return false;
        }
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
