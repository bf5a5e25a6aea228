/*
 * Checks what Output promises about its folder: a run counts only if it calls Finish, files of
 * former runs stay only if they are written again or kept, and two runs never overlap. Run stands
 * for a whole packing run, or, without Finish, for one that broke off. The tests then look at the
 * files themselves and at the resource list.
 */
using System.Text;
using System.Text.Json;
using Vantry.Packing;

namespace Vantry.Tests.Packing;

public sealed class OutputTest : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry").FullName;

    private string Content => Path.Combine(m_Folder, "content");

    public void Dispose() => Directory.Delete(m_Folder, recursive: true);

    [Fact]
    public void TheFolderHoldsWhatTheLastWholeRunWrote()
    {
        Run(output => Write(output, "a", "1"), isWhole: true);
        Run(output => Write(output, "a", "2"), isWhole: false);
        Assert.Equal("1", Text("a"));

        // The state after a run that was interrupted while writing
        File.Delete(Path.Combine(Content, ResourceList.FileName));
        File.WriteAllText(Path.Combine(Content, "a"), "2");
        // Writes the same text as the last whole run, and yet it has to be written anew, because
        // the file now holds "2".
        Run(output => Write(output, "a", "1"), isWhole: true);
        Assert.Equal("1", Text("a"));

        // This run doesn't mention "a", so finishing it removes that file.
        Run(output => Write(output, "b", "1"), isWhole: true);
        Assert.False(File.Exists(Path.Combine(Content, "a")));
        Assert.Equal(["b"], Listed());
    }

    [Fact]
    public void WhatIsKeptIsThereWhole()
    {
        Run(
            output =>
            {
                Write(output, "Pictures/0", "a");
                Write(output, "Pictures/1", "b");
                Write(output, "other", "c");
            },
            isWhole: true
        );

        // Nothing is written here. The two pictures stay because their prefix is kept, and "other"
        // drops out of the list.
        Run(output => Assert.True(output.TryKeep("Pictures/")), isWhole: true);
        Assert.Equal(["Pictures/0", "Pictures/1"], Listed());

        // One missing file is enough to refuse the whole prefix, though Pictures/1 is still there.
        // "other" is refused because the run before no longer had it.
        File.Delete(Path.Combine(Content, "Pictures/0"));
        Run(output => Assert.False(output.TryKeep("Pictures/") || output.TryKeep("other")), isWhole: false);
    }

    [Fact]
    public async Task RunsWaitForEachOther()
    {
        Task second;
        using (var first = new Output(Content))
        {
            second = Task.Run(() => Run(output => Write(output, "a", "second"), isWhole: true));
            Write(first, "a", "first");
            // Gives the second run time to get ahead, if it didn't wait.
            await Task.Delay(100);
            first.Finish();
            // Read while the first output is still open: Finish has put the file in place, but the
            // second run may start only after Dispose.
            Assert.Equal("first", Text("a"));
        }

        // Has to stand outside the using block; inside it, each run would wait for the other.
        await second;
        Assert.Equal("second", Text("a"));
    }

    private void Run(Action<Output> write, bool isWhole)
    {
        using var output = new Output(Content);
        write(output);
        if (isWhole)
        {
            output.Finish();
        }
    }

    private static void Write(Output output, string path, string text) => output.Write(path, Encoding.UTF8.GetBytes(text));

    private string Text(string path) => File.ReadAllText(Path.Combine(Content, path));

    private IEnumerable<string> Listed() =>
        JsonSerializer
            .Deserialize<ResourceList>(File.ReadAllBytes(Path.Combine(Content, ResourceList.FileName)))!
            .Files.Select(file => file.Path);
}
