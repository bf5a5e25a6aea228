using Microsoft.Data.Sqlite;
using Vantry.Engine;

namespace Vantry.Server;

/// <summary>
/// Checks the players' file before the server uses it. If it is damaged, it is set aside and replaced: damaged players are restored from the copy of the
/// last start, all others stay as they were.
/// </summary>
internal static class DatabaseRepair
{
    /// <summary>Throws once if a damaged player is in no copy. The next start goes on without that player.</summary>
    /// <returns>Whether players go on as at the last start.</returns>
    public static bool RepairIfDamaged(string file, string kept)
    {
        string next = file + ".new";
        using (Findings here = new(file))
        using (Findings copy = new(kept))
        {
            // Without anybody here, a damaged copy is all that is left of them.
            bool isCopyLost = here.IntactIds.Count == 0 && !copy.IsWhole;
            if (here.IsWhole && copy.IntactIds.IsSubsetOf(here.IntactIds) && !isCopyLost)
            {
                return false;
            }

            File.Delete(next);
            using (var mended = PlayerDatabase.Open(next))
            {
                PlayerDatabase.EnsureSchema(mended);
                using var all = mended.BeginTransaction();
                foreach (long id in here.IntactIds.Union(copy.IntactIds))
                {
                    (here.IntactIds.Contains(id) ? here : copy).CopyTo(mended, id);
                }

                PlayerDatabase.SkipNumbers(mended, here.IntactIds.Union(here.DamagedIds).Union(copy.IntactIds).DefaultIfEmpty().Max());
                all.Commit();
            }

            long[] restored = [.. copy.IntactIds.Except(here.IntactIds)];
            bool isLost =
                here.DamagedIds.Union(copy.DamagedIds).Except(here.IntactIds).Except(copy.IntactIds).Any()
                || here.IntactIds.Count + copy.IntactIds.Count == 0;
            string fault = here.IsWhole ? "lacks some who were here at the last start" : "is damaged";
            here.Dispose();
            copy.Dispose();
            string aside = SetAside(file);
            if (isCopyLost)
            {
                // The next copy would take its place.
                string copyAside = SetAside(kept);
                aside = new FileInfo(aside) is { Exists: true, Length: > 0 } ? aside : copyAside;
            }

            ServerLog.Write($"{file} {fault}: {here.IntactIds.Count} players are as they were, {restored.Length} as at the last start.");
            if (File.Exists(aside))
            {
                ServerLog.Write($"What was there is kept as {aside}.");
            }

            FileReplacer.Replace(next, file);
            if (isLost)
            {
                throw new IslandLostException(aside);
            }

            return restored.Any(PlayerDatabase.IsPlayer);
        }
    }

    private static string SetAside(string file)
    {
        string aside = Enumerable.Range(1, int.MaxValue).Select(i => $"{file}.broken{i}").First(static name => !File.Exists(name));
        foreach (string part in PlayerDatabase.PartsOf(file))
        {
            FileReplacer.Replace(part, aside + part[file.Length..]);
        }

        return aside;
    }

    /// <summary>The players who can still be read from a file.</summary>
    private sealed class Findings : IDisposable
    {
        private readonly SqliteConnection? m_Connection;
        private readonly bool m_IsSealed;

        public Findings(string file)
        {
            if (!File.Exists(file))
            {
                return;
            }

            try
            {
                m_Connection = PlayerDatabase.Open(file);
                IsWhole =
                    Ask("PRAGMA integrity_check(1)") is "ok"
                    && Ask("SELECT COUNT(*) > 0 AND MAX(name = 'player') = 0 FROM sqlite_master") is 0L;
                // Files of earlier versions have no seals.
                m_IsSealed = Ask("SELECT 1 FROM pragma_table_info('player') WHERE name = 'seal'") != null;
                foreach (long id in Ids())
                {
                    (IsIntact(id) ? IntactIds : DamagedIds).Add(id);
                }

                IsWhole &= DamagedIds.Count == 0;
            }
            catch (SqliteException error) when (!PlayerDatabase.IsDiskError(error))
            {
                IsWhole = false;
            }
        }

        public HashSet<long> IntactIds { get; } = [];
        public HashSet<long> DamagedIds { get; } = [];
        public bool IsWhole { get; } = true;

        public void CopyTo(SqliteConnection other, long id)
        {
            using var read = PlayerDatabase.Command(
                m_Connection!,
                "SELECT channel, secret, token, data FROM player WHERE id = $id",
                ("$id", id)
            );
            using var row = read.ExecuteReader();
            row.Read();
            using var write = PlayerDatabase.Command(
                other,
                "INSERT INTO player (id, channel, secret, token, data, seal) VALUES ($id, $channel, $secret, $token, $data, sealed($id, $channel, $secret, $data))",
                ("$id", id),
                ("$channel", row[0]),
                ("$secret", row[1]),
                ("$token", row[2]),
                ("$data", row[3])
            );
            write.ExecuteNonQuery();
        }

        public void Dispose() => m_Connection?.Dispose();

        private object? Ask(string sql, params ReadOnlySpan<(string Name, object Value)> values)
        {
            using var command = PlayerDatabase.Command(m_Connection!, sql, values);
            return command.ExecuteScalar();
        }

        // Reads the table without its indexes, which may be damaged too.
        private List<long> Ids()
        {
            List<long> ids = [];
            if (Ask("SELECT 1 FROM sqlite_master WHERE name = 'player'") != null)
            {
                using var all = PlayerDatabase.Command(m_Connection!, "SELECT id FROM player NOT INDEXED");
                using var reader = all.ExecuteReader();
                while (reader.Read())
                {
                    ids.Add(reader.GetInt64(0));
                }
            }

            return ids;
        }

        private bool IsIntact(long id)
        {
            try
            {
                return m_IsSealed
                    ? Ask("SELECT seal IS sealed(id, channel, secret, data) FROM player WHERE id = $id", ("$id", id)) is 1L
                    : Ask("SELECT data FROM player WHERE id = $id", ("$id", id)) is byte[] data
                        && PlayerData.Parser.ParseFrom(data).Level > 0;
            }
            catch (Exception error)
                when (error is InvalidProtocolBufferException || error is SqliteException && !PlayerDatabase.IsDiskError(error))
            {
                return false;
            }
        }
    }
}
