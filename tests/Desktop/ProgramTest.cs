/*
 * Starts the built program as a process of its own and judges it by its exit code, its output and
 * its log. Start sets the environment, Says waits until words are in the log and then ends the
 * program, and AskBuild asks MSBuild about a project. Each test has its own temporary folder,
 * which Dispose deletes, so a process that writes there has to be over before the test returns.
 */
using System.Diagnostics;
using System.Reflection;
using System.Text.RegularExpressions;
using Vantry.Config;

namespace Vantry.Tests.Desktop;

/// <summary>The program itself, on systems that lack something.</summary>
public sealed class ProgramTest : IDisposable
{
    private static readonly TimeSpan s_Patience = TimeSpan.FromSeconds(60);
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-program").FullName;

    public void Dispose() => Directory.Delete(m_Folder, recursive: true);

    [LinuxTheory]
    [InlineData("/dev/null/", "--data", "/dev/null/data")]
    [InlineData("/dev/null/")]
    [InlineData("http://127.0.0.1:8200", "--server", "127.0.0.1:8200")]
    [InlineData("own server", "--debug", "--server", "http://127.0.0.1:8200")]
    public async Task What_keeps_it_from_starting_is_told_in_words(string words, params string[] arguments)
    {
        using var program = Start(
            arguments,
            ("HOME", "/dev/null"),
            ("XDG_DATA_HOME", ""),
            ("SDL_VIDEO_DRIVER", "dummy"),
            ("DISPLAY", ""),
            ("WAYLAND_DISPLAY", "")
        );
        // Reading ends when the program closes its output, so a program that starts after all is
        // noticed here: WaitAsync throws once the patience is over.
        string said = await program.StandardError.ReadToEndAsync().WaitAsync(s_Patience);
        await program.WaitForExitAsync();
        Assert.Equal(1, program.ExitCode);
        Assert.Contains(words, said, StringComparison.Ordinal);
        // Lines of a .NET stack trace begin like this, so an exception that nobody turned into
        // words fails the test.
        Assert.DoesNotContain("   at ", said, StringComparison.Ordinal);
    }

    [LinuxFact]
    public async Task Whoever_asks_for_help_reads_the_usage_only()
    {
        using var program = Start(["--help"]);
        Assert.StartsWith("vantry [--server", await program.StandardOutput.ReadToEndAsync().WaitAsync(s_Patience));
        await program.WaitForExitAsync();
        Assert.Equal(0, program.ExitCode);
    }

    [LinuxFact]
    public async Task A_copy_without_its_folder_says_that_all_of_it_must_be_unpacked()
    {
        // Neither the game's files nor the libraries of the system's kind are there.
        string program = typeof(LocalGame).Assembly.Location;
        // GetFiles does not look into subfolders, so whatever lies in them stays behind. The .json
        // files are copied because dotnet needs the runtimeconfig beside the program to start it.
        foreach (
            string file in Directory
                .GetFiles(Path.GetDirectoryName(program)!)
                .Where(static file => file.EndsWith(".dll") || file.EndsWith(".json"))
        )
        {
            File.Copy(file, Path.Combine(m_Folder, Path.GetFileName(file)));
        }

        using var alone = Process.Start(
            new ProcessStartInfo("dotnet", [Path.Combine(m_Folder, Path.GetFileName(program))]) { RedirectStandardError = true }
        )!;
        string said = await alone.StandardError.ReadToEndAsync().WaitAsync(s_Patience);
        await alone.WaitForExitAsync();
        Assert.Equal(1, alone.ExitCode);
        Assert.Contains("unpack the whole folder", said, StringComparison.Ordinal);
        Assert.DoesNotContain("   at ", said, StringComparison.Ordinal);
    }

    [Fact]
    public void Boxes_of_the_system_are_no_wider_than_the_screen()
    {
        // The path has 106 letters and no blank. Lines break at blanks and hold at most 70
        // letters, so the path starts a new line, is cut after 70, and its last 36 letters follow
        // with the full stop. The line break already in the text stays.
        string path = "/home/" + new string('m', 100);
        string[] lines = SystemBox
            .BreakLines($"The game already runs with the data in {path}.\nAnother player needs another folder.")
            .Split('\n');
        Assert.Equal(
            ["The game already runs with the data in", path[..70], path[70..] + ".", "Another player needs another folder."],
            lines
        );
    }

    [LinuxFact(needsScreen: true)]
    public async Task Where_OpenGL_is_broken_the_processor_draws()
    {
        // Without a server of its own it comes as far as the first picture.
        Assert.True(await Says("Splash", ["--data", m_Folder, "--server", "http://127.0.0.1:9"], ("LIBGL_ALWAYS_INDIRECT", "1")));
    }

