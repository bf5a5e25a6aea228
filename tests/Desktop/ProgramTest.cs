using System.Diagnostics;

namespace Vantry.Tests.Desktop;

/// <summary>The program itself, on systems that lack something.</summary>
public sealed class ProgramTest : IDisposable
{
    private static readonly TimeSpan s_Patience = TimeSpan.FromSeconds(60);
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-program").FullName;

    public void Dispose() => Directory.Delete(m_Folder, true);

    [Theory]
    [InlineData("/dev/null/", "--data", "/dev/null/data")]
    [InlineData("/dev/null/")]
    [InlineData("http://127.0.0.1:8200", "--server", "127.0.0.1:8200")]
    [InlineData("--server", "--was", "http://127.0.0.1:8200")]
    [InlineData("own server", "--debug", "--server", "http://127.0.0.1:8200")]
    public async Task What_keeps_it_from_starting_is_told_in_words(string words, params string[] arguments)
    {
        if (OperatingSystem.IsWindows())
        {
            return;
        }
        using var program = Start(arguments, ("HOME", "/dev/null"), ("XDG_DATA_HOME", ""), ("SDL_VIDEO_DRIVER", "dummy"), ("DISPLAY", ""), ("WAYLAND_DISPLAY", ""));
        string said = await program.StandardError.ReadToEndAsync().WaitAsync(s_Patience);
        await program.WaitForExitAsync();
        Assert.Equal(1, program.ExitCode);
        Assert.Contains(words, said, StringComparison.Ordinal);
        Assert.DoesNotContain("   at ", said, StringComparison.Ordinal);
    }

    [Fact]
    public async Task Where_OpenGL_is_broken_the_processor_draws()
    {
        if (!OperatingSystem.IsLinux() || Environment.GetEnvironmentVariable("DISPLAY") == null)
        {
            return;
        }
        // Without a server of its own it comes as far as the first picture.
        using var program = Start(["--data", m_Folder, "--server", "http://127.0.0.1:9"], ("LIBGL_ALWAYS_INDIRECT", "1"));
        string log = Path.Combine(m_Folder, "vantry.log");
        for (var clock = Stopwatch.StartNew(); clock.Elapsed < s_Patience && !program.HasExited && !(File.Exists(log) && File.ReadAllText(log).Contains("Splash", StringComparison.Ordinal));)
        {
            await Task.Delay(100);
        }
        bool isRunning = File.ReadAllText(log).Contains("Splash", StringComparison.Ordinal) && !program.HasExited;
        program.Kill();
        await program.WaitForExitAsync();
        Assert.True(isRunning);
    }

    private static Process Start(string[] arguments, params (string Name, string Value)[] environment)
    {
        var how = new ProcessStartInfo("dotnet", [typeof(LocalGame).Assembly.Location, .. arguments])
        {
            RedirectStandardOutput = true, RedirectStandardError = true
        };
        foreach (var (name, value) in environment)
        {
            how.Environment[name] = value;
        }
        return Process.Start(how)!;
    }
}
