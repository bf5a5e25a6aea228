using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Small games, played as a player would.</summary>
public sealed class MiniGamesTest : PlayTest
{
    private const int c_Pairs = 101, c_Case = 590001;

    private MiniGameRating? m_Rating;

    [Fact]
    public void Three_games_a_day_are_rewarded_once()
    {
        EnterHouse();
        var house = MiniGameMgr.Instance;
        int diamonds = UserDataManager.Instance.GetDiamond();
        Hand.Open(UIFormId.MiniGameCollectionForm);
        MiniGameMgr.LaunchMiniGame(c_Pairs, null, rating => house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, rating));
        FindPairs();
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the first game", () => house.TodayCompletedMinigameNum == 1);
        Assert.Null(Vantry.Workbench.Hand.Find(nameof(FlopMiniGameForm)));

        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.D);
        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.C);
        Hand.WaitFor("the second game", () => house.TodayCompletedMinigameNum == 2);
        Assert.False(house.CanReceiveDailyReward);
        house.C_MINI_GAME_COLLECTION_REWARD(c_Pairs, MiniGameRating.B);
        Hand.WaitFor("the third game", () => house.CanReceiveDailyReward);
        Hand.Tap("BtnDailyTask");
        Hand.WaitFor("the reward", () => house.IsReceiveDailyReward);
        Assert.True(UserDataManager.Instance.GetDiamond() > diamonds);

        Leave();
        Enter();
        Assert.True(MiniGameMgr.Instance.IsReceiveDailyReward);
        Assert.Equal(3, MiniGameMgr.Instance.TodayCompletedMinigameNum);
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
        Hand.TapAt(PlaceOf(Cards()[0]));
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

    private void FindPairs()
    {
        Hand.Wait(4);
        foreach (var card in Cards().OrderBy(static card => card.ConfigId).ToArray())
        {
            Hand.TapAt(PlaceOf(card));
            Hand.Wait(0.75f);
        }
        Hand.Get(nameof(MiniGameSettlementForm));
        Hand.Wait(0.7f);
    }

    private static int FacesUp() => Cards().Count(static card => card.IsFace);

    private static List<FlopMiniGameFormCard> Cards()
    {
        List<FlopMiniGameFormCard> cards = [];
        Roots.UI.GetAllBelow(cards);
        return cards;
    }

    private static System.Numerics.Vector2 PlaceOf(UINode node) =>
        Screen.FromUI(node.ToWorld((new System.Numerics.Vector2(0.5f) - node.Pivot) * node.Size));
}
