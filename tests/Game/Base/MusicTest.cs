using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class MusicTest : PlayTest
{
    [Fact]
    public void One_piece_plays_at_a_time_and_the_same_goes_on()
    {
        EnterIsland();
        var sound = GameEntry.Sound;
        int island = SoundExtension.MusicConfigId;
        int other = GameEntry.ConfigTable.Tables.DTMusic.DataList.First(row => row.Id != island).Id;
        Assert.NotEqual(0, island);
        Assert.Null(sound.TryPlayMusic(island));
        Assert.Null(sound.TryPlayMusic(-1));
        int? next = sound.TryPlayMusic(other);
        Hand.Wait(1);
        Assert.Equal((other, true), (SoundExtension.MusicConfigId, sound.IsPlaying(next!.Value)));
        int? again = sound.TryPlayMusic(other, ignoreSameMusic: false);
        Hand.Wait(1);
        Assert.Equal((false, true), (sound.IsPlaying(next.Value), sound.IsPlaying(again!.Value)));
        Assert.Null(sound.PlayMusic(-1));
        Hand.Wait(1);
        Assert.Equal((0, false), (SoundExtension.MusicConfigId, sound.IsPlaying(again.Value)));
        // Whoever comes to another map hears its music, even if the last one had the same.
        sound.PlayMusic(other);
        sound.StopEverySound();
        Assert.NotNull(sound.TryPlayMusic(other));
    }

    [Fact]
    public void At_night_the_songs_take_turns_and_pages_with_other_music_leave_their_order_alone()
    {
        EnterIsland();
        var sound = GameEntry.Sound;
        int island = SoundExtension.MusicConfigId;
        int journey = GameEntry.ConfigTable.Tables.DTMusic.DataList.First(static row => row.AssetName == "travel").Id;
        SoundExtension.MapWeather = GameEntry.ConfigTable.Tables.DTWeather.DataList.First(static row => !row.DayNight);
        List<string> heard = [];
        for (int i = 0; i < 10; i++)
        {
            heard.Add(sound.GetAssetName(sound.PlayMusic(island)!.Value)!);
            sound.PlayMusic(journey);
        }

        // Where the order stands already depends on the time of day at which the island was entered.
        Assert.Equal(5, heard.Distinct().Count());
        Assert.Contains(heard, static song => Path.GetFileNameWithoutExtension(song) == "merge-night");
        Assert.Equal(heard[..5], heard[5..]);
    }
}
