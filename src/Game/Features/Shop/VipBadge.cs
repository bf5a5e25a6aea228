/*
 * Lays a level text over a badge picture and lets ShopManager decide whether both are shown.
 */
namespace Vantry.Game;

/// <summary>A player's VIP level beside the name. Without a level it takes no room.</summary>
public sealed class VipBadge : UINode
{
    private readonly Image m_ImgVip;
    private readonly Text m_TxtVipLevel;

    public VipBadge(float size = 34)
        : base(nameof(VipBadge), size, size)
    {
        Preferred = SizeDelta;
        this.With(
            new Image().As(out m_ImgVip).Stretched(),
            new Text
            {
                Style = new TextStyle(19, SKColors.White) { Outline = Theme.Ink, Align = 0.5f },
            }
                .As(out m_TxtVipLevel)
                .Stretched()
        );
    }

    public VipBadge Show(int vipLevel)
    {
        // With isUserSelf false, the lock of the player's own VIP function isn't considered.
        ShopManager.ChangeVipHead(m_ImgVip, m_TxtVipLevel, vipLevel, isUserSelf: false, isNeedShowZeroLevel: false);
        // The picture's state is copied to the whole node, so that an empty badge isn't left
        // active.
        ActiveSelf = m_ImgVip.ActiveSelf;
        return this;
    }
}
