using Vantry.Config;

namespace Vantry.Tests.Game;

/// <summary>The market. What lies there is fetched with the form, and StoreTest sees that it stays there.</summary>
internal sealed class StorePromises : Promises
{
    public StorePromises() =>
        ExpectFormUpdate(UIFormId.StoreForm, static (player, gains) => player.Give((int)CurrencyType.Gold, 100, gains));
}
