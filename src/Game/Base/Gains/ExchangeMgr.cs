using GameExpand;

namespace Vantry.Game;

/// <summary>Exchanges one thing for another.</summary>
public sealed class ExchangeMgr : MonoSingLeton<ExchangeMgr>
{
    private Action? m_OnBought;

    public override void Init() => Scope.Handle<S_FAST_BUY_ITEM>(reply =>
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, UIExtension.GetSceneStart());
        RewardInfoManager.OpenRewardInfo(reply.Resource);
        var onBought = m_OnBought;
        m_OnBought = null;
        onBought?.Invoke();
    });

    /// <summary>Buys what is missing for diamonds.</summary>
    public void C_FAST_BUY_ITEM(int configId, int num, Action onBought)
    {
        m_OnBought = onBought;
        GameEntry.WebSocket.SendAsync(new C_FAST_BUY_ITEM { ConfigId = configId, Num = num });
    }
}
