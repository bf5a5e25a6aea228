using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>How things of the board look and move in the player's hand and around it.</summary>
public sealed class ItemEntityTest : PlayTest
{
    [Theory]
    [InlineData(6, 0.1f)]
    [InlineData(30, 0.2f)]
    public void What_is_away_from_its_land_glides_back(float distance, float seconds)
    {
        EnterIslandWith((ThingId.Coin, -13, 12));
        var coin = ItemAt(-13, 12)!.Entity!;
        var center = ItemAt(-13, 12)!.MetaTile!.Center;
        coin.SetLoaclPosV2(center.ToVector2() + new Vector2(distance, 0));
        coin.BackToMetaTile();
        Hand.Wait(seconds - 0.04f);
        Assert.False(coin.IsInADraggableState);
        Assert.False(coin.Ctrl.TryClaimForMerge(null));
        Hand.Wait(0.1f);
        Assert.True(coin.IsInADraggableState);
        Assert.Equal(center, coin.Node.LocalPosition);
    }

    [Fact]
    public void Five_that_would_merge_are_counted_and_what_is_in_the_way_makes_room_while_something_is_held_there()
    {
        EnterIslandWith(
            (ThingId.Coin, -15, 13),
            (ThingId.Coin, -14, 13),
            (ThingId.Coin, -12, 13),
            (ThingId.Coin, -11, 13),
            (ThingId.Coin, -13, 11),
            (ThingId.Shell, -15, 11),
            (ThingId.Shell, -14, 11)
        );
        Hand.DragAndHold(ScreenPointOf(-13, 11), ScreenPointOf(-13, 13));
        Hand.Wait(0.5f);
        Assert.Equal(1, Labels());
        // It can be held over anything else without letting go.
        Hand.DragAndHold(ScreenPointOf(-13, 13), ScreenPointOf(-15, 11));
        Hand.Wait(0.5f);
        Assert.Equal(0, Labels());
        Assert.Equal(-2, Offset(-15, 11));
        Hand.DragAndHold(ScreenPointOf(-15, 11), ScreenPointOf(-13, 12));
        Hand.Wait(0.5f);
        Assert.Equal(0, Offset(-15, 11));

        // It may end in the player's hand.
        Hand.DragAndHold(ScreenPointOf(-13, 12), ScreenPointOf(-14, 11));
        Hand.Wait(0.5f);
        Assert.Equal(-2, Offset(-14, 11));
        ItemMgr.Instance.RemoveItem(ItemAt(-13, 11), GameActionType.ItemDie, isRelease: true);
        Hand.Wait(0.5f);
        Assert.Equal(0, Offset(-14, 11));

        static int Labels() => GameEntry.Entity.All.OfType<UINumberEntity>().Count();
        static float Offset(int x, int y) => ItemAt(x, y)!.Entity!.AnimComponent.AnimTarget.LocalPosition.X;
    }

    [Fact]
    public void A_tap_on_free_land_sends_the_selected_thing_there_unless_it_is_locked()
    {
        EnterIslandWith((ThingId.Shell, -13, 12));
        Hand.Wait(1);
        TapMap(ScreenPointOf(-13, 12));
        Hand.WaitFor(
            "how often it can be picked",
            static () => GameEntry.Entity.All.OfType<UINumberEntity>().SingleOrDefault()?.Node.GetInChildren<Text>(true)?.Value == "4"
        );
        TapMap(ScreenPointOf(-15, 12));
        Assert.Equal(ThingId.Shell, ItemAt(-15, 12)?.Info.DefId);
        Hand.Wait(0.5f);
        ItemAt(-15, 12)!.Entity!.AsMergeItem!.SetLock(true);
        TapMap(ScreenPointOf(-15, 12));
        TapMap(ScreenPointOf(-13, 12));
        Assert.Null(ItemAt(-13, 12));
        AssertServerAgrees();
        Assert.True(ItemAt(-15, 12)!.Info.IsLock);
    }

    [Fact]
    public void A_bubble_shows_one_after_another_what_is_in_it()
    {
        EnterIslandAfter(static player =>
            player.Island.PackIntoBubble([
                player.Island.Create(ThingId.Coin),
                player.Island.Create(ThingId.Shell),
                player.Island.Create(ThingId.Log),
            ])
        );
        Hand.WaitFor("the bubble", static () => Content() != null);
        List<string> seen = [];
        for (int i = 0; i < 4; i++)
        {
            seen.Add(Content()!.AssetName);
            Hand.Wait(4.05f);
        }

        var bubble = GameEntry.Entity.All.OfType<ItemBubbleEntity>().Single();
        var finger = Camera.Main.WorldToScreen(bubble.Node.Position.ToVector2() + new Vector2(0, 1.5f));
        var place = Camera.Main.WorldToScreen(bubble.Node.Position.ToVector2());
        Hand.DragAndHold(finger, finger + new Vector2(80, 40));
        Assert.InRange(Vector2.Distance(place + new Vector2(80, 40), Camera.Main.WorldToScreen(bubble.Node.Position.ToVector2())), 0, 12);
        Assert.Equal(3, seen.Distinct().Count());
        Assert.Equal(seen[0], seen[3]);

        static CommonContentEntity? Content() =>
            GameEntry
                .Entity.All.OfType<ItemBubbleEntity>()
                .SelectMany(static bubble => bubble.ChildEntities)
                .OfType<CommonContentEntity>()
                .FirstOrDefault();
    }
}
