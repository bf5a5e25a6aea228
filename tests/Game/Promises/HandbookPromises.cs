/*
 * Registers that the open handbook follows a new find, and that both the finds and the rewards
 * taken are kept over a new login, with one reward taken before it.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class HandbookPromises : Promises
{
    private const int c_Marvel = 210106;

    public HandbookPromises()
    {
        ExpectFormUpdate(UIFormId.IllustratedForm, static (player, gains) => player.Give(c_Marvel, 1, gains));
        ExpectStateKept("the handbook", static () => IllustratedManager.Instance.m_HandbookCollectedConfigIds);
        AddPlayerAction(static () => IllustratedManager.Instance.TakeUnlockRewards(c_Marvel, static _ => { }));
        ExpectStateKept("what the handbook has paid", static () => IllustratedManager.Instance.HandbookReceviedRewardConfigIds);
    }
}
