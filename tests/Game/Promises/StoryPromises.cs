/*
 * Gives the player 500 story coins, then registers checks that the plot form follows them and that
 * unlocking moves CurPlotID.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class StoryPromises : Promises
{
    private const int c_Coins = 46;

    public StoryPromises()
    {
        AddSetup(static player => player[(CurrencyType)c_Coins] = 500);
        ExpectFormUpdate(UIFormId.MainPlotForm, static (player, gains) => player.Give(c_Coins, 1, gains));
        // The cost is looked up under the current plot, so it changes as soon as CurPlotID does.
        ExpectRetryWorks(
            UIFormId.MainPlotForm,
            "BtnUnlock",
            static () => MainPlotMgr.Instance.CurPlotID,
            isNextShown: true,
            price: static () => (c_Coins, GameEntry.ConfigTable.Tables.DTMainPlot[MainPlotMgr.Instance.CurPlotID].Cost)
        );
        ExpectStateKept("the story", static () => new[] { MainPlotMgr.Instance.CurPlotID });
    }
}
