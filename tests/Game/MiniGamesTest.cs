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
        Hand.Tap("BtnSidebar");
        Hand.Wait(0.7f);
        Hand.Tap("Game House");
        Hand.Get(nameof(MiniGameCollectionForm));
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

    [Theory]
    [InlineData(201, MiniGameRating.A)]
    [InlineData(301, MiniGameRating.A)]
    [InlineData(401, MiniGameRating.A)]
    [InlineData(501, MiniGameRating.A)]
    [InlineData(603, MiniGameRating.A)]
    [InlineData(701, MiniGameRating.B)]
    public void Who_plays_well_wins(int game, MiniGameRating expected)
    {
        EnterHouse();
        Launch(game);
        Hand.Wait(3);
        Action play = (game / 100) switch
        {
            2 => FindWanted, 3 => HitRings, 4 => FindElf, 5 => BuildTower, 6 => LayPieces, _ => CatchTreasure
        };
        play();
        Hand.Get(nameof(MiniGameSettlementForm));
        Hand.Wait(0.7f);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the rating", () => m_Rating != null);
        Assert.True(m_Rating <= expected, $"{m_Rating}");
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

    private void FindWanted()
    {
        foreach (var target in All<FindDiffMiniGameFormListItem>())
        {
            foreach (var copy in All<FindDiffMiniGameFormGridItem>().Where(item => item.ConfigId == target.ConfigId).Take(target.NeedNum).ToArray())
            {
                Hand.TapAt(PlaceOf(copy));
            }
            Assert.True(target.IsComplete);
        }
    }

    private void HitRings() => PlayUntilOver(() =>
    {
        if (All<AudioMiniGameFormCircle>().Exists(static ring => ring.Available && ring.GetCircleScale() is > 0.47f and < 0.58f))
        {
            Hand.TapAt(new System.Numerics.Vector2(375, 500));
        }
    });

    private void FindElf() => PlayUntilOver(() =>
    {
        var bush = All<FindElfMiniGameFormItem>().Find(static bush => bush.Children.Any(static node => node.Name == nameof(UIEntityAnchoring)));
        if (bush != null && All<Button>().Exists(button => button.Parent == bush && button.IsEnabled))
        {
            Hand.Wait(0.3f);
            Hand.TapAt(PlaceOf(bush));
            Hand.Wait(0.3f);
        }
    });

    // Above the last one that lies.
    private void BuildTower()
    {
        PlayUntil(static () => All<BuildMiniGameFormPaPa>().Count > 9, () =>
        {
            var pieces = All<BuildMiniGameFormPaPa>();
            var hanging = pieces.Find(static piece => piece.Parent!.Name != "m_PaPaContainer");
            if (hanging != null && MathF.Abs(hanging.ToWorld(default).X) < 4)
            {
                Hand.TapAt(new System.Numerics.Vector2(375, 500));
            }
        });
        Hand.Wait(0.5f);
        // However high it is, its top is in sight.
        Assert.Contains(All<BuildMiniGameFormPaPa>(), static piece => piece.Parent!.Name == "m_PaPaContainer" && PlaceOf(piece).Y is > 100 and < 600);
        Hand.Tap("BtnPauseGame");
        Hand.Wait(0.7f);
        Hand.Tap("BtnCancel");
    }

    private void LayPieces()
    {
        const int columns = 3, rows = 4;
        var board = All<JigsawMiniGameFormBoard>()[0];
        var tray = (ScrollView)Hand.Get("m_Adapter");
        foreach (var item in All<JigsawMiniGameFormItem>())
        {
            tray.Offset = Math.Clamp(item.AnchoredPosition.X - 300, 0, tray.MaxOffset);
            Hand.Frame();
            int id = item.Piece.Id;
            var cell = new System.Numerics.Vector2((id % columns + 0.5f) / columns - 0.5f, (id / columns + 0.5f) / rows - 0.5f) * board.Size;
            Hand.Drag(PlaceOf(item), Screen.FromUI(board.ToWorld(cell)), 0.2f);
        }
    }

    private void CatchTreasure()
    {
        var basin = Hand.Get("m_Basin");
        int held = 0;
        PlayUntilOver(() =>
        {
            var next = All<YuanBaoMiniGameFormFallObject>().FindAll(static thing => thing.Type != FallObjectType.Bad && thing.AnchoredPosition.Y > -400)
                .MinBy(static thing => thing.AnchoredPosition.Y);
            float way = (next?.AnchoredPosition.X ?? basin.AnchoredPosition.X) - basin.AnchoredPosition.X;
            int side = MathF.Abs(way) < 20 ? 0 : MathF.Sign(way);
            if (side == held)
            {
                return;
            }
            Input.Release(0, default);
            if (side != 0)
            {
                Input.Press(0, new System.Numerics.Vector2(375 + side * 200, 300));
            }
            held = side;
        });
        Input.Release(0, default);
    }

    private void PlayUntilOver(Action play) => PlayUntil(static () => Vantry.Workbench.Hand.Find(nameof(MiniGameSettlementForm)) != null, play);

    private void PlayUntil(Func<bool> isOver, Action play)
    {
        for (int frame = 0; !isOver(); frame++)
        {
            Assert.True(frame < 60 * 120, "It never ends.");
            play();
            Hand.Frame();
        }
    }

    private static int FacesUp() => Cards().Count(static card => card.IsFace);

    private static List<FlopMiniGameFormCard> Cards() => All<FlopMiniGameFormCard>();

    private static List<T> All<T>() where T : UINode
    {
        List<T> all = [];
        Roots.UI.GetAllBelow(all);
        return all;
    }

    private static System.Numerics.Vector2 PlaceOf(UINode node) =>
        Screen.FromUI(node.ToWorld((new System.Numerics.Vector2(0.5f) - node.Pivot) * node.Size));
}
