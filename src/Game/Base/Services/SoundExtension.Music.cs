namespace Vantry.Game;

// Plays one piece of music at a time. If there are several files (home, home-2, home-3), they are played in turn, with pauses. At night and in the rain
// another one (home-night) takes turns with them.
public static partial class SoundExtension
{
    private const float FadeVolumeDuration = 1;
    private const float c_MusicCheckSeconds = 5;

    private static int? s_MusicSerialId;
    private static Owned? s_NextPieceTimer;

    // Each song has an order of its own, which a page with other music leaves as it is.
    private static readonly Dictionary<string, PieceOrder> s_Orders = [];

    /// <summary>The weather of the present map. Some music has a file of its own for it.</summary>
    public static DRWeather? MapWeather { get; set; }

    /// <summary>The id of the present music; 0 for none.</summary>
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
        s_NextPieceTimer?.End();
        if (s_MusicSerialId is { } id)
        {
            sound.StopSound(id, 0.5f);
            s_MusicSerialId = null;
            MusicConfigId = 0;
        }
    }

    public static void PauseMusic(this SoundComponent sound) => sound.PauseSound(s_MusicSerialId, FadeVolumeDuration);

    public static void ResumeMusic(this SoundComponent sound) => sound.ResumeSound(s_MusicSerialId, FadeVolumeDuration);

    private static int? Start(this SoundComponent sound, DRMusic row)
    {
        MusicConfigId = row.Id;
        bool takesTurns = HasPiece(Numbered(row.AssetName, 2));
        int id = sound.PlaySound(
            AssetUtility.GetMusicAssetPath(NextPiece(row.AssetName)),
            "Music",
            new PlaySoundParams
            {
                Loop = !takesTurns,
                Priority = 64,
                VolumeInSoundGroup = row.Volume,
                FadeInSeconds = FadeVolumeDuration,
            }
        );
        s_NextPieceTimer?.End();
        if (takesTurns)
        {
            s_NextPieceTimer = Scope.Program.Repeat(
                c_MusicCheckSeconds,
                () =>
                {
                    if (!sound.IsPlaying(id))
                    {
                        sound.Start(row);
                    }
                }
            );
        }

        s_MusicSerialId = id;
        return id;
    }

    // The file for the weather or the night comes at once, and again when all the usual ones have been played.
    private static string NextPiece(string name)
    {
        if (!s_Orders.TryGetValue(name, out var order))
        {
            s_Orders[name] = order = new PieceOrder();
        }

        if (order.UsualOnesBeforeSpecial == 0 && SpecialPieceOf(name) is { } special)
        {
            order.UsualOnesBeforeSpecial = CountPieces(name);
            return special;
        }

        order.UsualOnesBeforeSpecial = Math.Max(0, order.UsualOnesBeforeSpecial - 1);
        order.LastNumber = order.LastNumber % CountPieces(name) + 1;
        return Numbered(name, order.LastNumber);
    }

    private static string? SpecialPieceOf(string name)
    {
        if (MapWeather is not { } weather)
        {
            return null;
        }

        string forWeather = $"{name}-{weather.WeatherAudio_Ref?.AssetName}";
        string forNight = $"{name}-night";
        return HasPiece(forWeather) ? forWeather
            : !weather.DayNight && HasPiece(forNight) ? forNight
            : null;
    }

    private static int CountPieces(string name)
    {
        int count = 1;
        while (HasPiece(Numbered(name, count + 1)))
        {
            count++;
        }

        return count;
    }

    private static bool HasPiece(string name) => GameEntry.Resource.Has(AssetUtility.GetMusicAssetPath(name));

    private sealed class PieceOrder
    {
        public int LastNumber { get; set; }
        public int UsualOnesBeforeSpecial { get; set; }
    }
}
