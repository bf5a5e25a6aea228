using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class TravelPromises : Promises
{
    public TravelPromises()
    {
        Follows(UIFormId.TravelForm, static (player, gains) => player.Give((int)CurrencyType.TravelTicket, 1, gains));
    }
}
