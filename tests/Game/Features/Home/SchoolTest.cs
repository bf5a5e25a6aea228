/*
 * Plays the school's tech tree through the running client by taps and waits, then compares what
 * the board shows with what the client holds. Two tests enter an island and walk to the street
 * first, because School and Straight look up the live building on each read. Grow starts a batch
 * at the patch before and after a study, so that its two waiting times can be compared. The last
 * test needs no island and hands made-up rows straight to TechTreeForm.HideLines.
 */
using System.Runtime.CompilerServices;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The school's board, from an open book to a faster vegetable patch.</summary>
public sealed class SchoolTest : PlayTest
{
    /// <summary>
    /// The same number is written out in the names "Tech11" and "TechTree.11", so they have to
    /// change together.
    /// </summary>
    private const int c_Straight = 11;

    /// <summary>
    /// Looked up anew on each read, so it still finds the building after StopGame and a second
    /// entry. Use it only once the school stands on the loaded map.
    /// </summary>
    private static TechTreeBuildItemCtrl School => BuildingMgr.Instance.GetBuild<TechTreeBuildItemCtrl>(BuildType.TechTree)!;
    private static TechTreeNode Straight => School.GetTechTreeNode(c_Straight)!;

    protected override bool IsLoginRepeated => true;

    [Fact]
    public void A_book_is_read_while_nobody_plays_and_what_it_says_makes_the_patch_faster()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            player.Pushes.Clear();
        });
        Hand.GoTo(Map.Cloudrow);
        // The baseline has to be taken before the study. The batch it starts stays in the queue.
        int before = Grow();
        OpenBoard();
        Assert.Equal(1, Marks("TechTree.11"));
        // One that builds on another isn't opened yet.
        Hand.Tap("Tech21");
        Hand.WaitForNode(nameof(TechLevelUpForm));
        Hand.Wait(1);
        Hand.Tap("m_CantLevelUpState");
        Hand.WaitForNode(Texts.Get("Error/901004"));
        // Both the message and the form behind it are closed before the next tap goes to the
        // board.
        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        GameEntry.UI.CloseUIForm(UIFormId.TechLevelUpForm);
        Hand.Wait(1);
        Hand.Tap("Tech11");
        Hand.WaitForNode(nameof(TechLevelUpForm));
        Hand.Wait(1);
        // Works out what must be left before anything is paid: with 50 held and 20 needed, 30 is
        // expected. An item listed twice in LvUpItem would make ToDictionary throw.
        var price = Straight.TargetDRTechTree!.LvUpItem.ToDictionary(
            static need => need.ID,
            static need => GameResourceMgr.GetResourceNum(need.ID) - need.Num
        );
        Hand.Tap("m_CanLevelUpState");
        Hand.WaitFor("the open book", static () => Straight.IsStudying);
        Assert.All(price, static left => Assert.Equal(left.Value, GameResourceMgr.GetResourceNum(left.Key)));
        Hand.Wait(2);
        // The time left is formatted again at each try, because it changes while the test waits.
        // The level stays 0 during the study.
        Hand.WaitFor(
            "how long it takes",
            () => Pinned() == (0, Texts.Get("UI/TechDef/Btn/Studying"), TimeUtility.FormatNowLeftTime_DayCh(Straight.StudyEndTime), false)
        );
        Hand.Tap("Tech12");
        Hand.WaitForNode(Texts.Get("UI/TechDef/Tip/Studying"));
        Assert.Equal((0, 1, 0), (Marks("TechTree"), Marks("BuildItem.600007.Studying"), Marks("BuildItem.600007.StudyEnd")));
        // Read while the game still runs, since Straight needs the loaded building.
        int seconds = Straight.StudyWaitTime;
        StopGame();
        // Keeps the study unfinished at the next login: of 3,600 seconds, 3,500 would pass with
        // the game stopped and 100 would remain.
        const int rest = 100;
        WallClock.Skip(TimeSpan.FromSeconds(seconds - rest));
        EnterIsland();
        Hand.GoTo(Map.Cloudrow);
        Assert.Equal((true, 0), (Straight.IsStudying, Marks("BuildItem.600007.StudyEnd")));
        // The last page is read while the player looks on.
        WallClock.Skip(TimeSpan.FromSeconds(rest));
        Hand.WaitFor("its end", static () => (Straight.IsStudyEnd, Marks("BuildItem.600007.StudyEnd")) == (true, 1));
        OpenBoard();
        // The end of the study alone does not raise the level: it is still 0 until the tap below.
        // The bar is still there, with an empty caption.
        Assert.Equal((0, Texts.Get("UI/TechDef/Btn/HaveALook"), "", true), Pinned());
        Hand.Tap("Tech11");
        Hand.WaitFor("the first level", static () => Straight.Level == 1);
        Hand.Wait(0.5f);
        // The nulls mean that no text follows the level and that the bar is gone. The red dot
        // stays although StudyEnd is back to 0, as TechTree.11 is marked again.
        Assert.Equal((1, null, null, true), Pinned());
        Assert.Equal((1, 0), (Marks("TechTree.11"), Marks("BuildItem.600007.StudyEnd")));
        Hand.Tap("BtnClose");
        Hand.WaitFor("the street", static () => Hand.Find(nameof(TechTreeForm)) == null);
        int after = Grow();
        Assert.True(after < before, $"{after} instead of {before} seconds");
        BuildingMgr.Instance.GetBuild(HouseId.Patch)!.OpenBuildForm();
        // The form has to show the same shortened time that the batch was given.
        Hand.WaitForNode($"{Texts.Get("UI/Overview/Make")} · {TimeUtility.SecondToHHMMSS(after)}");
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_school_from_the_fog_asks_for_its_repair_and_then_teaches_at_once()
    {
        const int area = 106;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 40;
            Vantry.Server.Feature.RunDueEvents(player);
            player.Get<HomeData>().IsGreeted = true;
            House.Find(player, HouseId.Hut)!.Value.Data.Level = 6;
            // Opens the Comfort1 areas with a lower ID than 106, and leaves 106 itself to be
            // opened through the client below.
            foreach (
                var fog in World.Tables.DTFogArea.DataList.Where(static fog => fog.UnlockCondition == Condition.Comfort1 && fog.Id < area)
            )
            {
                Street.OpenArea(player.Street, fog.Id);
            }

            // A clearing of 60 seconds that began 60 seconds ago is due right now, so the area can
            // be unlocked without skipping time.
            player.Get<HomeData>().Clearings[area] = new ClearingData { StartedAt = World.Now - 60, Seconds = 60 };
            foreach (int thing in (int[])[702001, 702004, 702006])
            {
                player.Give(thing, 9, new CommonMap.RESOURCE());
            }

            player.Give((int)CurrencyType.CopperCoin, 2000, new CommonMap.RESOURCE());
            player.Pushes.Clear();
        });
        Hand.GoTo(Map.Cloudrow);
        Assert.False(FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.TechTree));
        FogMgr.UnlockFogArea(FogMgr.Instance.GetFogArea(area)!);
        Hand.WaitFor("the school", static () => BuildingMgr.Instance.GetBuild<TechTreeBuildItemCtrl>(BuildType.TechTree) != null);
        Hand.Wait(3);
        // While the school is a ruin, its entrance leads to the repair form instead of the board.
        Assert.True(EntranceMgr.Instance.OpenUIForm(GameFunctionType.TechTree));
        Hand.WaitForNode(nameof(BuildingRestorationForm));
        Hand.Wait(1);
        Hand.Tap("BtnRestoration");
        Hand.WaitFor("a whole school", static () => School.BuildInfo.Level == 1);
        Assert.True(FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.TechTree));
        Hand.Wait(2);
        OpenBoard();
        // What the server refuses, it tells anew; the board goes on with that.
        var known = School.TechTreeInfo;
        School.Study(1199);
        Hand.WaitFor("what the server knows", () => School.TechTreeInfo != known);
        Hand.Tap("Tech11");
        Hand.WaitForNode(nameof(TechLevelUpForm));
        Hand.Wait(1);
        Hand.Tap("m_CanLevelUpState");
        Hand.WaitFor("the open book", static () => Straight.IsStudying);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Outer_ways_begin_and_end_at_a_study()
    {
        TechTreeFormItemModel[] rows =
        [
            .. Enumerable.Range(1, 6).Select(static layer => new TechTreeFormItemModel(layer, static _ => { })),
        ];
        foreach (int layer in (int[])[2, 4])
        {
            // No constructor runs, so the node's fields hold their defaults. That is enough as
            // long as HideLines needs no more than the presence of a node.
            rows[layer - 1].Cells[0].TechTreeNode = (TechTreeNode)RuntimeHelpers.GetUninitializedObject(typeof(TechTreeNode));
        }

        TechTreeForm.HideLines(rows);
        // With nodes in layers 2 and 4, the outer line shows in rows 2 and 3 and is hidden in 4,
        // where the last study is. The cells at index 1 keep their line though they hold no node.
        Assert.Equal([2, 3], rows.Where(static row => !row.Cells[0].IsNotShowLine).Select(static row => row.Layer));
        Assert.All(rows, static row => Assert.False(row.Cells[1].IsNotShowLine));
    }

    // What the board says under a study: its level, how it goes, and how long still; and whether it wants a tap.
    private (int, string?, string?, bool) Pinned()
    {
        var cell = Hand.WaitForNode("Tech11").Parent!;
        List<Text> words = [];
        cell.GetAllInChildren(words);
        // Finds the level by its ending: with a highest level of 5, "1/5" gives 1, and the text
        // after it is the state. If no text ends so, the index is -1 and the read below throws.
        int level = words.FindIndex(static word => word.Value.EndsWith($"/{Straight.TechDef.MaxLevel}", StringComparison.Ordinal));
        return (
            int.Parse(words[level].Value.Split('/')[0]),
            words.ElementAtOrDefault(level + 1)?.Value,
            cell.GetInChildren<Bar>()?.Caption,
            cell.GetInChildren<RedDot>() != null
        );
    }

    private void OpenBoard()
    {
        // Needs a repaired school, because the same entrance opens BuildingRestorationForm for a
        // ruin.
        Assert.True(EntranceMgr.Instance.OpenUIForm(GameFunctionType.TechTree));
        Hand.WaitForNode(nameof(TechTreeForm));
        Hand.Wait(1);
    }

    // How long the patch takes for its next batch.
    private int Grow()
    {
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!;
        // The new batch appears some time after Production is called, so the wait compares with
        // the count from before.
        int count = patch.ProductInfo.ProductQueue.Count;
        patch.Production(HomeItemId.Carrot);
        Hand.WaitFor("a batch", () => patch.ProductInfo.ProductQueue.Count > count);
        // Takes the batch with the highest key as the one just added.
        return patch.ProductInfo.ProductQueue.Values.MaxBy(static batch => batch.Key)!.WaitTime;
    }

    private static int Marks(string path) => GameEntry.RedDot.GetValue(path);
}
