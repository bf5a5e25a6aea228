using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class DrawsPromises : Promises
{
    private const int c_Drawer = 2;

    public DrawsPromises()
    {
        Begins(static player => player[CurrencyType.PrizeNormalTickets] = 30);
        Follows(UIFormId.DrawCardMainForm, static (player, gains) => player.Give((int)CurrencyType.PrizeNormalTickets, 5, gains));
        Retries(UIFormId.DrawCardMainForm, "btnSingleDraw", static () => DrawCardManager.Instance.prizePoolInfo.Values.Sum(static info => info.DayCount), isNextShown: true);
        Does(static () =>
        {
            DrawCardManager.Instance.CurrentPoolId = c_Drawer;
            DrawCardManager.Instance.Drawcard(1);
        });
        Keeps("what was drawn from each pool", static () => DrawCardManager.Instance.prizePoolInfo.Values);
    }
}
