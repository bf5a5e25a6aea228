using User;

namespace Vantry.Game;

/// <summary>
/// The player's settings. Switches of the game belong to the account: they are asked for and change when the server answers. The others
/// stay on this device, some of them for each player.
/// </summary>
public sealed partial class SettingManager : MonoSingLeton<SettingManager>
{
    private bool elf_AutoCollect = true;

    /// <summary>Five things merge into two instead of three into one.</summary>
    public bool Five_MergerSetting { get; private set; }

    /// <summary>A product that can merge goes on.</summary>
    public bool Continuous_MergerSetting { get; private set; } = true;

    /// <summary>Things merge only where they are put onto their like.</summary>
    public bool Cover_MergerSetting { get; private set; }
    public bool Merger_NumSetting { get; private set; } = true;
    public bool Elf_FiveMergerSetting { get; private set; }

    /// <summary>Idle elves find work by themselves; not while a guide shows how that is done.</summary>
    public bool Elf_AutoCollect => elf_AutoCollect && GuideManager.Instance.ElfGuideCheck();
    public bool Universal_MergeSetting { get; private set; }

    /// <summary>On the things themselves; otherwise in the info bar.</summary>
    public bool Magnet_BtnShowSetting { get; private set; } = true;
    public bool Backpack_BtnShowSetting { get; private set; } = true;

    /// <summary>As it was chosen before this login: elves move while they work, and things on mounts glow.</summary>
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

    /// <summary>With the login's snapshot.</summary>
    public void InitSettings(USER_SETTING? userSetting)
    {
        SetServerSetting(userSetting, true);
        Resolution = ResolutionSetting;
        GameWindow.FrameRate = FrameRateSetting;
        InitSoundSettings();
    }

    private void Send(C_UPDATE_USER_SETTING request) => Scope.Ask(request, (S_UPDATE_USER_SETTING reply) => SetServerSetting(reply.UserSetting, false));
    private static uint Number(bool b) => b ? 1u : 0;

    private void SetServerSetting(USER_SETTING? userSetting, bool isInit)
    {
        var eggs = (Elf_FiveMergerSetting, Universal_MergeSetting);
        Five_MergerSetting = userSetting?.IsMerge5 == 1;
        Continuous_MergerSetting = userSetting?.IsContinuousMerge == 1;
        Cover_MergerSetting = userSetting?.IsCoverMerge == 1;
        Merger_NumSetting = userSetting?.IsShowMergeCount == 1;
        Elf_FiveMergerSetting = userSetting?.IsElfMerge5 == 1;
        elf_AutoCollect = userSetting?.IsAutoHarvest == 1;
        Universal_MergeSetting = userSetting?.IsUniversalMergeElfEgg == 1;
        Magnet_BtnShowSetting = userSetting?.IsMagnet == 1;
        Backpack_BtnShowSetting = userSetting?.IsStorage == 1;
        if (!isInit && eggs != (Elf_FiveMergerSetting, Universal_MergeSetting))
        {
            GameEntry.Event.Fire(this, EggStatusUpdateEventArgs.Create());
        }
    }
}
