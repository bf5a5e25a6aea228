using System.Text;

namespace Vantry.Tests.Engine;

public sealed class StorageTest : EngineTest
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry").FullName;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public void Values_survive_and_a_broken_file_is_kept_aside()
    {
        string file = Path.Combine(m_Folder, "prefs.json");
        var store = new KeyValueStore(file);
        store.Set("volume", 0.25f);
        store.Set("muted", value: false);
        store = new KeyValueStore(file);
        Assert.Equal(0.25f, store.GetFloat("volume"));
        Assert.True(store.Has("muted") && !store.Has("other"));

        File.WriteAllText(file, "{ \"volume\": ");
        store = new KeyValueStore(file);
        Assert.Equal(1, store.GetFloat("volume", 1));
        Assert.True(File.Exists(file + ".broken"));
        Assert.Single(Errors);

        store.Set("seen", "[1,2]");
        Assert.Equal([1, 2], store.GetJson<int[]>("seen")!);
        store.Set("seen", "[1;2]");
        Assert.Null(store.GetJson<int[]>("seen"));
        File.WriteAllText(file, "{ \"seen\": null }");
        Assert.Equal("", new KeyValueStore(file).GetString("seen"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_login_that_cant_be_read_just_now_is_never_replaced(bool isKey)
    {
        var store = new CredentialStore(m_Folder);
        store.Set("token", "secret-token");
        string[] files = [.. Directory.GetFiles(m_Folder).Where(file => Path.GetFileName(file).StartsWith("key") == isKey)];
        // As another program does.
        FileStream[] held = Array.ConvertAll(files, static file => new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.None));
        Assert.Throws<IOException>(() => store.Get("token"));
        Assert.Throws<IOException>(() => store.Set("token", "another"));
        held[0].Dispose();
        Assert.Equal("secret-token", store.Get("token"));
        held[1].Dispose();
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
        Assert.DoesNotContain(
            Directory.EnumerateFiles(m_Folder),
            file => Encoding.UTF8.GetString(File.ReadAllBytes(file)).Contains("secret", StringComparison.Ordinal)
        );
        // Nothing is lost with one file.
        foreach (string file in Directory.GetFiles(m_Folder))
        {
            File.Delete(file);
            Assert.Equal("secret-token", store.Get("token"));
            Assert.True(store.Set("token", "secret-token") && File.Exists(file));
        }

        File.Delete(Path.Combine(m_Folder, "key"));
        File.Delete(Path.Combine(m_Folder, "key.kept"));
        Assert.Null(store.Get("token"));
        Assert.True(store.Has("token"));
    }
}
