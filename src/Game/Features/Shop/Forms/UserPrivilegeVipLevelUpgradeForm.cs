/*
 * Fills a celebration page for one VIP level and passes on to the next when it closes. Build lays
 * out the page and keeps the parts that vary in fields, which OnOpen fills from the table row of
 * the level it is given. OnClose hands the following number to ShopManager without checking
 * whether the player has reached it.
 */
namespace Vantry.Game;

/// <summary>Celebrates a new VIP level. Further levels are celebrated after it.</summary>
public sealed class UserPrivilegeVipLevelUpgradeForm : UGuiForm
{
    private const float c_GiftSize = 110;

    private Celebration m_Celebration = null!;
    private Text m_TxtNextLevel = null!;
    private LinearBox m_PrivilegeTxtList = null!;
    private GridBox m_ObjReward = null!;
    private int m_NextLevel;

    protected override UINode Build()
    {
        // The column of privileges is centred as a whole, so that the ticks are aligned.
        var rights = Ui.Row(Ui.Column().As(out m_PrivilegeTxtList));
        rights.MainAlign = Align.Center;
        m_Celebration = new Celebration(
            Scenery.Parlour,
            Texts.Get("Function/VIP"),
            OkButton(),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtNextLevel).Sized(0, 44),
            rights,
            Ui.Text(Texts.Get("Mall/Vip/Waits"), Role.Soft, 0.5f).Sized(0, 32),
            Ui.Grid(c_GiftSize, c_GiftSize).As(out m_ObjReward)
        );
        m_ObjReward.MainAlign = Align.Center;
        return m_Celebration;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The caller must pass a boxed int; null or another type throws here. It is stored before
        // the row is looked up, because OnClose counts on from it even if the level has no row.
        m_NextLevel = (int)userData!;
        m_ObjReward.DestroyChildren();
        if (ShopManager.LevelRow(m_NextLevel) is not { } row)
        {
            return;
        }

        m_Celebration.Number = m_NextLevel;
        m_TxtNextLevel.Value = Texts.Get(row.KeyName);
        m_Celebration.Show(Ui.Picture("UserInfo/" + row.HeadPerfeb, 300).AtAnchor(0.5f, 0));
        VipRights.ShowPrivileges(m_PrivilegeTxtList, row);
        foreach (var gain in RewardInfoManager.GetRewardInfoByRewardGroupId(row.FreeReward))
        {
            m_Celebration.PopIn(m_ObjReward.Add(UIExtension.Gift(gain, c_GiftSize)));
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        // After level 4 this asks for level 5. On shutdown the chain ends, so no further page is
        // requested.
        if (!isShutdown)
        {
            ShopManager.CelebrateLevel(m_NextLevel + 1);
        }
    }
}
