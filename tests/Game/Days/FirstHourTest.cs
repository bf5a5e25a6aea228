using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>The first hour as its guides tell it, for somebody who does what is shown, and nothing else.</summary>
public sealed class FirstHourTest : PlayTest
{
    private const int c_LevelAfterAnHour = 11;
    private const int c_LevelWithAllDoors = 23;

    private static GuideManager Guides => GuideManager.Instance;

    protected override bool HasElves => true;

    [Fact]
    public void Its_guides_lead_from_the_first_line_to_the_last_door_and_hold_nobody()
    {
        Game.IsGuided = true;
        StartGame();
        Hand.WaitForNode("PlotStoryForm");
        // Also those that the tap which ends a story follows at once.
        HashSet<GuideID> shown = [];
        Scope.Program.Subscribe<GuideEventArgs>(e => shown.Add(e.GuideID));
        // Whoever reads slowly finds everything as it lay.
        Hand.Wait(40);
        var player = new OrdinaryPlayer(Hand);
        Assert.True(player.FollowGuides(), $"{Guides.currentGuideId} goes on and on.");
        Assert.Equal([GuideID.NewUser_1, GuideID.NewUser_2, GuideID.NewUser_3, GuideID.NewUser_4], player.Guide.Followed.Take(4));
        Assert.NotNull(GMManager.Instance);
        var tables = GameEntry.ConfigTable.Tables;
        for (int now = UserDataManager.Instance.GetLevel(), level; now < c_LevelWithAllDoors; now = level)
        {
            level = now < c_LevelAfterAnHour ? now + 1 : c_LevelWithAllDoors;
            GMManager.C_GM_Reward(
                (int)CurrencyType.Exp,
                tables.DTPlayerLevel.DataList.Where(row => row.PlayerLevel >= now && row.PlayerLevel < level).Sum(static row => row.Exp),
                1
            );
            Hand.WaitFor($"level {level}", () => UserDataManager.Instance.GetLevel() >= level);
            Assert.True(player.FollowGuides(), $"{Guides.currentGuideId} goes on and on at level {level}.");
        }

        // Doors that stand on one map alone wait until the player is there again.
        foreach (int map in (int[])[Map.Island, Map.Cloudrow, Map.Island])
        {
            Hand.GoTo(map);
            Assert.True(player.FollowGuides());
        }

        // Each new part of the game has shown its door, and behind it somebody says hello, at the latest the next time.
        Assert.Empty(
            tables
                .DTPlayerLevel.DataList.Where(static row => row.PlayerLevel <= c_LevelWithAllDoors)
                .SelectMany(static row => row.UnlockGuide)
                .Except(shown)
        );
        foreach (var door in Unheard().Select(static hello => Enum.Parse<GameFunctionType>($"{hello.GuideID}".Split('_')[1])).ToArray())
        {
            EntranceMgr.Instance.OpenUIForm(door);
            Assert.True(player.FollowGuides());
        }

        // Achievements lie behind the tasks of the day.
        Assert.Equal([GuideID.ModelGuide_Achievement_Plot], Unheard().Select(static hello => hello.GuideID));
        EnterIsland();
        // Nobody is told anything twice.
        player = new OrdinaryPlayer(Hand);
        Assert.True(player.FollowGuides());
        Assert.Empty(player.Guide.Followed);
        Assert.False(Guides.IsGuideRunning);

        static IEnumerable<GuideConfig> Unheard() =>
            GameEntry.ConfigTable.Tables.DTGuide.DataList.Where(static row =>
                $"{row.GuideID}".StartsWith("ModelGuide_", StringComparison.Ordinal)
                && row.steps is [{ isPlot: true }]
                && !Guides.IsGuidePlayed(row.GuideID)
            );
    }

    [Fact]
    public void A_restart_in_the_middle_of_any_step_goes_on_soundly()
    {
        Game.IsGuided = true;
        StartPastStory();
        HashSet<GuideID> seen = [];
        for (int i = 0; i < 8 && !seen.Contains(GuideID.NewUser_4); i++)
        {
            // Whoever has reached the second level needs no leading any more.
            if (UserDataManager.Instance.GetLevel() > 1 && !Guides.IsGuideRunning)
            {
                break;
            }

            Hand.WaitFor("the finger", static () => Guides.m_StartFinger);
            var guide = Guides.currentGuideId;
            if (seen.Add(guide))
            {
                StartPastStory();
                continue;
            }

            var follower = new GuideFollower(Hand);
            Hand.WaitFor(
                $"the end of {guide}",
                () =>
                {
                    follower.Follow();
                    return Guides.currentGuideId != guide;
                }
            );
        }

        Assert.True(new OrdinaryPlayer(Hand).FollowGuides());
        Assert.False(Guides.IsGuideRunning);
        Hand.WaitForIsland();
    }

    private void StartPastStory()
    {
        StartGame();
        Hand.WaitForNode("PlotStoryForm");
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
        Hand.WaitForIsland();
    }
}
