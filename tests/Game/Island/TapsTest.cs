/*
 * Taps one of each special kind of thing and checks what the client says and opens, on the
 * player's own island, as a guest on another one, and through the buttons of the info bar.
 * LayOneOfEach puts the kinds of s_Kinds on the board on the server's side, and the first two
 * tests then walk through the same list. TapTwice turns the answers to two taps into one text for
 * the snapshot, using Over to tell what floats over the board before and after. The other tests
 * choose a thing first and then follow a button or the task above the bar.
 */
using System.Numerics;
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Taps.txt tells what each kind of thing says of itself when it is tapped, and what comes of a second tap.</summary>
public sealed class TapsTest : PlayTest
{
    /// <summary>
    /// Listed in s_Kinds and treated apart in LayOneOfEach, which gives this kind an overflow of
    /// 70.
    /// </summary>
    private const int c_Spilled = 200191;

    // One of each that is told otherwise, or does something of its own. The last floats a button over others, and the very last lends them rights.
    private static readonly int[] s_Kinds =
    [
        ThingId.Shell,
        210104,
        210701,
        210401,
        ThingId.SandBucket,
        211301,
        210501,
        300101,
        250201,
        241001,
        222001,
        ThingId.ElfHouse,
        220202,
        220301,
        221001,
        221101,
        221201,
        ThingId.BuildingPlot,
        330101,
        211201,
        230201,
        230301,
        230501,
        590001,
        c_Spilled,
        ThingId.CopyJar,
        350201,
        310101,
        311001,
        400001,
        500101,
        500201,
        221301,
        230601,
    ];

