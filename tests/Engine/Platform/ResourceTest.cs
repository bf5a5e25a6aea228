using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vantry.Tests.Engine;

public sealed class ResourceTest : EngineTest
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry").FullName;
    private readonly string m_Program = Directory.CreateTempSubdirectory("vantry").FullName;
    private readonly Dictionary<string, byte[]> m_Served = [];
    private readonly Dictionary<string, int> m_Losses = [];
    private int m_Asked;

    public ResourceTest() => DataFolder.UseFolder(m_Folder);

    public override void Dispose()
    {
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
        resources.LoadAsset<byte[]>("none.txt", 0, _ => answers.Add("?"), _ => answers.Add("none"));
        resources.LoadAsset<SKImage>("a.txt", 0, _ => answers.Add("?"), _ => answers.Add("no picture"));
        resources.LoadAsset<string>("../a.txt", 0, answers.Add, _ => answers.Add("outside"));
        resources.LoadAsset<string>("a.txt", 0, _ => answers.Add("taken back")).End();
        Thread.Sleep(100);
        Assert.Empty(answers);
        await RunUntil(() => answers.Count == 4);
        RunFrames(3);
        Assert.Equal(["no picture", "none", "outside", "text"], answers.Order());
    }

    [Fact]
    public async Task Only_whole_files_are_taken_from_a_server_and_only_once()
    {
        Offer("Texts/a b.txt", "right");
        Offer("b.txt", "other");
        m_Served["/b.txt"] = "wrong"u8.ToArray();
        await using var server = await Serve();
        var resources = Framework.Register(new ResourceComponent(m_Folder) { UpdatePrefixUri = server.Address });
        int ready = 0;
        resources.InitCdnResources(() => ready++);
        await RunUntil(() => Errors.Count > 0);
        Assert.Equal(0, ready);
        Assert.Null(resources.Read("b.txt"));

        m_Served["/b.txt"] = "other"u8.ToArray();
        await RunUntil(() => ready == 1);
        Assert.Equal("right", Encoding.UTF8.GetString(resources.Read("Texts/a b.txt")!));

        // What an interrupted write left behind.
        string kept = Directory.EnumerateFiles(m_Folder, "*", SearchOption.AllDirectories).First(file => File.ReadAllText(file) == "other");
        File.WriteAllText(kept, "oth");
        m_Asked = 0;
        resources.InitCdnResources(() => ready++);
        await RunUntil(() => ready == 2);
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
        File.SetLastWriteTimeUtc(kept, writtenAt.AddSeconds(1));
        Assert.Equal(2, await Start());
        Assert.Equal("sound", File.ReadAllText(kept));

        // Only the disk itself damages a file without a trace of when.
        Assert.Equal(1, await Start());
        writtenAt = File.GetLastWriteTimeUtc(kept);
        File.WriteAllText(kept, "wrong");
        File.SetLastWriteTimeUtc(kept, writtenAt);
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
        await RunUntil(() => told.Count == 7);
        resources.VerifyResources(
            (count, _) => told.Add($"{count}"),
            progress => told.Add($"{progress.Step}"),
            isGood => told.Add($"{isGood}")
        );
        await RunUntil(() => told.Count == 10);
        Assert.Equal(["damaged", "list", "1 of 5", "Start a.txt", "Changed a.txt", "Success a.txt", "True", "1", "Success", "True"], told);
        Assert.Equal("first", Encoding.UTF8.GetString(resources.Read("a.txt")!));
        Assert.False(resources.CheckVersionList(version));
    }

    [Fact]
    public async Task What_came_with_the_program_isnt_fetched()
    {
        Offer("was here.txt", "same");
        Offer("broken.txt", "sound");
        File.WriteAllBytes(Path.Combine(m_Program, ResourceList.FileName), m_Served["/" + ResourceList.FileName]);
        File.WriteAllText(Path.Combine(m_Program, "was here.txt"), "same");
        File.WriteAllText(Path.Combine(m_Program, "broken.txt"), "wrong");
        m_Served.Clear();
        // The server has it under another name.
        Offer("is there.txt", "same");
        m_Served.Remove("/is there.txt");
        Offer("broken.txt", "sound");
        await using var server = await Serve();
        var resources = Framework.Register(new ResourceComponent(m_Program) { UpdatePrefixUri = server.Address });
        bool isReady = false;
        resources.InitCdnResources(() => isReady = true);
        await RunUntil(() => isReady || Errors.Count > 0);
        Assert.Empty(Errors);
        Assert.Equal(("same", "sound"), (TextOf(resources, "is there.txt"), TextOf(resources, "broken.txt")));
        Assert.Equal(2, m_Asked);
    }

    [Theory]
    [InlineData(3, 0)]
    [InlineData(5, 1)]
    public async Task A_lost_connection_costs_its_own_file_only(int losses, int failures)
    {
        string[] others = [.. Enumerable.Range(0, 20).Select(static i => $"{i}.txt")];
        Offer("often lost.txt", "long enough");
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
        Assert.Equal(failures, told.Count(static error => error is HttpRequestException));
        // The bar never goes back.
        Assert.Equal((1 + failures + others.Length + 1, 1f), (progress.Count, progress[^1]));
        Assert.Equal(progress.Order(), progress);
    }

    [Theory]
    [InlineData(-1, 5)]
    [InlineData(ResourceList.MaxBytes, 1)]
    [InlineData(long.MaxValue, long.MaxValue)]
    public void A_server_that_would_fill_the_disk_is_refused(long first, long second)
    {
        string hash = new('a', 64);
        byte[] Describe(long one, long other) =>
            JsonSerializer.SerializeToUtf8Bytes(
                new ResourceList("0123456789ab", [new ResourceEntry("a", one, hash), new ResourceEntry("b", other, hash)])
            );
        Assert.Throws<InvalidDataException>(() => ResourceList.Parse(Describe(first, second)));
        Assert.Equal(2, ResourceList.Parse(Describe(ResourceList.MaxBytes - 1, 1)).Files.Count);
    }

    [Theory]
    [InlineData(ResourceList.MaxBytes, false)]
    [InlineData(1, true)]
    public async Task What_no_list_names_any_more_stays_for_a_week_unless_it_fills_the_disk(long length, bool stays)
    {
        Offer("a.txt", "new");
        await using var server = await Serve();
        string former = Path.Combine(m_Folder, "resources", "aa", new string('a', 64));
        Directory.CreateDirectory(Path.GetDirectoryName(former)!);
        using (var file = File.Create(former))
        {
            file.SetLength(length + 1);
        }

        var resources = Framework.Register(new ResourceComponent(m_Program) { UpdatePrefixUri = server.Address });
        bool isReady = false;
        resources.InitCdnResources(() => isReady = true);
        await RunUntil(() => isReady);
        Assert.Equal(stays, File.Exists(former));
    }

    private static readonly Dictionary<string, Action<string, string>> s_Obstacles = new()
    {
        ["a file in place of the folder"] = static (folder, _) => File.WriteAllText(folder, ""),
        ["a file in place of a part of it"] = static (_, file) =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetDirectoryName(file))!);
            File.WriteAllText(Path.GetDirectoryName(file)!, "");
        },
        ["a folder in place of the file"] = static (_, file) => Directory.CreateDirectory(Path.Combine(file, "something else")),
        ["a link to nowhere"] = static (folder, _) => Directory.CreateSymbolicLink(folder, folder + " on another disk"),
        ["a link to itself"] = static (folder, _) => Directory.CreateSymbolicLink(folder, folder),
    };

    public static TheoryData<string> Obstacles =>
        [.. s_Obstacles.Keys.Where(static name => !OperatingSystem.IsWindows() || !name.Contains("link"))];

    [Theory]
    [MemberData(nameof(Obstacles))]
    public async Task What_stands_in_the_way_keeps_nobody_out(string obstacle)
    {
        Offer("a.txt", "here");
        var file = ResourceList.Parse(m_Served["/" + ResourceList.FileName]).Files[0];
        string folder = Path.Combine(m_Folder, "resources");
        s_Obstacles[obstacle](folder, Path.Combine(folder, file.Hash[..2], file.Hash));
        await using var server = await Serve();
        // The second start finds what the first has fetched.
        foreach (int asked in (int[])[3, 4])
        {
            var resources = new ResourceComponent(m_Program) { UpdatePrefixUri = server.Address };
            bool isReady = false;
            resources.InitCdnResources(() => isReady = true);
            await RunUntil(() => isReady);
            Assert.Equal("here", TextOf(resources, "a.txt"));
            Assert.InRange(m_Asked, 1, asked);
        }
    }

    [Fact]
    public void Clearing_takes_what_was_fetched_and_of_a_link_nothing_but_itself()
    {
        string folder = Path.Combine(m_Folder, "resources");
        string Put(string place)
        {
            string file = Path.Combine(Directory.CreateDirectory(Path.Combine(m_Folder, place, "33")).FullName, new string('3', 64));
            File.WriteAllText(file, "here");
            return file;
        }

        string fetched = Put("resources");
        new ResourceCache(folder, new FolderStore(m_Program)).Clear();
        Assert.False(File.Exists(fetched));
        if (!OperatingSystem.IsWindows())
        {
            string shared = Put("elsewhere");
            Directory.Delete(folder, recursive: true);
            Directory.CreateSymbolicLink(folder, Path.Combine(m_Folder, "elsewhere"));
            new ResourceCache(folder, new FolderStore(m_Program)).Clear();
            Assert.True(File.Exists(shared));
            Assert.False(Directory.Exists(folder));
        }
    }

    [Fact]
    public void What_cant_be_deleted_listed_or_read_is_passed_over()
    {
        if (OperatingSystem.IsWindows())
        {
            return;
        }

        Offer("a.txt", "here");
        byte[] list = m_Served["/" + ResourceList.FileName];
        var listed = ResourceList.Parse(list).Files[0];
        string Put(string folder, string name, int days)
        {
            string file = Path.Combine(Directory.CreateDirectory(Path.Combine(m_Folder, "resources", folder)).FullName, name);
            File.WriteAllText(file, "here");
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-days));
            return file;
        }

        string kept = Put("11", new string('1', 64), 30);
        string secret = Put("22", new string('2', 64), 30);
        string former = Put("33", new string('3', 64), 30);
        string interrupted = Put("33", $"{new string('3', 64)}.{Guid.NewGuid():N}", 30);
        string own = Put("33", "photo.jpg", 30);
        string linked = Put("../elsewhere", "photo.jpg", 30);
        string second = Put("../resources.other/" + listed.Hash[..2], listed.Hash, 30);
        Directory.CreateSymbolicLink(Path.Combine(m_Folder, "resources", "44"), Path.GetDirectoryName(linked)!);
        string current = Put(listed.Hash[..2], listed.Hash, 0);
        string[] folders = [Path.GetDirectoryName(kept)!, Path.GetDirectoryName(secret)!];
        var cache = new ResourceCache(Path.Combine(m_Folder, "resources"), new FolderStore(m_Program));
        cache.UseList(list);
        FileModes.RunAsOrdinaryUser(() =>
        {
            FileModes.Set(folders[0], UnixFileMode.UserRead | UnixFileMode.UserExecute);
            FileModes.Set(folders[1], UnixFileMode.None);
            FileModes.Set(current, UnixFileMode.None);
            Assert.True(cache.IsWhole(listed));
            cache.DeleteUnlisted();
            Assert.True(File.Exists(second));
            FileModes.Set(current, UnixFileMode.UserRead);
            Assert.True(cache.IsWhole(listed));
            cache.DeleteUnlisted();
            // It can be listed, and nothing in it be asked for.
            FileModes.Set(folders[0], UnixFileMode.UserRead);
            cache.DeleteUnlisted();
            Array.ForEach(folders, static folder => FileModes.Set(folder, (UnixFileMode)0b111_000_000));
        });
        Assert.All([kept, secret, own, linked, current], static file => Assert.True(File.Exists(file), file));
        Assert.All([former, interrupted, second], static file => Assert.False(File.Exists(file), file));
        Assert.All(Errors, error => Assert.Contains(kept, error));
    }

    [Fact]
    public async Task A_folder_given_from_here_keeps_its_files()
    {
        Offer("a.txt", "here");
        await using var server = await Serve();
        DataFolder.UseFolder(Path.GetRelativePath(Environment.CurrentDirectory, m_Folder));
        foreach (int asked in (int[])[2, 3])
        {
            var resources = new ResourceComponent(m_Program) { UpdatePrefixUri = server.Address };
            bool isReady = false;
            resources.InitCdnResources(() => isReady = true);
            await RunUntil(() => isReady);
            Assert.Equal(asked, m_Asked);
            string file = Directory
                .EnumerateFiles(Path.Combine(m_Folder, "resources"), "*", SearchOption.AllDirectories)
                .Single(static name => name.Length > 64 && !name.EndsWith("aaa"));
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-30));
            string later = Path.Combine(m_Folder, "resources", "aa", new string('a', 64));
            Directory.CreateDirectory(Path.GetDirectoryName(later)!);
            File.WriteAllText(later, "");
        }
    }

    [Fact]
    public async Task A_download_may_take_long_but_not_fall_silent()
    {
        const int pieces = 6;
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        using var client = new PatientClient { MaxSilence = TimeSpan.FromSeconds(2) };
        using var got = new MemoryStream();
        var address = new Uri($"http://{listener.LocalEndpoint}/");
        var fetched = client.Fetch(address, got, pieces, CancellationToken.None);
        using (var line = await listener.AcceptTcpClientAsync())
        {
            await line.GetStream().WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {pieces + 1}\r\n\r\n"));
            for (int i = 0; i < pieces; i++)
            {
                await Task.Delay(client.MaxSilence / (pieces - 1));
                await line.GetStream().WriteAsync("."u8.ToArray());
            }

            await Assert.ThrowsAsync<TimeoutException>(() => fetched);
        }

        Assert.Equal(pieces, got.Length);
    }

    private static string TextOf(ResourceComponent resources, string path) => Encoding.UTF8.GetString(resources.Read(path)!);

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
            Interlocked.Increment(ref m_Asked);
            byte[]? answer = m_Served.GetValueOrDefault(path);
            if (m_Losses.GetValueOrDefault(path) > 0)
            {
                m_Losses[path]--;
                return answer![..^1];
            }

            return answer;
        });
}
