using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Small games, played as a player would.</summary>
public sealed class MiniGamesTest : PlayTest
{
    private const int c_Pairs = 101, c_Case = 590001, c_Wrong = 80;

    private MiniGameRating? m_Rating;

    private GamePlayer Player => new(Hand);

    [Fact]
    public void Three_games_a_day_are_rewarded_once()
    {
        EnterHouse();
        var house = MiniGameMgr.Instance;
        int diamonds = UserDataManager.Instance.GetDiamond();
        Hand.Tap("BtnSidebar");
        Hand.Wait(0.7f);
        Hand.Tap("Game House");
        Hand.Get(nameof(MiniGameCollectionForm));
        MiniGameMgr.LaunchMiniGame(c_Pairs, null, rating => house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, rating));
        Player.Play();
        Hand.WaitFor("the first game", () => house.TodayCompletedMinigameNum == 1);
        Assert.Null(Hand.Find(nameof(FlopMiniGameForm)));

        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.D);
        // Nobody plays two at once.
        Hand.Wait(MiniGameRules.Shortest + 1);
        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.C);
        Hand.WaitFor("the second game", () => house.TodayCompletedMinigameNum == 2);
        Assert.False(house.CanReceiveDailyReward);
        Hand.Wait(MiniGameRules.Shortest + 1);
        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.B);
        Hand.WaitFor("the third game", () => house.CanReceiveDailyReward);
        Hand.Tap("BtnDailyTask");
        Hand.WaitFor("the reward", () => house.IsReceiveDailyReward);
        Assert.True(UserDataManager.Instance.GetDiamond() > diamonds);

        Leave();
        Enter();
        Assert.True(MiniGameMgr.Instance.IsReceiveDailyReward);
        Assert.Equal(3, MiniGameMgr.Instance.TodayCompletedMinigameNum);
        WallClock.Skip(TimeSpan.FromHours(15));
        Hand.WaitFor("another day", static () => MiniGameMgr.Instance is { IsReceiveDailyReward: false, TodayCompletedMinigameNum: 0 });
        Assert.Empty(Errors);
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
        Hand.Tap("BtnConfirm");
        Hand.Wait(4);
        Hand.TapAt(Hand.PlaceOf(GamePlayer.All<FlopMiniGameFormCard>()[0]));
        Hand.Wait(0.8f);
        Assert.Equal(1, FacesUp());

        Hand.Tap("BtnPauseGame");
        Hand.Wait(0.7f);
        Hand.Tap("BtnCancel");
        Hand.Get(nameof(MiniGameSettlementForm));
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
        Player.Play();
        Hand.WaitFor("the rating", () => m_Rating != null);
        Assert.True(m_Rating <= expected, $"{m_Rating}");
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(201)]
    [InlineData(401)]
    public void Who_touches_everything_else_loses(int game)
    {
        EnterHouse();
        Launch(game);
        Hand.Wait(3);
        for (int i = 0; i < c_Wrong && Hand.Find(nameof(MiniGameSettlementForm)) == null; i++)
        {
            if (NextWrong() is { } wrong)
            {
                Hand.TapAt(Hand.PlaceOf(wrong));
            }
            Hand.Wait(0.5f);
        }
        Hand.Get(nameof(MiniGameSettlementForm));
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
        Assert.Contains(GamePlayer.All<BuildMiniGameFormPaPa>(),
            static piece => piece.Parent!.Name == "m_PaPaContainer" && Hand.PlaceOf(piece).Y is > 100 and < 600);
        Player.GiveUp();
        Hand.Get(nameof(MiniGameSettlementForm));
        Hand.Wait(0.7f);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the rating", () => m_Rating != null);
        Assert.Equal(MiniGameRating.A, m_Rating);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_game_case_opens_when_its_game_is_won()
    {
        EnterWith((c_Case, -13, 13));
        var item = ItemMgr.Instance.ItemDic.Values.Single();
        var entity = (MiniGameEntity)item.Entity!;
        entity.UseItem();
        Hand.Get("BtnStartGame");
        GameEntry.UI.CloseUIForm(UIFormId.MiniGameStartForm);
        entity.OnGameOver(MiniGameRating.D);
        entity.OnGameOver(MiniGameRating.A);
        Hand.WaitFor("the case to open", () => ItemMgr.Instance.GetItem(item.Info.ItemId) == null);
        Assert.Empty(Errors);
    }

    private void EnterHouse()
    {
        EnterAfter(static player => player.Data.Level = 16);
        Hand.Wait(2);
    }

    private void Launch(int game)
    {
        MiniGameMgr.LaunchMiniGame(game, null, rating => m_Rating = rating);
        Hand.Wait(0.5f);
    }

    // Something nobody asks for, or a bush that can be searched and has no elf.
    private static UINode? NextWrong()
    {
        var wanted = GamePlayer.All<FindDiffMiniGameFormListItem>();
        var thing = GamePlayer.All<FindDiffMiniGameFormGridItem>().Find(item => wanted.TrueForAll(target => target.ConfigId != item.ConfigId));
        var bush = GamePlayer.All<FindElfMiniGameFormItem>().Find(static bush => GamePlayer.All<Button>().Exists(button => button.Parent == bush && button.IsEnabled)
            && !bush.Children.Any(static node => node.Name == nameof(UIEntityAnchoring)));
        return (UINode?)thing ?? bush;
    }

    private static int FacesUp() => GamePlayer.All<FlopMiniGameFormCard>().Count(static card => card.IsFace);
}
