using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>The first hour as its guides tell it, for somebody who does what is shown, and nothing else.</summary>
public sealed class FirstHourTest : PlayTest
{
    private const int c_LevelAfterAnHour = 9;

    private static GuideManager Guides => GuideManager.Instance;

    protected override bool HasElves => true;

    [Fact]
    public void Its_guides_lead_from_the_first_line_to_the_ninth_level_and_hold_nobody()
    {
        Game.IsGuided = true;
        Start();
        Hand.Get("PlotStoryForm");
        // Whoever reads slowly finds everything as it lay.
        Hand.Wait(40);
        var player = new OrdinaryPlayer(Hand);
        Assert.True(player.FollowAll(), $"{Guides.currentGuideId} goes on and on.");
        Assert.Equal([GuideID.NewUser_1, GuideID.NewUser_2, GuideID.NewUser_3, GuideID.NewUser_4], player.Guide.Followed.Take(4));
        for (int level = UserDataManager.Instance.GetLevel() + 1; level <= c_LevelAfterAnHour; level++)
        {
            int target = level;
            Assert.NotNull(GMManager.Instance);
            GMManager.C_GM_Reward((int)CurrencyType.Exp, GameEntry.ConfigTable.Tables.DTPlayerLevel.DataList.First(row => row.PlayerLevel == target - 1).Exp, 1);
            Hand.WaitFor($"level {level}", () => UserDataManager.Instance.GetLevel() >= target);
            Assert.True(player.FollowAll(), $"{Guides.currentGuideId} goes on and on at level {level}.");
        }
        // Each new part of the game has shown its door.
        Assert.All([GuideID.ModelGuide_Illustrated, GuideID.ModelGuide_Backpack, GuideID.ModelGuide_DailyTask], door => Assert.Contains(door, player.Guide.Followed));
        Assert.False(Guides.IsGuideRunning);
        Hand.WaitForIsland();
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
            Hand.WaitFor($"the end of {guide}", () =>
            {
                follower.Follow();
                return Guides.currentGuideId != guide;
            });
        }
        Assert.True(new OrdinaryPlayer(Hand).FollowAll());
        Assert.False(Guides.IsGuideRunning);
        Hand.WaitForIsland();
    }

    private void StartPastStory()
    {
        Start();
        Hand.Get("PlotStoryForm");
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
        Hand.WaitForIsland();
    }
}
