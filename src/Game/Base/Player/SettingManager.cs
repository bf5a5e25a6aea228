using User;

namespace Vantry.Game;

/// <summary>
/// The player's settings. Those that change the rules belong to the account, and change when the server has replied. The others are stored on
/// this device, some of them for each player.
/// </summary>
public sealed partial class SettingManager : MonoSingLeton<SettingManager>
{
    private bool elf_AutoCollect = true;

    /// <summary>Whether a merge needs five items and gives two, instead of three for one.</summary>
    public bool Five_MergerSetting { get; private set; }

    /// <summary>Whether products merge again with equal items around them.</summary>
    public bool Continuous_MergerSetting { get; private set; } = true;

    /// <summary>Whether items merge only if they are dropped onto equal ones.</summary>
    public bool Cover_MergerSetting { get; private set; }
    public bool Merger_NumSetting { get; private set; } = true;
    public bool Elf_FiveMergerSetting { get; private set; }

    /// <summary>Whether idle elves look for work themselves. Some guides prevent it.</summary>
    public bool Elf_AutoCollect => elf_AutoCollect && Guides.Instance.ElfGuideCheck();
    public bool Universal_MergeSetting { get; private set; }

    /// <summary>Whether these buttons are around the selected item. Otherwise they are in the info bar.</summary>
    public bool Magnet_BtnShowSetting { get; private set; } = true;
    public bool Backpack_BtnShowSetting { get; private set; } = true;

    /// <summary>Whether more details are shown: moving elves at work, and effects on items. Read once, at the login.</summary>
    public bool Resolution { get; private set; }

    public void SetMerge5(bool b) => Send(new C_UPDATE_USER_SETTING { IsMerge5 = Number(b) });

    public void SetContinuousMerge(bool b) => Send(new C_UPDATE_USER_SETTING { IsContinuousMerge = Number(b) });

    public void SetCoverMerge(bool b) => Send(new C_UPDATE_USER_SETTING { IsCoverMerge = Number(b) });

    public void SetShowMergeCount(bool b) => Send(new C_UPDATE_USER_SETTING { IsShowMergeCount = Number(b) });

    public void SetElfMerge5(bool b) => Send(new C_UPDATE_USER_SETTING { IsElfMerge5 = Number(b) });

    public void SetAutoHarvest(bool b) => Send(new C_UPDATE_USER_SETTING { IsAutoHarvest = Number(b) });

    public void SetUniversalMerge(bool b) => Send(new C_UPDATE_USER_SETTING { IsUniversalMergeElfEgg = Number(b) });

    public void SetMagnetBtnShow(bool b) => Send(new C_UPDATE_USER_SETTING { IsMagnet = Number(b) });

    public void SetBackpackBtnShow(bool b) => Send(new C_UPDATE_USER_SETTING { IsStorage = Number(b) });

    /// <summary>Takes the settings from the login's data.</summary>
    public void InitSettings(USER_SETTING? userSetting)
    {
        SetServerSetting(userSetting, isInit: true);
        Resolution = ResolutionSetting;
        GameWindow.FrameRate = FrameRateSetting;
        InitSoundSettings();
    }

    private void Send(C_UPDATE_USER_SETTING request) =>
        Scope.Ask(request, (S_UPDATE_USER_SETTING reply) => SetServerSetting(reply.UserSetting, isInit: false));

    private static uint Number(bool b) => b ? 1u : 0;

    private void SetServerSetting(USER_SETTING? userSetting, bool isInit)
    {
        var formerEggSettings = (Elf_FiveMergerSetting, Universal_MergeSetting);
        Five_MergerSetting = userSetting?.IsMerge5 == 1;
        Continuous_MergerSetting = userSetting?.IsContinuousMerge == 1;
        Cover_MergerSetting = userSetting?.IsCoverMerge == 1;
        Merger_NumSetting = userSetting?.IsShowMergeCount == 1;
        Elf_FiveMergerSetting = userSetting?.IsElfMerge5 == 1;
        elf_AutoCollect = userSetting?.IsAutoHarvest == 1;
        Universal_MergeSetting = userSetting?.IsUniversalMergeElfEgg == 1;
        Magnet_BtnShowSetting = userSetting?.IsMagnet == 1;
        Backpack_BtnShowSetting = userSetting?.IsStorage == 1;
        if (!isInit && formerEggSettings != (Elf_FiveMergerSetting, Universal_MergeSetting))
        {
            GameEntry.Event.Fire(this, EggStatusUpdateEventArgs.Create());
        }
    }
}
