using User;

namespace Vantry.Game;

// VIP levels, which players reach by paying.
public sealed partial class ShopManager
{
    private const int c_VipPopupId = 1;

    public bool IsPrivilegeVipUnlocked { get; private set; }

    /// <summary>Whether today's gift of the level was taken.</summary>
    public bool UserPrivilegeVipLevelDailyReceivedStatus { get; private set; }

    /// <summary>The levels whose gift was taken.</summary>
    public List<int> UserPrivilegeVipLevelReceivedList { get; } = [];

    /// <summary>The number of packs that the player has bought, by VIP level.</summary>
    public Dictionary<int, int> UserPrivilegeVipEachDicts { get; } = [];

    // Today's gift, or that of a level.
    private bool HasVipGift
    {
        get
        {
            int level = UserDataManager.Instance.UserPrivilegeVipLevel;
            bool hasDailyGift = LevelRow(level)?.DailyReward > 0 && !UserPrivilegeVipLevelDailyReceivedStatus;
            return hasDailyGift || Levels.Any(row => row.VIPLevel <= level && !UserPrivilegeVipLevelReceivedList.Contains(row.VIPLevel));
        }
    }

    /// <summary>The rows of all levels, beginning with the first.</summary>
    public static IReadOnlyList<DRVIPConfig> Levels => Tables.DTVIPConfig.DataList;

    public static DRVIPConfig? LevelRow(int level) => Levels.FirstOrDefault(row => row.VIPLevel == level);

    /// <summary>Celebrates a level, if the player has reached it.</summary>
    public static void CelebrateLevel(int level)
    {
        if (level <= UserDataManager.Instance.UserPrivilegeVipLevel)
        {
            GameEntry.UI.OpenUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm, level);
        }
    }

    public void SetUserPrivilegeVipLevelDailyReceivedStatus(bool isReceived) => UserPrivilegeVipLevelDailyReceivedStatus = isReceived;

    /// <param name="isShopStart">Whether to open the VIP function, too, as soon as its condition is met.</param>
    public void GetVIPServerInfo(bool isShopStart = false)
    {
        Scope.Ask(
            new C_GET_VIP_INFO(),
            (S_GET_VIP_INFO reply) =>
            {
                UserPrivilegeVipLevelReceivedList.Clear();
                UserPrivilegeVipLevelReceivedList.AddRange(reply.VipRewards.Order());
                UserPrivilegeVipEachDicts.Clear();
                foreach (var each in reply.VipList)
                {
                    UserPrivilegeVipEachDicts[each.VipLevel] = each.PackBuyCount;
                }

                OnChanged();
            }
        );
        if (isShopStart)
        {
            bool isOpen = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.VIP);
            FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.VIP, () => PrivilegeVipUpdateUnlock(!isOpen));
        }
    }

    /// <summary>Takes the gift of a level.</summary>
    public void UpgradeVIPLevel(int level) =>
        Scope.Claim(
            new C_VIP_UPGRADE { VipLevel = level },
            (S_VIP_UPGRADE reply) =>
            {
                UserPrivilegeVipLevelReceivedList.Add(reply.VipLevel);
                UserPrivilegeVipLevelReceivedList.Sort();
                OnChanged();
            }
        );

    public void GetVipDailyReward()
    {
        if (!UserPrivilegeVipLevelDailyReceivedStatus)
        {
            Scope.Claim(
                new C_GET_VIP_DAILY_REWARD(),
                (S_GET_VIP_DAILY_REWARD _) =>
                {
                    UserPrivilegeVipLevelDailyReceivedStatus = true;
                    OnChanged();
                }
            );
        }
    }

    /// <summary>Shows the badge of a VIP level, or hides picture and text if there is none.</summary>
    public static void ChangeVipHead(Image vipHead, Text vipTxt, int vipLevel, bool isUserSelf, bool isNeedShowZeroLevel)
    {
        var row = LevelRow(vipLevel);
        bool isShown =
            GeneralInformationManager.GetIOSOpenPay
            && (!isUserSelf || FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.VIP))
            && row is { HeadPerfeb: not "" }
            && (vipLevel > 0 || isNeedShowZeroLevel);
        vipHead.ActiveSelf = isShown;
        vipTxt.ActiveSelf = isShown;
        if (isShown)
        {
            vipHead.Sprite = Sprites.Get("UserInfo/" + row!.HeadPerfeb);
            vipTxt.Value = string.Format(CultureInfo.InvariantCulture, row.TxtVIPLevel, vipLevel);
        }
    }

    private void PrivilegeVipInit() =>
        Scope.Handle<S_VIP_UPGRADE_PUSH>(push =>
        {
            int level = UserDataManager.Instance.UserPrivilegeVipLevel;
            if (IsPrivilegeVipUnlocked && push.VipLevel > level)
            {
                UserDataManager.Instance.UserPrivilegeVipLevelUpdate(push.VipLevel);
                GameEntry.Event.Fire(this, UserVipLevelEventArgs.Create());
                GetVIPServerInfo();
                Scope.Run(Celebrate(level + 1));
            }
        });

    // The things that were bought are shown first. If no form is open, the celebration waits like other pop-ups, because the
    // player may be in the middle of a move.
    private static IEnumerator<Wait> Celebrate(int level)
    {
        yield return Wait.Until(static () => !GameEntry.UI.IsOpenOrLoading(UIFormId.RewardInfoForm));
        // An open celebration goes on to further levels by itself.
        if (GameEntry.UI.IsOpenOrLoading(UIFormId.UserPrivilegeVipLevelUpgradeForm))
        {
            yield break;
        }

        var popup = new UIPopupParams(UIFormId.UserPrivilegeVipLevelUpgradeForm, c_VipPopupId);
        bool isOnPage = !GameEntry.UI.IsIdle(UIGroupId.Default);
        GameEntry.UIPopupMgr.AddPopup(popup, level);
        if (isOnPage)
        {
            GameEntry.UIPopupMgr.PreShowPopup(popup);
        }
    }

    // Levels that were reached before the function opened are celebrated now.
    private void PrivilegeVipUpdateUnlock(bool isFirst)
    {
        IsPrivilegeVipUnlocked = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.VIP, isUnlockEntrance: false);
        if (isFirst)
        {
            Scope.Ask(new C_VIP_UNLOCK_UPGRADE_PUSH(), static (S_VIP_UNLOCK_UPGRADE_PUSH _) => { });
        }
    }
}
