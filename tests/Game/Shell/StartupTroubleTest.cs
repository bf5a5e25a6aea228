/*
 * Brings the start of the game into trouble: late, lost or foreign servers, damaged files, missing
 * keys, penalties and shifted clocks. Most tests prepare the folder, the server or the player's
 * data first, then start the game and follow its dialogs by hand until the island stands. Where an
 * island is at stake, the user id from before is compared with the one afterwards: the same id
 * means it was kept, another one that a new island has begun.
 */
using System.Text;
using Vantry.Config;
using Vantry.Game;
using Vantry.Tests.Engine;

namespace Vantry.Tests.Game;

/// <summary>Whatever happened to the server and the files, the player gets back to the island.</summary>
public sealed class StartupTroubleTest : PlayTest
{
    // Some never get in, and have seen nothing of their own.
    protected override bool HasSamples => true;

    [Fact]
    public void The_start_waits_for_its_server_without_a_complaint()
    {
        List<string> warnings = [];
        void Listen(LogLevel level, string message)
        {
            if (level >= LogLevel.Warning)
            {
                // The log may be written from the server's threads while the game runs, and a list
                // doesn't bear that without a lock.
                lock (warnings)
                {
                    warnings.Add(message);
                }
            }
        }

        Log.Written += Listen;
        EnterIsland();
        Log.Written -= Listen;
        Assert.Empty(warnings);
    }

    [Fact]
    public async Task A_server_elsewhere_that_comes_late_is_found()
    {
        // The address is known before anything listens there. The server is started only once the
        // game has named the address as one that doesn't answer.
        string address = Game.ServerUrl.TrimEnd('/');
        StartGame(address);
        Hand.WaitFor("who doesn't answer", () => Words("GameEntranceForm").Any(text => text.Contains(address)));
        await Game.StartServer();
        Hand.WaitForIsland();
    }

    [Fact]
    public void A_server_that_is_gone_at_the_login_is_asked_for_again_after_a_restart()
    {
        StartGame();
        // The server has to go after it has served the start so far, but before the login. Find
        // gives null until the component exists, so the wait simply goes on until then.
        Hand.WaitFor("the tables", static () => Framework.Find<ProcedureComponent>()?.CurrentProcedure is ProcedurePreload);
        Game.StopServer();
        Hand.WaitForNode("DialogForm");
        Hand.Wait(0.5f);
        Hand.Tap("BtnConfirm");
        Hand.WaitForIsland();
    }

    [Fact]
    public void A_restart_in_the_program_leads_back_to_the_same_island()
    {
        EnterIsland();
        string board = DescribeBoard();
        GameEntry.Shutdown(ShutdownType.Restart);
        // The restart gets a frame to begin, so that the wait isn't met by the island that is just
        // being left.
        Hand.RunFrame();
        Hand.WaitForIsland();
        Assert.Equal(board, DescribeBoard());
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData("prefs.json")]
    [InlineData("settings.json")]
    [InlineData("server.db")]
    [InlineData("key")]
    public void A_damaged_file_doesnt_cost_the_island(string file)
    {
        EnterIsland();
        int id = UserDataManager.Instance.GetUserId();
        StopGame();
        // The text is neither JSON nor a database, so whatever reads the file has to cope with its
        // content and not merely with its absence.
        File.WriteAllText(Path.Combine(Folder, file), "{ this isn't what was written here }");
        // Only the database makes the game stop and tell. It goes back to an earlier copy, which
        // the player confirms. After the restart nothing is tapped, so a second notice would keep
        // the island from being reached.
        if (file == "server.db")
        {
            StartGame();
            Hand.WaitForNode("BtnRetry");
            Assert.Contains(Words("GameEntranceForm"), static text => text.Contains("as it was when you last opened the game"));
            Hand.Tap("BtnRetry");
            Hand.WaitForIsland();
            // It is told once, also if the game restarts in the program.
            GameEntry.Shutdown(ShutdownType.Restart);
            Hand.RunFrame();
            Hand.WaitForIsland();
        }

        EnterIsland();
        Assert.Equal(id, UserDataManager.Instance.GetUserId());
    }

    [Fact]
    public void A_lost_island_is_told_of_before_another_one_begins()
    {
        EnterIsland();
        int id = UserDataManager.Instance.GetUserId();
        StopGame();
        // With the kept copy damaged too, there is nothing to go back to, unlike when server.db
        // alone is damaged.
        foreach (string file in (string[])["server.db", "server.db.kept"])
        {
            File.WriteAllText(Path.Combine(Folder, file), "{ this isn't what was written here }");
        }

        StartGame();
        // Mostly the server has found it out before the first picture.
        SpinWait.SpinUntil(() => File.Exists(Path.Combine(Folder, "server.db.broken1")));
        Thread.Sleep(500);
        Hand.WaitForNode("BtnRetry");
        Assert.Contains(
            Words("GameEntranceForm"),
            static text => text.Contains("there is no copy of it") && text.Contains("server.db.broken1")
        );
        Hand.Tap("BtnRetry");
        Hand.WaitForIsland();
        // Another id shows that a new island was begun and the old one wasn't quietly taken up.
        Assert.NotEqual(id, UserDataManager.Instance.GetUserId());
    }

