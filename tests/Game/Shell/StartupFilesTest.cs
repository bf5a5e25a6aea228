/*
 * Starts the game with its files fetched, brought along, updated or blocked, and looks at the
 * folder "resources" and the log to see which way was taken. Tests that choose a mode do so one
 * frame after the start and before they wait for the island.
 */
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Wherever the game's files come from, the way leads to the island.</summary>
public sealed class StartupFilesTest : PlayTest
{
    /// <summary>
    /// Filled by Listen from the log, under a lock because lines may come from other threads.
    /// </summary>
    private readonly List<string> m_Said = [];

    protected override bool IsFirstInstall => true;

    [Fact]
    public void The_first_start_fetches_all_files()
    {
        EnterIsland();
        Assert.NotEmpty(Directory.EnumerateFiles(Path.Combine(Folder, "resources"), "*", SearchOption.AllDirectories));
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(ResourceMode.Package)]
    [InlineData(ResourceMode.Unspecified)]
    public void Files_that_came_with_the_program_are_enough(ResourceMode mode)
    {
        StartGame();
        Hand.RunFrame();
        GameEntry.Resource.Mode = mode;
        GameEntry.Resource.EditorResourceMode = mode == ResourceMode.Unspecified;
        Hand.WaitForIsland();
        Assert.False(Directory.Exists(Path.Combine(Folder, "resources")));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Files_are_updated_step_by_step_and_the_second_time_nothing_is()
    {
        Log.Written += Listen;
        EnterUpdating();
        Assert.Contains("Update resources complete with no errors.", m_Said);
        // Any fetched file will do. It is emptied further down, after a start that found nothing
        // to update.
        string damaged = Directory.EnumerateFiles(Directory.EnumerateDirectories(Path.Combine(Folder, "resources")).First()).First();
        m_Said.Clear();
        EnterUpdating();
        Assert.DoesNotContain(m_Said, static line => line.StartsWith("Update"));
        File.WriteAllText(damaged, "");
        m_Said.Clear();
        EnterUpdating();
        Log.Written -= Listen;
        // Exactly one file was emptied, so exactly one may be fetched again.
        Assert.Single(m_Said, static line => line.StartsWith("Update resource '"));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_folder_that_takes_no_more_is_named_until_it_does()
    {
        string place = Path.Combine(Folder, "resources");
        // A file with the folder's name keeps the folder from being created. Once it is deleted,
        // the waiting game has to go on without a restart.
        File.WriteAllText(place, "Nothing fits in here.");
        StartGame();
        List<Text> texts = [];
        Hand.WaitFor(
            "the reason",
            () =>
            {
                Hand.WaitForNode("GameEntranceForm").GetAllInChildren(texts);
                return texts.Exists(text => text.Value.Contains(Folder));
            }
        );
        File.Delete(place);
        Hand.WaitForIsland();
    }

    [Fact]
    public void A_download_tells_how_far_it_is()
    {
        // Units change at 1024, not 1000. 3L << 29 is one and a half times 1 << 30, and
        // long.MaxValue is one byte short of 8 EB, which rounding hides.
        Assert.Equal(
            ["1023 Bytes", "1.00 KB", "1.00 MB", "1.50 GB", "8.00 EB"],
            new[] { 1023, 1024, 1 << 20, 3L << 29, long.MaxValue }.Select(ProcedureUpdateResources.GetByteLengthString)
        );
    }

    /// <summary>
    /// Used up to three times in one test, each time over the files the last start left in the
    /// folder.
    /// </summary>
    private void EnterUpdating()
    {
        StartGame();
        Hand.RunFrame();
        GameEntry.Resource.Mode = ResourceMode.Updatable;
        Hand.WaitForIsland();
    }

    private void Listen(LogLevel level, string message)
    {
        lock (m_Said)
        {
            m_Said.Add(message);
        }
    }
}
