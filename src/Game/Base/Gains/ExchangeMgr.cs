using GameExpand;

namespace Vantry.Game;

/// <summary>Exchanges one thing for another.</summary>
public sealed class ExchangeMgr : MonoSingLeton<ExchangeMgr>
{
    /// <summary>Buys what is missing for diamonds.</summary>
    public void C_FAST_BUY_ITEM(int configId, int num, Action onBought) =>
        Scope.Claim(new C_FAST_BUY_ITEM { ConfigId = configId, Num = num }, (S_FAST_BUY_ITEM _) => onBought());

    /// <summary>Redeems a gift code; whoever typed it in shows what became of it.</summary>
    public void C_GET_CODE_REWARD(string code, Action<S_GET_CODE_REWARD> onReply) =>
        Scope.Claim(new C_GET_CODE_REWARD { Code = code }, onReply, isShown: false);
}
