using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class ProfilePromises : Promises
{
    public ProfilePromises() => Follows(UIFormId.UserInfoForm, static (player, gains) => player.Give((int)CurrencyType.Exp, 1, gains));
}
