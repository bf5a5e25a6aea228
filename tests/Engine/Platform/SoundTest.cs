using System.Numerics;
using SkiaSharp;
using Vantry.Config;

namespace Vantry.Tests.Engine;

public sealed class SoundTest : EngineTest
{
    private readonly SoundComponent m_Sounds;

    public SoundTest()
    {
        m_Sounds = Framework.Register(new SoundComponent(Framework.Register(new ResourceComponent(ContentFolder.Path)), isSilent: true));
        m_Sounds.AddSoundGroup("Sound", 2);
    }

    [Fact]
    public async Task Without_a_sound_card_a_sound_still_comes_to_its_end()
    {
        int tap = Play("tap");
        int loop = Play("rain", new PlaySoundParams { Loop = true });
        int missing = Play("none");
        await RunUntil(() => !m_Sounds.IsPlaying(tap) && !m_Sounds.IsPlaying(missing));
        Assert.True(m_Sounds.IsPlaying(loop));
        Assert.True(m_Sounds.StopSound(loop));
        Assert.False(m_Sounds.StopSound(loop));
        Assert.Single(Errors);
    }

    [Fact]
    public async Task A_paused_sound_waits_and_a_full_group_gives_up_the_least_important()
    {
        int paused = Play("tap", new PlaySoundParams { Priority = 5 });
        m_Sounds.PauseSound(paused);
        int first = Play("rain", new PlaySoundParams { Priority = 1, Loop = true });
        int refused = Play("wind", new PlaySoundParams { Loop = true });
        await RunUntil(() => !m_Sounds.IsPlaying(refused));
        Assert.True(m_Sounds.IsPlaying(first));
        int second = Play("shore", new PlaySoundParams { Priority = 1, Loop = true });
        await RunUntil(() => !m_Sounds.IsPlaying(first));
        RunFrames(60);
        Assert.True(m_Sounds.IsPlaying(paused) && m_Sounds.IsPlaying(second));
        m_Sounds.ResumeSound(paused);
        await RunUntil(() => !m_Sounds.IsPlaying(paused));
    }

    [Fact]
    public async Task Of_a_sound_that_loops_many_times_only_the_newest_three_are_heard()
    {
        m_Sounds.AddSoundGroup("Sound");
        var looping = new PlaySoundParams { Loop = true };
        int first = Play("harvest", looping);
        // Once it is loaded, the others begin at once.
        await RunUntil(() => m_Sounds.PlayedSounds.Any());
        int[] loops = [first, Play("harvest", looping), Play("harvest", looping), Play("harvest", looping), Play("harvest", looping)];
        RunFrames(10);
        Assert.Equal([false, false, true, true, true], loops.Select(m_Sounds.IsPlaying));
    }

    [Fact]
    public void Many_sounds_at_once_never_reach_the_limit_and_one_keeps_its_shape()
    {
        var clip = SoundClip.Decode(File.ReadAllBytes(Path.Combine(ContentFolder.Path, "Assets/GameMain/Sounds/triumph.ogg")));
        var group = new SoundGroup(16);
        float[] alone = Mix(1);
        float[] together = Mix(12);
        Assert.InRange(together.Max(MathF.Abs), 0.8f, 0.9f);
        int loudest = Array.IndexOf(alone, alone.Max());
        Assert.Equal(clip.Samples[loudest / 2 * clip.Channels] * 0.7f / short.MaxValue, alone[loudest], 0.001f);

        float[] Mix(int voices)
        {
            using var mixer = new Mixer(isSilent: true);
            for (int i = 0; i < voices; i++)
            {
                mixer.Add(new Voice(clip, group));
            }

            float[] output = new float[Mixer.Rate * 2];
            mixer.Mix(output.AsSpan(0, 1000));
            long allocated = GC.GetAllocatedBytesForCurrentThread();
            mixer.Mix(output.AsSpan(1000));
            Assert.Equal(allocated, GC.GetAllocatedBytesForCurrentThread());
            return output;
        }
    }

    [Fact]
    public void Music_is_decoded_as_it_plays_and_goes_round_without_a_gap()
    {
        byte[] ogg = File.ReadAllBytes(Path.Combine(ContentFolder.Path, "Assets/GameMain/Music/draw.ogg"));
        using var reader = new NVorbis.VorbisReader(new MemoryStream(ogg), closeOnDispose: true);
        float[] all = new float[reader.TotalSamples * reader.Channels];
        for (int at = 0, count; (count = reader.ReadSamples(all, at, Math.Min(8192, all.Length - at))) > 0; at += count) { }

        var clip = SoundClip.Decode(ogg);
        double position = 0;
        for (int i = 0, at = 0; i < all.Length * 5 / 4; i += 500 * clip.Channels, position += 500)
        {
            clip.DecodeAhead(ref position, 502, loops: true);
            for (int k = 0; k < 500 * clip.Channels; k++, at = (at + 1) % all.Length)
            {
                Assert.Equal((short)(Math.Clamp(all[at], -1, 1) * short.MaxValue), clip.Samples[(int)position * clip.Channels + k]);
            }
        }

        Assert.True(clip.Samples.Length < all.Length / 20);
    }

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(-8, -0.4f, 1)]
    [InlineData(30, 0.7f, 0.6f)]
    [InlineData(-90, -0.7f, 0)]
    public void What_is_far_away_is_quieter_and_comes_from_its_side(float x, float pan, float nearness)
    {
        var (side, near) = SoundComponent.PanAndNearnessOf(
            new Vector2(x, 0),
            new SKRect(-10, -20, 10, 20),
            new PlaySoundParams { SpatialBlend = 1, MaxDistance = 60 }
        );
        Assert.Equal((pan, nearness), (side, near));
    }

    private int Play(string name, PlaySoundParams? how = null) =>
        m_Sounds.PlaySound($"Assets/GameMain/Sounds/{name}.ogg", "Sound", how ?? new PlaySoundParams());
}
