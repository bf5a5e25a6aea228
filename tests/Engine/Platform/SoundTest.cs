namespace Vantry.Tests.Engine;

public sealed class SoundTest : EngineTest
{
    [Fact]
    public async Task Without_a_sound_card_a_sound_still_comes_to_its_end()
    {
        var resources = Framework.Register(new ResourceComponent());
        resources.ReadFrom(Vantry.Config.ContentFolder.Path);
        var sounds = Framework.Register(new SoundComponent(resources, isSilent: true));
        sounds.AddSoundGroup("Sound");
        int tap = sounds.PlaySound("Assets/GameMain/Sounds/tap.ogg", "Sound", new PlaySoundParams());
        int loop = sounds.PlaySound("Assets/GameMain/Sounds/rain.ogg", "Sound", new PlaySoundParams { Loop = true });
        int missing = sounds.PlaySound("Assets/GameMain/Sounds/none.ogg", "Sound", new PlaySoundParams());
        for (int i = 0; i < 300 && (sounds.IsPlaying(tap) || sounds.IsPlaying(missing)); i++)
        {
            await Task.Delay(5);
            Frames(1, 0.05f);
        }
        Assert.False(sounds.IsPlaying(tap) || sounds.IsPlaying(missing));
        Assert.True(sounds.IsPlaying(loop));
        Assert.True(sounds.StopSound(loop));
        Assert.False(sounds.StopSound(loop));
        Assert.Single(Errors);
    }
}