    [Fact]
    public void Each_kind_of_thing_tells_what_it_is_and_what_can_be_done_with_it()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            LayOneOfEach(player);
        });
        // This form comes by itself after the start. It has to be up before the first tap, so that
        // TapTwice closes it and it isn't taken for an answer to a thing.
        Hand.WaitFor("what the stars bring", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        var album = new SnapshotFile("Taps");
        foreach (int kind in s_Kinds)
        {
            var item = ItemMgr.Instance.GetItems(kind)![0];
            album.Add(item.ItemDef.Name, TapTwice(item));
        }

        // Compares the texts of all kinds only after the last one has been tapped, so one changed
        // text doesn't hide the others.
        album.AssertSame();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Guests_see_things_answer_but_can_use_none()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        using var host = new TestPlayer(Game.ServerUrl, "somebody else");
        WaitForTask(host.Login());
        // The things are laid on the other player's island on the server before the visit, so the
        // guest loads them with the map.
        ActOnServer(player => LayOneOfEach(player.People[host.UserId]));
        FriendManager.Instance.VisitFriendMap(host.UserId, []);
        // The map must be loaded, its form active and the transition gone. Before that a tap could
        // land on something other than the board.
        Hand.WaitFor(
            "the other island",
            static () =>
                MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
                && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );
        HideFigure();
        // The loop reads the entity of each thing without a check for null, so all of them have to
        // exist first.
        Hand.WaitFor("its things", static () => s_Kinds.All(static kind => ItemMgr.Instance.GetItems(kind)?[0].Entity != null));
        // Described before the first tap and compared after the last, to show that nothing was
        // used, moved or taken.
        string board = DescribeBoard();
        var before = Over();
        foreach (int kind in s_Kinds)
        {
            var item = ItemMgr.Instance.GetItems(kind)![0];
            GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(item.X, item.Y));
            for (int tap = 0; tap < 2; tap++)
            {
                TapMap(Hand.ScreenPointOf(item));
                // A scale above 1.02 is the sign that the thing felt the tap, though a guest can
                // do nothing with it.
                Hand.WaitFor($"{item.ItemDef.Name} to bounce", () => item.Entity!.AnimComponent.AnimTarget.LocalScale.X > 1.02f);
                // Gives the bounce time to end, so that the second tap is judged by a bounce of
                // its own.
                Hand.Wait(0.4f);
            }

            // Only how far a building site is.
            Assert.Equal(kind == ThingId.BuildingPlot ? 1 : 0, Over().Except(before).Count());
            // Taken anew for each kind, so the next one answers only for what it adds itself.
            before = Over();
        }

        Assert.Equal(board, DescribeBoard());
        // The visitor's form must still be on top and no dialog open, even after second taps that
        // would open something at home.
        Assert.True(GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm is FriendMapForm && GameEntry.UI.IsIdle(UIGroupId.Dialog));
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_buttons_about_a_thing_and_in_its_bar_do_what_they_say()
    {
        const int pond = 500101;
        EnterIslandWith((pond, -13, 12), (ThingId.Shell, -16, 13), (ThingId.Shell, -16, 15));
        // The level is raised only after the things lie there, by entering a second time. The
        // reward form this brings is awaited and closed before any tap.
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.WaitFor("what the stars bring", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        Hand.CloseForms();
        foreach (
            var (button, form) in ((string, UIFormId)[])
                [
                    ("m_InfoBarPanel_UpLevelFeaturesBtn_Obj", UIFormId.ItemStarUpForm),
                    ("m_InfoBarPanel_IllustratedFeaturesBtn_Obj", UIFormId.IllustratedForm),
                    ("BtnStarUp", UIFormId.StarUpForm),
                ]
        )
        {
            Select(-13, 12);
            Hand.WaitForNode("Still Pond Level 1");
            // This button floats over the thing on the map, while the other two belong to the bar
            // and are found as ordinary nodes.
            if (button == "BtnStarUp")
            {
                TapFloatingButton(button);
            }
            else
            {
                Hand.Tap(button);
            }

            Hand.WaitFor($"{form}", () => GameEntry.UI.HasUIForm(form));
            Hand.Wait(0.5f);
            GameEntry.UI.GetUIForm(form)!.Close();
            // A closed form isn't enough: popups must be possible again before the next round
            // begins.
            Hand.WaitFor("the island", () => !GameEntry.UI.HasUIForm(form) && GameEntry.UIPopupMgr.CanPopup);
            // Ends the selection, so the bar waited for in the next round is a new one and not the
            // one left over.
            GameEntry.GameEntityMoverManager.DeSelect();
            Hand.WaitFor("no bar", static () => Hand.Find("m_InfoBarPanelTrans") == null);
        }

        SettingManager.Instance.SetMagnetBtnShow(true);
        SettingManager.Instance.SetBackpackBtnShow(true);

        // The bar goes on with whatever is tapped next, and comes back after Escape has left what was selected.
        Select(-13, 12);
        Hand.Tap("m_InfoBarPanel_UpLevelFeaturesBtn_Obj");
        Hand.WaitForNode(nameof(UIFormId.ItemStarUpForm));
        Hand.Wait(0.5f);
        Hand.Press(Key.Escape);
        Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.ItemStarUpForm) && GameEntry.UIPopupMgr.CanPopup);
        // Shell, pond and shell again are selected with no pause between, so the bar has to change
        // its words each time instead of keeping the old ones.
        Select(-16, 13);
        Hand.WaitForNode("Shell Level 1");
        Select(-13, 12);
        Hand.WaitForNode("Still Pond Level 1");
        Select(-16, 13);
        Hand.WaitForNode("Shell Level 1");
        TapFloatingButton("BtnMagnet");
        TapFloatingButton("ConfirmClick/Btn");
        Hand.WaitForNode(Texts.Get("UITips/1101009"));
        // Starts over without a selection, so that the next tap on the shell selects it afresh.
        GameEntry.GameEntityMoverManager.DeSelect();
        Select(-16, 13);
        TapFloatingButton("BtnBackpack");
        Hand.WaitFor("it in the bag", static () => BackpackMgr.Instance.TravellingBagDic.Count == 1 && ItemAt(-16, 13) == null);
        // With its floating button switched off, the bag is reached through the bar instead. The
        // second shell goes that way.
        SettingManager.Instance.SetBackpackBtnShow(false);
        Select(-16, 15);
        Hand.Tap("m_InfoBarPanel_BackpackBtn_Obj");
        Hand.WaitFor("the other", static () => BackpackMgr.Instance.TravellingBagDic.Count == 2 && ItemAt(-16, 15) == null);
        Hand.WaitFor("no bar", static () => Hand.Find("m_InfoBarPanelTrans") == null);
        AssertServerAgrees();
        // Both shells must still be in the bag after the comparison with the server.
        Assert.Equal(2, BackpackMgr.Instance.TravellingBagDic.Count);
        Assert.Empty(Errors);

        void Select(int x, int y)
        {
            // The camera moves first, because the point on the screen depends on where it stands.
            GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(x, y));
            TapMap(ScreenPointOf(x, y));
        }
    }

    [Fact]
    public void The_task_above_the_bar_stays_under_a_slow_finger()
    {
        EnterIslandWith((ThingId.Shell, -16, 13));
        EnterIslandAfter(static player => player.Data.Level = 4);
        Hand.CloseForms();
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(-16, 13));
        TapMap(ScreenPointOf(-16, 13));
        Hand.WaitForNode("Shell Level 1");
        Hand.Wait(0.5f);
        // Read while the bar is up, because this is where the player would see the button.
        var task = Hand.ScreenPointOf("m_Bottom_MainTaskButton");
        // Start and end are the same, so this is a press held for 0.1 seconds and not a drag. The
        // button must still lie under the finger when it is lifted.
        Hand.Drag(task, task, 0.1f);
        Hand.WaitFor("what it tells of", static () => GameEntry.UI.HasUIForm(UIFormId.MainTaskForm));
        Hand.WaitFor("no bar", static () => Hand.Find("m_InfoBarPanelTrans") == null);
    }

    [Fact]
    public void A_reward_above_the_bar_is_taken_by_one_tap()
    {
        EnterIslandWith((ThingId.Shell, -16, 13));
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 4;
            // Sets the task on the server with a count at which the client offers the button for a
            // completed task.
            player.Get<Vantry.Server.ChapterTasksData>().Island = new Vantry.Server.TaskData { TaskId = 250012, Count = 6 };
        });
        Hand.CloseForms();
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(-16, 13));
        TapMap(ScreenPointOf(-16, 13));
        Hand.WaitForNode("Shell Level 1");
        Hand.Wait(1.5f);
        // One tap has to do, although a thing is selected and its bar is open.
        Hand.Tap("m_Bottom_MainTaskCompleteButton");
        Hand.WaitFor("the reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
    }

    private static void LayOneOfEach(Vantry.Server.Player player)
    {
        player.Island.Items.ToList().ForEach(player.Island.Remove);
        // Zip gives each kind the next tile of status 1 and stops at the shorter of the two lists.
        foreach (var (kind, land) in s_Kinds.Zip(player.Data.Tiles.Where(static tile => tile.Status == 1)))
        {
            var item = player.Island.Create(kind, new COORD { X = land.X, Y = land.Y });
            // A building plot and a copy jar refer to a second kind, here an elf house and a
            // shell. All others keep what Create has set.
            item.ItemConfigId = kind switch
            {
                ThingId.BuildingPlot => ThingId.ElfHouse,
                ThingId.CopyJar => ThingId.Shell,
                _ => item.ItemConfigId,
            };
            // The jar gets an hour from now, so it doesn't run out during the test. Other things
            // keep their time.
            item.ExpireTime = kind == ThingId.CopyJar ? (uint)World.Now + World.Hour : item.ExpireTime;
            item.OverflowCurrencyQuantity = kind == c_Spilled ? 70 : 0;
        }
    }

    private string TapTwice(ItemCtrl item)
    {
        // Begins without a selection, since otherwise the first tap could count as the second one
        // on the thing before.
        GameEntry.GameEntityMoverManager.DeSelect();
        // The condition closes the forms each time it is asked, so it ends only when nothing new
        // has come up and bar, mask and toast are gone.
        Hand.WaitFor(
            "the island alone",
            static () =>
            {
                // More may still come of what was tapped before.
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                return GameEntry.UIPopupMgr.CanPopup
                    && Hand.Find("m_ClickMask") == null
                    && Hand.Find("m_InfoBarPanelTrans") == null
                    && Hand.Find("Toast") == null;
            }
        );
        // Their buttons would take some taps.
        FogMgr.Instance.HideFogUnlockSignUI();
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(item.X, item.Y));
        // What already floats is left out later by Except, so only what this tap has brought is
        // recorded.
        var before = Over();
        // Measured once the camera stands still over the thing, and used for both taps.
        var place = Hand.ScreenPointOf(item);
        TapMap(place);
        Hand.Wait(0.8f);
        List<string> seen =
        [
            FormText.Of(Hand.Find("m_InfoBarPanelTrans")),
            .. Over().Except(before).Select(static over => FormText.Of(((WorldCanvas)over.Node).Content)),
        ];
        // Each active tag in the bar is clicked directly, and the last child of the bar is read as
        // its explanation. Without tags the loop is skipped.
        foreach (var sign in Hand.Find("InfoBarTags")?.Children.OfType<Button>().Where(static sign => sign.ActiveSelf) ?? [])
        {
            sign.OnClick(new PointerEvent());
            seen.Add(FormText.Of((UINode)Hand.Find("m_InfoBarPanelTrans")!.Children[^1]));
        }

        TapMap(place);
        Hand.Wait(1.2f);
        // Parts the answers to the first tap from those to the second within the one text.
        seen.Add("AGAIN");
        // Only the part after the last slash is kept, so a form named "A/B/StarUpForm" is noted as
        // "StarUpForm".
        seen.AddRange(
            ((UIGroupId[])[UIGroupId.Default, UIGroupId.Dialog])
                .SelectMany(static group => GameEntry.UI.GetUIGroup(group).Forms)
                .Select(static form => form.AssetName.Split('/')[^1])
        );
        seen.Add(FormText.Of(Hand.Find("Toast")));
        return string.Join(FormText.Gap, seen);
    }

    /// <summary>
    /// Returns an array and not a query, so that a list taken before a tap stays as it was while
    /// entities come and go.
    /// </summary>
    private static EntityUI[] Over() => [.. GameEntry.Entity.All.OfType<EntityUI>().Where(static each => each.Available)];
}
