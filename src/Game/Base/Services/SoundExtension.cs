namespace Vantry.Game;

/// <summary>Plays music and sounds by their rows. One piece of music plays at a time.</summary>
public static class SoundExtension
{
    private const float FadeVolumeDuration = 1;

    private static int? s_MusicSerialId;

    /// <summary>The music that plays now; 0 when none does.</summary>
    public static int MusicConfigId { get; set; }

    public static int? PlayMusic(this SoundComponent sound, int musicId)
    {
        sound.StopMusic();
        if (GameEntry.ConfigTable.Tables.DTMusic.GetOrDefault(musicId) is { } row)
        {
            return sound.Start(row);
        }
        Log.Warning($"音乐表不存在id为 {musicId} 的音乐数据");
        return null;
    }

    public static int? TryPlayMusic(this SoundComponent sound, int musicId, bool ignoreSameMusic = true)
    {
        if (GameEntry.ConfigTable.Tables.DTMusic.GetOrDefault(musicId) is not { } row || ignoreSameMusic && musicId == MusicConfigId)
        {
            return null;
        }
        sound.StopMusic();
        return sound.Start(row);
    }

    public static void StopMusic(this SoundComponent sound)
    {
        if (s_MusicSerialId is { } id)
        {
            sound.StopSound(id, 0.5f);
            (s_MusicSerialId, MusicConfigId) = (null, 0);
        }
    }

    public static void PauseMusic(this SoundComponent sound) => sound.PauseSound(s_MusicSerialId, FadeVolumeDuration);
    public static void ResumeMusic(this SoundComponent sound) => sound.ResumeSound(s_MusicSerialId, FadeVolumeDuration);

    /// <summary>A sound of a thing on the map, or, without one, of the place where the player looks.</summary>
    public static int? PlaySound(this SoundComponent sound, int soundId, Node? bindingEntity = null, bool loop = false, Vector2? place = null, float pitch = 1)
    {
        if (GameEntry.ConfigTable.Tables.DTSound.GetOrDefault(soundId) is not { } row)
        {
            Log.Warning($"音效表不存在id为 {soundId} 的音效数据");
            return null;
        }
        return sound.PlaySound(AssetUtility.GetSoundAssetPath(row.AssetName), "Sound", HowToPlay(row, loop, pitch), bindingEntity, place);
    }

    /// <summary>The same, and nothing when there is no such sound.</summary>
    public static int? TryPlaySound(this SoundComponent sound, int soundId, Node? bindingEntity = null, bool loop = false) =>
        GameEntry.ConfigTable.Tables.DTSound.GetOrDefault(soundId) == null ? null : sound.PlaySound(soundId, bindingEntity, loop);

    public static int? PlayUISound(this SoundComponent sound, int uiSoundId, bool loop = false, float pitch = 1)
    {
        if (GameEntry.ConfigTable.Tables?.DTSound?.GetOrDefault(uiSoundId) is not { } row)
        {
            Log.Warning($"UI音效表不存在id为 {uiSoundId} 的音效数据");
            return null;
        }
        return sound.PlaySound(AssetUtility.GetSoundAssetPath(row.AssetName), "Sound", HowToPlay(row, loop, pitch) with { SpatialBlend = 0 });
    }

    public static bool StopSound(this SoundComponent sound, int? serialId, float fadeOutSeconds = 0, bool isShutdown = false) =>
        !isShutdown && serialId is { } id && sound.StopSound(id, fadeOutSeconds);

    public static void PauseSound(this SoundComponent sound, int? serialId, float fadeOutSeconds = 0)
    {
        if (serialId is { } id)
        {
            sound.PauseSound(id, fadeOutSeconds);
        }
    }

    public static void ResumeSound(this SoundComponent sound, int? serialId, float fadeInSeconds)
    {
        if (serialId is { } id)
        {
            sound.ResumeSound(id, fadeInSeconds);
        }
    }

    public static void StopEverySound(this SoundComponent sound)
    {
        sound.StopAllSounds();
        (s_MusicSerialId, MusicConfigId) = (null, 0);
    }

    public static bool IsMuted(this SoundComponent sound, string soundGroupName) => sound.Group(soundGroupName)?.Mute ?? true;
    public static float GetVolume(this SoundComponent sound, string soundGroupName) => sound.Group(soundGroupName)?.Volume ?? 0;

    public static void Mute(this SoundComponent sound, string soundGroupName, bool mute)
    {
        if (sound.Group(soundGroupName) is { } group)
        {
            group.Mute = mute;
            SettingManager.Mute(soundGroupName, mute);
        }
    }

    public static void SetVolume(this SoundComponent sound, string soundGroupName, float volume)
    {
        if (sound.Group(soundGroupName) is { } group)
        {
            group.Volume = volume;
            DataFolder.Settings.Set(Constant.Setting.VolumeOf(soundGroupName), volume);
        }
    }

    private static SoundGroup? Group(this SoundComponent sound, string name)
    {
        var group = sound.GetSoundGroup(name);
        if (group == null)
        {
            Log.Warning(string.Create(CultureInfo.InvariantCulture, $"Sound group '{name}' is invalid."));
        }
        return group;
    }

    private static int? Start(this SoundComponent sound, DRMusic row)
    {
        MusicConfigId = row.Id;
        s_MusicSerialId = sound.PlaySound(AssetUtility.GetMusicAssetPath(row.AssetName), "Music", new PlaySoundParams
        {
            Loop = true, Priority = 64, VolumeInSoundGroup = row.Volume, FadeInSeconds = FadeVolumeDuration
        });
        return s_MusicSerialId;
    }

    private static PlaySoundParams HowToPlay(DRSound row, bool loop, float pitch)
    {
        var how = new PlaySoundParams { Loop = loop, Priority = row.Priority, VolumeInSoundGroup = row.Volume, SpatialBlend = row.SpatialBlend, Pitch = pitch };
        return row.MaxDistance > 0 ? how with { MaxDistance = row.MaxDistance } : how;
    }
}
