using HomeBuild;

namespace Vantry.Game;

/// <summary>The money tree.</summary>
public sealed class YaoQianShuBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    // The number of coins that is currently shown.
    private int m_LastStorage;

    public YaoQianShuBuildingInfo YaoQianShuInfo => (YaoQianShuBuildingInfo)BuildInfo;
    public YaoQianShuBuildItemEntity? YaoQianShuEntity => BuildEntity as YaoQianShuBuildItemEntity;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.YaoQianShuForm, this);

    public override void SetBuildInfo(BuildingInfo info)
    {
        ((YaoQianShuBuildingInfo)info).FindWorker();
        base.SetBuildInfo(info);
        YaoQianShuEntity?.RefreshStatus();
    }

    // The coins start growing after the repair, at a rate that only the server knows.
    public override void OnRestorationBuild()
    {
        base.OnRestorationBuild();
        UpdateYaoQianShuInfo(null);
    }

    public override void OnBuildLevelUp(int level)
    {
        base.OnBuildLevelUp(level);
        YaoQianShuInfo.RefreshOutputAndStorageLimit();
        YaoQianShuEntity?.RefreshStatus();
    }

    public override void OnChangeWorkElf(S_HOME_BUILD_SET_ELF reply)
    {
        YaoQianShuInfo.RefreshOutputAndStorageLimit();
        base.OnChangeWorkElf(reply);
        YaoQianShuEntity?.RefreshStatus();
    }

    /// <summary>Collects the coins.</summary>
    public void ReceiveAward(Action<List<CommonRewardInfo>>? onReceiveAward) =>
        BuildingMgr.Instance.Claim<S_HOME_MONEY_TREE_REWARD>(
            new C_HOME_MONEY_TREE_REWARD { BuildItemId = Info.ItemId },
            reply =>
            {
                BuildingMgr.Instance.OnHOME_MONEY_TREE_REWARD(reply);
                onReceiveAward?.Invoke(RewardInfoManager.GetRewardInfo(reply.Resource));
            }
        );

    public void OnReceiveAward()
    {
        YaoQianShuEntity?.Shake();
        YaoQianShuEntity?.RefreshStatus();
    }

    /// <summary>Asks the server how many coins there are.</summary>
    public void UpdateYaoQianShuInfo(Action? onUpdateYaoQianShuInfo) =>
        BuildingMgr.Instance.Claim<S_HOME_BUILD_INFO>(
            new C_HOME_BUILD_INFO { BuildItemIds = { Info.ItemId } },
            reply =>
            {
                BuildingMgr.Instance.OnMoneyTreeInfo(reply);
                onUpdateYaoQianShuInfo?.Invoke();
            }
        );

    public void OnUpdateYaoQianShuInfo() => YaoQianShuEntity?.RefreshStatus();

    protected override void Init(bool notNew)
    {
        YaoQianShuInfo.FindWorker();
        base.Init(notNew);
        NeedUpdate = true;
    }

    protected override void BuildUpdate(int now)
    {
        base.BuildUpdate(now);
        int coins = YaoQianShuInfo.CurrStorage;
        if (coins != m_LastStorage)
        {
            m_LastStorage = coins;
            YaoQianShuEntity?.RefreshStatus();
        }
    }

    protected override void Clear()
    {
        m_LastStorage = 0;
        base.Clear();
    }
}
