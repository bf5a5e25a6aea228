using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class TravelPromises : Promises
{
    public TravelPromises()
    {
        Follows(UIFormId.TravelForm, static (player, gains) => player.Give((int)CurrencyType.TravelTicket, 1, gains));
        Keeps("journeys", static () => new[] { TravelMgr.Instance.Level, TravelMgr.Instance.TravelCount, TravelMgr.Instance.CurrentPostCardNum });
        Keeps("places", static () => TravelMgr.Instance.TravelArea.Values);
    }
}
