using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vantry.Tests.Engine;

public sealed class StorageTest : EngineTest
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry").FullName;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_Folder, true);
    }

    [Fact]
    public void Values_survive_and_a_broken_file_is_kept_aside()
    {
        string file = Path.Combine(m_Folder, "prefs.json");
        var store = new KeyValueStore(file);
        store.Set("volume", 0.25f);
        store.Set("muted", false);
        store = new KeyValueStore(file);
        Assert.Equal(0.25f, store.GetFloat("volume"));
        Assert.True(store.Has("muted") && !store.Has("other"));

        File.WriteAllText(file, "{ \"volume\": ");
        store = new KeyValueStore(file);
        Assert.Equal(1, store.GetFloat("volume", 1));
        Assert.True(File.Exists(file + ".broken"));
        Assert.Single(Errors);
    }

    [Fact]
    public void A_half_written_file_changes_nothing()
    {
        string file = Path.Combine(m_Folder, "prefs.json");
        new KeyValueStore(file).Set("a", 1);
        // What a crash while writing leaves behind.
        File.WriteAllText(file + ".new", "{ \"a\": \"2");
        Assert.Equal(1, new KeyValueStore(file).GetInt("a"));
    }

    [Fact]
    public void Logins_can_only_be_read_where_they_were_written()
    {
        var store = new CredentialStore(m_Folder);
        store.Set("token", "secret-token");
        Assert.Equal("secret-token", new CredentialStore(m_Folder).Get("token"));
        Assert.DoesNotContain(Directory.EnumerateFiles(m_Folder), file => Encoding.UTF8.GetString(File.ReadAllBytes(file)).Contains("secret", StringComparison.Ordinal));
        File.Delete(Path.Combine(m_Folder, "key"));
        Assert.Null(store.Get("token"));
    }

    [Theory]
    [InlineData("right", "right", true)]
    [InlineData("right", "wrong", false)]
    public async Task Only_whole_files_are_taken_from_a_server(string offered, string sent, bool isTaken)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(offered);
        var list = new ResourceList("1", [new ResourceEntry("Texts/a.txt", bytes.Length, Convert.ToHexStringLower(SHA256.HashData(bytes)))]);
        await using var server = await TestServer.Start(path => path switch
        {
            "/" + ResourceList.FileName => JsonSerializer.SerializeToUtf8Bytes(list),
            "/Texts/a.txt" => Encoding.UTF8.GetBytes(sent),
            _ => null
        });
        DataFolder.MoveTo(m_Folder);
        var resources = Framework.Register(new ResourceComponent { UpdatePrefixUri = server.Address });
        bool isReady = false;
        resources.InitCdnResources(() => isReady = true);
        for (int i = 0; i < 100 && !isReady; i++)
        {
            await Task.Delay(10);
            Frames(1);
        }
        Assert.Equal(isTaken, isReady);
        Assert.Equal(isTaken ? offered : null, resources.Read("Texts/a.txt") is { } read ? Encoding.UTF8.GetString(read) : null);
    }
}
