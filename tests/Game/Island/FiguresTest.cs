using System.Numerics;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Elves and the player's figure stand where they hide nothing.</summary>
public sealed class FiguresTest : PlayTest
{
    private const int c_Home = 220101, c_Coin = 200101;

    protected override bool HasElves => true;

    private static IEnumerable<Entity> Figures => GameEntry.Entity.All.OfType<Entity>().Where(static entity => entity is { Available: true } and (ElfEntity or PlayerRoleEntity));

    [Fact]
    public void Whoever_idles_steps_aside_for_what_lies_behind_and_for_others()
    {
        (int X, int Y)[] coins = [(-12, 12), (-12, 13), (-12, 14)];
        EnterWith([(c_Home, -16, 12), .. coins.Select(static coin => (c_Coin, coin.X, coin.Y))]);
        Hand.WaitFor("all of them", static () => Figures.Count() == 4);
        foreach (var figure in Figures)
        {
            figure.Node.LocalPosition = TileMgr.Instance.GetTile(-13, 11)!.Pos;
            (figure as ElfEntity)?.ToIdle(6000);
            (figure as PlayerRoleEntity)?.ToIdle(6000);
        }
        Assert.NotEmpty(Hidden());
        Hand.WaitFor("a clear view", () => TileMgr.Instance.Idlers.Count == 4 && !Hidden().Any());
        Assert.Empty(Errors);

        IEnumerable<(int, int)> Hidden() => coins.Where(static coin => Figures.Any(figure =>
            TileMgr.Instance.GetTile(coin.X, coin.Y)!.Pos.ToVector2() - figure.Node.LocalPosition.ToVector2() is { X: > -1.5f and < 1.5f, Y: > 0 and < 4.5f }));
    }
}
