using Google.Protobuf;
using HomeBuild;
using User;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;

namespace Vantry.Tests.Game;

/// <summary>The connection to the game server, and what becomes of the game without it.</summary>
public sealed class LinkTest : PlayTest
{
    [Fact]
    public void A_server_that_stops_is_waited_for()
    {
        EnterIsland();
        string board = DescribeBoard();
        // As often as it does, and for as long.
        foreach (int seconds in new[] { 12, 12, 60 })
        {
            Game.StopServer();
            Hand.WaitForNode("LoadingForm");
            Hand.Wait(seconds);
            Game.StartServer();
            Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
            Hand.WaitFor("the game behind it", static () => Hand.Find("LoadingForm") == null && Hand.Find("DialogForm") == null);
            WaitForAnswers();
        }

        Assert.Equal(board, DescribeBoard());
    }

    [Fact]
    public void One_that_stays_away_ends_the_game_after_one_question()
    {
        EnterIsland();
        Game.StopServer();
        Hand.WaitForNode("DialogForm");
        Hand.Wait(20);
        Assert.Single(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Assert.Throws<InvalidOperationException>(() => Hand.Tap("BtnConfirm"));
    }

    [Fact]
    public void A_silent_server_is_called_three_times_before_the_player_is_asked()
    {
        EnterIsland();
        using var proxy = ConnectThroughProxy();
        proxy.SwallowsRequests = true;
        int sent = 0;
        GameEntry.WebSocket.Sent += id => sent += id == ProtoDef.ITEM_DIE_TIME ? 1 : 0;
        GameEntry.WebSocket.SendAsync(new MergeItem.C_ITEM_DIE_TIME());
        GameEntry.WebSocket.SendAsync(new MergeItem.C_ITEM_DIE_TIME());
        foreach (
            var (seconds, operations, isLoading, isAsked) in new[]
            {
                (4, 1, false, false),
                (2, 2, false, false),
                (9, 2, true, false),
                (20, 2, true, false),
                (10, 2, true, true),
            }
        )
        {
            Hand.Wait(seconds);
            Assert.Equal(
                (seconds, operations, isLoading, isAsked),
                (seconds, sent, GameEntry.UI.HasUIForm(UIFormId.LoadingForm), GameEntry.UI.HasUIForm(UIFormId.DialogForm))
            );
        }

        // Whoever closes the question waits, and the game is still the same.
        var game = GameEntry.UI.GetUIForm(UIFormId.MergeMainForm);
        Hand.WaitForNode("Start again");
        Hand.Tap("DialogForm/Window/BtnClose");
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.DialogForm));
        // This connection stays silent, as after a change of network, but others work.
        Hand.WaitFor("its end", static () => !GameEntry.WebSocket.IsConnected);
        proxy.SwallowsRequests = false;
        Hand.WaitFor(
            "the game",
            static () =>
                GameEntry.WebSocket.IsConnected
                && !GameEntry.UI.HasUIForm(UIFormId.DialogForm)
                && !GameEntry.UI.HasUIForm(UIFormId.LoadingForm)
        );
        Assert.Same(game, GameEntry.UI.GetUIForm(UIFormId.MergeMainForm));
    }

    [Fact]
    public void A_connection_that_takes_long_comes_back_too()
    {
        EnterIsland();
        using var proxy = ConnectThroughProxy();
        proxy.Delay = TimeSpan.FromSeconds(2);
        GameEntry.WebSocket.OnClose();
        Hand.WaitFor("its end", static () => !GameEntry.WebSocket.IsConnected);
        Hand.TimeoutSeconds = 30;
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
    }

    [Fact]
    public async Task Whoever_has_played_elsewhere_meanwhile_may_come_in_again()
    {
        EnterIsland();
        string address = GameEntry.WebSocket.m_address;
        Game.StopServer();
        Hand.WaitForNode("DialogForm");
        GameEntry.WebSocket.m_address = "ws://127.0.0.1:9";
        await Game.StartServer();
        var here = DeviceAccount.GetOrCreate();
        Assert.Equal(200, await new TestPlayer(Game.ServerUrl, here.Uid, here.Token).Login());
        GameEntry.WebSocket.m_address = address;
        Hand.WaitForNode("Your login has run out. Please come in again.");
        Hand.Wait(0.5f);
        Hand.Tap("BtnConfirm");
        Hand.WaitForIsland();
    }

    [Fact]
    public void Another_version_is_told_and_a_farewell_is_for_good()
    {
        EnterIsland();
        string version = PackageConfigurationManager.Instance.GetVer_Ex();
        Push(new S_SETTING_RESOURCE_VERSION_PUSH { Version = version + ".7" });
        Push(new S_USER_REMIND { MessageCode = -1 });
        Hand.Wait(0.5f);
        Assert.Empty(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Push(new S_SETTING_RESOURCE_VERSION_PUSH { Version = "9" + version });
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the game", static () => GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms.Count == 0);
        Push(new S_USER_REMIND { MessageCode = Refusal.PlaysElsewhere });
        Hand.Wait(1);
        Assert.True(GameEntry.WebSocket.IsConnected);
        // The game stands still, and lies behind the veil all the same.
        Assert.Equal(1, Hand.WaitForNode("DialogForm").GetInChildren<MaskInstance>()!.Alpha);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the end", static () => !GameEntry.WebSocket.IsConnected);
        Hand.Wait(HeartbeatManager.ConnectedInterval + 3);
        Assert.False(GameEntry.WebSocket.IsConnected);
        // Only another start leads on from here.
        Hand.WaitForNode("BtnConfirm");
    }

    private static void Push(IMessage message) =>
        SocketDispatcher.Instance.Dispatch(Vantry.Protocol.MessageTypes.IdOf(message.GetType()), message.ToByteArray());

    [Fact]
    public void The_server_corrects_the_time_but_not_with_an_answer_from_before_the_computer_slept()
    {
        EnterIsland();
        using var proxy = ConnectThroughProxy();
        proxy.KeepsAnswers = true;
        Hand.Wait(HeartbeatManager.HeartbeatInterval + 1);
        WallClock.Skip(TimeSpan.FromHours(8));
        long awake = TimeUtility.GetClientEpochTimestamp();
        proxy.KeepsAnswers = false;
        WaitForAnswers();
        Assert.InRange(TimeUtility.GetClientEpochTimestamp() - awake, 0, 60);
        foreach (int hours in (int[])[1, -1])
        {
            Vantry.Server.World.ClockOffset += hours * Vantry.Server.World.Hour;
            Hand.WaitFor("the server's time", static () => Math.Abs(TimeUtility.GetClientEpochTimestamp() - Vantry.Server.World.Now) < 10);
        }

        // What begins now is asked for at once, so a clock must not be early.
        Vantry.Server.World.ClockOffset -= 6;
        Hand.WaitFor("a clock that isn't early", static () => TimeUtility.GetClientEpochTimestamp() <= Vantry.Server.World.Now);
        // Also while the server has something to say every second.
        Vantry.Server.World.ClockOffset -= Vantry.Server.World.Day;
        for (int second = 0; second < 15; second++)
        {
            Scope.Program.Ask(new GameExpand.C_GET_MAIL_INFO(), static (GameExpand.S_GET_MAIL_INFO _) => { });
            Hand.Wait(1);
        }

        Assert.InRange(TimeUtility.GetClientEpochTimestamp() - Vantry.Server.World.Now, -10, 10);
        Assert.Empty(Errors);
    }

    [Fact]
    public void After_a_login_that_was_interrupted_a_reconnection_reads_everything_once()
    {
        int[] read =
        [
            ProtoDef.GET_MAIL_INFO,
            ProtoDef.DAY_TASK_INFO,
            ProtoDef.PLOT_INFO,
            ProtoDef.GET_SUBSCRIBE_CARD_INFO,
            ProtoDef.PRIZE_POOL_INFO,
        ];
        EnterIslandAfter(static player => player.Data.Level = 30);
        using var proxy = ConnectThroughProxy();
        // The login begins anew, and with it the managers.
        foreach (
            var begin in (Action<Action>[])
                [
                    MailManager.Instance.Initialization,
                    DailyTaskMgr.Instance.Initialization,
                    MainPlotMgr.Instance.Initialization,
                    MonthCardMgr.Instance.Initialization,
                ]
        )
        {
            begin(static () => { });
        }

        DrawCardManager.Instance.Initialization();
        WaitForAnswers();
        List<int> sent = [];
        GameEntry.WebSocket.Sent += sent.Add;
        Reconnect(proxy);
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        WaitForAnswers();
        GameEntry.WebSocket.Sent -= sent.Add;
        Assert.Equal(read, sent.Where(read.Contains).OrderBy(id => Array.IndexOf(read, id)));
    }

    [Fact]
    public void What_nobody_heard_may_be_asked_again_as_soon_as_somebody_listens()
    {
        EnterIsland();
        Game.StopServer();
        Hand.WaitForNode("LoadingForm");
        Game.StartServer();
        var scope = new Scope();
        bool isAnswered = false;
        void Ask() => scope.Ask<S_HOME_BOOK_INFO>(new C_HOME_BOOK_INFO(), _ => isAnswered = true, Ask);
        Ask();
        Hand.WaitFor("the answer", () => isAnswered);
    }

    [Fact]
    public void What_has_to_be_repeated_goes_before_all_that_is_read_anew()
    {
        EnterIsland();
        using var proxy = ConnectThroughProxy();
        var scope = new Scope();
        bool isAnswered = false;
        LoseAnswer(proxy, () => scope.Ask<S_HOME_BOOK_INFO>(new C_HOME_BOOK_INFO(), _ => isAnswered = true, check: ProtoCheckType.Retry));
        List<int> sent = [];
        GameEntry.WebSocket.Sent += sent.Add;
        Hand.WaitFor("the answer", () => isAnswered);
        WaitForAnswers();
        GameEntry.WebSocket.Sent -= sent.Add;
        Assert.Equal(ProtoDef.HOME_BOOK_INFO, sent[0]);
        Assert.Single(sent, ProtoDef.HOME_BOOK_INFO);
    }

    [Fact]
    public void What_has_to_be_repeated_is_though_another_request_like_it_was_answered()
    {
        EnterIsland();
        var scope = new Scope();
        List<string> answered = [];
        void Ask(string name, Action then) =>
            scope.Ask<S_HOME_BOOK_INFO>(
                new C_HOME_BOOK_INFO(),
                _ =>
                {
                    answered.Add(name);
                    then();
                },
                check: ProtoCheckType.Retry
            );
        // The connection breaks between the two answers.
        Ask("first", GameEntry.WebSocket.OnConnected);
        Ask("second", static () => { });
        Hand.WaitFor("both answers", () => answered.Count == 2);
        Assert.Equal(["first", "second"], answered);
    }

    [Fact]
    public void What_has_to_be_repeated_is_though_another_request_like_it_was_refused()
    {
        EnterIsland();
        using var proxy = ConnectThroughProxy();
        var scope = new Scope();
        List<string> ended = [];
        proxy.GarblesNextRequest = true;
        scope.Ask<S_HOME_BOOK_INFO>(
            new C_HOME_BOOK_INFO(),
            _ => ended.Add("first"),
            () =>
            {
                // The connection breaks before the next answer.
                ended.Add("refused");
                GameEntry.WebSocket.ChangeConnected(false);
            },
            ProtoCheckType.Retry
        );
        scope.Ask<S_HOME_BOOK_INFO>(new C_HOME_BOOK_INFO(), _ => ended.Add("second"), check: ProtoCheckType.Retry);
        Hand.WaitFor("the refusal", () => ended.Count > 0);
        GameEntry.WebSocket.OnConnected();
        Hand.WaitFor("the second answer", () => ended.Count == 2);
        Assert.Equal(["refused", "second"], ended);
    }

    [Fact]
    public void Item_operations_leave_one_at_a_time()
    {
        EnterIsland();
        string order = "";
        void Listen(LogLevel level, string message) => order += message.Contains("protoid = ") ? message[0] : "";
        Log.Written += Listen;
        for (int i = 0; i < 3; i++)
        {
            GameEntry.WebSocket.SendAsync(new MergeItem.C_ITEM_DIE_TIME());
        }

        WaitForAnswers();
        Log.Written -= Listen;
        Assert.Equal("aSaaRSRSR", order);

        // What never left is taken back when the connection ends.
        List<int> undone = [];
        for (int i = 0; i < 3; i++)
        {
            int number = i;
            GameEntry.WebSocket.SendAsync(new MergeItem.C_ITEM_DIE_TIME(), ProtoCheckType.CallBackType, () => undone.Add(number));
        }

        ProtocolQueueManager.Instance.ClearQueue();
        Assert.Equal([1, 2], undone);
    }
}
