using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class HandbookPromises : Promises
{
    private const int c_Marvel = 210106;

    public HandbookPromises()
    {
        Follows(UIFormId.IllustratedForm, static (player, gains) => player.Give(c_Marvel, 1, gains));
        Keeps("the handbook", static () => IllustratedManager.Instance.m_HandbookCollectedConfigIds);
        Does(static () => IllustratedManager.Instance.ReceviedUnlockReward(c_Marvel, static _ => { }));
        Keeps("what the handbook has paid", static () => IllustratedManager.Instance.HandbookReceviedRewardConfigIds);
    }
}
