using System.Numerics;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

public sealed class FlyItemTest : PlayTest
{
    [Fact]
    public void A_kite_drops_one_thing_and_is_gone()
    {
        const int kite = 830003;
        const int star = 400001;
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Give(kite, 1, new CommonMap.RESOURCE());
        });
        string id = "";
        Hand.WaitFor(
            "the kite",
            () => GameEntry.Entity.All.OfType<FlyItemEntity>().FirstOrDefault() is { } found && (id = found.FlyItemId) != ""
        );
        FlyItemMgr.Instance.GetFlyItem(id)!.OnClick();
        Hand.WaitFor("what it drops", static () => ItemMgr.Instance.ItemDic.Values.Any(static item => item.Info.DefId == star));
        Hand.WaitFor("the sky without it", () => FlyItemMgr.Instance.GetFlyItem(id) == null);
        AssertServerAgrees();
        Assert.Empty(GameEntry.Entity.All.OfType<FlyItemEntity>());
    }

    [Fact]
    public void A_basket_gives_wherever_it_is_seen()
    {
        const int basket = 830001;
        const int parcel = 230102;
        EnterIslandWith();
        EnterIslandAfter(static player => player.Give(basket, 1, new CommonMap.RESOURCE()));
        Hand.WaitFor("the basket", static () => Cloud != null);
        Hand.Wait(1);
        var seen = GameUtility.GetTotalBounds(Cloud!.Node.Children[0]);
        Assert.InRange(seen.Height, 4, 12);
        Hand.TapAt(Camera.Main.WorldToScreen(Cloud.Node.Children[0].Position.ToVector2() + new Vector2(seen.MidX, seen.Top + 1)));
        Hand.WaitFor("what it drops", static () => ItemMgr.Instance.ItemDic.Values.Any(static item => item.Info.DefId == parcel));
    }

    [Fact]
    public void A_cloud_is_held_where_it_was_taken_and_comes_back_from_the_fog()
    {
        const int cloud = 830002;
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Give(cloud, 1, new CommonMap.RESOURCE());
            player.Get<FlyItemsData>().Items[0].X = -14;
            player.Get<FlyItemsData>().Items[0].Y = 13;
        });
        Hand.WaitFor("the cloud", static () => Cloud != null);
        var finger = OverTile(-13, 12);
        Hand.DragAndHold(Camera.Main.WorldToScreen(Cloud!.Middle), finger);
        Assert.Equal((-13, 12), Tile);
        // Whoever puts it down tells the server where.
        Input.Release(0, finger);
        Hand.WaitFor(
            "the server",
            () =>
            {
                int there = 0;
                ActOnServer(player => there = player.Get<FlyItemsData>().Items[0].X);
                return there == -13;
            }
        );
        Hand.WaitFor("its rest", static () => Cloud!.IsInADraggableState);
        // The last open land on its way is where it stays.
        Hand.Drag(finger, new Vector2(700, 300));
        Hand.WaitFor("its rest", static () => Cloud!.IsInADraggableState);
        var (x, y) = Tile;
        Assert.False(TileMgr.Instance.GetTile(x, y)!.Fogged);
        WaitForAnswers();
        EnterIsland();
        Hand.WaitFor("the cloud again", static () => Cloud != null);
        Assert.InRange(Math.Abs(Tile.X - x) + Math.Abs(Tile.Y - y), 0, 1);
    }

    [Fact]
    public void A_cloud_needs_a_moment_after_each_drop()
    {
        const int cloud = 830002;
        const int dew = 200403;
        EnterIslandWith();
        EnterIslandAfter(static player => player.Give(cloud, 1, new CommonMap.RESOURCE()));
        Hand.WaitFor("the cloud", static () => Cloud != null);
        Cloud!.OnClick();
        Hand.WaitFor("a drop", static () => ItemMgr.Instance.GetItemCount(dew) == 1 && Cloud!.IsInADraggableState);
        // It stays above what it has dropped.
        var place = ItemMgr.Instance.ItemDic.Values.Single().MetaTile!.Center.ToVector2();
        Assert.Equal(place, Cloud!.GetShadowPos());
        Cloud.OnClick();
        Assert.False(Cloud.IsClickGenerating);
        Vantry.Config.WallClock.Skip(TimeSpan.FromSeconds(20));
        Hand.Wait(3);
        Assert.Equal(place, Cloud.GetShadowPos());
        Cloud.OnClick();
        Hand.WaitFor("another drop", static () => ItemMgr.Instance.GetItemCount(dew) == 2);
    }

    [Fact]
    public void A_cloud_before_what_a_hand_points_at_lets_it_be_seen_and_touched()
    {
        const int cloud = 830002;
        const int coin = 200101;
        EnterIslandWith((coin, -14, 12), (coin, -13, 12), (coin, -10, 12));
        EnterIslandAfter(static player => player.Give(cloud, 1, new CommonMap.RESOURCE()));
        Hand.WaitFor("the cloud", static () => Cloud != null);
        GameTaskMgr.Instance.ShowMergable("These!");
        Hand.WaitFor("the hand", static () => Shown != null);
        var shown = Shown!;
        Hand.Wait(1);
        Cloud!.Node.LocalPosition += (shown.Node.Position.ToVector2() - Cloud.Middle).ToVector3();
        Assert.IsType<FlyItemEntityInterative>(EntityUnder(ScreenPointOf(shown.Ctrl.X, shown.Ctrl.Y)));
        GameTaskMgr.Instance.ShowMergable("These!");
        Hand.Wait(6);
        Assert.Equal(shown.InteractiveComponent, EntityUnder(ScreenPointOf(shown.Ctrl.X, shown.Ctrl.Y)));
        UIEntityGuideEntity.HideSpeaker();
        Hand.WaitFor("the cloud before it", () => EntityUnder(ScreenPointOf(shown.Ctrl.X, shown.Ctrl.Y)) is FlyItemEntityInterative);
    }

    [Fact]
    public void What_an_answer_would_have_changed_is_right_when_the_board_is_read_anew()
    {
        const int cloud = 830002;
        EnterIslandAfter(static player => player.Give(cloud, 1, new CommonMap.RESOURCE()));
        Hand.WaitFor("the cloud", static () => Cloud != null);
        string id = Cloud!.FlyItemId;
        FlyItemMgr.Instance.RemoveFlyItem(id);
        FlyItemMgr.Instance.CreateFlyItem(new CommonMap.FLY_ITEM { FlyItemId = "gone", ConfigId = cloud }, isInit: true, static () => { });
        MapMgr.Instance.ReloadMap();
        Hand.WaitFor("the board", static () => !MapMgr.Instance.IsOutOfDate);
        Hand.WaitFor("the cloud", () => Cloud?.FlyItemId == id);
        Assert.Null(FlyItemMgr.Instance.GetFlyItem("gone"));
    }

    private static void Clear(Player player)
    {
        foreach (var each in player.Data.Items.ToArray())
        {
            player.Island.Remove(each);
        }
    }

    private static Vector2 OverTile(int x, int y) =>
        Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(x, y) + Cloud!.Middle - Cloud.GetShadowPos());

    private static MergeItemEntity? Shown => GameEntry.Entity.All.OfType<MergeItemEntity>().FirstOrDefault(static item => item.IsPointedAt);
    private static FlyItemEntity? Cloud => GameEntry.Entity.All.OfType<FlyItemEntity>().FirstOrDefault();
    private static (int X, int Y) Tile => GameUtility.GetCoordByTilePos(Cloud!.GetShadowPos());
}
