using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Workbench;

/// <summary>Damages random bytes in a player's data again and again. The island must be restored each time.</summary>
internal static class DamageBench
{
    private const int c_Times = 1000;
    private const int c_DamagedBytes = 20;
    private const int c_PreviousLevel = 2;
    private const int c_CurrentLevel = 3;
    private const int c_PlayerDataBytes = 1 << 16;

    public static void Run(long _)
    {
        var (now, before, told, lost) = DamageRepeatedly(c_Times, new Random());
        BenchCommand.Print(
            $"{c_DamagedBytes} bytes garbled {c_Times} times",
            $"{now} islands as they were, {before} as at the last start, {told} that can't be read are kept and told of, {lost.Count} lost; budget 0"
        );
        lost.ForEach(Console.WriteLine);
    }

    public static (int Now, int Before, int Told, List<string> Lost) DamageRepeatedly(int times, Random random)
    {
        World.Load(ContentFolder.Path);
        string home = DataFolder.Root;
        string root = Directory.CreateTempSubdirectory("vantry-damage").FullName;
        int now = 0;
        int before = 0;
        int told = 0;
        List<string> lost = [];
        try
        {
            // In every other run the program was killed before, so the last changes are still in the file beside the database.
            string[][] ends = CreateSavedGames(Path.Combine(root, "ended"), Path.Combine(root, "killed"));
            for (int i = 0; i < times; i++)
            {
                string folder = Path.Combine(root, "again");
                Directory.CreateDirectory(folder);
                string[] files = ends[i % ends.Length];
                Array.ForEach(files, file => File.Copy(file, Path.Combine(folder, Path.GetFileName(file))));
                string hit = Path.Combine(folder, Path.GetFileName(files[i / ends.Length % files.Length]));
                byte[] bytes = File.ReadAllBytes(hit);
                int at = random.Next(Math.Max(1, bytes.Length - c_DamagedBytes));
                random.NextBytes(bytes.AsSpan(at, Math.Min(c_DamagedBytes, bytes.Length - at)));
                File.WriteAllBytes(hit, bytes);
                try
                {
                    int level = ReadOrSetLevel(folder);
                    now += level == c_CurrentLevel ? 1 : 0;
                    before += level == c_PreviousLevel ? 1 : 0;
                    if (level < c_PreviousLevel || ReadOrSetLevel(folder) != level)
                    {
                        lost.Add($"{Path.GetFileName(hit)} at {at}: {level}");
                    }
                }
                catch (IOException)
                {
                    told++;
                    // Damage may be reported only once, so the next read must succeed.
                    ReadOrSetLevel(folder);
                }
                catch (Exception error)
                {
                    lost.Add($"{Path.GetFileName(hit)} at {at}: {error}");
                }

                Directory.Delete(folder, recursive: true);
            }
        }
        finally
        {
            DataFolder.UseFolder(home);
            Directory.Delete(root, recursive: true);
        }

        return (now, before, told, lost);
    }

    private static string[][] CreateSavedGames(string ended, string killed)
    {
        ReadOrSetLevel(ended, 1);
        ReadOrSetLevel(ended, c_PreviousLevel);
        ReadOrSetLevel(
            ended,
            c_CurrentLevel,
            () =>
            {
                Directory.CreateDirectory(killed);
                Array.ForEach(FilesOf(ended), file => File.Copy(file, Path.Combine(killed, Path.GetFileName(file))));
            }
        );
        return [FilesOf(ended), FilesOf(killed)];
    }

    private static string[] FilesOf(string folder) =>
        [.. Directory.GetFiles(folder).Where(static file => !file.EndsWith(".lock", StringComparison.Ordinal)).Order()];

    private static int ReadOrSetLevel(string folder, int next = 0, Action? then = null)
    {
        DataFolder.UseFolder(folder);
        var user = DeviceAccount.GetOrCreate();
        using var store = new PlayerDatabase(Path.Combine(folder, "server.db"));
        int id = store.Login(user.Uid, user.Token);
        var data = PlayerData.Parser.ParseFrom(store.Find(id));
        if (next > 0)
        {
            data.Level = next;
            // About the amount of data that a player has after some weeks.
            data.Memories["Played"] = ByteString.CopyFrom(new byte[c_PlayerDataBytes]);
            store.Write(new Dictionary<int, byte[]> { [id] = data.ToByteArray() });
            then?.Invoke();
        }

        return data.Level;
    }
}
