/*
 * Checks, on a strip 300 wide fed from a three-entry bank, that indices and cells wrap at either
 * end, by reading the active cells from left to right after each move.
 */
using Vantry.Game;
using Vantry.Tests.Engine;

namespace Vantry.Tests.Game;

public sealed class TravelStripTest : EngineTest
{
    [Fact]
    public void An_endless_strip_begins_anew_at_both_ends()
    {
        var bank = new TravelListBank();
        bank.SetContents([2, 4, 6]);
        Assert.Equal(6, bank.GetLoopListBankData(-1).Content);
        var strip = Roots.UI.Add(new InitTravelOnStartMulti(bank, Cell, Cell).Sized(300, 120));
        strip.RefillCells();
        Assert.Equal("2 4 6", Seen());
        strip.Move(60);
        Assert.Equal("6 2 4 6", Seen());
        // Moves add up: 60 and then -190 leave the strip at -130, so the first 2 has left on the
        // left and another follows the 6.
        strip.Move(-190);
        Assert.Equal("4 6 2", Seen());
        // A kind of cell without a template is left out.
        bank.SetContents([1]);
        var single = Roots.UI.Add(new InitTravelOnStartMulti(bank, Cell).Sized(300, 120));
        // One template is passed here instead of two, and the content 1 finds none.
        single.RefillCells();
        Assert.Empty(single.Children);

        string Seen() =>
            string.Join(
                ' ',
                strip
                    .Children.OfType<TravelingCallback_Custom>()
                    .Where(static cell => cell.ActiveSelf)
                    .OrderBy(static cell => cell.AnchoredPosition.X)
                    .Select(static cell => cell.Content)
            );
        static TravelingCallback_Custom Cell() => new(static (_, _) => { });
    }
}
