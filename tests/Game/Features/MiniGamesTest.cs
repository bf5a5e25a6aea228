/*
 * Plays the small games through their forms and checks the clock, the rating, the daily reward and
 * what happens on a break or a lost connection. Most tests call EnterHouse and then Launch, whose
 * callback stores the final rating in m_Rating; waiting for that field to be set is how a test
 * knows a game has reported its end. MiniGamePlayer plays whole games and finds nodes, while
 * NextWrong picks a target that must count as a mistake. Card and bush positions are looked up at
 * run time, so no test relies on a fixed layout.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Small games, played as a player would.</summary>
public sealed class MiniGamesTest : PlayTest
{
    /// <summary>
    /// The game that the tests on rewards, breaks and the connection play, as it can be checked by
    /// counting cards that lie face up.
    /// </summary>
    private const int c_Pairs = 101;
    private const int c_Case = 590001;
    /// <summary>
    /// Upper bound for the losing loop. With half a second after each turn it gives a game 40
    /// seconds to end, after which the test fails instead of running on.
    /// </summary>
    private const int c_MaxWrongTaps = 80;

    /// <summary>
    /// Null until a launched game reports its end. xUnit creates a new instance for each test case,
    /// so no rating carries over, but a second Launch within one test does not clear it.
    /// </summary>
    private MiniGameRating? m_Rating;

    /// <summary>
    /// Makes a new player at each use, so nothing it might remember passes from one call to the
    /// next.
    /// </summary>
    private MiniGamePlayer Player => new(Hand);

    [Fact]
    public void Three_games_a_day_are_rewarded_once()
    {
        EnterHouse();
        var house = MiniGameMgr.Instance;
        // Noted before any game, so that the last check sees what the day's chest added.
        int diamonds = UserDataManager.Instance.GetDiamond();
        // Nothing is new about a game that is closed today.
        Assert.All(
            house.UnlockMiniGames,
            static game =>
                Assert.Equal(
                    GameEntry.ConfigTable.Tables.DTMiniGameHouse[game].IsOpenOn(TimeUtility.GetClientCurrentDate()) ? 1 : 0,
                    GameEntry.RedDot.GetValue($"MiniGameHouse.NewMiniGame.{game}")
                )
        );
        Hand.Tap("BtnSidebar");
        Hand.Wait(0.7f);
        Hand.Tap("Game House");
        Hand.WaitForNode(nameof(MiniGameCollectionForm));
        Hand.Tap(Texts.Get("UI/MiniGameHouse/Flop"));
        Hand.Wait(3);
        Player.FindPairs();
        Hand.WaitForNode(nameof(MiniGameSettlementForm));
        // It counts even if the player leaves now.
        Hand.WaitFor("the first game", () => house.TodayCompletedMinigameNum == 1);
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the game house", static () => Hand.Find(nameof(FlopMiniGameForm)) == null);
        WaitForSound(SoundId.CardsPair);
        Assert.Equal(("1/3", 0), Goal());
        // Until it is reached, the chest shows what is in it.
        Hand.Tap("BtnDailyTask");
        Hand.Tap("m_DailyTaskReward");
        Hand.WaitFor("the shelves", static () => Hand.Find("m_DailyTaskReward") == null);

        // Reports a result directly, right after the first game and without the least time between
        // two. It must not count: after the next report the total has to be 2, where counting both
        // would give 3 and open the chest.
        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.D);
        // Nobody plays two at once.
        Hand.Wait(MiniGameRules.MinSecondsPerGame + 1);
        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.C);
        Hand.WaitFor("the second game", () => house.TodayCompletedMinigameNum == 2);
        Assert.False(house.CanReceiveDailyReward);
        Hand.Wait(MiniGameRules.MinSecondsPerGame + 1);
        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.B);
        Hand.WaitFor("the third game", () => house.CanReceiveDailyReward);
        Assert.Equal(("3/3", 1), Goal());
        Hand.Tap("BtnDailyTask");
        Hand.WaitFor("the reward", () => house.IsReceiveDailyReward);
        Assert.Equal(("3/3", 0), Goal());
        Assert.True(UserDataManager.Instance.GetDiamond() > diamonds);

        // A restart drops what the client holds, so the reward and the count of 3 must come back
        // from what the server kept.
        StopGame();
        EnterIsland();
        Assert.True(MiniGameMgr.Instance.IsReceiveDailyReward);
        Assert.Equal(3, MiniGameMgr.Instance.TodayCompletedMinigameNum);
        // The skip has to carry the clock over the turn of the day, so it depends on the hour at
        // which the test begins.
        WallClock.Skip(TimeSpan.FromHours(15));
        Hand.WaitFor("another day", static () => MiniGameMgr.Instance is { IsReceiveDailyReward: false, TodayCompletedMinigameNum: 0 });
        Assert.Empty(Errors);

        // How many are played of how many, and whether the chest can be opened.
        (string, int) Goal() =>
            (
                Hand.WaitForNode(nameof(MiniGameCollectionForm)).GetInChildren<Bar>()!.Caption,
                GameEntry.RedDot.GetValue("MiniGameHouse.DailyTask")
            );
    }

    [Fact]
    public void What_was_wrong_goes_back_or_costs_time_and_a_break_costs_none()
    {
        const int pairs = 101;
        const int things = 201;
        const int puzzle = 603;
        EnterHouse();
        Launch(pairs);
        Hand.Wait(4);
        var first = MiniGamePlayer.FindNodes<FlopMiniGameFormCard>()[0];
        // Turns the first card and then the first one with another ConfigId, so the two can't be a
        // pair whatever the deal.
        foreach (
            var card in new[] { first, MiniGamePlayer.FindNodes<FlopMiniGameFormCard>().First(card => card.ConfigId != first.ConfigId) }
        )
        {
            Hand.TapAt(Hand.ScreenPointOf(card));
            Hand.Wait(0.8f);
        }

        Assert.Equal(2, FacesUp());
        Hand.Wait(1.5f);
        // After a short while both cards lie face down again, and the first isn't marked as found.
        Assert.Equal((0, false), (FacesUp(), first.IsComplete));
        int left = Left();
        Hand.Tap("BtnPauseGame");
        Hand.Wait(9);
        Hand.Tap("BtnConfirm");
        Hand.Wait(1);
        // The break lasts nine seconds but may cost one at most: from 50 the clock may show 50 or
        // 49 afterwards. The one second allows for the moments around the break.
        Assert.InRange(left - Left(), 0, 1);
        GameEntry.UI.CloseUIForm(UIFormId.FlopMiniGameForm);

        Launch(things);
        Hand.Wait(4);
        left = Left();
        Hand.TapAt(Hand.ScreenPointOf(NextWrong()!));
        int cost = GameEntry.ConfigTable.Tables.DTFindDiffMiniGame[things].ErrorReduceTime;
        Hand.Wait(0.1f);
        // The penalty comes from the game's table. One second more is allowed, as the clock may
        // tick during the short wait: with a penalty of 5, a clock at 60 may show 55 or 54.
        Assert.InRange(left - Left(), cost, cost + 1);
        var target = MiniGamePlayer.FindNodes<FindDiffMiniGameFormListItem>()[0];
        Hand.TapAt(
            Hand.ScreenPointOf(MiniGamePlayer.FindNodes<FindDiffMiniGameFormGridItem>().First(thing => thing.ConfigId == target.ConfigId))
        );
        Assert.Equal($"1/{target.NeedNum}", target.GetInChildren<Text>()!.Value);
        GameEntry.UI.CloseUIForm(UIFormId.FindDiffMiniGameForm);

        Launch(puzzle);
        Hand.Wait(4);
        var piece = Hand.WaitForNode("m_Adapter").GetInChildren<JigsawMiniGameFormItem>()!;
        var board = MiniGamePlayer.FindNodes<JigsawMiniGameFormBoard>()[0];
        var corner = new System.Numerics.Vector2(40, 1000);
        Hand.DragAndHold(Hand.ScreenPointOf(piece), corner, 0.2f);
        // While a piece is held, its place in the tray is empty. Let go off the board, it has to
        // return to the tray and leave the board without children.
        Assert.False(piece.Piece.ActiveSelf);
        Input.Release(0, corner);
        Hand.Wait(0.2f);
        Assert.Equal((true, 0), (piece.Piece.ActiveSelf, board.ChildCount));
        // The tray closes up, so that nothing can be taken where a piece has lain.
        var place = Hand.ScreenPointOf(piece);
        int columns = board.Columns;
        int rows = MiniGamePlayer.FindNodes<JigsawMiniGameFormItem>().Count / columns;
        int id = piece.Piece.Id;
        // Turns the piece's id into the middle of its cell, measured from the middle of the board.
        // With 4 columns and 3 rows, id 6 lies in column 2 and row 1, which gives 2.5/4 - 0.5 =
        // 0.125 across and 1.5/3 - 0.5 = 0 down, each then multiplied by the board's size.
        var cell = new System.Numerics.Vector2((id % columns + 0.5f) / columns - 0.5f, (id / columns + 0.5f) / rows - 0.5f) * board.Size;
        Hand.Drag(place, Screen.FromUI(board.ToWorld(cell)), 0.2f);
        Hand.Wait(0.2f);
        Assert.Equal(id, board.GetInChildren<JigsawMiniGameFormPiece>()?.Id);
        // Drags from the spot where the placed piece used to lie. Letting go must not bring that
        // piece back into the tray.
        Hand.DragAndHold(place, corner, 0.2f);
        Input.Release(0, corner);
        Hand.Wait(0.2f);
        Assert.False(piece.ActiveSelf);
        Assert.Empty(Errors);

        // Cuts the text at tags and spaces, keeps the last part and drops the s, so "<b>57s" gives
        // 57. The number has to come last: a closing tag behind it would break the parse.
        int Left() => int.Parse(((Text)Hand.WaitForNode("m_TxtTime")).Value.Split('>', ' ')[^1].TrimEnd('s'));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_game_waits_for_the_connection(bool isPausedBefore)
    {
        EnterHouse();
        Launch(c_Pairs);
        Hand.Wait(4);
        if (isPausedBefore)
        {
            Hand.Tap("BtnPauseGame");
        }

        Game.StopServer();
        Hand.WaitForNode("LoadingForm");
        // Read once the loading form is up, when the game should already stand still. This is the
        // value the clock must keep until play goes on.
        string time = Time();
        Hand.WaitForNode("Quit");
        Hand.Wait(5);
        Game.StartServer();
        Hand.WaitFor("the connection", static () => Hand.Find("LoadingForm") == null);
        Hand.Wait(2);
        // Two seconds after the connection is back the clock still shows the same time in both
        // cases. The dialog is there only if the player had begun a break, so the reconnect
        // neither ends a break nor starts one.
        Assert.Equal((time, isPausedBefore), (Time(), Hand.Find("DialogForm") != null));
        if (isPausedBefore)
        {
            // A break the player asked for outlasts the reconnect. The clock must stay put until
            // it is confirmed, or the last wait would pass for the wrong reason.
            Hand.Wait(3);
            Assert.Equal(time, Time());
            Hand.Tap("BtnConfirm");
        }

        Hand.WaitFor("the game", () => Time() != time);

        string Time() => ((Text)Hand.WaitForNode("m_TxtTime")).Value;
    }

    [Fact]
    public void A_break_stops_the_clock_and_giving_up_ends_the_game_once()
    {
        EnterHouse();
        Launch(c_Pairs);
        Hand.Wait(1);
        // During the countdown nothing may begin behind the question.
        Hand.Tap("BtnPauseGame");
        Hand.Wait(4);
        Assert.Equal(0, FacesUp());
        // Beside it.
        Hand.TapAt(new System.Numerics.Vector2(40, 200));
        // Leaves time for the rest of the countdown, after which a card can be turned. That it
        // turns shows the tap beside the question went back to the game.
        Hand.Wait(4);
        Hand.TapAt(Hand.ScreenPointOf(MiniGamePlayer.FindNodes<FlopMiniGameFormCard>()[0]));
        Hand.Wait(0.8f);
        Assert.Equal(1, FacesUp());

        Hand.Tap("BtnPauseGame");
        Hand.Wait(0.7f);
        Hand.Tap("BtnCancel");
        Hand.WaitForNode(nameof(MiniGameSettlementForm));
        // Long enough for a clock that still ran to end the game a second time. No rating may be
        // reported before the player confirms the result.
        Hand.Wait(60);
        Assert.Null(m_Rating);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the rating", () => m_Rating != null);
        Assert.Equal(MiniGameRating.D, m_Rating);
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(201, MiniGameRating.A)]
    [InlineData(301, MiniGameRating.A)]
    [InlineData(401, MiniGameRating.A)]
    [InlineData(603, MiniGameRating.A)]
    [InlineData(701, MiniGameRating.B)]
    public void Who_plays_well_wins(int game, MiniGameRating expected)
    {
        EnterHouse();
        Launch(game);
        // The state right after the launch, as text. The second launch is compared with it, so
        // points or time left over from the first game would show.
        string atFirst = State();
        Player.Play();
        Hand.WaitFor("the rating", () => m_Rating != null);
        // Compares enum values, so ratings declared before the expected one pass too.
        Assert.True(m_Rating <= expected, $"{m_Rating}");
        // Nothing of it counts in the next game.
        Launch(game);
        Assert.Equal(atFirst, State());
        Assert.Empty(Errors);

        string State() => FormText.Of(Hand.WaitForNode("State"));
    }

    [Theory]
    [InlineData(201)]
    [InlineData(401)]
    public void Who_touches_everything_else_loses(int game)
    {
        EnterHouse();
        Launch(game);
        Hand.Wait(3);
        for (int i = 0; i < c_MaxWrongTaps && Hand.Find(nameof(MiniGameSettlementForm)) == null; i++)
        {
            // There may be nothing wrong to touch at the moment, for example while no bush can be
            // searched. The turn then only waits, and still counts towards the limit.
            if (NextWrong() is { } wrong)
            {
                Hand.TapAt(Hand.ScreenPointOf(wrong));
            }

            Hand.Wait(0.5f);
        }

        Hand.WaitForNode(nameof(MiniGameSettlementForm));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the rating", () => m_Rating != null);
        Assert.Equal(MiniGameRating.D, m_Rating);
        Assert.Empty(Errors);
    }

    [Fact]
    public void However_high_a_tower_is_its_top_is_in_sight()
    {
        EnterHouse();
        Launch(501);
        Hand.Wait(3);
        Player.BuildTower();
        // At least one piece of the tower must be drawn between 100 and 600 in screen height, both
        // ends excluded. The parent's name leaves out pieces that aren't in the tower.
        Assert.Contains(
            MiniGamePlayer.FindNodes<BuildMiniGameFormPaPa>(),
            static piece => piece.Parent!.Name == "m_PaPaContainer" && Hand.ScreenPointOf(piece).Y is > 100 and < 600
        );
        // Giving up ends the game here, yet the rating is still A, as it goes by the tower already
        // built.
        Player.GiveUp();
        Hand.WaitForNode(nameof(MiniGameSettlementForm));
        Hand.Wait(0.7f);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the rating", () => m_Rating != null);
        Assert.Equal(MiniGameRating.A, m_Rating);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_game_case_opens_when_its_game_is_won()
    {
        EnterIslandWith((c_Case, -13, 13));
        // The case is the only item placed on the island, and Single fails if there is another.
        // The local keeps the item, so its id can still be read after it has left the manager.
        var item = ItemMgr.Instance.ItemDic.Values.Single();
        var entity = (MiniGameEntity)item.Entity!;
        entity.UseItem();
        Hand.WaitForNode("BtnStartGame");
        GameEntry.UI.CloseUIForm(UIFormId.MiniGameStartForm);
        // Both endings are reported without playing. The loss comes first, so the case has to open
        // on a win that follows a failed try.
        entity.OnGameOver(MiniGameRating.D);
        entity.OnGameOver(MiniGameRating.A);
        Hand.WaitFor("the case to open", () => ItemMgr.Instance.GetItem(item.Info.ItemId) == null);
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_elf_that_wasnt_found_stands_beside_the_bushes()
    {
        const int hideAndSeek = 401;
        EnterHouse();
        Launch(hideAndSeek);
        UINode? empty = null;
        // The condition also stores the bush it found. As the wait ends only on a value that isn't
        // null, the variable can be used afterwards.
        Hand.WaitFor("an empty bush", () => (empty = NextWrong()) != null);
        Hand.Wait(0.3f);
        Hand.TapAt(Hand.ScreenPointOf(empty!));
        Hand.Wait(1.5f);
        float elf = Hand.WaitForNode(nameof(UIEntityAnchoring)).Position.X;
        // The elf must stand more than 100 to the side of each bush: with one at 300 it has to be
        // below 200 or above 400. Only the horizontal distance counts.
        Assert.All(MiniGamePlayer.FindNodes<FindElfMiniGameFormItem>(), bush => Assert.True(MathF.Abs(bush.Position.X - elf) > 100));
    }

    private void EnterHouse()
    {
        // Lifts the player to the level at which the game house opens, since a new player might
        // not have it yet.
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MiniGameHouse));
        Hand.Wait(2);
    }

    private void Launch(int game)
    {
        // The callback writes to the field when the game reports its end, which can be long after
        // this method has returned. The wait below gives the form time to appear.
        MiniGameMgr.LaunchMiniGame(game, null, rating => m_Rating = rating);
        Hand.Wait(0.5f);
    }

    // Something nobody asks for, or a bush that can be searched and has no elf.
    private static UINode? NextWrong()
    {
        // Empty when the search game isn't open. TrueForAll would then accept any thing, but there
        // are no things on a grid either, so the choice falls through to the bushes.
        var wanted = MiniGamePlayer.FindNodes<FindDiffMiniGameFormListItem>();
        var thing = MiniGamePlayer
            .FindNodes<FindDiffMiniGameFormGridItem>()
            .Find(item => wanted.TrueForAll(target => target.ConfigId != item.ConfigId));
        // A bush counts if a button directly on it is enabled and no elf is among its children.
        // While the bushes can't be searched none fits, and the method returns null.
        var bush = MiniGamePlayer
            .FindNodes<FindElfMiniGameFormItem>()
            .Find(static bush =>
                MiniGamePlayer.FindNodes<Button>().Exists(button => button.Parent == bush && button.IsEnabled)
                && !bush.Children.Any(static node => node.Name == nameof(UIEntityAnchoring))
            );
        // The two results have different types, so the cast gives the operator a common one. A
        // wrong thing goes before a bush.
        return (UINode?)thing ?? bush;
    }

    /// <summary>
    /// Counts cards by the side they show, so cards already paired are included if they stay face
    /// up.
    /// </summary>
    private static int FacesUp() => MiniGamePlayer.FindNodes<FlopMiniGameFormCard>().Count(static card => card.IsFace);
}
