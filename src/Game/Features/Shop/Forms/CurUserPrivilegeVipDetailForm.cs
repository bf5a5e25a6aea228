/*
 * Lists the privileges of every VIP level up to and including the player's own. Build leaves the
 * column empty, and OnOpen fills it: at level 3, the rows with a VIPLevel of 3 or less are passed
 * to VipRights.
 */
namespace Vantry.Game;

/// <summary>Shows all privileges of the player's VIP level.</summary>
public sealed class CurUserPrivilegeVipDetailForm : UGuiForm
{
    private LinearBox m_PrivilegeTxtList = null!;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(Texts.Get("Mall/Vip/Rights"), 620, 760, Ui.Column().As(out m_PrivilegeTxtList), Close)
                .FitHeight(170)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        VipRights.ShowPrivileges(
            m_PrivilegeTxtList,
            ShopManager.Levels.Where(static row => row.VIPLevel <= UserDataManager.Instance.UserPrivilegeVipLevel)
        );
    }
}