    [Fact]
    public void Many_games_at_once_have_a_port_each()
    {
        // All 500 are made before the first is disposed of, so each has to get its address while
        // the others still hold theirs. None of them is started.
        LocalGame[] games = [.. Enumerable.Range(0, 500).Select(_ => new LocalGame(Folder))];
        int count = games.Select(static game => game.ServerUrl).Distinct().Count();
        Array.ForEach(games, static game => game.Dispose());
        Assert.Equal(games.Length, count);
    }

    /// <summary>
    /// The first answer isn't JSON at all, the second is JSON with a code that refuses the login.
    /// Each has to lead to a reason of its own.
    /// </summary>
    [Theory]
    [InlineData("<html>Welcome!</html>", "Nobody answers")]
    [InlineData("""{ "code": 1202006 }""", "disk")]
    public async Task Who_isnt_let_in_reads_why_and_may_start_anew(string login, string why)
    {
        await Game.StartServer();
        string address = "";
        // The files still come from the real server, so that the start gets as far as the login,
        // which the other server answers.
        string files = Game.ServerUrl + "content/";
        await using var hotel = await TestServer.Start(path =>
            Encoding.UTF8.GetBytes(
                path == "/package.json"
                    ? $$"""{ "HttpUrl": "{{address}}", "SocketUrl": "{{address}}", "UpdatePrefixUri": "{{files}}", "IsOpenTestView": false }"""
                : path == "/v1/user/login" ? login
                : """{ "code": 200, "data": { "gameStatus": 1 } }"""
            )
        );
        address = hotel.Address;
        StartGame(address);
        Hand.WaitFor("the reason", () => Words("DialogForm").Any(text => text.Contains(why)));
    }

    /// <summary>
    /// The first row tells of the chat alone, the second of chat and name one after the other, the
    /// third of the name alone. With status 1 instead of 2 nothing is told, nor with type 2 when
    /// its end lies a second back.
    /// </summary>
    [Theory]
    [InlineData(1, 60, 0, 2, "can't chat")]
    [InlineData(1, 60, 1, 2, "can't chat", "can't stay")]
    [InlineData(0, 60, 1, 2, "can't stay")]
    [InlineData(1, 60, 1, 1)]
    [InlineData(2, -1, 1, 2)]
    public void Penalties_are_told_at_the_login(int type, int seconds, int mustRename, int status, params string[] notices)
    {
        StartGameAfter(player => player.Data.Penalty = Penalty(type, seconds, mustRename, status));
        foreach (string notice in notices)
        {
            // The notice and the instructions have to stand in the same text. Notices are awaited
            // in the order given, and each is confirmed before the next is looked for.
            Hand.WaitFor(notice, () => Words("DialogForm").Any(text => text.Contains(notice) && text.Contains("Because!")));
            Hand.Wait(0.5f);
            Hand.Tap("BtnConfirm");
        }

        Hand.WaitForIsland();
        Assert.Empty(Words("DialogForm"));
    }

    [Fact]
    public void Who_is_banned_gets_no_further()
    {
        StartGameAfter(static player => player.Data.Penalty = Penalty(2, 60, 0, 0));
        Hand.WaitFor("the ban", static () => Words("DialogForm").Any(static text => text.Contains("is closed until")));
        Hand.Wait(0.5f);
        Hand.Tap("BtnConfirm");
        // Gives the login time to go on after the confirmation, if it wrongly would.
        Hand.Wait(5);
        Assert.IsType<ProcedureLogin>(GameEntry.Procedure.CurrentProcedure);
    }

    /// <summary>
    /// Korean is spoken as stored. Japanese is replaced by English, in the settings too. What names
    /// no language leaves the choice to the system, and the stored word stays as it was.
    /// </summary>
    [Theory]
    [InlineData("Korean", Language.Korean, "Korean")]
    [InlineData("Japanese", Language.English, "English")]
    [InlineData("Gibberish", null, "Gibberish")]
    public void The_game_speaks_the_stored_language_if_it_can(string stored, Language? spoken, string storedThen)
    {
        File.WriteAllText(Path.Combine(Folder, "settings.json"), $$"""{ "Setting.Language": "{{stored}}" }""");
        StartGame();
        Hand.RunFrame();
        Assert.Equal(spoken ?? LocalizationComponent.SystemLanguage, GameEntry.Localization.Language);
        Assert.Equal(storedThen, DataFolder.Settings.GetString("Setting.Language"));
    }