    [LinuxFact]
    public async Task Its_own_server_is_not_behind_the_proxy()
    {
        // Without --server the program starts its own. The proxy is set to a port of this machine
        // where no proxy is expected, and no_proxy is emptied so that no exception from the
        // surroundings hides its use.
        Assert.True(
            await Says(
                "Connected: ws",
                ["--data", m_Folder],
                ("SDL_VIDEO_DRIVER", "dummy"),
                ("http_proxy", "http://127.0.0.1:9"),
                ("no_proxy", "")
            )
        );
    }

    [Fact]
    public async Task Whoever_gets_a_published_copy_gets_the_content_too()
    {
        // Nothing is built below, so the project has to be asked in the configuration whose
        // outputs are already there, which is that of the assembly under test.
        string configuration = typeof(LocalGame).Assembly.GetCustomAttribute<AssemblyConfigurationAttribute>()!.Configuration;
        string files = await AskBuild(
            "src/Desktop",
            $"-p:Configuration={configuration}",
            "-p:BuildProjectReferences=false",
            "-t:ResolveReferences;ComputeResolvedFilesToPublishList",
            "-getItem:ResolvedFileToPublish"
        );
        Assert.Contains("\"content/resources.json\"", files, StringComparison.Ordinal);
        Assert.Contains("\"content.server/Letters.json\"", files, StringComparison.Ordinal);
        // Their licences ask for it.
        string notices = Regex.Unescape(Regex.Match(files, "\"([^\"]+/THIRD-PARTY-NOTICES.txt)\"").Groups[1].Value);
        Assert.Contains("<id>NVorbis</id>", File.ReadAllText(notices), StringComparison.Ordinal);
    }

    [Fact]
    public async Task What_packs_the_content_runs_here_though_the_game_is_published_for_another_system()
    {
        string system = await AskBuild("tools/Pack", "-p:RuntimeIdentifier=freebsd-x64", "-getProperty:RuntimeIdentifier");
        // MSBuild ends its answer with a line break. Without Trim the two texts would always
        // differ and the test could not fail.
        Assert.NotEqual("freebsd-x64", system.Trim());
    }

    /// <summary>What the build says of a project, without building it.</summary>
    private static async Task<string> AskBuild(string project, params string[] arguments)
    {
        string root = Path.Combine(ContentFolder.Path, "../..");
        // Other processes of the build would outlive it, and keep its output open.
        using var build = Process.Start(
            new ProcessStartInfo("dotnet", ["msbuild", Path.Combine(root, project), "-m:1", .. arguments]) { RedirectStandardOutput = true }
        )!;
        // The output is read before the exit is awaited, because a process whose pipe is full
        // would wait for its reader and never end.
        string said = await build.StandardOutput.ReadToEndAsync().WaitAsync(s_Patience);
        await build.WaitForExitAsync();
        // What the build said becomes the message of the failure.
        Assert.True(build.ExitCode == 0, said);
        return said;
    }

    /// <summary>Whether the program runs until these words are in its log.</summary>
    private async Task<bool> Says(string words, string[] arguments, params (string Name, string Value)[] environment)
    {
        using var program = Start(arguments, environment);
        string log = Path.Combine(m_Folder, "vantry.log");
        bool isSaid = false;
        // The loop ends at the words, at the end of the program or when the patience is over,
        // whichever comes first. The log does not exist at the beginning, hence the test for the
        // file.
        for (var clock = Stopwatch.StartNew(); clock.Elapsed < s_Patience && !program.HasExited && !isSaid; )
        {
            await Task.Delay(100);
            isSaid = File.Exists(log) && File.ReadAllText(log).Contains(words, StringComparison.Ordinal);
        }

        // A program that wrote the words and then ended does not count as running.
        isSaid &= !program.HasExited;
        // Kill does nothing to a process that is already over. The wait after it keeps Dispose
        // from deleting the folder under a running program.
        program.Kill();
        await program.WaitForExitAsync();
        return isSaid;
    }

    private static Process Start(string[] arguments, params (string Name, string Value)[] environment)
    {
        var how = new ProcessStartInfo("dotnet", [typeof(LocalGame).Assembly.Location, .. arguments])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        // The program inherits the environment of the tests, and only the variables named here are
        // replaced.
        foreach (var (name, value) in environment)
        {
            how.Environment[name] = value;
        }

        return Process.Start(how)!;
    }
}
