using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class IslandTest : PlayTest
{
    [Fact]
    public void A_new_player_merges_and_finds_everything_again_after_a_restart()
    {
        EnterIsland();
        Assert.Equal(ThingId.Shell, ItemAt(-12, 12)!.Info.DefId);
        Hand.Drag(ScreenPointOf(-12, 12), ScreenPointOf(-13, 13));
        Hand.WaitFor("the oyster", static () => ItemAt(-13, 13)?.Info.DefId == ThingId.Oyster);
        Assert.Null(ItemAt(-14, 14));

        // A coin pays, and its land is free.
        TapMap(ScreenPointOf(-11, 12));
        Hand.WaitFor("the gold", static () => UserDataManager.Instance.GetCurrencyOrProps(1) == 205);
        Assert.Null(ItemAt(-11, 12));

        // A plain move pushes aside what is in the way.
        string squirrel = ItemAt(-14, 11)!.Info.ItemId;
        Hand.Drag(ScreenPointOf(-14, 11), ScreenPointOf(-13, 13));
        Hand.WaitFor("the squirrel", () => ItemAt(-13, 13)?.Info.ItemId == squirrel);
        // Its answer is in when a later request is answered.
        int gold = UserDataManager.Instance.GetCurrencyOrProps(1);
        TapMap(ScreenPointOf(-11, 11));
        Hand.WaitFor("more gold", () => UserDataManager.Instance.GetCurrencyOrProps(1) > gold);
        string board = DescribeBoard();
        EnterIsland();
        Assert.Equal(board, DescribeBoard());
        Assert.Empty(Errors);
    }

    [Fact]
    public async Task A_merge_that_nobody_confirms_is_taken_back_and_the_island_comes_back_with_its_server()
    {
        EnterIsland();
        string board = DescribeBoard();
        Game.StopServer();
        Hand.Drag(ScreenPointOf(-12, 12), ScreenPointOf(-13, 13));
        Hand.WaitFor(
            "the undone merge",
            () => ItemMgr.Instance.ItemDic.Values.All(static item => !item.IsMerging) && DescribeBoard() == board
        );
        await Game.StartServer();
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        Hand.Wait(0.5f);
        Hand.WaitFor("the map", static () => MapMgr.Instance is { MapDataLoadComplete: true, IsLoading: false, IsOutOfDate: false });
        Hand.Wait(0.5f);
        Assert.Equal(board, DescribeBoard());
        Hand.Drag(ScreenPointOf(-12, 12), ScreenPointOf(-13, 13));
        Hand.WaitFor("the oyster", static () => ItemAt(-13, 13)?.Info.DefId == ThingId.Oyster);
    }

    [Fact]
    public void What_moves_while_the_board_is_read_anew_stays_where_it_went()
    {
        EnterIslandWith((ThingId.Oyster, -13, 12));
        MapMgr.Instance.ReloadMap();
        ItemAt(-13, 12)!.NotifyServerItemMove(TileMgr.Instance.GetMetaTile(-15, 12, 1, 1));
        AssertServerAgrees();
        Assert.Equal(ThingId.Oyster, ItemAt(-15, 12)?.Info.DefId);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void The_finger_that_stays_after_a_pinch_goes_on_with_the_map(int first)
    {
        EnterIsland();
        var middle = new Vector2(Screen.Width, Screen.Height) / 2;
        // Where nothing stands.
        Vector2[] at = [middle - new Vector2(0, 100), middle + new Vector2(0, 100)];
        Input.Press(0, at[0]);
        Input.Press(1, at[1]);
        Hand.Wait(0.2f);
        Input.Release(first, at[first]);
        Hand.Wait(0.2f);
        float x = GameEntry.CameraManager.Position2D.X;
        int last = 1 - first;
        for (int i = 1; i <= 10; i++)
        {
            Input.Move(last, at[last] - new Vector2(i * 20, 0));
            Hand.RunFrame();
        }

        Assert.True(GameEntry.CameraManager.Position2D.X > x + 1);
        Input.Release(last, at[last]);
        Hand.Wait(0.1f);
    }
}
