/*
 * Registers that the profile form follows new experience and a new name, and that the name is kept
 * over a new login.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class ProfilePromises : Promises
{
    private static readonly string[] s_Names = ["Wick", "Tallow"];

    public ProfilePromises()
    {
        ExpectFormUpdate(UIFormId.UserInfoForm, static (player, gains) => player.Give((int)CurrencyType.Exp, 1, gains));
        // Takes the first name that isn't the present one, so the call brings a real change: Wick
        // becomes Tallow, and another name becomes Wick.
        ExpectFormUpdate(
            UIFormId.UserInfoForm,
            static () =>
                UserDataManager.Instance.C_UPDATE_NICK_NAME(s_Names.First(static name => name != UserDataManager.Instance.GetNickName()))
        );
        ExpectStateKept("the name", static () => new[] { UserDataManager.Instance.GetNickName() });
    }
}
