namespace Vantry.Game;

internal sealed class TradeFeature : Feature
{
    public TradeFeature() => RoleMgr.Trade = static () => SocialTradeMgr.Instance;
}
