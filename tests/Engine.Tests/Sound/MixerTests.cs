/*
 * Mixes clips of constant level, so that the loudness heard is simply the sum of the voices that
 * are sounding. Most tests start voices on a player and call Hear, which mixes the next part of
 * the output and returns its last level. Hear moves the voices on, so the order and the lengths of
 * the calls form a timeline. The last two tests look only at which voices are still playing.
 */
namespace Engine.Tests;

public sealed class MixerTests
{
    private const int Rate = SoundClip.OutputRate;
    private readonly SoundPlayer player_ = new();

    private static SoundClip Flat(float level, float seconds, int rate = Rate) => new("flat", [.. Enumerable.Repeat(level, (int)(seconds * rate))], 1, rate);

    /// <summary>The level at the end of the next part of the output.</summary>
    private float Hear(float seconds)
    {
        // Two floats for each frame, left and right in turn; a flat sound must reach both sides
        // alike.
        var output = new float[(int)(seconds * Rate) * 2];
        player_.Mixer.Mix(output);
        Assert.Equal(output[^2], output[^1]);
        return MathF.Round(output[^1], 3);
    }

    [Fact]
    public void Voices_add_up_until_they_end()
    {
        player_.Play(Flat(.25f, .5f), "a", "sfx");
        // Half the rate, half the volume and a start at .25: it adds .25 and has .75 s to go. Its
        // time must count in seconds of the clip, whatever its rate.
        var half = player_.Play(Flat(.5f, 1, Rate / 2), "a", "sfx", volume: .5f, start: .25f);
        Assert.Equal(.5f, Hear(.25f));
        Assert.Equal(.5f, half.Time, .001f);
        // At .55 s the first voice, .5 long, is over. At .85 s the second has run past its end
        // too.
        Assert.Equal(.25f, Hear(.3f));
        Assert.Equal(0, Hear(.3f));
        Assert.Empty(player_.Mixer.Playing());
    }

    [Fact]
    public void Groups_channels_and_voices_are_silenced_apart()
    {
        var music = player_.Play(Flat(.1f, .1f), "music", "music", loop: true);
        player_.Play(Flat(.2f, 10), "game", "sfx");
        player_.Play(Flat(.4f, 10), "lobby", "sfx");
        // The music is .1 long and still heard after .35, because it loops: .1 + .2 + .4.
        Assert.Equal(.7f, Hear(.35f));
        player_.Mixer.Group("sfx").Decibels = -80;
        Assert.Equal(.1f, Hear(.1f));
        // About half the amplitude: (.2 + .4) / 2 with the untouched music makes .4.
        player_.Mixer.Group("sfx").Decibels = -6.0206f;
        Assert.Equal(.4f, Hear(.1f));
        player_.StopChannel("lobby");
        Assert.Equal(.2f, Hear(.1f));
        player_.StopChannel("game");
        Assert.Equal(.1f, Hear(.1f));
        music.Stop();
        Assert.False(music.IsPlaying);
        Assert.Equal(0, Hear(.1f));
    }

    [Fact]
    public void A_voice_that_was_held_up_on_its_way_is_soon_back_in_time()
    {
        const float frame = .04f;
        var stream = new SoundStream(player_.Mixer.Group("voice"));
        player_.Mixer.Add(stream);
        void Say(float level) => stream.Write([.. Enumerable.Repeat(level, (int)(frame * Rate))]);
        // Feeds one frame and hears one, so the backlog is not drained by the test itself. It
        // returns only when the level comes through exactly, so levels need at most three
        // decimals.
        int FramesUntilHeard(float level)
        {
            for (var frames = 1; ; frames++)
            {
                Say(level);
                if (Hear(frame) == level) return frames;
            }
        }

        for (var i = 0; i < 9; i++) Say(.1f);
        // Nine frames were waiting, so the new level needs about as many to get through.
        Assert.InRange(FramesUntilHeard(.2f), 8, 11);
        // 12 s of steady speech, in which the stream must work off its backlog without the end of
        // any frame falling silent.
        for (var i = 0; i < 300; i++)
        {
            Say(.3f);
            Assert.NotEqual(0, Hear(frame));
        }
        Assert.InRange(FramesUntilHeard(.4f), 2, 4);
    }

    [Fact]
    public void Many_at_once_stay_in_range()
    {
        for (var i = 0; i < 50; i++) player_.Play(Flat(.9f, 1), "a", "sfx");
        // The plain sum would be 50 * .9 = 45.
        Assert.InRange(Hear(.1f), .9f, 1);
    }

    [Fact]
    public void Without_a_device_sounds_still_end()
    {
        using var stage = new Stage();
        var once = stage.Sound.Play(Flat(.5f, 1), "a", "sfx");
        var loop = stage.Sound.Play(Flat(.5f, 1), "a", "sfx", loop: true);
        // Nobody calls Mix here, so the stage's own time has to carry the sounds on.
        stage.Advance(.9);
        Assert.True(once.IsPlaying);
        stage.Advance(.2);
        Assert.Equal((false, true), (once.IsPlaying, loop.IsPlaying));
    }

    [Fact]
    public void Sounds_of_a_hidden_game_are_not_saved_up_for_its_return()
    {
        player_.Play(Flat(.1f, 1), "before", "sfx");
        player_.Pause(true);
        // Single sounds started during a pause are dropped, but a loop is kept, as is what was
        // playing before.
        for (var i = 0; i < 50; i++) player_.Play(Flat(.1f, 1), "move", "sfx");
        player_.Play(Flat(.1f, 1), "music", "music", loop: true);
        player_.Pause(false);
        Assert.Equal(["before", "music"], player_.Mixer.Playing().Select(v => v.Channel));
    }
}
