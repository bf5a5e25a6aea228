namespace Vantry.Game;

/// <summary>The mall, where things cost money.</summary>
public sealed class ShopManager : SingLeton<ShopManager>
{
    /// <summary>Today's gift of the privilege level was taken.</summary>
    public bool UserPrivilegeVipLevelDailyReceivedStatus { get; private set; }

    public void SetUserPrivilegeVipLevelDailyReceivedStatus(bool isReceived) => UserPrivilegeVipLevelDailyReceivedStatus = isReceived;

    public void C_ACTIVITY_MALL_INFO(Action onReply) => onReply();

    /// <summary>Shows the badge of a privilege level, or hides both where there is none.</summary>
    public static void ChangeVipHead(Image vipHead, Text vipTxt, int vipLevel, bool isUserSelf, bool isNeedShowZeroLevel)
    {
        var row = GameEntry.ConfigTable.Tables.DTVIPConfig.DataList.FirstOrDefault(row => row.VIPLevel == vipLevel);
        bool isShown = GeneralInformationManager.GetIOSOpenPay
            && (!isUserSelf || FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.VIP))
            && row is { HeadPerfeb: not "" } && (vipLevel > 0 || isNeedShowZeroLevel);
        (vipHead.ActiveSelf, vipTxt.ActiveSelf) = (isShown, isShown);
        if (isShown)
        {
            vipHead.Sprite = Sprites.Get("UserInfo/" + row!.HeadPerfeb);
            vipTxt.Value = Texts.Get(row.TxtVIPLevel, vipLevel);
        }
    }
}
