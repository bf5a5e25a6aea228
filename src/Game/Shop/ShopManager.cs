namespace Vantry.Game;

/// <summary>The mall, where things cost money.</summary>
public sealed class ShopManager : SingLeton<ShopManager>
{
    public void C_ACTIVITY_MALL_INFO(Action onReply) => onReply();
}
