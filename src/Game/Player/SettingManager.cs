using User;

namespace Vantry.Game;

/// <summary>
/// The player's settings. Switches of the game belong to the account: they are asked for and change when the server answers. The others stay on
/// this device, some of them for each player.
/// </summary>
public sealed class SettingManager : MonoSingLeton<SettingManager>
{
    private static KeyValueStore Store => DataFolder.Settings;

    /// <summary>Five things merge into two instead of three into one.</summary>
    public bool Five_MergerSetting { get; private set; }

    /// <summary>A product that can merge goes on.</summary>
    public bool Continuous_MergerSetting { get; private set; } = true;

    /// <summary>Things merge only where they are put onto their like.</summary>
    public bool Cover_MergerSetting { get; private set; }
    public bool Merger_NumSetting { get; private set; } = true;
    public bool Elf_FiveMergerSetting { get; private set; }
    public bool Elf_AutoCollect { get; private set; } = true;
    public bool Universal_MergeSetting { get; private set; }

    /// <summary>On the things themselves; otherwise in the info bar.</summary>
    public bool Magnet_BtnShowSetting { get; private set; } = true;
    public bool Backpack_BtnShowSetting { get; private set; } = true;

    public static int LastLoginUserID
    {
        get => Store.GetInt("LastLoginUserID");
        set => Store.Set("LastLoginUserID", value);
    }

    public static bool BGMusicSetting
    {
        get => Store.GetBool("Setting.MusicMuted");
        set
        {
            GameEntry.Sound.Mute("Music", value);
            if (!value)
            {
                GameEntry.Sound.TryPlayMusic(SoundExtension.MusicConfigId, false);
            }
        }
    }

    public static bool AudioSetting
    {
        get => Store.GetBool("Setting.SoundMuted");
        set => GameEntry.Sound.Mute("Sound", value);
    }

    /// <summary>The tiles of the map are shown.</summary>
    public static bool MeshSetting
    {
        get => Store.GetBool("MeshOpen", true);
        set
        {
            Store.Set("MeshOpen", value);
            TileMgr.Instance.UpdateCheckerboard();
        }
    }

    public static bool WorldChatSetting => Store.GetBool(OfPlayer(nameof(WorldChatSetting)));
    public static bool ClubChatSetting => Store.GetBool(OfPlayer(nameof(ClubChatSetting)));

    /// <summary>How many things of a loading map appear in each frame.</summary>
    public static int MapFrameLoadingCountSetting => Store.GetInt("MapFrameLoadingCount", 5);

    /// <summary>When the player was last asked something, by what it was about; 0 for never.</summary>
    public static int GetTime(string key) => Store.GetInt(OfPlayer(key));
    public static void SetTime(string key) => Store.Set(OfPlayer(key), (int)TimeUtility.GetClientEpochTimestamp());

    /// <summary>How often this player was told that five merge better than three.</summary>
    public static int NormalMergeTipsPopTimes
    {
        get => Store.GetInt(OfPlayer("NormalMergeTipsPopTimes"));
        set => Store.Set(OfPlayer("NormalMergeTipsPopTimes"), value);
    }

    /// <summary>What a feature remembers of a mark across runs.</summary>
    public static int GetRedDotValue(string path, int defaultValue) => Store.GetInt($"{LastLoginUserID}.RedDot.{path}", defaultValue);
    public static void SetRedDotValue(string path, int value) => Store.Set($"{LastLoginUserID}.RedDot.{path}", value);

    public override void Init() => Scope.Handle<S_UPDATE_USER_SETTING>(ProtoDef.UPDATE_USER_SETTING, reply => SetServerSetting(reply.UserSetting));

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
    public void InitSettings(USER_SETTING? userSetting) => SetServerSetting(userSetting);

    public static void InitSoundSettings()
    {
        foreach (var (group, volume) in ((string, float)[])[("Music", 0.3f), ("Sound", 1)])
        {
            GameEntry.Sound.AddSoundGroup(group);
            GameEntry.Sound.Mute(group, Store.GetBool($"Setting.{group}Muted"));
            GameEntry.Sound.SetVolume(group, Store.GetFloat($"Setting.{group}Volume", volume));
        }
    }

    private static void Send(C_UPDATE_USER_SETTING request) => GameEntry.WebSocket.SendAsync(ProtoDef.UPDATE_USER_SETTING, request);
    private static uint Number(bool b) => b ? 1u : 0;
    private static string OfPlayer(string key) => key + LastLoginUserID.ToString(CultureInfo.InvariantCulture);

    private void SetServerSetting(USER_SETTING? setting)
    {
        Five_MergerSetting = setting?.IsMerge5 == 1;
        Continuous_MergerSetting = setting?.IsContinuousMerge == 1;
        Cover_MergerSetting = setting?.IsCoverMerge == 1;
        Merger_NumSetting = setting?.IsShowMergeCount == 1;
        Elf_FiveMergerSetting = setting?.IsElfMerge5 == 1;
        Elf_AutoCollect = setting?.IsAutoHarvest == 1;
        Universal_MergeSetting = setting?.IsUniversalMergeElfEgg == 1;
        Magnet_BtnShowSetting = setting?.IsMagnet == 1;
        Backpack_BtnShowSetting = setting?.IsStorage == 1;
    }
}
