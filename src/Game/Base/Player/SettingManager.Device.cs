namespace Vantry.Game;

// For whoever plays on this device.
public partial class SettingManager
{
    private static KeyValueStore Store => DataFolder.Settings;

    public static int LastLoginUserID
    {
        get => Store.GetInt("LastLoginUserID");
        set => Store.Set("LastLoginUserID", value);
    }

    /// <summary>Until when the claw machine doesn't show up by itself.</summary>
    public static long OpenClawPopForm
    {
        get => long.TryParse(Store.GetString("OpenClawPopForm"), CultureInfo.InvariantCulture, out long until) ? until : 0;
        set => Store.Set("OpenClawPopForm", value.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>No music.</summary>
    public static bool BGMusicSetting
    {
        get => Store.GetBool(Constant.Setting.MusicMuted);
        set
        {
            GameEntry.Sound.Mute("Music", value);
            if (!value)
            {
                GameEntry.Sound.TryPlayMusic(SoundExtension.MusicConfigId, false);
            }
        }
    }

    /// <summary>No sounds.</summary>
    public static bool AudioSetting
    {
        get => Store.GetBool(Constant.Setting.SoundMuted);
        set => GameEntry.Sound.Mute("Sound", value);
    }

    /// <summary>More to see, from the next login on.</summary>
    public static bool ResolutionSetting
    {
        get => Store.GetBool("Resolution");
        set => Store.Set("Resolution", value);
    }

    /// <summary>The tiles of the map are shown.</summary>
    public static bool MeshSetting
    {
        get => Store.GetBool("MeshOpen", true);
        set => Store.Set("MeshOpen", value);
    }

    /// <summary>Pictures a second.</summary>
    public static int FrameRateSetting
    {
        get => Store.GetInt("FrameRate", GameWindow.FrameRate);
        set
        {
            Store.Set("FrameRate", value);
            GameWindow.FrameRate = value;
        }
    }

    /// <summary>The language in which the game starts; none until one was chosen.</summary>
    public static Language? LanguageSetting
    {
        get => Enum.TryParse(Store.GetString(Constant.Setting.Language), out Language language) ? language : null;
        set => Store.Set(Constant.Setting.Language, $"{value}");
    }

    /// <summary>How many things of a map are made in a frame.</summary>
    public static int MapFrameLoadingCountSetting
    {
        get => Store.GetInt("MapFrameLoadingCount", 5);
        set => Store.Set("MapFrameLoadingCount", value);
    }

    /// <summary>How many elves may work: 0 few, 1 some, 2 many.</summary>
    public static int Elf_LimitCountSetting
    {
        get => Store.GetInt("Elf_LimitCount", 1);
        set => Store.Set("Elf_LimitCount", value);
    }

    public static void Mute(string soundGroupName, bool mute) => Store.Set(Constant.Setting.MutedOf(soundGroupName), mute);

    public static void InitSoundSettings()
    {
        foreach (var (group, volume) in ((string, float)[])[("Music", 0.3f), ("Sound", 1)])
        {
            if (GameEntry.Sound.GetSoundGroup(group) == null)
            {
                GameEntry.Sound.AddSoundGroup(group);
            }
            GameEntry.Sound.Mute(group, Store.GetBool(Constant.Setting.MutedOf(group)));
            GameEntry.Sound.SetVolume(group, Store.GetFloat(Constant.Setting.VolumeOf(group), volume));
        }
        Log.Info("Init sound settings complete.");
    }
}
