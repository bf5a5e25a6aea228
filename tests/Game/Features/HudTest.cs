/*
 * Checks what lies over the map during play: the bar of the selected thing, the button of the
 * task, the lists of entrances, messages, the line of the chat and the order in which forms and
 * pop-ups make room for each other. Tests lay things on known tiles or prepare the player, select
 * with TapMap, and then look for nodes by name. Much is set directly in the client's managers, so
 * that the screen has to react while it is already open. What should appear is waited for, while
 * what should be missing is mostly looked for after a pause, since absence gives no sign of its
 * own.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using CommonMap;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class HudTest : PlayTest
{
    /// <summary>
    /// A right, granted on the server, that lets its owner sell a pot.
    /// </summary>
    private const int c_PotSale = 360005;
    /// <summary>
    /// A thing whose sale asks first, with BtnCancel and BtnConfirm.
    /// </summary>
    private const int c_Chick = 280302;

    protected override bool HasSamples => true;

    /// <summary>
    /// A tap aimed at the button must still meet it when a selection changes the bar in the same
    /// moment.
    /// </summary>
    [Fact]
    public void The_button_of_the_task_stays_where_it_is_while_something_is_selected()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 9));
        Hand.CloseForms();
        Hand.Wait(2);
        var place = Hand.ScreenPointOf("m_Bottom_MainTaskButton_Jump");
        // The thing nearest to the middle of the view is taken, so that it can be seen without the
        // camera having to travel.
        var item = ItemMgr.Instance.ItemDic.Values.MinBy(static item =>
            Vector2.Distance(item.Pos.ToVector2(), GameEntry.CameraManager.Position2D)
        )!;
        GameEntry.GameEntityMoverManager.Select(item.Entity!.InteractiveComponent!, 0.1f);
        Hand.Wait(0.1f);
        Assert.Equal(place, Hand.ScreenPointOf("m_Bottom_MainTaskButton_Jump"));
        // Taps the point noted before the selection and not the node, so the tap only works if the
        // button has stayed there.
        Hand.TapAt(place);
        Hand.WaitFor(
            "the hand",
            static () =>
                GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Any(static each => each is { Available: true, IsPointing: true })
        );
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Puts each text into the real node and measures its layout there, instead of guessing from
    /// the number of letters.
    /// </summary>
    [Fact]
    public void What_is_told_of_a_thing_fits_beside_all_its_buttons_in_all_languages()
    {
        EnterIslandWith((ThingId.Shell, -12, 12));
        // The button for selling needs a level, and the text must be measured with all three
        // buttons beside it.
        UserDataManager.Instance.SetLevel(15);
        TapMap(ScreenPointOf(-12, 12));
        Hand.WaitForNode("m_InfoBarPanel_MagnetBtn_Obj");
        Hand.WaitForNode("m_InfoBarPanel_BackpackBtn_Obj");
        Hand.WaitForNode("m_InfoBarPanel_SoldFeaturesBtn_Obj");
        var told = (Text)Hand.WaitForNode("m_InfoBarPanel_EntityInfoDesc");
        // Each file holds one language, with key and text divided by a tab. Things with a use show
        // it above their description, so the two are joined by a line break and must fit together.
        // A key that stands twice in a file or is missing from it ends the test with an exception.
        var texts = Directory
            .EnumerateFiles(Path.Combine(ContentFolder.Path, "Texts"))
            .SelectMany(static file =>
            {
                var known = File.ReadLines(file)
                    .Select(static line => line.Split('\t'))
                    .ToDictionary(static row => row[0], static row => row[1]);
                return known
                    .Where(static row => Regex.IsMatch(row.Key, "^(ItemUse|ItemDesc|ElfDesc|HomeItemDesc|StageItemDesc)/"))
                    .Select(static row => row.Value)
                    .Concat(
                        GameEntry
                            .ConfigTable.Tables.DTItemDef.DataList.Where(static row => row.KeyUse != "")
                            .Select(row => $"{known[row.KeyUse!]}\n{known[row.KeyDesc]}")
                    );
            })
            .ToArray();
        // DoesNotContain passes on an empty list, so this makes sure that the texts were really
        // found.
        Assert.True(texts.Length > 3000);
        Assert.DoesNotContain(
            texts,
            text =>
            {
                told.Value = text;
                // More than two lines are too many, and so is a layout over 1 higher than the
                // node: at a height of 60, 61 still fits and 61.5 doesn't.
                return told.Layout.LineCount > 2 || told.Layout.Size.Y > told.Height + 1;
            }
        );
    }

    /// <summary>
    /// Like the test above, this tries the texts in the real node, but the limit is the upper edge
    /// of the progress bar below it.
    /// </summary>
    [Fact]
    public void The_words_of_a_main_task_stay_above_its_bar_in_all_languages()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 9));
        Hand.CloseForms();
        var told = (Text)Hand.WaitForNode("m_Bottom_MainTaskNotCompleteTxtTask");
        var bar = Hand.WaitForNode("m_TaskProgress");
        // The upper edge of the bar, reckoned from its pivot: with a pivot of 0.5 and a height of
        // 20 it lies 10 above it.
        float top = bar.ToWorld(new Vector2(0, (1 - bar.Pivot.Y) * bar.Height)).Y;
        var tables = GameEntry.ConfigTable.Tables;
        // Main tasks come from two tables. The set holds the keys of their descriptions, each
        // once, and leaves out the texts of other tasks.
        var asked = tables
            .DTChapterMission.DataList.Select(static row => row.ID)
            .Concat(tables.DTMockTask.DataList.Select(static row => row.ID))
            .Select(id => tables.DTTaskDef[id].TaskDescription)
            .ToHashSet();
        // Here a row holds one task with all its languages, and its key lacks the "Task/" that the
        // set has. Placeholders are filled so that the length is realistic: "Take {0}
        // {0:egg|eggs}" becomes "Take 10 eggs", as the last form is kept and the number becomes
        // 10.
        var texts = File.ReadLines(Path.Combine(ContentFolder.Path, "../../content/Texts/Task.tsv"))
            .Select(static line => line.Split('\t'))
            .Where(row => asked.Contains($"Task/{row[0]}"))
            .SelectMany(static row => row[1..])
            .Select(static text => Regex.Replace(Regex.Replace(text, @"\{\d:[^}]*\|([^}]*)\}", "$1"), @"\{\d\}", "10"))
            .ToArray();
        Assert.True(texts.Length > 400);
        Assert.DoesNotContain(
            texts,
            text =>
            {
                told.Value = text;
                var layout = told.Layout;
                // The layout stands in the middle of its node, so half of the spare height lies
                // below it. With a pivot of 0.5, a height of 60 and a layout of 40, the text ends
                // at -30 + 10, which is 20 below the pivot.
                float bottom = told.ToWorld(new Vector2(0, -told.Pivot.Y * told.Height + (told.Height - layout.Size.Y) / 2)).Y;
                // Letters such as g reach below their line.
                return layout.LineCount > 2 || bottom - layout.FontSize * 0.1f < top;
            }
        );
    }

    /// <summary>
    /// Cancelling the question must leave the thing selected with its bar, so the sale can be asked
    /// for again at once. After confirming, both thing and bar are gone.
    /// </summary>
    [Fact]
    public void Whoever_keeps_a_thing_after_all_still_has_it_selected()
    {
        EnterIslandWith((c_Chick, -12, 12));
        UserDataManager.Instance.SetLevel(15);
        TapMap(ScreenPointOf(-12, 12));
        Hand.Tap("m_InfoBarPanel_SoldFeaturesBtn_Obj");
        Hand.Tap("BtnCancel");
        Hand.Wait(1);
        Assert.NotNull(Hand.Find("m_InfoBarPanel_SoldFeaturesBtn_Obj"));
        Hand.Tap("m_InfoBarPanel_SoldFeaturesBtn_Obj");
        Hand.Tap("BtnConfirm");
        WaitForAnswers();
        Assert.Null(ItemAt(-12, 12));
        Assert.Null(Hand.Find("m_InfoBarPanel_SoldFeaturesBtn_Obj"));
    }

    /// <summary>
    /// Follows which buttons the bar offers as level, lock, settings, gold and rights change. Most
    /// of the changes happen while the bar is open, so it must follow them without a new selection.
    /// </summary>
    [Fact]
    public void What_a_full_purse_cannot_pay_for_is_thrown_away_and_what_is_locked_stays()
    {
        EnterIslandWith((ThingId.Shell, -12, 12));
        EnterIslandAfter(static player =>
        {
            // Ends an hour from now, so that it can't run out during the test.
            var pot = player.Island.Create(ThingId.CopyJar, new COORD { X = -14, Y = 12 });
            pot.ItemConfigId = ThingId.Shell;
            pot.ExpireTime = (uint)World.Now + World.Hour;
        });
        TapMap(ScreenPointOf(-12, 12));
        Hand.WaitForNode("m_InfoBarPanel_LockFeaturesBtn_Obj");
        // The level is still too low for selling. The lock's button is already there, so the bar
        // is complete and the other is really missing.
        Assert.Null(Hand.Find("m_InfoBarPanel_SoldFeaturesBtn_Obj"));
        UserDataManager.Instance.SetLevel(15);
        Hand.WaitForNode("m_InfoBarPanel_SoldFeaturesBtn_Obj");
        // Selling and throwing away exclude each other: the second is only offered when the first
        // can't be.
        Assert.Null(Hand.Find("m_InfoBarPanel_DeleteFeaturesBtn_Obj"));

        // These may stand on the things themselves.
        SettingManager.Instance.SetMagnetBtnShow(true);
        SettingManager.Instance.SetBackpackBtnShow(true);
        Hand.WaitFor("a shorter bar", static () => Hand.Find("m_InfoBarPanel_MagnetBtn_Obj") == null);
        // The wait above watches one button only. With ?? the result is null only if neither of
        // the two is found.
        Assert.Null(Hand.Find("m_InfoBarPanel_MagnetBtn_Obj") ?? Hand.Find("m_InfoBarPanel_BackpackBtn_Obj"));
        SettingManager.Instance.SetMagnetBtnShow(false);
        SettingManager.Instance.SetBackpackBtnShow(false);
        Hand.WaitForNode("m_InfoBarPanel_MagnetBtn_Obj");
        Hand.WaitForNode("m_InfoBarPanel_BackpackBtn_Obj");

        Hand.Wait(1);
        Hand.Tap("m_InfoBarPanel_LockFeaturesBtn_Obj");
        // While locked, the thing can be neither sold nor put away. The next tap on the same
        // button unlocks it again.
        Assert.Null(Hand.Find("m_InfoBarPanel_SoldFeaturesBtn_Obj") ?? Hand.Find("m_InfoBarPanel_BackpackBtn_Obj"));
        Hand.Tap("m_InfoBarPanel_LockFeaturesBtn_Obj");

        // With the purse at its limit the price would have no room in it, so the bar has to offer
        // throwing away instead of selling.
        UserDataManager.Instance.SetCurrencyOrProps((int)CurrencyType.Gold, UserDataManager.Instance.GetMaxGold());
        Hand.Tap("m_InfoBarPanel_DeleteFeaturesBtn_Obj");
        Assert.Null(Hand.Find("m_InfoBarPanel_SoldFeaturesBtn_Obj"));
        Hand.WaitFor("its end", static () => ItemAt(-12, 12) == null);
        // The mover must let go of a thing that is gone, or later steps would still work with it.
        Assert.Null(GameEntry.GameEntityMoverManager.PreviousObject);
        Hand.WaitFor("the end of the bar", static () => Hand.Find("m_InfoBarPanelTrans") == null);

        // Nobody buys pots, but from those who have a right to it.
        UserDataManager.Instance.SetGold(0);
        TapMap(ScreenPointOf(-14, 12));
        // Gives the bar time to show all it has, so that the missing button isn't just late.
        Hand.Wait(1.1f);
        Assert.Null(Hand.Find("m_InfoBarPanel_SoldFeaturesBtn_Obj"));
        // The right is granted on the server while the bar is open. The client must hear of it and
        // add the button by itself.
        ActOnServer(static player => Vantry.Server.Rights.Grant(player, [c_PotSale]));
        Hand.Tap("m_InfoBarPanel_SoldFeaturesBtn_Obj");
        Hand.Tap("OK");
        // The gold was set to 0 before, so it must now be exactly the price of the pot.
        Hand.WaitFor(
            "its price",
            static () => UserDataManager.Instance.GetGold() == GameEntry.ConfigTable.Tables.DTItemDef[ThingId.CopyJar].SellValue
        );
        Assert.Null(ItemAt(-14, 12));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Selecting a thing may not pull the camera towards it.
    /// </summary>
    [Fact]
    public void The_view_stays_when_something_is_selected()
    {
        EnterIslandWith((ThingId.Shell, -12, 12));
        // The camera is put 24 beside the thing. Right above it, a camera that moves to its target
        // would not be noticed.
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(-12, 12) + new System.Numerics.Vector2(0, 24));
        Hand.Wait(0.5f);
        var view = GameEntry.CameraManager.Position2D;
        TapMap(ScreenPointOf(-12, 12));
        Hand.WaitForNode("m_InfoBarPanelTrans");
        Hand.Wait(2);
        Assert.Equal(view, GameEntry.CameraManager.Position2D);
    }

    /// <summary>
    /// Frame and pop-ups follow different rules: a full form hides the one and holds back the
    /// other, a card holds back only the pop-ups. The steps go through forms on top of each other,
    /// a card, the sidebar and the hidden frame.
    /// </summary>
    [Fact]
    public void The_frame_makes_room_for_forms_and_comes_back_after_the_last()
    {
        EnterIsland();
        Hand.Wait(1);
        Hand.Open(UIFormId.GameplayDetailsForm);
        Hand.Open(UIFormId.ItemAccessForm);
        Hand.Wait(2);
        // The sidebar's button stands for the whole frame here: if it can't be found, the frame
        // has made room.
        Assert.Null(Hand.Find("BtnSidebar"));
        Assert.False(GameEntry.UIPopupMgr.CanPopup);
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.Wait(2);
        // One of the two forms is still open, so closing the upper one must not bring the frame
        // back.
        Assert.Null(Hand.Find("BtnSidebar"));
        GameEntry.UI.CloseUIForm(UIFormId.GameplayDetailsForm);
        // Shorter than the 2 seconds used elsewhere, so that the next form meets the frame while
        // it is still moving.
        Hand.Wait(0.8f);
        // On its way in it sees the next one too.
        Hand.Open(UIFormId.GameplayDetailsForm);
        Hand.Wait(2);
        Assert.Null(Hand.Find("BtnSidebar"));
        GameEntry.UI.CloseUIForm(UIFormId.GameplayDetailsForm);
        Hand.Wait(2);
        Assert.NotNull(Hand.Find("BtnSidebar"));
        Assert.True(GameEntry.UIPopupMgr.CanPopup);

        // A card beside the play leaves room for it, even if a form has brought the card.
        Hand.Open(UIFormId.GameplayDetailsForm);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.GameplayDetailsForm);
        // Opened right after the form closes, so the frame comes back while the card appears. The
        // frame has to stay, though pop-ups must wait until the card is gone.
        GameEntry.UI.OpenUIForm(
            UIFormId.DiscoverNewElfForm,
            GameEntry.ConfigTable.Tables.DTElfConfig.DataList.First(static elf => elf.Level == 2)
        );
        Hand.Wait(2);
        Assert.NotNull(Hand.Find("BtnSidebar"));
        Assert.False(GameEntry.UIPopupMgr.CanPopup);
        GameEntry.UI.CloseUIForm(UIFormId.DiscoverNewElfForm);
        Hand.Wait(0.5f);
        Assert.True(GameEntry.UIPopupMgr.CanPopup);

        // The sidebar lets nothing open by itself while it is out.
        Hand.Tap("BtnSidebar");
        Hand.Wait(0.5f);
        Assert.False(GameEntry.UIPopupMgr.CanPopup);
        // Nor does it right behind the tap that ends it, for that may have asked for another page.
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.SettingForm));
        Hand.Tap("0.2,0.5");
        Hand.Wait(0.5f);
        // Pop-ups are allowed again already, and yet the waiting one isn't open. It comes a little
        // later by itself, which the wait for its node below shows.
        Assert.True(GameEntry.UIPopupMgr.CanPopup);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.SettingForm));
        Hand.WaitForNode("SettingForm");
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        Hand.Wait(2);

        var eyes = Hand.ScreenPointOf(Hand.WaitForNode("m_BtnHideUI"));
        Hand.Tap("m_BtnHideUI");
        Hand.Wait(0.3f);
        // Shortly after the tap something must still catch the pointer at this place, so that a
        // second tap doesn't fall through while the frame leaves.
        Assert.NotNull(Framework.Get<Pointers>().Pick(eyes));
        Hand.Wait(1.7f);
        Assert.Null(Hand.Find("BtnSidebar"));
        Hand.Tap("m_BtnShowUI");
        Hand.Wait(2);
        // What has nothing behind it says so, and keeps no pop-up waiting.
        ChannelListManager.Instance.JumpUIForm(UIFormId.DialogOptionsForm);
        // Instead of a form there is only a message. A jump that opens nothing must not leave the
        // pop-ups blocked.
        Hand.WaitForNode("Toast");
        Hand.Wait(1);
        Assert.True(GameEntry.UIPopupMgr.CanPopup);
    }

    /// <summary>
    /// Level 40 brings more entrances than fit, so some dots are out of sight. Arrows at the ends
    /// of the list must show where they are.
    /// </summary>
    [Fact]
    public void A_long_list_has_its_height_scrolls_and_points_at_dots_out_of_sight()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        var list = Hand.WaitForNode("RightList");
        Hand.Wait(1);
        var view = list.GetInChildren<ScrollView>()!;
        EntryButton[] entries = [.. view.Content.Children.OfType<EntryButton>()];
        Assert.Equal(["Parcel Cart", "Events"], entries.Take(2).Select(static entry => entry.GetInChildren<Text>()!.Value));
        Assert.InRange(list.Size.Y, 600, 780);
        // It ends between two entrances.
        Assert.DoesNotContain(entries, static entry => entry.Alpha is > 0.4f and < 1);
        // Without something to scroll, no dot could be hidden and the checks of the arrows would
        // say little.
        Assert.True(view.MaxOffset > 0);
        AssertArrows();
        // Each arrow leads to the next dot, and opens nothing.
        foreach (string arrow in (string[])["RightList/DownRedDot", "RightList/UpRedDot"])
        {
            // Taps until the arrow is gone. The bound keeps an arrow that leads nowhere from
            // looping forever: with 10 entries, 11 taps are allowed, and an arrow that is still
            // there then fails the test.
            for (int taps = 0; Hand.Find(arrow) != null; taps++)
            {
                Assert.InRange(taps, 0, entries.Length);
                Hand.Tap(arrow);
                Hand.Wait(1);
                AssertArrows();
                // An arrow may only scroll. If the tap had reached an entrance beneath it, a form
                // would be open here.
                Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
            }
        }

        view.NormalizedPosition = 1;
        Hand.Wait(0.2f);
        AssertArrows();
        Hand.Tap("RightList/BtnPackUp");
        Hand.Wait(1);
        // A folded list shows no arrows, whatever dots it holds.
        Assert.Null(Hand.Find("RightList/UpRedDot"));

        // It stays folded, except while a guide points at something in it.
        var guide = GuideManager.Instance;
        guide.ShowGuide(GuideID.ModelGuide_Friends);
        Hand.Wait(0.5f);
        // The guide alone doesn't unfold the list. That happens only when Reveal asks for one of
        // its entries.
        Hand.WaitForNode("RightList/BtnLayDown");
        MainForm.Reveal(entries[0]);
        Hand.WaitForNode("RightList/BtnPackUp");
        // The end of the guide is announced by hand, and the list must fold again because of it.
        GameEntry.Event.Fire(this, GuideEventArgs.Create(GuideMonment.GuideDone, GuideID.ModelGuide_Friends));
        Hand.Wait(0.1f);
        Hand.WaitForNode("RightList/BtnLayDown");

        // Works out from the entries which arrows are due and compares both ways: a missing arrow
        // fails as well as one too many.
        void AssertArrows()
        {
            float top = list.Position.Y;
            // A dot counts as hidden if its entry has faded below 0.4 or if the dot itself stands
            // above the upper edge, though the entry may still be seen in part.
            var hidden = entries.Where(entry => entry.HasRedDot && (entry.Alpha < 0.4f || entry.RedDotHeight > top)).ToArray();
            // Divides the hidden dots between the arrows. With the top at 100 and a height of 600
            // the middle is -200, so an entry at 150 asks for the upper arrow and one at -600 for
            // the lower.
            float middle = top - list.Height / 2;
            Assert.Equal(Array.Exists(hidden, entry => entry.Position.Y > middle), Hand.Find("RightList/UpRedDot") != null);
            Assert.Equal(Array.Exists(hidden, entry => entry.Position.Y < middle), Hand.Find("RightList/DownRedDot") != null);
        }
    }

    /// <summary>
    /// Three taps close, open and close the lock, and each has its own message.
    /// </summary>
    [Fact]
    public void A_padlock_says_at_each_tap_whether_it_is_closed()
    {
        EnterIslandWith((ThingId.Shell, -12, 12));
        TapMap(ScreenPointOf(-12, 12));
        foreach (string said in (string[])["Tips/PadlockOn", "Tips/PadlockOff", "Tips/PadlockOn"])
        {
            Hand.Tap("m_InfoBarPanel_LockFeaturesBtn_Obj");
            Hand.Wait(0.5f);
            Assert.Equal(Texts.Get(said), FormText.Of(Hand.WaitForNode("Toast")).Trim());
            // The new message must take the place of the last one, so quick taps don't pile up
            // messages that contradict each other.
            Assert.Single(GameEntry.UI.GetUIGroup(UIGroupId.Tips).Node.Children.OfType<TipInstance>(), static toast => toast.ActiveSelf);
        }
    }

    [Fact]
    public void The_top_tells_what_the_weather_does_and_what_the_map_measures()
    {
        EnterIslandAfter(static player => player.Data.Level = 12);
        Hand.Tap("BtnAttribute");
        Hand.WaitForNode(GameEntry.ConfigTable.Tables.DTItemCurrencyDef[(int)CurrencyType.Power].Desc);
        Hand.Tap("0.5,0.4");
        var weather = WeatherMgr.Instance.CurrDRWeather!;
        Hand.Tap("m_BtnWeather");
        Hand.WaitForNode(weather.Desc);
        // Holds for whichever weather there is: the sign must be there if it is rare, and missing
        // if not.
        Assert.Equal(weather.Rare, Hand.Find("m_RareWeatherEffectObj") != null);

        // A list that was packed up comes back.
        var list = Hand.WaitForNode("LeftList");
        float length = list.Size.Y;
        Hand.Tap("LeftList/BtnPackUp");
        Hand.Wait(1);
        // Folded, the list has almost no height. Unfolded, it must return to exactly the length
        // noted before.
        Assert.InRange(list.Size.Y, 0, 10);
        Hand.Tap("LeftList/BtnLayDown");
        Hand.Wait(1);
        Assert.Equal(length, list.Size.Y);

        // The clock stays folded on each map.
        Hand.Tap("m_TopBtnPackUp");
        Hand.Wait(1);
        Hand.GoTo(Map.Cloudrow);
        // The clock was folded on the island, and this button is only there while it is folded, so
        // the state has come along to the other map.
        Hand.WaitForNode("m_TopBtnLayDown");
        Hand.GoTo(Map.Island);

        // What ends the sidebar doesn't cover the other entrances.
        Hand.Tap("BtnSidebar");
        Hand.Wait(1);
        // The button of an entrance bears the name of its function. The sidebar is still out, and
        // the tap must reach the button nevertheless.
        Hand.Tap($"{GameFunctionType.GrowthPath}");
        Hand.WaitForNode("GrowthPathForm");
        Hand.CloseForms();

        // A long message stays longer, but not while others wait.
        TipsForm.ShowMessage(new string('m', 90));
        // A short message is gone after such a wait, as the next test shows, so one that still
        // stands has been given more time.
        Hand.Wait(4);
        Hand.WaitForNode("Toast");
        // Must be over before the next step, for this message would take one of the three places.
        Hand.WaitFor("its end", static () => Hand.Find("Toast") == null);

        // There is room for three messages; the fourth waits.
        for (int i = 1; i <= 4; i++)
        {
            // All four come without a frame between them, so none can have ended before the last
            // is asked for.
            TipsForm.ShowMessage($"Message {i}");
        }

        Assert.Null(Hand.Find("Message 4"));
        Hand.WaitForNode("Message 4");
    }

    /// <summary>
    /// Repeating a message must renew the one on the screen and not add another, and it must fade
    /// as usual once the taps end.
    /// </summary>
    [Fact]
    public void Whoever_taps_a_dead_button_again_and_again_reads_its_reason_once()
    {
        const string reason = "That way is closed.";
        EnterIsland();
        Hand.Wait(2);
        TipsForm.ShowMessage(reason);
        var toast = Hand.WaitForNode("Toast");
        // Twelve taps half a second apart take 6 seconds, longer than a short message stays by
        // itself. It can only last because each tap renews it.
        for (int tap = 0; tap < 12; tap++)
        {
            Hand.Wait(0.5f);
            TipsForm.ShowMessage(reason);
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.SoldOut);
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.SoldOut);
            Hand.RunFrame();
            // Two messages are allowed, the reason and the prompt, though the prompt is asked for
            // twice in a row. The first must also be the same node as at the start and fully
            // visible, not halfway through fading.
            Assert.Equal(
                (2, 1f),
                (
                    GameEntry.UI.GetUIGroup(UIGroupId.Tips).Node.Children.Count(static each => each is { Name: "Toast", ActiveSelf: true }),
                    toast.Alpha
                )
            );
        }

        Hand.Wait(4);
        Assert.Null(Hand.Find("Toast"));
    }

    /// <summary>
    /// The preview of a message must stay on its line, and what a player writes must not act as
    /// markup in it.
    /// </summary>
    [Fact]
    public void A_line_of_the_chat_is_short_and_harmless()
    {
        EnterIsland();
        Hand.Wait(1);
        // The chat opens with its condition.
        UserDataManager.Instance.SetLevel(99);
        Hand.Wait(0.1f);
        // Names and texts have limits of their own, and these aren't plain counts of characters:
        // "Evening Breeze" stays whole with 14, while the six characters of the Chinese name are
        // cut after four. A sticker becomes a word, and "<" becomes "‹", so that tags are shown as
        // text.
        foreach (
            var (name, text, line) in new[]
            {
                ("Momoko", "Hi, there", "Momoko:Hi, there"),
                ("Evening Breeze", "The kettle has boiled over, and the cat with it", "Evening Breeze:The kettle has boiled over,..."),
                ("桃子桃子桃子", "茶壶里的水开了吗", "桃子桃子...:茶壶里的水开了吗"),
                ("Momok", "<#Sprite>810101", "Momok:[sticker]"),
                ("<color=1>", "</color></color>!", "‹color=1>:‹/color>‹/color>!"),
            }
        )
        {
            GameEntry.Event.Fire(
                null,
                WorldChatEventArgs.Create(
                    new CHAT_MESSAGE
                    {
                        Type = 1,
                        NickName = name,
                        Message = text,
                    }
                )
            );
            // Gives the line time to change to the new message before it is read.
            Hand.Wait(2.1f);
            // Strip takes out the markup of the line itself. What stands before the name ends with
            // a bracket, and EndsWith leaves the rest of it open.
            Assert.EndsWith("]" + line, Markup.Strip(((Text)Hand.WaitForNode("ChatPreviewInfoText")).Value));
        }
    }

    /// <summary>
    /// The button is loaded while the game goes on, so the entrance can close before it arrives.
    /// Then it must not show, and no error may come of it.
    /// </summary>
    [Fact]
    public void An_entrance_may_close_while_its_button_is_on_the_way_but_a_closed_one_has_none()
    {
        EnterIsland();
        Hand.Wait(1);
        var entrances = EntranceMgr.Instance;
        Assert.False(entrances.IsUnlockEntrance(GameFunctionType.Lantern));
        // Some show from the beginning, in grey.
        Assert.True(((CommonEntryButton)Hand.WaitForNode("Illustrated")).IsGray);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Illustrated);
        Hand.Wait(0.1f);
        // Unlocking has to turn the same button from grey to coloured.
        Assert.False(((CommonEntryButton)Hand.WaitForNode("Illustrated")).IsGray);
        entrances.UnlockEntranceByEntranceId(GameFunctionType.Lantern);
        int late = Ask();
        // Makes sure the button is still on its way, or the closing below would test nothing
        // special.
        Assert.True(GameEntry.UISubView.IsLoadingUISubView(late));
        entrances.LockEntrance(GameFunctionType.Lantern);
        Hand.WaitFor("the button", () => GameEntry.UISubView.HasUISubView(late));
        // It has arrived, but hidden, as its entrance closed in the meantime.
        Assert.False(GameEntry.UISubView.GetUISubView(late)!.ActiveSelf);

        // The next button is there at once, before anybody hears that the entrance has closed.
        GameEntry.UISubView.TryCloseUISubView(late);
        Hand.Wait(0.1f);
        entrances.UnlockEntranceByEntranceId(GameFunctionType.Lantern);
        // Opened and closed within one frame, so whoever reacts to the opening finds the entrance
        // closed again.
        entrances.LockEntrance(GameFunctionType.Lantern);
        Hand.Wait(0.1f);
        Assert.Empty(Errors);
        // Who opens it twice closes it twice.
        entrances.UnlockEntranceByEntranceId(GameFunctionType.Lantern);
        entrances.UnlockEntranceByEntranceId(GameFunctionType.Lantern);
        Hand.WaitForNode("Lantern");
        entrances.LockEntrance(GameFunctionType.Lantern);
        Hand.Wait(0.1f);
        // After two openings, one closing isn't enough: the button must still be there, and goes
        // only with the second.
        Hand.WaitForNode("Lantern");
        entrances.LockEntrance(GameFunctionType.Lantern);
        Hand.Wait(0.1f);
        Assert.Null(Hand.Find("Lantern"));
        Ask();
        // Asking for the button of a closed entrance is a mistake of the caller and is logged.
        // Single also proves that none of the steps before has left an error.
        Assert.Contains("不能在未解锁时展示", Assert.Single(Errors));

        // Asks for the button directly, without looking whether the entrance is open, and returns
        // the id under which the view can be followed while it loads. MergeMainForm must be open,
        // as the button belongs to it.
        static int Ask() =>
            EntranceMgr.OpenEntryButton(
                new CommonEntryButtonParam(GameEntry.UI.GetUIForm(UIFormId.MergeMainForm)!, GameFunctionType.Lantern, 1)
            );
    }
}
