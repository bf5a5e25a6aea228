/*
 * Checks how resource files are read, fetched from a server, verified and cleaned up. Offer puts a
 * file and its entry in the resource list into m_Served, Serve starts a server that answers from
 * there, and m_Asked counts its requests, which shows what was really fetched. Tests then damage,
 * age or withhold files and start the update again. Two temporary folders stand for the player's
 * data and for what came with the program, and both are deleted at the end.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vantry.Tests.Engine;

public sealed class ResourceTest : EngineTest
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry").FullName;
    private readonly string m_Program = Directory.CreateTempSubdirectory("vantry").FullName;
    /// <summary>
    /// Keys are paths with a leading slash. The server looks here at each request, so a test can
    /// change an answer while it runs.
    /// </summary>
    private readonly Dictionary<string, byte[]> m_Served = [];
    /// <summary>
    /// How many answers for a path are still to be cut short.
    /// </summary>
    private readonly Dictionary<string, int> m_Losses = [];
    private int m_Asked;

    public ResourceTest() => DataFolder.UseFolder(m_Folder);

    public override void Dispose()
    {
        // The engine is shut down before its folders are deleted.
        base.Dispose();
        Directory.Delete(m_Folder, recursive: true);
        Directory.Delete(m_Program, recursive: true);
    }

    [Fact]
    public async Task Every_question_is_answered_once_in_a_later_frame()
    {
        File.WriteAllText(Path.Combine(m_Folder, "a.txt"), "text");
        var resources = Framework.Register(new ResourceComponent(m_Folder));
        List<string> answers = [];
        resources.LoadAsset<string>("a.txt", 0, answers.Add, answers.Add);
        // In each load the callback that must not run adds a question mark, so a wrong outcome
        // shows in the list.
        resources.LoadAsset<byte[]>("none.txt", 0, _ => answers.Add("?"), _ => answers.Add("none"));
        resources.LoadAsset<SKImage>("a.txt", 0, _ => answers.Add("?"), _ => answers.Add("no picture"));
        // The file exists in the folder, but the path leads out of it and is refused.
        resources.LoadAsset<string>("../a.txt", 0, answers.Add, _ => answers.Add("outside"));
        resources.LoadAsset<string>("a.txt", 0, _ => answers.Add("taken back")).End();
        Thread.Sleep(100);
        // No frame has turned, so even loads that are finished must not have answered yet.
        Assert.Empty(answers);
        await RunUntil(() => answers.Count == 4);
        RunFrames(3);
        // Loads may finish in any order, so the answers are sorted. Five were asked for and one
        // was taken back.
        Assert.Equal(["no picture", "none", "outside", "text"], answers.Order());
    }

    [Fact]
    public async Task Only_whole_files_are_taken_from_a_server_and_only_once()
    {
        Offer("Texts/a b.txt", "right");
        Offer("b.txt", "other");
        // The list still holds the hash of "other". Both texts have five bytes, so the length
        // doesn't give the damage away.
        m_Served["/b.txt"] = "wrong"u8.ToArray();
        await using var server = await Serve();
        var resources = Framework.Register(new ResourceComponent(m_Folder) { UpdatePrefixUri = server.Address });
        int ready = 0;
        resources.InitCdnResources(() => ready++);
        await RunUntil(() => Errors.Count > 0);
        Assert.Equal(0, ready);
        Assert.Null(resources.Read("b.txt"));

        m_Served["/b.txt"] = "other"u8.ToArray();
        // No second call is needed: the one that is still running tries again until the file is
        // right.
        await RunUntil(() => ready == 1);
        Assert.Equal("right", Encoding.UTF8.GetString(resources.Read("Texts/a b.txt")!));

        // What an interrupted write left behind.
        string kept = Directory.EnumerateFiles(m_Folder, "*", SearchOption.AllDirectories).First(file => File.ReadAllText(file) == "other");
        File.WriteAllText(kept, "oth");
        m_Asked = 0;
        resources.InitCdnResources(() => ready++);
        await RunUntil(() => ready == 2);
        // The list and the damaged file; the other file is still whole and isn't fetched again.
        Assert.Equal(2, m_Asked);
        Assert.Equal("other", File.ReadAllText(kept));
    }

    [Fact]
    public async Task A_file_that_was_found_whole_is_read_again_only_after_a_change_or_to_verify_it()
    {
        Offer("a.txt", "sound");
        await using var server = await Serve();
        var resources = Framework.Register(new ResourceComponent(m_Folder) { UpdatePrefixUri = server.Address });
        int ready = 0;
        // Runs one whole update and returns how many requests it took: 1 for the list alone, 2
        // with the file.
        async Task<int> Start()
        {
            int asked = m_Asked;
            int before = ready;
            resources.InitCdnResources(() => ready++);
            await RunUntil(() => ready > before);
            return m_Asked - asked;
        }

        Assert.Equal(2, await Start());
        Assert.Equal(1, await Start());
        string kept = Directory
            .EnumerateFiles(m_Folder, "*", SearchOption.AllDirectories)
            .Single(static file => File.ReadAllText(file) == "sound");
        var writtenAt = File.GetLastWriteTimeUtc(kept);
        File.WriteAllText(kept, "wrong");
        // The new text is as long as the old one, so the time is what gives the change away. It is
        // set by hand because two writes in quick succession might get the same time.
        File.SetLastWriteTimeUtc(kept, writtenAt.AddSeconds(1));
        Assert.Equal(2, await Start());
        Assert.Equal("sound", File.ReadAllText(kept));

        // Only the disk itself damages a file without a trace of when.
        Assert.Equal(1, await Start());
        writtenAt = File.GetLastWriteTimeUtc(kept);
        File.WriteAllText(kept, "wrong");
        File.SetLastWriteTimeUtc(kept, writtenAt);
        // Length and time are as before, so a start doesn't notice the damage. Verifying reads the
        // content, finds it and deletes the file.
        Assert.Equal(1, await Start());
        bool? isGood = null;
        resources.VerifyResources(static (_, _) => { }, static _ => { }, found => isGood = found);
        await RunUntil(() => isGood != null);
        Assert.False(isGood);
        Assert.False(File.Exists(kept));
    }

    [Fact]
    public async Task An_update_goes_step_by_step()
    {
        Offer("a.txt", "first");
        await using var server = await Serve();
        byte[] list = m_Served["/" + ResourceList.FileName];
        int version = ResourceList.Parse(list).InternalResourceVersion;
        var resources = Framework.Register(new ResourceComponent(m_Folder) { UpdatePrefixUri = server.Address });
        List<string> told = [];
        Assert.True(resources.CheckVersionList(version));
        // The hash 0 doesn't match the list, so the failure callback has to run.
        resources.UpdateVersionList(list.Length, 0, _ => told.Add("?"), (_, _) => told.Add("damaged"));
        await RunUntil(() => told.Count == 1);
        resources.UpdateVersionList(
            list.Length,
            BitConverter.ToInt32(SHA256.HashData(list)),
            _ => told.Add("list"),
            (_, error) => told.Add(error)
        );
        await RunUntil(() => told.Count == 2);
        resources.CheckResources((count, length) => told.Add($"{count} of {length}"));
        await RunUntil(() => told.Count == 3);
        resources.UpdateResources(progress => told.Add($"{progress.Step} {progress.Name}"), isGood => told.Add($"{isGood}"));
        // One file gives four entries, Start, Changed, Success and the final True, which makes
        // seven with the three before.
        await RunUntil(() => told.Count == 7);
        resources.VerifyResources(
            (count, _) => told.Add($"{count}"),
            progress => told.Add($"{progress.Step}"),
            isGood => told.Add($"{isGood}")
        );
        await RunUntil(() => told.Count == 10);
        Assert.Equal(["damaged", "list", "1 of 5", "Start a.txt", "Changed a.txt", "Success a.txt", "True", "1", "Success", "True"], told);
        Assert.Equal("first", Encoding.UTF8.GetString(resources.Read("a.txt")!));
        // With the new list in place the same version needs no further update.
        Assert.False(resources.CheckVersionList(version));
    }

    [Fact]
    public async Task What_came_with_the_program_isnt_fetched()
    {
        Offer("was here.txt", "same");
        Offer("broken.txt", "sound");
        // The program comes with a list that names both files, but its broken.txt has other
        // content of the same length.
        File.WriteAllBytes(Path.Combine(m_Program, ResourceList.FileName), m_Served["/" + ResourceList.FileName]);
        File.WriteAllText(Path.Combine(m_Program, "was here.txt"), "same");
        File.WriteAllText(Path.Combine(m_Program, "broken.txt"), "wrong");
        m_Served.Clear();
        // The server has it under another name.
        Offer("is there.txt", "same");
        // The file stays in the list, but the server can no longer deliver it. It has to be found
        // by its hash in the program's "was here.txt".
        m_Served.Remove("/is there.txt");
        Offer("broken.txt", "sound");
        await using var server = await Serve();
        var resources = Framework.Register(new ResourceComponent(m_Program) { UpdatePrefixUri = server.Address });
        bool isReady = false;
        resources.InitCdnResources(() => isReady = true);
        await RunUntil(() => isReady || Errors.Count > 0);
        Assert.Empty(Errors);
        Assert.Equal(("same", "sound"), (TextOf(resources, "is there.txt"), TextOf(resources, "broken.txt")));
        // One request for the list and one for broken.txt.
        Assert.Equal(2, m_Asked);
    }

    /// <summary>
    /// Three losses are made up for within one run. Five make one run fail, and the next fetches
    /// the list again but not the other files. That gives 1 + 0 + 20 + 1 + 3 = 25 requests, or 1 +
    /// 1 + 20 + 1 + 5 = 28.
    /// </summary>
    [Theory]
    [InlineData(3, 0)]
    [InlineData(5, 1)]
    public async Task A_lost_connection_costs_its_own_file_only(int losses, int failures)
    {
        string[] others = [.. Enumerable.Range(0, 20).Select(static i => $"{i}.txt")];
        Offer("often lost.txt", "long enough");
        // Each file holds its own name, so no two share a hash and one download can't serve for
        // several.
        Array.ForEach(others, file => Offer(file, file));
        m_Losses["/often lost.txt"] = losses;
        await using var server = await Serve();
        var resources = Framework.Register(new ResourceComponent(m_Program) { UpdatePrefixUri = server.Address });
        List<float> progress = [];
        List<Exception> told = [];
        bool isReady = false;
        resources.InitCdnResources(() => isReady = true, (part, _) => progress.Add(part), told.Add);
        await RunUntil(() => isReady);
        Assert.Equal("long enough", TextOf(resources, "often lost.txt"));
        // Each list, each file, and one of them again.
        Assert.Equal(1 + failures + others.Length + 1 + losses, m_Asked);
        // Players would otherwise read that their disk is full.
        Assert.Equal(failures, told.Count(static error => error is not IOException));
        // The bar never goes back.
        Assert.Equal((1 + failures + others.Length + 1, 1f), (progress.Count, progress[^1]));
        Assert.Equal(progress.Order(), progress);
    }

    [Fact]
    public void Files_that_nobody_lists_go_after_a_week_and_those_of_players_never()
    {
        Offer("a.txt", "here");
        byte[] list = m_Served["/" + ResourceList.FileName];
        string hash = ResourceList.Parse(list).Files[0].Hash;
        // Writes a file into the cache's folder and dates it back by the given number of days.
        string Put(string folder, string name, int days)
        {
            string file = Path.Combine(Directory.CreateDirectory(Path.Combine(m_Folder, "resources", folder)).FullName, name);
            File.WriteAllText(file, "here");
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-days));
            return file;
        }

        string listed = Put(hash[..2], hash, 30);
        string former = Put("33", new string('3', 64), 30);
        string recent = Put("33", "33" + new string('4', 62), 1);
        // None of these fits the pattern of a cached file: a 64-digit name in a folder called
        // after its first two digits. The first has the wrong name, the second the wrong folder,
        // and in the third the two don't match.
        string[] own = [Put("33", "33.jpg", 30), Put("photos", new string('5', 64), 30), Put("55", new string('6', 64), 30)];
        var cache = new ResourceCache(Path.Combine(m_Folder, "resources"), new FolderStore(m_Program));
        // The list must be known first, as it decides which files count as unlisted.
        cache.UseList(list);
        cache.DeleteUnlisted();
        Assert.Equal((true, false, true), (File.Exists(listed), File.Exists(former), File.Exists(recent)));
        // Clearing also removes listed and recent files but still leaves those of the player.
        cache.Clear();
        Assert.Equal((false, false), (File.Exists(listed), File.Exists(recent)));
        Assert.All(own, static file => Assert.True(File.Exists(file), file));
    }

    [Fact]
    public async Task A_folder_given_from_here_keeps_its_files()
    {
        Offer("a.txt", "here");
        await using var server = await Serve();
        DataFolder.UseFolder(Path.GetRelativePath(Environment.CurrentDirectory, m_Folder));
        // The count goes on across both rounds: list and file at first, then just the list.
        foreach (int asked in (int[])[2, 3])
        {
            var resources = new ResourceComponent(m_Program) { UpdatePrefixUri = server.Address };
            bool isReady = false;
            resources.InitCdnResources(() => isReady = true);
            await RunUntil(() => isReady);
            Assert.Equal(asked, m_Asked);
            string file = Directory.EnumerateFiles(Path.Combine(m_Folder, "resources"), "*", SearchOption.AllDirectories).Single();
            // Thirty days is past the age at which unlisted files go, so the second round finds
            // the file only if it is still recognised as listed under the relative path.
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-30));
        }
    }

    /// <summary>
    /// Read gives null for a file that isn't there, and GetString then throws, which fails the
    /// test.
    /// </summary>
    private static string TextOf(ResourceComponent resources, string path) => Encoding.UTF8.GetString(resources.Read(path)!);

    /// <summary>
    /// Adds the entry to the list served so far, or begins a new one. The hash is taken from this
    /// text, so a test that later replaces the bytes in m_Served gets a file that doesn't match its
    /// entry. Offering a path twice would list it twice.
    /// </summary>
    private void Offer(string path, string text)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(text);
        m_Served["/" + path] = bytes;
        var entry = new ResourceEntry(path, bytes.Length, Convert.ToHexStringLower(SHA256.HashData(bytes)));
        string name = "/" + ResourceList.FileName;
        List<ResourceEntry> others = m_Served.TryGetValue(name, out byte[]? former) ? ResourceList.Parse(former).Files : [];
        m_Served[name] = JsonSerializer.SerializeToUtf8Bytes(new ResourceList("0123456789ab", [.. others, entry]));
    }

    private Task<TestServer> Serve() =>
        TestServer.Start(path =>
        {
            // Requests come in on other threads, perhaps several at once, so a plain increment
            // could lose some. Cut and missing answers count too.
            Interlocked.Increment(ref m_Asked);
            byte[]? answer = m_Served.GetValueOrDefault(path);
            if (m_Losses.GetValueOrDefault(path) > 0)
            {
                m_Losses[path]--;
                // Leaves out the last byte, so of the 11 bytes of "long enough" 10 are handed
                // over.
                return answer![..^1];
            }

            return answer;
        });
}
