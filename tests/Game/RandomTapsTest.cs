using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Nobody gets stuck, whatever he taps. Apart from <see cref="MapChangesTest"/>, because it takes minutes.</summary>
public sealed class RandomTapsTest : PlayTest
{
    private const int c_Diamonds = 5000;
    private const int c_Forms = 50;
    private const int c_MaxSteps = 100;

    // Clearing the cache is tapped, too.
    protected override bool IsFirstInstall => true;

    [Theory]
    [InlineData(15)]
    [InlineData(30)]
    [InlineData(40)]
    public void Whoever_taps_every_button_can_always_go_on(int level)
    {
        EnterIslandAfter(player =>
        {
            LateGame.PrepareIsland(player, level);
            player.Get<StagesData>().IsOpen = true;
            player[CurrencyType.StageTicket] = StageRules.MaxTickets;
            player[CurrencyType.Diamond] = c_Diamonds;
        });
        Hand.CloseForms();
        // Its button slides away with others that are tapped before.
        Hand.Open(UIFormId.SettingForm);
        var tapper = new RandomTapper(Hand);
        List<string> faults = [];
        for (int errors = 0; tapper.DoNextStep(); errors = Errors.Count)
        {
            faults.AddRange(Errors.Skip(errors).Select(error => $"after {tapper.LastTap}: {error.Split('\n')[0]}"));
        }

        faults.AddRange(tapper.Faults);
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.True(tapper.Forms.Count > c_Forms, $"Only {tapper.Forms.Count} forms: {string.Join(", ", tapper.Forms)}");
    }

    [Fact]
    public void Whoever_has_enough_of_a_small_game_can_leave_it()
    {
        EnterIsland();
        Hand.CloseForms();
        var tapper = new RandomTapper(Hand);
        foreach (var game in Enum.GetValues<UIFormId>().Where(static form => $"{form}".EndsWith("MiniGameForm", StringComparison.Ordinal)))
        {
            Hand.Open(game);
            int steps = 0;
            while (RandomTapper.FormsOverMap.Any() && steps++ < c_MaxSteps)
            {
                tapper.DoNextStep();
            }

            Assert.True(steps < c_MaxSteps, $"{game} goes on for ever");
        }

        Assert.Empty(tapper.Faults);
    }
}
