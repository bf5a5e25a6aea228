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
}