    /// <summary>
    /// The end is counted from the server's present: 60 is a penalty that still runs, -1 one that
    /// is just over.
    /// </summary>
    private static User.S_USER_PENALTY_INFO Penalty(int type, int seconds, int mustRename, int status) =>
        new()
        {
            Type = type,
            EndAt = World.Now + seconds,
            ForcedNameChange = mustRename,
            FirstPopUpStatus = status,
            PenaltyInstructions = "Because!",
        };

    /// <summary>
    /// A form that isn't there gives no words instead of failing, so waits can ask again and again,
    /// and an empty result can show that no dialog is open.
    /// </summary>
    private static IEnumerable<string> Words(string form)
    {
        List<Text> texts = [];
        Hand.Find(form)?.GetAllInChildren(texts);
        return texts.Select(static text => text.Value);
    }

    [Fact]
    public void A_server_that_cant_start_says_why_and_may_be_tried_again()
    {
        string database = Path.Combine(Folder, "server.db");
        // A directory in the database's place can't be opened as a file. Deleting it works only
        // while it is empty, so the failed start mustn't have put anything inside.
        Directory.CreateDirectory(database);
        StartGame();
        Hand.WaitForNode("BtnRetry");
        Directory.Delete(database);
        Hand.Tap("BtnRetry");
        Hand.WaitForIsland();
    }

    /// <summary>
    /// The skip leads to noon of the next day: at 15:00 it is 36 - 15 = 21 hours. Midnight is then
    /// far from the minute that is skipped later.
    /// </summary>
    [Fact]
    public void A_head_whose_time_is_over_gives_way_to_one_that_stays()
    {
        // At noon: a new day reads the player anew, without the heads that only this test knows.
        Vantry.Config.WallClock.Skip(TimeSpan.FromHours(36) - Vantry.Config.WallClock.Now.TimeOfDay);
        EnterIsland();
        var player = UserDataManager.Instance;
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        int first = player.GetHeadId();
        player.UnlockedUserPersonality(UserPersonalityType.Head, 801002, now + 60);
        player.SetHeadId(801002);
        // Long enough for a check of the time limits to run, yet well within the 60 seconds the
        // head has.
        Hand.Wait(8);
        Assert.Equal(801002, player.GetHeadId());
        // Together with the seconds already waited this passes the end of the head's time.
        Vantry.Config.WallClock.Skip(TimeSpan.FromMinutes(1));
        Hand.WaitFor("the other head", () => player.GetHeadId() == first);
        Assert.DoesNotContain(801002, player.GetUnlockedUserPersonalityConfigIds(UserPersonalityType.Head));
    }

    [Fact]
    public void A_clock_that_was_changed_here_follows_the_server_again()
    {
        EnterIsland();
        int before = World.ClockOffset;
        World.ClockOffset += 2 * World.Hour;
        Hand.Wait(8);
        long difference = World.Now - TimeUtility.GetClientEpochTimestamp();
        // The offset is static, so it is put back before the assertion, which would otherwise
        // leave it moved for later tests when it fails.
        World.ClockOffset = before;
        // The game's clock may lag a few seconds behind the server's, but not run ahead of it.
        // Without following, they would be two hours apart.
        Assert.InRange(difference, 0, 3);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_can_open_the_island_no_more_is_told_before_another_one_begins(bool isKeyLost)
    {
        EnterIsland();
        int id = UserDataManager.Instance.GetUserId();
        StopGame();
        if (isKeyLost)
        {
            // A damaged key alone is made up for, so its kept copy has to go as well.
            File.Delete(Path.Combine(Folder, "key"));
            File.Delete(Path.Combine(Folder, "key.kept"));
        }
        else
        {
            DataFolder.Credentials.SetAside("ChannelSecret");
        }

        StartGame();
        Hand.WaitForNode("DialogForm");
        Hand.Wait(0.5f);
        Hand.Tap("BtnConfirm");
        Hand.WaitForIsland();
        Assert.NotEqual(id, UserDataManager.Instance.GetUserId());
    }

    [Fact]
    public void A_folder_belongs_to_one_program_at_a_time()
    {
        EnterIsland();
        using var second = new LocalGame(Folder, isSilent: true);
        // The first game is still running and holds the folder.
        Assert.Throws<IOException>(() => second.Start());
    }

    [Fact]
    public void Days_that_pass_while_playing_or_a_clock_set_back_disturb_nobody()
    {
        EnterIsland();
        bool isNewDay = false;
        GameEntry.Event.Subscribe(GameTimerNewDayEventArgs.EventId, (_, _) => isNewDay = true);
        Vantry.Config.WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitFor("the new day", () => isNewDay);
        AssertServerAgrees();
        // Three days back after one forward leaves the clock two days before the start, so time
        // runs backwards for the game and its server alike.
        Vantry.Config.WallClock.Skip(TimeSpan.FromDays(-3));
        Hand.Wait(2);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }
}
