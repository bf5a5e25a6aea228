using User;

namespace Vantry.Game;

// The guest book, in which whoever has paid more stands further on.
public sealed partial class ShopManager
{
    public bool IsPrivilegeVipUnlocked { get; private set; }

    /// <summary>Today's gift of the level was taken.</summary>
    public bool UserPrivilegeVipLevelDailyReceivedStatus { get; private set; }

    /// <summary>Levels whose gift was taken.</summary>
    public List<int> UserPrivilegeVipLevelReceivedList { get; } = [];

    /// <summary>How many packs of each level the player has bought.</summary>
    public Dictionary<int, int> UserPrivilegeVipEachDicts { get; } = [];

    /// <summary>From the first level on.</summary>
    public static IReadOnlyList<DRVIPConfig> Levels => Tables.DTVIPConfig.DataList;

    public static DRVIPConfig? LevelRow(int level) => Levels.FirstOrDefault(row => row.VIPLevel == level);

    /// <summary>When nothing else is in the way, and only if the player has come so far.</summary>
    public static void CelebrateLevel(int level)
    {
        if (level <= UserDataManager.Instance.UserPrivilegeVipLevel)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.UserPrivilegeVipLevelUpgradeForm, level), level);
        }
    }

    public void SetUserPrivilegeVipLevelDailyReceivedStatus(bool isReceived) => UserPrivilegeVipLevelDailyReceivedStatus = isReceived;

    /// <param name="isShopStart">Opens the book, too, when it is time.</param>
    public void GetVIPServerInfo(bool isShopStart = false)
    {
        Scope.Ask(new C_GET_VIP_INFO(), (S_GET_VIP_INFO reply) =>
        {
            UserPrivilegeVipLevelReceivedList.Clear();
            UserPrivilegeVipLevelReceivedList.AddRange(reply.VipRewards.Order());
            UserPrivilegeVipEachDicts.Clear();
            foreach (var each in reply.VipList)
            {
                UserPrivilegeVipEachDicts[each.VipLevel] = each.PackBuyCount;
            }
            Changed();
        });
        if (isShopStart)
        {
            bool isOpen = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.VIP);
            FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.VIP, () => PrivilegeVipUpdateUnlock(!isOpen));
        }
    }

    /// <summary>Takes the gift of a level.</summary>
    public void UpgradeVIPLevel(int level) => Scope.Claim(new C_VIP_UPGRADE { VipLevel = level }, (S_VIP_UPGRADE reply) =>
    {
        UserPrivilegeVipLevelReceivedList.Add(reply.VipLevel);
        UserPrivilegeVipLevelReceivedList.Sort();
        Changed();
    });

    public void GetVipDailyReward()
    {
        if (!UserPrivilegeVipLevelDailyReceivedStatus)
        {
            Scope.Claim(new C_GET_VIP_DAILY_REWARD(), (S_GET_VIP_DAILY_REWARD _) =>
            {
                UserPrivilegeVipLevelDailyReceivedStatus = true;
                Changed();
            });
        }
    }

    /// <summary>Shows the badge of a privilege level, or hides both where there is none.</summary>
    public static void ChangeVipHead(Image vipHead, Text vipTxt, int vipLevel, bool isUserSelf, bool isNeedShowZeroLevel)
    {
        var row = LevelRow(vipLevel);
        bool isShown = GeneralInformationManager.GetIOSOpenPay
            && (!isUserSelf || FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.VIP))
            && row is { HeadPerfeb: not "" } && (vipLevel > 0 || isNeedShowZeroLevel);
        (vipHead.ActiveSelf, vipTxt.ActiveSelf) = (isShown, isShown);
        if (isShown)
        {
            vipHead.Sprite = Sprites.Get("UserInfo/" + row!.HeadPerfeb);
            vipTxt.Value = string.Format(CultureInfo.InvariantCulture, row.TxtVIPLevel, vipLevel);
        }
    }

    private void PrivilegeVipInit() => Scope.Handle<S_VIP_UPGRADE_PUSH>(push =>
    {
        int level = UserDataManager.Instance.UserPrivilegeVipLevel;
        if (IsPrivilegeVipUnlocked && push.VipLevel > level)
        {
            UserDataManager.Instance.UserPrivilegeVipLevelUpdate(push.VipLevel);
            GameEntry.Event.Fire(this, UserVipLevelEventArgs.Create());
            GetVIPServerInfo();
            CelebrateLevel(level + 1);
        }
    });

    // Levels that were reached before are celebrated now.
    private void PrivilegeVipUpdateUnlock(bool isFirst)
    {
        IsPrivilegeVipUnlocked = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.VIP, false);
        if (isFirst)
        {
            Scope.Ask(new C_VIP_UNLOCK_UPGRADE_PUSH(), static (S_VIP_UNLOCK_UPGRADE_PUSH _) => { });
        }
    }
}
