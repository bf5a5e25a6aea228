namespace Vantry.Game;

/// <summary>Shows all privileges of the player's VIP level.</summary>
public sealed class CurUserPrivilegeVipDetailForm : UGuiForm
{
    private LinearBox m_PrivilegeTxtList = null!;

    protected override UINode Build() => PopUp(Ui.Window(Texts.Get("Mall/Vip/Rights"), 620, 760,
        Ui.Column().As(out m_PrivilegeTxtList), Close).Fit(170).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        VipRights.Fill(m_PrivilegeTxtList, ShopManager.Levels.Where(static row => row.VIPLevel <= UserDataManager.Instance.UserPrivilegeVipLevel));
    }
}
