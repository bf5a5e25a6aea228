namespace Vantry.Game;

/// <summary>A gift that a tap takes when it is ready. Before and after that, a tap shows what it is.</summary>
public sealed class GiftTap : Button
{
    public GiftTap(CommonRewardInfo gift, float size, RewardState progress, Action take)
        : base("GiftTap")
    {
        this.Sized(size);
        Add(UIExtension.Gift(gift, size, progress).Stretched());
        IsPressTarget = progress == RewardState.Claimable;
        if (IsPressTarget)
        {
            GetInChildren<Slot>()!.IsPressTarget = false;
            Clicked += take;
        }
    }
}
