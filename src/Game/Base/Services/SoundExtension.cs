namespace Vantry.Game;

/// <summary>Plays music and sounds by the ids of their rows.</summary>
public static partial class SoundExtension
{
    private const double c_ChangesPerSecond = 2.7;

    /// <summary>Plays a sound at the position of a node, or at the given place. Without both it is heard from the middle of the view.</summary>
    public static int? PlaySound(
        this SoundComponent sound,
        int soundId,
        Node? bindingEntity = null,
        bool loop = false,
        Vector2? place = null,
        float pitch = 1
    )
    {
        if (GameEntry.ConfigTable.Tables.DTSound.GetOrDefault(soundId) is not { } row)
        {
            Log.Warning($"音效表不存在id为 {soundId} 的音效数据");
            return null;
        }

        return sound.PlaySound(sound.PickVariantPath(row), "Sound", CreatePlayParams(row, loop, pitch), bindingEntity, place);
    }

    /// <summary>Plays a sound, but gives no warning if it doesn't exist.</summary>
    public static int? TryPlaySound(this SoundComponent sound, int soundId, Node? bindingEntity = null, bool loop = false) =>
        GameEntry.ConfigTable.Tables.DTSound.GetOrDefault(soundId) == null ? null : sound.PlaySound(soundId, bindingEntity, loop);

    public static int? PlayUISound(this SoundComponent sound, int uiSoundId, bool loop = false, float pitch = 1)
    {
        if (GameEntry.ConfigTable.Tables?.DTSound?.GetOrDefault(uiSoundId) is not { } row)
        {
            Log.Warning($"UI音效表不存在id为 {uiSoundId} 的音效数据");
            return null;
        }

        return sound.PlaySound(sound.PickVariantPath(row), "Sound", CreatePlayParams(row, loop, pitch) with { SpatialBlend = 0 });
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
        s_NextPieceTimer?.End();
        sound.StopAllSounds();
        s_MusicSerialId = null;
        MusicConfigId = 0;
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
            DataFolder.Settings.Set(Constant.Setting.GetVolumeKey(soundGroupName), volume);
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

    // Frequent sounds have several files (coin, coin-2, coin-3). Sounds that start at nearly the same time use the same file, so that only one is heard.
    private static string PickVariantPath(this SoundComponent sound, DRSound row)
    {
        List<string> paths = [AssetUtility.GetSoundAssetPath(row.AssetName)];
        while (AssetUtility.GetSoundAssetPath(Numbered(row.AssetName, paths.Count + 1)) is var next && GameEntry.Resource.Has(next))
        {
            paths.Add(next);
        }

        return paths.Find(sound.HasJustBegun) ?? paths[(int)(Clock.RealNow * c_ChangesPerSecond) % paths.Count];
    }

    private static string Numbered(string name, int number) => number == 1 ? name : $"{name}-{number}";

    private static PlaySoundParams CreatePlayParams(DRSound row, bool loop, float pitch)
    {
        var playParams = new PlaySoundParams
        {
            Loop = loop,
            Priority = row.Priority,
            VolumeInSoundGroup = row.Volume,
            SpatialBlend = row.SpatialBlend,
            Pitch = pitch,
            Ducks = row.Priority > 0,
        };
        return row.MaxDistance > 0 ? playParams with { MaxDistance = row.MaxDistance } : playParams;
    }
}
