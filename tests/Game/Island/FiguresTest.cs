using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Elves and the player's figure stand where they hide nothing.</summary>
public sealed class FiguresTest : PlayTest
{
    protected override bool HasElves => true;

    private static IEnumerable<Entity> Figures =>
        GameEntry.Entity.All.OfType<Entity>().Where(static entity => entity is { Available: true } and (ElfEntity or PlayerRoleEntity));

    [Fact]
    public void Whoever_idles_steps_aside_for_what_lies_behind_and_for_others()
    {
        (int X, int Y)[] coins = [(-12, 12), (-12, 13), (-12, 14)];
        EnterIslandWith([(ThingId.ElfHouse, -16, 12), .. coins.Select(static coin => (ThingId.Coin, coin.X, coin.Y))]);
        Hand.WaitFor("all of them", static () => Figures.Count() == 4);
        foreach (var figure in Figures)
        {
            figure.Node.LocalPosition = TileMgr.Instance.GetTile(-13, 11)!.Pos;
            (figure as ElfEntity)?.ToIdle(6000);
            (figure as PlayerRoleEntity)?.ToIdle(6000);
        }

        Assert.NotEmpty(Hidden());
        Hand.WaitFor("a clear view", () => TileMgr.Instance.IdleFigures.Count == 4 && !Hidden().Any());
        // The player's own can be touched from when it may be selected, wherever it has gone meanwhile.
        var own = RoleMgr.Instance.PlayerRole!;
        own.InteractiveComponent.EnableCollider(false);
        own.ToIdle(1);
        Hand.WaitFor("its collider", () => own.Node.Get<BoxCollider>()!.IsEnabled);
        Assert.Empty(Errors);

        IEnumerable<(int, int)> Hidden() =>
            coins.Where(static coin =>
                Figures.Any(figure =>
                    TileMgr.Instance.GetTile(coin.X, coin.Y)!.Pos.ToVector2() - figure.Node.LocalPosition.ToVector2()
                        is { X: > -1.5f and < 1.5f, Y: > 0 and < 4.5f }
                )
            );
    }

    [Fact]
    public void Whoever_stands_before_the_like_of_a_dragged_thing_fades()
    {
        EnterIslandWith((ThingId.ElfHouse, -16, 12), (ThingId.Coin, -13, 11), (ThingId.Coin, -16, 15));
        Hand.WaitFor("all of them", static () => Figures.Count() == 4);
        Hand.Drag(ScreenPointOf(-13, 11), ScreenPointOf(-11, 16));
        Hand.WaitFor("the coin there", static () => ItemAt(-11, 16) != null);
        Entity[] figures = [.. Figures.Take(2)];
        foreach (var (figure, place) in figures.Zip((Vector3[])[ItemAt(-11, 16)!.MetaTile!.Center, TileMgr.Instance.GetTile(-13, 11)!.Pos]))
        {
            (figure as ElfEntity)?.ToIdle(6000);
            (figure as PlayerRoleEntity)?.ToIdle(-1);
            figure.Node.LocalPosition = place;
        }

        Hand.DragAndHold(ScreenPointOf(-16, 15), ScreenPointOf(-16, 14));
        Assert.Equal([true, false], figures.Select(static figure => figure.Node.Get<Collider>()!.LetsTouchesThrough));
    }

    [Fact]
    public void Who_stands_behind_a_thing_is_not_taken_in_its_place()
    {
        EnterIslandWith((ThingId.ElfHouse, -16, 12), (ThingId.Coin, -13, 11));
        Hand.WaitFor("the player's figure", static () => RoleMgr.Instance.PlayerRole is { Available: true });
        var figure = RoleMgr.Instance.PlayerRole!;
        var coin = ItemAt(-13, 11)!;
        var place = coin.MetaTile!.Center.ToVector2();
        foreach (var (x, y, isBehind) in (ReadOnlySpan<(int, int, bool)>)[(-12, 12, true), (-14, 10, false)])
        {
            figure.ToIdle(-1);
            figure.InteractiveComponent.EnableCollider(true);
            // With its face over the coin.
            float depth = TileMgr.Instance.GetTile(x, y)!.Pos.Z;
            figure.Node.LocalPosition = new Vector3(place.X, place.Y - figure.Node.Get<BoxCollider>()!.Offset.Y, depth);
            EntityInteractive taken = isBehind ? coin.Entity!.InteractiveComponent! : figure.InteractiveComponent;
            Assert.Equal(taken, EntityUnder(Camera.Main.WorldToScreen(place)));
        }
    }

    [Fact]
    public void A_map_that_is_loaded_again_keeps_its_figures()
    {
        EnterIsland();
        ActOnServer(static player => Vantry.Server.Land.OpenArea(player, 1));
        MapMgr.Instance.ReloadMap();
        Hand.WaitFor(
            "the new land",
            static () => MapMgr.Instance is { IsOutOfDate: false, IsLoading: false } && FogMgr.Instance.IsUnlockedFogArea(1)
        );
        Hand.Wait(1);
        Assert.Single(Figures.OfType<PlayerRoleEntity>());
        Assert.Empty(Errors);
    }
}
