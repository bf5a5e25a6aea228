/*
 * Checks what comes up over the game: reward windows and flying gains, toasts and task tips,
 * notices, dialogs, the maintenance messages and the level-up form. The tests enter the island,
 * trigger a pop-up through its manager or the UI, and let time pass through Hand. Then they look
 * at the nodes, the open forms or the answers collected by callbacks. Many of them ask for several
 * things in the same moment, because order, queueing and double clicks are what they are about.
 * Timing therefore matters: a longer or shorter wait can move a check past the state it is meant
 * to catch.
 */
using System.Net;
using System.Net.Sockets;
using System.Numerics;
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class PopUpsTest : PlayTest
{
    protected override bool HasSamples => true;

    [Fact]
    public void Gains_that_come_together_are_shown_one_after_the_other()
    {
        EnterIsland();
        Hand.Wait(2);
        List<int> seen = [];
        // Both are asked for before either is closed. Closing the first has to run its callback
        // and bring up the second, which gives 1, 2.
        RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(1, 50)], () => seen.Add(1));
        RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(2, 50)], () => seen.Add(2));
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Assert.Equal([1, 2], seen);
    }

    [Fact]
    public void Gains_fly_from_where_each_was_seen()
    {
        EnterIsland();
        Hand.Wait(2);
        RewardInfoManager.OpenRewardInfo([
            new CommonRewardInfo(1, 1),
            new CommonRewardInfo(2, 1),
            new CommonRewardInfo(3, 1),
            new CommonRewardInfo(200101, 1),
        ]);
        Hand.WaitForNode("RewardInfoForm");
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // A single frame, so that the gains have been created but have hardly left their starting
        // places.
        Hand.RunFrame();
        List<CommonEntityUIItem> flying = [];
        CurrencyOrPropAcquisitionEffectForm.Instance!.GetAllInChildren(flying);
        float[] places = [.. flying.Select(static gain => gain.AnchoredPosition.X).Order()];
        // Four gains were shown, but three items are expected in flight.
        Assert.Equal(3, places.Length);
        // Pairs each sorted place with its right neighbour, which makes two gaps out of three
        // places. Gains starting from one common spot would give gaps near 0 instead of more than
        // 100.
        Assert.All(places.Zip(places.Skip(1)), static pair => Assert.True(pair.Second - pair.First > 100));
    }

    [Fact]
    public void Gains_fly_on_to_the_next_purse_if_theirs_is_closed()
    {
        EnterIslandAfter(static player => player.Data.Level = 5);
        Hand.Open(UIFormId.StoreForm);
        Hand.Wait(1);
        CurrencyOrPropAcquisitionEffectForm.Instance!.PlayIncomeAnim(default(Vector2), new CommonRewardInfo((int)CurrencyType.Gold, 1));
        // Long enough for the coin to be under way, and short enough that it hasn't arrived when
        // its purse closes with the store.
        Hand.Wait(0.1f);
        GameEntry.UI.CloseUIForm(UIFormId.StoreForm);
        // The condition below runs again and again while the coin flies, so it also records the
        // highest point reached. It ends when nothing is flying.
        float highest = 0;
        Hand.WaitFor(
            "its arrival",
            () =>
            {
                List<CommonEntityUIItem> flying = [];
                CurrencyOrPropAcquisitionEffectForm.Instance!.GetAllInChildren(flying);
                flying.ForEach(coin => highest = MathF.Max(highest, coin.AnchoredPosition.Y));
                return flying.Count == 0;
            }
        );
        // The coin started at height 0. It must have climbed beyond 35 percent of the design
        // height, which would be 350 of 1000, rather than vanish where the closed purse was.
        Assert.True(highest > Screen.DesignSize.Y * 0.35f);
    }

    [Fact]
    public void What_the_server_says_is_read_one_after_the_other()
    {
        EnterIsland();
        Hand.Wait(3);
        // Both prompts are given in the same moment. After 0.7 seconds one toast may be visible,
        // and after 1.4 seconds the second has joined it.
        GameEntry.SystemPrompt.ShowSystemPrompt(Refusal.Place, true);
        GameEntry.SystemPrompt.ShowSystemPrompt(Refusal.Mismatch, true);
        Hand.Wait(0.7f);
        Assert.Equal(1, Told());
        Hand.Wait(0.7f);
        Assert.Equal(2, Told());

        // Counts active toasts, so that one present but switched off doesn't count as told.
        static int Told() =>
            GameEntry.UI.GetUIGroup(UIGroupId.Tips).Node.Children.Count(static each => each is { Name: "Toast", ActiveSelf: true });
    }

    [Fact]
    public void Good_news_comes_without_the_sound_of_a_refusal()
    {
        EnterIsland();
        Hand.Wait(2);
        // Read from the sound table, so the test keeps working when the table names another file.
        string refusal = GameEntry.ConfigTable.Tables.DTSound[SoundId.Refuse].AssetName;
        GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoAdverts);
        GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.AllTasksDone);
        Hand.Wait(1);
        // The folder is cut off and the beginning compared, so whatever follows the asset name in
        // the file name makes no difference.
        Assert.DoesNotContain(GameEntry.Sound.PlayedSounds, file => Path.GetFileName(file).StartsWith(refusal, StringComparison.Ordinal));
        // The counterpart: this prompt must play the sound, which shows that the name looked for
        // above is the right one.
        GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.Full);
        WaitForSound(SoundId.Refuse);
    }

    [Fact]
    public void More_power_is_told_at_once_and_a_finished_task_when_no_form_is_open()
    {
        const string task = "TaskTipForm/Tip/Banner";
        const string power = "PowerRiseForm/PowerRise/Rise";
        EnterIsland();
        Hand.Wait(2);
        // An open form holds back task tips but not the news of more power. It stays open until
        // both have been checked.
        Hand.Open(UIFormId.SettingForm);
        // Two have nothing more to give, because a new day has begun, or because their reward was taken.
        DailyTaskMgr.Instance.DayTaskDicts[250201] = new DAY_TASK { TaskId = 250201, Status = TaskState.Open };
        GameEntry.UI.OpenTaskTipForm(new TaskTipParams(250201, TaskTipEnum.DailyTask));
        // The reward of 250301 is listed as taken, so the tip asked for next has nothing to
        // announce.
        AchievementMgr.Instance.AchievementDataDicts[101] = new ACHIEVEMENT_TASK { TaskId = 250303, GetRewardTaskId = { 250301 } };
        GameEntry.UI.OpenTaskTipForm(new TaskTipParams(250301, TaskTipEnum.Achieve));
        MainTaskMgr.Instance.JumpTask((int)MapType.Merge, 250001, 3, taskCompleteCheck: true);
        GameEntry.UI.OpenTaskTipForm(new TaskTipParams(250001, TaskTipEnum.MainTask));
        // The same deed has finished another.
        GameEntry.UI.OpenTaskTipForm(new TaskTipParams(250302, TaskTipEnum.Achieve));
        UserDataManager.Instance.AddElfPower(10);
        Hand.Wait(2);
        // Power shows over the open form while the tasks still wait.
        Assert.Equal((true, false), (IsTold(power), IsTold(task)));
        Hand.WaitFor("its end", static () => !IsTold(power));
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        Hand.WaitFor("the task", static () => IsTold(task));
        // The main task comes first and the achievement 250302 after it, in the order they were
        // asked for. The two outdated tips before them are passed over.
        Assert.Contains(Texts.Get("UI/TaskForm/MainTask"), Hand.Find(task)!.GetInChildren<Text>()!.Value);
        Hand.WaitFor(
            "the other",
            static () => Hand.Find(task)?.GetInChildren<Text>()?.Value.Contains(Texts.Get("UI/TaskForm/Achievement")) == true
        );

        // A tip may exist and be fully transparent, so being found isn't enough.
        static bool IsTold(string what) => Hand.Find(what) is { Alpha: > 0 };
    }

    [Fact]
    public void A_notice_shows_its_own_picture_and_never_that_of_another()
    {
        using var files = new HttpListener();
        // Port 0 lets the system pick a free port. The block ends before the HTTP listener starts,
        // because the port has to be released before it can be taken again.
        using (var free = new TcpListener(IPAddress.Loopback, 0))
        {
            free.Start();
            files.Prefixes.Add($"http://127.0.0.1:{((IPEndPoint)free.LocalEndpoint).Port}/");
        }

        files.Start();
        string address = files.Prefixes.First() + "picture.png";
        EnterIsland();
        var infos = AnnouncementMgr.Instance.AnnouncementInfos;
        infos.Clear();
        infos.Add(
            new AnnouncementInfo
            {
                title = "One",
                content = "With a picture",
                url = address,
            }
        );
        infos.Add(new AnnouncementInfo { title = "Two", content = "Without" });
        Hand.Open(UIFormId.AnnouncementForm);
        Hand.Wait(1);
        // The picture is sent only now, when the notice is already open, so it arrives late as it
        // would from a slow server.
        Answer(files);
        // 40 is the width of the picture that Answer draws.
        Assert.Equal(40, ((Image)Hand.WaitForNode("m_Image")).Picture!.Width);

        Hand.Tap("Two");
        Assert.Null(Hand.Find("m_Image"));
        // Going back to the first notice asks for its picture once more, and the second is chosen
        // before the answer comes. The late picture must not appear under the wrong notice.
        Hand.Tap("One");
        Hand.Tap("Two");
        Answer(files);
        Hand.Wait(1);
        Assert.Null(Hand.Find("m_Image"));
    }

    [Fact]
    public void Someone_in_a_hurry_sees_all_rewards_before_they_go()
    {
        EnterIsland();
        RewardInfoManager.OpenRewardInfo([new(1, 120), new(2, 30), new(3, 5), new(7, 9), new(210101, 1)]);
        var form = Hand.WaitForNode(nameof(UIFormId.RewardInfoForm));
        // Early enough that the rewards are still appearing.
        Hand.Wait(0.3f);
        // The first tap hurries the rewards along and leaves the form open. Another tap is needed
        // to close it.
        Hand.Tap("0.5,0.5");
        Assert.True(form.Active);
        var last = Hand.WaitForNode("Diamonds").GetInParent<CommonEntityUIItem>()!;
        // Full size means that this reward has finished appearing.
        Assert.Equal(1, ((UINode)last.Parent!).LocalScale.X);
        Hand.Tap("0.5,0.9");
        Hand.WaitFor("the end", () => !GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
    }

    [Fact]
    public void A_dialog_that_stops_the_game_can_be_answered_and_starts_it_again()
    {
        EnterIsland();
        var answers = new List<object?>();
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Message = "First",
                PauseGame = true,
                OnClickConfirm = answers.Add,
                UserData = "yes",
            }
        );
        Hand.Wait(1);
        Assert.Equal(0, Clock.TimeScale);
        // With two fingers; one answer is enough.
        var button = Hand.ScreenPointOf("BtnConfirm");
        Input.Press(0, button);
        Input.Press(1, button);
        Hand.RunFrame();
        Input.Release(0, button);
        Hand.RunFrame();
        Input.Release(1, button);
        Hand.WaitFor("its end", () => !GameEntry.UI.HasUIForm(UIFormId.DialogForm));
        Assert.Equal(["yes"], answers);
        Assert.Equal(1, Clock.TimeScale);

        GameEntry.UI.OpenDialog(new DialogParams { Message = "Second", PauseGame = true });
        Hand.Wait(1);
        // Fetched before the third dialog opens, since both share one form id and could not be
        // told apart by it afterwards.
        var second = GameEntry.UI.GetUIForm(UIFormId.DialogForm)!;
        GameEntry.UI.OpenDialog(new DialogParams { Message = "Third", PauseGame = true });
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(second);
        // The third dialog still stops the game. If each closing dialog simply set the clock
        // going, it would run here with a question still open.
        Assert.Equal(0, Clock.TimeScale);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("its end", () => !GameEntry.UI.HasUIForm(UIFormId.DialogForm));
        Assert.Equal(1, Clock.TimeScale);
    }

    [Fact]
    public void A_second_click_doesnt_answer_what_the_first_has_asked()
    {
        EnterIsland();
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(1);
        // Measured once, before the first click, so the second lands on the same spot even if a
        // dialog has come up there.
        var button = Hand.ScreenPointOf("BtnClearStoage");
        for (int click = 0; click < 2; click++)
        {
            Input.Press(0, button);
            Hand.RunFrame();
            Input.Release(0, button);
            Hand.RunFrame();
        }

        Hand.Wait(0.4f);
        // The second click must neither close the question nor open another.
        Assert.Single(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
    }

    [Fact]
    public void Every_answer_to_a_question_is_its_own_and_time_runs_out_once()
    {
        EnterIsland();
        List<string> answers = [];
        // Three ways to leave the dialog without confirming. Closing it by the mask counts as a
        // no, hence the two at the end of the expected list.
        foreach (
            var answer in (Action[])
                [
                    () => Hand.Tap("BtnOther"),
                    () => Hand.Tap("BtnCancel"),
                    static () => GameEntry.UI.GetUIForm(UIFormId.DialogForm)!.UIMaskClose(),
                ]
        )
        {
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    Mode = DialogButtons.CancelOtherConfirm,
                    Message = "Well?",
                    OnClickConfirm = _ => answers.Add("yes"),
                    OnClickCancel = _ => answers.Add("no"),
                    OnClickOther = _ => answers.Add("maybe"),
                    OnClickToggle = isOn => answers.Add($"{isOn}"),
                }
            );
            Hand.Wait(1);
            // True in the first round alone, since every round leaves an answer behind. The toggle
            // therefore adds a single "True" at the front.
            if (answers.Count == 0)
            {
                Hand.Tap("m_TodayNonTipToggle");
            }

            answer();
            Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.DialogForm));
        }

        Assert.Equal(["True", "maybe", "no", "no"], answers);

        // Counts across both rounds. In the second it must still be 1 after half a second and 2
        // after the end, so a view opened again counts down anew and reports once.
        int ends = 0;
        for (int time = 0; time < 2; time++)
        {
            int countdown = GameEntry.UISubView.OpenUISubView(
                UISubViewId.CommonTimeView,
                new CommonTimeViewParam(
                    (int)TimeUtility.GetClientEpochTimestamp() + 2,
                    view => GameEntry.UI.GetUIGroup(UIGroupId.Tips).Node.Add(view),
                    OnCountDownEndFunc: () => ends++
                )
            );
            Hand.Wait(0.5f);
            Assert.Equal(time, ends);
            Hand.Wait(4);
            Assert.Equal(time + 1, ends);
            GameEntry.UISubView.TryCloseUISubView(countdown);
            Hand.Wait(0.1f);
        }
    }

    [Fact]
    public void Whoever_comes_while_the_game_is_closed_reads_why_and_starts_anew()
    {
        EnterIsland();
        Hand.Wait(2);
        AccountCtrl.ShowMaintenance();
        Hand.WaitForNode("DialogForm");
        Hand.Wait(0.7f);
        Hand.Tap("BtnConfirm");
        var board = (UIForm)Hand.WaitForNode("AnnouncementForm");
        Assert.Equal("Loading", board.UIGroup.Name);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(board);
        Hand.RunFrame();
        // The old main form has to go first, or waiting for the island could be satisfied by the
        // one that was there before.
        Hand.WaitFor("another login", static () => !GameEntry.UI.HasUIForm(UIFormId.MergeMainForm));
        Hand.WaitForIsland();
    }

    /// <summary>
    /// Runs once with the connection intact and once with it already lost, so that the closing has
    /// to be noticed in both cases.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Whoever_plays_when_it_closes_reads_the_operators_words(bool hasLostConnection)
    {
        EnterIsland();
        Hand.Wait(2);
        if (hasLostConnection)
        {
            GameEntry.WebSocket.OnClose();
            // Makes sure that the server closes while this client really has no connection.
            Hand.WaitFor("the connection's end", static () => !GameEntry.WebSocket.IsConnected);
        }

        await Server.RunCommand("close Back at noon.");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(0.7f);
        // The player was away, and comes back when it is open again.
        await Server.RunCommand("open");
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode("AnnouncementForm");
        // The words after "close" in the command. They must be shown although the server has
        // opened again meanwhile.
        Hand.WaitForNode("Back at noon.");
        Hand.Wait(1);
        Hand.Tap("BtnClose");
        Hand.WaitForIsland();
    }

    [Fact]
    public void Several_levels_at_once_are_celebrated_one_after_the_other()
    {
        EnterIsland();
        Hand.Wait(2);
        // Two levels are queued but one pop-up is requested, so the form has to work through the
        // list by itself.
        UserDataManager.Instance.PlayerLevelUpInfos.AddRange(
            new[] { 3, 4 }.Select(static level => new User.USER_LEVEL_UP_ONE
            {
                Level = level,
                Resource = new CommonMap.RESOURCE { ChangeCurrency = new CommonMap.CURRENCY { Gold = 70 + level } },
            })
        );
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
        // The form names the level reached, one above the stored one: entry 3 carries 70 + 3 gold
        // and is shown as level 4 with 73.
        foreach (
            var (level, gold, opened) in ((int, string, GameFunctionType)[])
                [(4, "73", GameFunctionType.Backpack), (5, "74", GameFunctionType.ElfList)]
        )
        {
            Hand.WaitForNode($"You are level {level} now");
            Hand.WaitForNode(gold);
            Hand.WaitForNode(Texts.Get("Common/Unlock1", GameEntry.ConfigTable.Tables.DTFunctionUnlock[opened].Name));
            Hand.Wait(1);
            Hand.Tap("BtnConfirm");
            Hand.Wait(0.3f);
        }

        // Time for a surplus third celebration to appear, which the next two checks would notice.
        Hand.Wait(2);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.PlayerLevelUpForm));
        Assert.Empty(UserDataManager.Instance.PlayerLevelUpInfos);
    }

    [Fact]
    public void What_was_meant_for_the_map_doesnt_close_what_comes_up()
    {
        EnterIsland();
        Hand.Wait(2);
        UserDataManager.Instance.PlayerLevelUpInfos.Add(new User.USER_LEVEL_UP_ONE { Level = 4 });
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
        Hand.WaitForNode("PlayerLevelUpForm");
        // Tapped as soon as the form exists, as by a player still busy with the map. Neither this
        // nor the drag may close it, while the later deliberate tap does.
        Hand.TapImmediately(s_Beside);
        Hand.Wait(3);
        Hand.Drag(s_Beside, s_Beside + new Vector2(90, 60));
        Hand.Wait(1);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.PlayerLevelUpForm));
        Hand.TapAt(s_Beside);
        Hand.WaitFor("the map", static () => !GameEntry.UI.HasUIForm(UIFormId.PlayerLevelUpForm));
    }

    /// <summary>
    /// Tap, drag and closing tap start from this same point, so they differ in time and gesture and
    /// not in place.
    /// </summary>
    private static readonly Vector2 s_Beside = new(375, 1100);

    /// <summary>
    /// Serves the next request with a fresh picture of 40 by 30. It waits through Hand, because the
    /// game has to go on running to send the request at all. If none comes, the wait is what fails.
    /// The blocking close returns once the answer is written.
    /// </summary>
    private void Answer(HttpListener files)
    {
        var request = files.GetContextAsync();
        Hand.WaitFor("the request", () => request.IsCompleted);
        using var picture = SKImage.Create(new SKImageInfo(40, 30));
        using var file = picture.Encode(SKEncodedImageFormat.Png, 100);
        request.Result.Response.Close(file.ToArray(), willBlock: true);
    }
}
