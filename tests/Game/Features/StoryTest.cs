/*
 * Tells stories through the plot form, the bubbles on the map and the timelines, and checks when
 * each one moves on, ends and reports its end. Most tests enter the island, open a story with a
 * callback and tap onwards, so both the form's disappearance and the callback can be checked. Tell
 * opens a story and waits until it can be skipped, and TapUntil brings it to a wanted text. The
 * opening is tested over several starts of the game instead, with the playback count showing how
 * far it got.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class StoryTest : PlayTest
{
    /// <summary>
    /// This story holds three questions. It is used on its own, as a part of the main plot and in a
    /// bubble on the map.
    /// </summary>
    private const int c_AskingAround = 270103;

    private static bool IsTelling => GameEntry.UI.HasUIForm(UIFormId.PlotStoryForm);

    /// <summary>
    /// The game is started three times and broken off twice. The count goes to 1 and 2 as the
    /// movements pass and stands at 3 once the story is over; entering after that must show no
    /// story.
    /// </summary>
    [Fact]
    public void The_opening_goes_on_where_the_player_left_it_and_plays_once()
    {
        // Set before the first start, because the opening is wanted from the very beginning of
        // that run.
        Game.IsGuided = true;
        StartGame();
        Hand.WaitForNode("PlotStoryForm");
        Hand.WaitFor("the parcel opens", static () => UserDataManager.Instance.GetVideoPlayback() == 1);
        StartGame();
        // The second movement follows at once; the third ends the figure.
        Hand.WaitForNode("PlotStoryForm");
        Hand.WaitFor("the island rises", static () => UserDataManager.Instance.GetVideoPlayback() == 2);
        // Nor are the words behind it lost.
        TapUntil(Texts.Get("Plot/2"));
        // Lets the outstanding answers arrive before the game is started anew, so the place
        // reached isn't lost with the old run.
        WaitForAnswers();
        StartGame();
        Hand.WaitForNode("PlotStoryForm");
        // Taps through whatever remains and ends only when the form has closed itself.
        while (IsTelling)
        {
            Hand.Tap("m_BtnContinue");
        }

        Hand.WaitForIsland();
        Assert.Equal(3, UserDataManager.Instance.GetVideoPlayback());
        EnterIsland();
        Assert.False(IsTelling);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Every_question_is_asked_before_the_story_goes_on()
    {
        EnterIsland();
        bool isOver = false;
        Tell(c_AskingAround, () => isOver = true);
        // The texts come from the keys Plot/270103/1 to Plot/270103/3, in the order in which they
        // are asked below.
        string[] questions = [.. Enumerable.Range(1, 3).Select(static i => Texts.Get($"Plot/{c_AskingAround}/{i}"))];
        for (int i = 0; i < questions.Length; i++)
        {
            TapUntil(questions[i]);
            if (i > 0)
            {
                // What was asked already stands there, and does nothing.
                Hand.Tap(questions[i - 1]);
            }

            Hand.Tap(questions[i]);
        }

        // After the third question the list must be gone, or the story would still be waiting for
        // a choice.
        Assert.Null(Hand.Find(questions[0]));
        Screen.Resize(1920, 1080);
        // Each poll taps once more, so the remaining lines pass one by one until the form is
        // closed.
        Hand.WaitFor(
            "the end",
            () =>
            {
                // Far beside the words, in a wide window.
                Hand.TapAt(new System.Numerics.Vector2(1860, 500));
                return !IsTelling;
            }
        );
        Assert.True(isOver);
    }

    /// <summary>Whatever a line is shown on, its words can be read, and what is meant to be seen through can't be skipped.</summary>
    [Fact]
    public void Every_kind_of_line_shows_its_words()
    {
        EnterIsland();
        HashSet<SceneType> seen = [];
        // Together these five stories must cover seven kinds of scene, which the count at the end
        // checks. Exchanging one of them can break that count even if each line is shown rightly.
        foreach (int story in (int[])[270504, 270302, 270303, 270304, 271202])
        {
            bool isOver = false;
            GameEntry.UI.OpenUIForm(
                UIFormId.PlotStoryForm,
                new PlotStoryParams(PlotStoryMode.OnItsOwn, story) { OnCloseComplete = () => isOver = true }
            );
            var lines = PlotStoryManager.GetPlotStoryDic(story);
            foreach (var line in lines)
            {
                // A GraphicTxt line is shown in pieces parted by '_', and each piece is looked for
                // by itself. Other lines are split at '\0', which leaves their text whole.
                string[] words = Texts.Get(line.Dialogue).Split(line.SceneType == SceneType.GraphicTxt ? '_' : '\0');
                Hand.WaitForNode("m_BtnContinue");
                string onwards = Texts.Get(line == lines[^1] ? "Common/TapToFinish" : "Common/TapToGoOn");
                Hand.WaitFor($"{line.ID}", () => Array.TrueForAll(words, static text => Hand.Find(text) != null));
                // A tap that was meant for the rest of the line doesn't take it away unread. As soon as the hint is there, one does.
                Hand.Tap("m_BtnContinue");
                Hand.WaitForNode(onwards);
                Assert.NotNull(Hand.Find(words[0]));
                // The type test binds before the &&, so a line can be skipped only if it is one of
                // these three kinds and also not the last of its story.
                bool canSkip = line.SceneType is SceneType.UIDialog or SceneType.GuideDialog or SceneType.Monologue && line != lines[^1];
                // The id stands on both sides so that a failure names the line.
                Assert.Equal((line.ID, canSkip), (line.ID, Hand.Find("m_ObjSkipBtn") != null));
                AssertWhole(Hand.WaitForNode("PlotStoryForm"));
                seen.Add(line.SceneType);
                Hand.Tap("m_BtnContinue");
            }

            Hand.WaitFor("the end", () => isOver && !IsTelling);
        }

        Assert.Equal(7, seen.Count);
    }

    /// <summary>
    /// Looks through the figures in the form and wants a part in slot 0 of the torso bone.
    /// FindIndex gives -1 for a figure without such a bone, and that figure passes.
    /// </summary>
    private static void AssertWhole(UINode form)
    {
        List<FigureView> figures = [];
        form.GetAllInChildren(figures);
        foreach (var figure in figures.Select(static view => view.Figure))
        {
            int torso = Array.FindIndex(figure.Data.Bones, static bone => bone.Name == "torso");
            Assert.True(torso < 0 || figure.Skin.PartOf(torso, 0) != null, "A speaker has no body.");
        }
    }

    /// <summary>
    /// The exact counts 1 and 2 catch a callback that is missing as well as one that comes twice.
    /// The second story has no lines, so it must close without a tap.
    /// </summary>
    [Fact]
    public void Skipping_ends_a_story_and_one_without_lines_ends_by_itself()
    {
        EnterIsland();
        int ends = 0;
        Tell(c_AskingAround, () => ends++);
        Hand.Tap("m_ObjSkipBtn");
        Hand.WaitFor("the end", () => ends == 1 && !IsTelling);
        GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(PlotStoryMode.OverMap, 1) { OnCloseComplete = () => ends++ });
        Hand.WaitFor("the end", () => ends == 2 && !IsTelling);
    }

    [Fact]
    public void The_main_plot_is_bought_part_by_part_and_can_be_told_again()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.MainPlot);
            // Exactly the price of the first four parts, so the purse must stand at 0 after the
            // loop and the fifth part can't be bought.
            player[CurrencyType.MainPlotCoin] = World.Tables.DTMainPlot.DataList.Take(4).Sum(static part => part.Cost);
        });
        var plot = MainPlotMgr.Instance;
        Hand.WaitFor("the plot", () => plot.CurPlotID == 101);
        Hand.Open(UIFormId.MainPlotForm);
        for (int i = 0; i < 4; i++)
        {
            // Kept before the purchase, because the current part changes and the loop has to
            // notice that.
            int next = plot.CurPlotID;
            Hand.Wait(0.5f);
            // Taken before the story covers the button, so the same spot can be tapped later
            // through the questions.
            var button = Hand.ScreenPointOf("BtnUnlock");
            Hand.Tap("BtnUnlock");
            Hand.WaitForNode("PlotStoryForm");
            if (World.Tables.DTMainPlot[next].Plot == c_AskingAround)
            {
                // Beside the questions, a tap buys nothing behind them.
                TapUntil(Texts.Get($"Plot/{c_AskingAround}/1"));
                int coins = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.MainPlotCoin);
                Hand.TapAt(button);
                Hand.Wait(1);
                Assert.Equal(coins, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.MainPlotCoin));
            }

            // Closing the story early is enough for the plot to move on; its lines needn't be read
            // to the end.
            GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
            Hand.WaitFor("the next part", () => plot.CurPlotID != next && !IsTelling);
        }

        // The four purchases lead from part 101 in the first chapter to 201, the start of the
        // second.
        Assert.Equal(
            (201, 2, 0),
            (plot.CurPlotID, plot.CurChapterId, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.MainPlotCoin))
        );
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // Nothing is left for another.
        Hand.Tap("BtnUnlock");
        Hand.Wait(1);
        Assert.False(IsTelling);
        // Without coins the button opened the access form instead of a story, and it has to go
        // before the review can be tapped.
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.Wait(0.5f);
        Hand.Tap("BtnReview");
        Hand.Wait(0.5f);
        Hand.Tap(Texts.Get("UI/Story/Chapter", 1, Texts.Get("MainPlot/Chapter1")));
        Hand.Wait(0.5f);
        Hand.Tap(Texts.Get("UI/Story/Play"));
        Hand.WaitForNode("PlotStoryForm");
    }

    /// <summary>
    /// While the bubble talks, the camera must be locked and zooming forbidden, and both must be
    /// released at the end. Each line takes exactly one click, so a bubble that closes early fails
    /// the Available check before the next click.
    /// </summary>
    [Fact]
    public void A_talk_on_the_map_holds_the_map_until_its_last_line()
    {
        EnterIsland();
        Hand.Wait(1);
        var camera = GameEntry.CameraManager;
        // Needs an item that already has an entity, since the bubble is hung on its node.
        var speaker = ItemMgr.Instance.ItemDic.Values.First(static item => item.Entity != null).Entity!.Node;
        int bubble = DialogBubbleEntityManager.Instance.OpenDialogBubbleEntity(speaker, speaker.LocalPosition, c_AskingAround);
        Hand.WaitFor("the words", () => GameEntry.Entity.GetEntity(bubble) is UIDialogueBubbletEntity);
        Assert.True(camera is { IsLocked: true, ProhibitZooming: true });
        var talk = (UIDialogueBubbletEntity)GameEntry.Entity.GetEntity(bubble)!;
        int lines = PlotStoryManager.GetPlotStoryDic(c_AskingAround).Count;
        for (int i = 0; i < lines; i++)
        {
            Assert.True(talk.Available);
            talk.OnClick();
            Hand.RunFrame();
        }

        Hand.WaitFor("the end", () => !talk.Available);
        Assert.False(camera.IsLocked || camera.ProhibitZooming);
    }

    /// <summary>
    /// Follows one cutscene from loading over pausing to its end. An unknown name must be refused
    /// with false, and a finished timeline must not start again without being loaded.
    /// </summary>
    [Fact]
    public void A_cutscene_moves_its_things_to_its_end_and_is_told_of_once()
    {
        EnterIsland();
        List<string> told = [];
        // Starts hidden, so its being visible at 1.3 seconds shows that the timeline itself
        // switched it on.
        var parcel = new Image().Named("Parcel").AtAnchor(0.5f, 0.5f).Hidden();
        var director = Roots.UI.Add(new PlayableDirector().Stretched().With(parcel));
        var timelines = TimelineMgr.Instance;
        timelines.OnTimelineFinish += told.Add;
        Assert.False(timelines.LoadTimelineByFileName("Nothing", director));
        Assert.True(timelines.LoadTimelineByFileName("Opening", director));
        timelines.Play("Opening");
        Hand.WaitFor("the parcel", () => director.Time > 1.3f);
        Assert.True(parcel is { ActiveSelf: true, Sprite: not null, AnchoredPosition.Y: -60 });
        timelines.Pause("Opening");
        float paused = director.Time;
        Hand.Wait(0.5f);
        // Half a second passes while paused, and the time must not have moved at all.
        Assert.Equal(paused, director.Time);
        timelines.Resume("Opening");
        Hand.WaitFor("the end", () => told.Count > 0);
        // Waits on after the first report, so that a second one would be caught by Assert.Single.
        Hand.Wait(1);
        // Back where it began, for the next time.
        Assert.Equal("Opening", Assert.Single(told));
        Assert.Equal((false, 760), (parcel.ActiveSelf, parcel.AnchoredPosition.Y));
        // It has to be loaded again.
        timelines.Play("Opening");
        Assert.False(director.IsPlaying);
    }

    /// <summary>
    /// Opens the story on its own and returns only when the skip button is there, so callers can
    /// tap at once. The story must therefore begin with a line that can be skipped.
    /// </summary>
    private void Tell(int story, Action onClose)
    {
        GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(PlotStoryMode.OnItsOwn, story) { OnCloseComplete = onClose });
        Hand.WaitForNode("m_ObjSkipBtn");
    }

    /// <summary>
    /// Looks before it taps, so it stops with the text still on show and doesn't tap at all if it
    /// is there already. The text has to lie ahead in the story.
    /// </summary>
    private void TapUntil(string text)
    {
        while (Hand.Find(text) == null)
        {
            Hand.Tap("m_BtnContinue");
        }
    }
}
