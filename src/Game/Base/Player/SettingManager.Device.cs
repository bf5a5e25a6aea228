namespace Vantry.Game;

// Settings for all players of this device.
public partial class SettingManager
{
    private static KeyValueStore Store => DataFolder.Settings;

    public static int LastLoginUserID
    {
        get => Store.GetInt("LastLoginUserID");
        set => Store.Set("LastLoginUserID", value);
    }

    /// <summary>The time until which the claw machine doesn't open by itself.</summary>
    public static long OpenClawPopForm
    {
        get => long.TryParse(Store.GetString("OpenClawPopForm"), CultureInfo.InvariantCulture, out long until) ? until : 0;
        set => Store.Set("OpenClawPopForm", value.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Whether the music is off.</summary>
    public static bool BGMusicSetting
    {
        get => Store.GetBool(Constant.Setting.MusicMuted);
        set
        {
            GameEntry.Sound.Mute("Music", value);
            if (!value)
            {
                GameEntry.Sound.TryPlayMusic(SoundExtension.MusicConfigId, ignoreSameMusic: false);
            }
        }
    }

    /// <summary>Whether the sounds are off.</summary>
    public static bool AudioSetting
    {
        get => Store.GetBool(Constant.Setting.SoundMuted);
        set => GameEntry.Sound.Mute("Sound", value);
    }

    /// <summary>Whether more details are shown. A change takes effect at the next login.</summary>
    public static bool ResolutionSetting
    {
        get => Store.GetBool("Resolution");
        set => Store.Set("Resolution", value);
    }

    /// <summary>Whether the borders of the map's tiles are visible.</summary>
    public static bool MeshSetting
    {
        get => Store.GetBool("MeshOpen", defaultValue: true);
        set => Store.Set("MeshOpen", value);
    }

    /// <summary>The number of frames a second. A stored 0, from a damaged file, is ignored, because the window would wait for ever.</summary>
    public static int FrameRateSetting
    {
        get
        {
            int rate = Store.GetInt("FrameRate");
            return rate > 0 ? rate : GameWindow.FrameRate;
        }
        set
        {
            Store.Set("FrameRate", value);
            GameWindow.FrameRate = value;
        }
    }

    /// <summary>The language in which the game starts; null if none has been chosen.</summary>
    public static Language? LanguageSetting
    {
        get => Enum.TryParse(Store.GetString(Constant.Setting.Language), out Language language) ? language : null;
        set => Store.Set(Constant.Setting.Language, $"{value}");
    }

    /// <summary>How many things of a map are created in each frame while it is loading.</summary>
    public static int MapFrameLoadingCountSetting
    {
        get => Store.GetInt("MapFrameLoadingCount", 5);
        set => Store.Set("MapFrameLoadingCount", value);
    }

    /// <summary>How many elves are outside: 0 for few, 1 for some, 2 for many.</summary>
    public static int Elf_LimitCountSetting
    {
        get => Store.GetInt("Elf_LimitCount", 1);
        set => Store.Set("Elf_LimitCount", value);
    }

    public static void Mute(string soundGroupName, bool mute) => Store.Set(Constant.Setting.GetMutedKey(soundGroupName), mute);

    public static void InitSoundSettings()
    {
        foreach (var (group, volume) in ((string, float)[])[("Music", 0.3f), ("Sound", 1)])
        {
            if (GameEntry.Sound.GetSoundGroup(group) == null)
            {
                GameEntry.Sound.AddSoundGroup(group);
            }

            GameEntry.Sound.Mute(group, Store.GetBool(Constant.Setting.GetMutedKey(group)));
            GameEntry.Sound.SetVolume(group, Store.GetFloat(Constant.Setting.GetVolumeKey(group), volume));
        }

        Log.Info("Init sound settings complete.");
    }
}
