/*
 * Drives the lantern feature through the running game: making and releasing a lantern, blessing
 * those that hang at night, reading notes on an own wish and marking one whose time is up. Each
 * test first prepares the player's server data through EnterIslandAfter, then taps and types
 * through Hand and waits until the client shows the result. ActOnServer changes that data in
 * mid-game, and WallClock.Skip moves time on where a deadline matters. The static helpers look the
 * entities and forms up anew at each use, so they can serve as conditions in waits.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Wishes over the island: the player's own rises from the tree, those of others can be read by night.</summary>
public sealed class LanternsTest : PlayTest
{
    /// <summary>
    /// Numbers that ShowWeather takes. The night test switches between the two, since lanterns are
    /// expected under the one and gone under the other.
    /// </summary>
    private const int c_Night = 2;
    private const int c_Sunny = 1;

    private static LanternManager Lanterns => LanternManager.Instance;
    /// <summary>
    /// A lazy query, run again at each use: Any and Single each see the entities available at that
    /// moment.
    /// </summary>
    private static IEnumerable<UIInteractiveEntity> Buttons =>
        GameEntry.Entity.All.OfType<UIInteractiveEntity>().Where(static each => each.Available);
    /// <summary>
    /// Unlike Buttons this copies into a new array per call, so an index such as Hanging[0] belongs
    /// to one snapshot only. Keep the result in a local where the same lantern is needed twice.
    /// </summary>
    private static LanternEntity[] Hanging => [.. GameEntry.Entity.All.OfType<LanternEntity>().Where(static each => each.Available)];

    /// <summary>
    /// Reads the count off the open page rather than from the data, so a test can tell that the
    /// display itself was refreshed. The LanternInfoForm has to be open, and a text beginning with
    /// the label has to be in it, or this throws. "Blessings: 12" is cut after the label and gives
    /// 12.
    /// </summary>
    private static int Blessings
    {
        get
        {
            const string Label = "Blessings: ";
            List<Text> words = [];
            Hand.Find("LanternInfoForm")!.GetAllInChildren(words);
            return int.Parse(
                words.Select(static word => word.Value).First(static word => word.StartsWith(Label, StringComparison.Ordinal))[
                    Label.Length..
                ]
            );
        }
    }

    [Fact]
    public void A_wish_is_written_let_go_and_heard_of()
    {
        // The level that opens the feature and one finished lantern are put in beforehand, so the
        // page begins at the step of writing a wish.
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Lantern);
            player.Get<LanternsData>().Made.Add(ThingId.RoundLantern);
        });
        var diary = new DaySnapshot("Lanterns", () => Hand);
        GameEntry.UI.OpenUIForm(UIFormId.LanternForm);
        diary.RecordForm("One is made", UIFormId.LanternForm);
        // The paper is still blank here, so this tap must not count as a release; the next line
        // checks that the day's record is still 0.
        Hand.Tap("ExileBtn");
        Assert.Equal(0, Lanterns.PlayerLanternInfo.IsTodayRecordLantern);
        Hand.Wait(2);
        Hand.Tap("Paper");
        Hand.Type("A second chair");
        Hand.Tap("ExileBtn");
        // The camera has to be locked while the lantern is on its way, so the lock is checked as
        // soon as the entity appears and before anything waits for it to leave.
        Hand.WaitFor("the lantern", static () => Hanging.Length == 1);
        Assert.True(GameEntry.CameraManager.IsLocked);
        WaitForSound(SoundId.LanternRises);
        // Both the lantern and the form must be gone before the camera is checked, because only
        // then is it expected to be free again.
        Hand.WaitFor("its way", static () => Hanging.Length == 0 && !GameEntry.UI.HasUIForm(UIFormId.LanternForm));
        Assert.False(GameEntry.CameraManager.IsLocked || GameEntry.CameraManager.ProhibitZooming);
        // Releasing uses up the lantern that was put into Made, which is why another has to be
        // made at the end of this test.
        Assert.Empty(Lanterns.LanternMadeIDList);

        // Whoever has let one go still reads how to get to the others.
        Hand.Open(UIFormId.LanternForm);
        Hand.TabsOf(Hand.WaitForNode("LanternForm"))[^1].IsOn = true;
        diary.RecordForm("One that isn't known yet", UIFormId.LanternForm);
        GameEntry.UI.CloseUIForm(UIFormId.LanternForm);

        // A day later it is back, and somebody has been there.
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitFor("the mark", static () => GameEntry.RedDot.GetValue("UI.Settle", Lanterns.StartNode) == 1);
        // The record form is opened by the callback of the request, so it comes up when the
        // request completes and not at the moment of the call.
        Lanterns.C_FESTIVE_LANTERN_RECORD(static () => GameEntry.UI.OpenUIForm(UIFormId.LanternRecordForm));
        Hand.Wait(1);
        Hand.Tap("Record");
        Hand.Wait(1);
        // Taken before the tap, so the wait measures the gain alone. It asks for more than 10 on
        // top: from 5, for example, 15 isn't enough and 16 is.
        int before = GameResourceMgr.GetResourceNum((int)CurrencyType.Bless);
        Hand.Tap("RewardBtn");
        Hand.WaitFor("the blessings", () => GameResourceMgr.GetResourceNum((int)CurrencyType.Bless) > before + 10);
        // The wait above watches only the number of blessings. The mark and the status of the
        // record are read a moment later, to give them time to follow.
        Hand.Wait(0.1f);
        Assert.Equal(
            (0, LanternRules.Thanked),
            (GameEntry.RedDot.GetValue("UI.Settle", Lanterns.StartNode), Assert.Single(Lanterns.Records).Status)
        );

        // Another wants thread and coins.
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        GameEntry.UI.OpenUIForm(UIFormId.LanternForm);
        Hand.WaitForNode("LanternLock");
        diary.RecordForm("What another takes", UIFormId.LanternForm);
        diary.AssertSame();
        // With no lantern left and nothing to make one from, the lock is there and the button for
        // making is not. Tapping the lock leads to the page on how to get the things.
        Assert.Null(Hand.Find("MakeBtn"));
        Hand.Tap("LanternLock");
        Hand.WaitForNode("ItemAccessForm");
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_new_lantern_hangs_straight_though_its_page_was_closed_while_it_swung()
    {
        // Three of this thing and 100 gold are given below, which has to be enough for the button
        // for making to appear.
        const int thread = 270201;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Lantern);
            player.Give(thread, 3, new CommonMap.RESOURCE());
            player[CurrencyType.Gold] = 100;
        });
        Hand.Open(UIFormId.LanternForm);
        Hand.Wait(1);
        var lantern = Hand.WaitForNode("lanternParent");
        // Remembered while the lantern is at rest. Taken any later, it could already include part
        // of the swing.
        var place = lantern.LocalPosition;
        Hand.Tap("MakeBtn");
        // The form has to close in mid-swing, so the test waits for a rotation other than zero
        // rather than for a fixed time.
        Hand.WaitFor("its swing", () => lantern.LocalEulerAngles.Z != 0);
        GameEntry.UI.CloseUIForm(UIFormId.LanternForm);
        Hand.Wait(1);
        Hand.Open(UIFormId.LanternForm);
        // The node found before the closing is compared, not one looked up afresh: a position or
        // angle left over from the broken-off swing would show here. The default vector stands for
        // no rotation.
        Assert.Equal((place, default), (lantern.LocalPosition, lantern.LocalEulerAngles));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Lanterns_hang_by_night_are_blessed_once_and_go_with_the_day()
    {
        // They open by night.
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.Lantern) - 1);
        Hand.Wait(1);
        // Night has to be there already when the level is reached, as the lanterns are expected to
        // appear without another change of weather.
        WeatherMgr.Instance.ShowWeather(c_Sunny, isFriendMap: false);
        WeatherMgr.Instance.ShowWeather(c_Night, isFriendMap: false);
        // The player starts one level short. Experience worth the whole current level is given on
        // the server, so the feature opens during play and not at entry.
        ActOnServer(static player =>
            player.Give((int)CurrencyType.Exp, World.Tables.DTPlayerLevel[player.Data.Level].Exp, new CommonMap.RESOURCE())
        );
        Hand.WaitForNode("PlayerLevelUpForm");
        Hand.CloseForms();
        Hand.Wait(3);
        Assert.Equal(4, Hanging.Length);
        // Land below them would be out of reach, once it is free of fog.
        var land = GameEntry
            .ConfigTable.Tables.DTMap.DataList.Where(static cell => !cell.IsPierced)
            .Select(static cell => (cell.CoordX, cell.CoordY))
            .ToHashSet();
        // Checks six points on the box of each lantern: left edge, middle and right edge, each at
        // the bottom and the top. The fractions are multiplied by the box size and added to its
        // offset, so a box 4 wide and 2 high is tested at -2, 0 and 2 across and at -1 and 1 up,
        // before the transform to world space. None may fall on a cell in the land set.
        Assert.All(
            Hanging,
            each =>
                Assert.All(
                    [-0.5f, 0, 0.5f],
                    x =>
                        Assert.All(
                            [-0.5f, 0.5f],
                            y =>
                            {
                                var box = each.Node.Get<BoxCollider>()!;
                                Assert.DoesNotContain(
                                    GameUtility.GetCoordByTilePos(
                                        System.Numerics.Vector2.Transform(
                                            box.Offset + box.Size * new System.Numerics.Vector2(x, y),
                                            each.Node.WorldTransform
                                        )
                                    ),
                                    land
                                );
                            }
                        )
                )
        );
        var lantern = Hanging[0].Node;
        // The collider's offset is the middle of the box in the lantern's own space. It goes
        // through world space to the screen, so the tap lands on the box even where the node's
        // origin lies elsewhere.
        Hand.TapAt(
            Camera.Main.WorldToScreen(System.Numerics.Vector2.Transform(lantern.Get<BoxCollider>()!.Offset, lantern.WorldTransform))
        );
        Hand.WaitFor("the wish", static () => GameEntry.UI.HasUIForm(UIFormId.LanternInfoForm));
        Hand.Wait(1);
        int blessings = Blessings;
        Hand.Tap("BlessBtn");
        // Compares the total and not a gain, so it depends on what a new player owns at the start.
        Hand.WaitFor("thanks", static () => GameResourceMgr.GetResourceNum((int)CurrencyType.Bless) == 2);
        WaitForSound(SoundId.Blessing);
        Hand.WaitFor("their display", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Assert.True(Hand.Find("AlreadyBless") is { Active: true });
        Assert.Equal(blessings + 1, Blessings);
        GameEntry.UI.CloseUIForm(UIFormId.LanternInfoForm);

        // A button over it opens it too, and goes with it.
        Hanging[0].TryShowUIEntity();
        Hand.WaitFor("the button", static () => Buttons.Any());
        Hand.Wait(1);
        List<TextButton> faces = [];
        Buttons.Single().Node.GetAllInChildren(faces);
        // The button entity may hold several text buttons. Single makes the test fail unless
        // exactly one of them is active.
        var button = faces.Single(static face => face.Active);
        Hand.TapAt(Camera.Main.WorldToScreen(System.Numerics.Vector2.Transform(button.Size / 2, button.WorldTransform)));
        Hand.WaitFor("the wish again", static () => GameEntry.UI.HasUIForm(UIFormId.LanternInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.LanternInfoForm);
        WeatherMgr.Instance.ShowWeather(c_Sunny, isFriendMap: false);
        Hand.WaitFor("an empty sky", static () => Hanging.Length == 0);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_reads_the_own_wish_sees_what_others_write_on_it()
    {
        // A constant, so the static lambdas below can use it without capturing anything.
        const string Id = "own";
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Lantern);
            player
                .Get<LanternsData>()
                .Lanterns.Add(
                    new LanternData
                    {
                        Id = Id,
                        Kind = ThingId.RoundLantern,
                        Text = "A chair",
                        At = World.Now,
                    }
                );
        });
        Lanterns.C_FESTIVE_LANTERN_RECORD(static () => GameEntry.UI.OpenUIForm(UIFormId.LanternRecordForm));
        Hand.Wait(1);
        Hand.Tap("Record");
        Hand.WaitForNode("LanternInfoForm");
        Hand.Wait(1);
        Assert.NotNull(Hand.Find("Notes: 0"));
        // The note and the news flag are stored before the push is queued, so whoever follows the
        // push finds the note already there. The page stays open meanwhile and has to go from 0 to
        // 1 by itself.
        ActOnServer(static player =>
        {
            var lantern = player.Get<LanternsData>().Lanterns[0];
            lantern.HasNews = true;
            lantern.Looks.Add(
                new LookData
                {
                    UserId = player.People.SuggestedPlayers.First(other => other != player).UserId,
                    At = World.Now,
                    WroteAt = World.Now,
                }
            );
            player.Pushes.Add(new GameExpand.S_FESTIVE_LANTERN_PUSH { ReleaseId = Id });
        });
        Hand.WaitForNode("Notes: 1");
        Assert.Equal(1, Lanterns.Records.Single().TaleNum);
        // The note arrived while its page was open, so it counts as seen and leaves no news
        // behind.
        Assert.False(Lanterns.HasNews(Id));
        // A tap anywhere on the note leads to whoever wrote it.
        Hand.Tap("LanternLookHolder");
        Hand.WaitForNode("FriendInfoForm");
        Assert.Empty(Errors);
    }

    [Fact]
    public void One_that_comes_down_is_marked_at_once()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            // The lifetime of a lantern in seconds. Subtracting it from a moment 600 seconds ahead
            // gives a start that makes the lantern come down in ten minutes: with a lifetime of
            // 86400 it would have been released 85800 seconds ago.
            int day = World.Tables.DTGlobalConstant.Data.LanternTimeLimit;
            player
                .Get<LanternsData>()
                .Lanterns.Add(
                    new LanternData
                    {
                        Id = "soup",
                        Kind = ThingId.RoundLantern,
                        Text = "Soup",
                        At = World.Now + 600 - day,
                        Status = LanternRules.Flying,
                    }
                );
            player.Get<LanternsData>().Next = World.Now + 600;
        });
        Hand.Wait(2);
        // Checked before the skip, to prove that the mark comes from the lantern's time running
        // out and wasn't there from the start.
        Assert.Equal(0, GameEntry.RedDot.GetValue("Lantern.UI.Settle"));
        WallClock.Skip(TimeSpan.FromMinutes(10));
        Hand.WaitFor("the mark", static () => GameEntry.RedDot.GetValue("Lantern.UI.Settle") == 1);
        // Nobody can bless one that has come down below his eyes.
        int end = (int)TimeUtility.GetClientEpochTimestamp() + 60;
        GameEntry.UI.OpenUIForm(
            UIFormId.LanternInfoForm,
            new GameExpand.FESTIVE_LANTERN_INFO
            {
                HeadId = 801001,
                HeadFrameId = 802001,
                CreateAt = end - World.Tables.DTGlobalConstant.Data.LanternTimeLimit,
            }
        );
        Hand.WaitForNode("BlessBtn");
        WallClock.Skip(TimeSpan.FromMinutes(1));
        // The pattern accepts a button that was removed as well as one that is only inactive.
        Hand.WaitFor("a page without it", static () => Hand.Find("BlessBtn") is not { Active: true });
        Assert.Empty(Errors);
    }
}
