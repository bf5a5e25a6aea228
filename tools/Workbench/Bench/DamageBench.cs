using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Workbench;

/// <summary>Damages random bytes in a player's data again and again. The island must be restored each time.</summary>
internal static class DamageBench
{
    private const int c_Times = 1000;
    private const int c_Bytes = 20;
    private const int c_Before = 2;
    private const int c_Now = 3;
    private const int c_Played = 1 << 16;

    public static void Run(long _)
    {
        var (now, before, told, lost) = Try(c_Times, new Random());
        BenchCommand.Print($"{c_Bytes} bytes garbled {c_Times} times",
            $"{now} islands as they were, {before} as at the last start, {told} that can't be read are kept and told of, {lost.Count} lost; budget 0");
        lost.ForEach(Console.WriteLine);
    }

    public static (int Now, int Before, int Told, List<string> Lost) Try(int times, Random random)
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
            string[][] ends = Play(Path.Combine(root, "ended"), Path.Combine(root, "killed"));
            for (int i = 0; i < times; i++)
            {
                string folder = Path.Combine(root, "again");
                Directory.CreateDirectory(folder);
                string[] files = ends[i % ends.Length];
                Array.ForEach(files, file => File.Copy(file, Path.Combine(folder, Path.GetFileName(file))));
                string hit = Path.Combine(folder, Path.GetFileName(files[i / ends.Length % files.Length]));
                byte[] bytes = File.ReadAllBytes(hit);
                int at = random.Next(Math.Max(1, bytes.Length - c_Bytes));
                random.NextBytes(bytes.AsSpan(at, Math.Min(c_Bytes, bytes.Length - at)));
                File.WriteAllBytes(hit, bytes);
                try
                {
                    int level = LevelIn(folder);
                    now += level == c_Now ? 1 : 0;
                    before += level == c_Before ? 1 : 0;
                    if (level < c_Before || LevelIn(folder) != level)
                    {
                        lost.Add($"{Path.GetFileName(hit)} at {at}: {level}");
                    }
                }
                catch (IOException)
                {
                    told++;
                    // Damage may be reported only once, so the next read must succeed.
                    LevelIn(folder);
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
            DataFolder.MoveTo(home);
            Directory.Delete(root, recursive: true);
        }

        return (now, before, told, lost);
    }

    private static string[][] Play(string ended, string killed)
    {
        LevelIn(ended, 1);
        LevelIn(ended, c_Before);
        LevelIn(ended, c_Now, () =>
        {
            Directory.CreateDirectory(killed);
            Array.ForEach(FilesOf(ended), file => File.Copy(file, Path.Combine(killed, Path.GetFileName(file))));
        });
        return [FilesOf(ended), FilesOf(killed)];
    }

    private static string[] FilesOf(string folder) => [.. Directory.GetFiles(folder).Where(static file => !file.EndsWith(".lock", StringComparison.Ordinal)).Order()];

    private static int LevelIn(string folder, int next = 0, Action? then = null)
    {
        DataFolder.MoveTo(folder);
        var user = DeviceAccount.Find();
        using var store = new Store(Path.Combine(folder, "server.db"));
        int id = store.Login(user.Uid, user.Token);
        var data = PlayerData.Parser.ParseFrom(store.Find(id));
        if (next > 0)
        {
            data.Level = next;
            // About the amount of data that a player has after some weeks.
            data.Memories["Played"] = ByteString.CopyFrom(new byte[c_Played]);
            store.Write(new Dictionary<int, byte[]> { [id] = data.ToByteArray() });
            then?.Invoke();
        }

        return data.Level;
    }
}
