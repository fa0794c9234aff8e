/*
 * Checks the SoundManager by what comes out of the stage's mixer, either as loudness or as the
 * list of voices that are playing. Loading and scene changes move on only as the stage is stepped,
 * so several tests wait or step before they look. A new scene silences what plays, which is why
 * some tests first let the popups' scene arrive.
 */
namespace Duzu.Tests;

public sealed class SoundManagerTests : ClientWorld
{
    private readonly SoundManager sounds_;
    private readonly float[] heard_ = new float[4800 * 2];

    public SoundManagerTests() => sounds_ = SoundManager.Instance;

    /// <summary>
    /// Mixes twice and measures the second block, which overwrites the first, so that a switch has
    /// taken full effect by the time it is judged.
    /// </summary>
    private float Loudness()
    {
        stage.Sound.Mixer.Mix(heard_);
        stage.Sound.Mixer.Mix(heard_);
        return heard_.Max(MathF.Abs);
    }

    [Fact]
    public void The_two_switches_act_at_once_on_what_plays()
    {
        var tone = new SoundClip("tone", [.. Enumerable.Range(0, 480000).Select(i => MathF.Sin(i * .05f))]);
        sounds_.PlaySound(tone, SOUNDPOOL.GAME);
        Assert.True(Loudness() > .5f);
        sounds_.SetSoundFxState(false);
        Assert.True(Loudness() < 1e-4f);
        sounds_.SetSoundFxState(true);
        Assert.True(Loudness() > .5f);

        // The effect must be gone before the music starts, or the loudness couldn't tell which of
        // the two is heard.
        sounds_.StopAllSfx();
        sounds_.PlayBgMusic(tone, SOUNDPOOL.MUSIC, true, "");
        sounds_.SetSoundFxState(false);
        Assert.True(Loudness() > .5f);
        sounds_.SetMusicState(false);
        Assert.True(Loudness() < 1e-4f);
    }

    [Fact]
    public void Switches_are_remembered()
    {
        DuzuCache.SfxEnabled = false;
        sounds_.ResetAudioSetting();
        sounds_.PlaySoundSync(SOUNDS.DICE_ROLL, SOUNDPOOL.GAME);
        Assert.True(Loudness() < 1e-4f);
    }

    [Fact]
    public void Every_scene_begins_in_silence()
    {
        // The popups' scene comes by itself, and silences, too.
        LoopbackServer.Await(stage, () => stage.Scenes.Loaded.Count > 0);
        sounds_.PlayClickSound();
        LoopbackServer.Await(stage, () => stage.Sound.Mixer.Playing().Any());
        // A sound that doesn't exist gives null and leaves the click playing alone.
        var missing = sounds_.PlaySoundSync("Sounds/none", SOUNDPOOL.COMMON);
        Assert.Null(missing);
        Assert.Single(stage.Sound.Mixer.Playing());
        stage.Scenes.Builder = _ => [];
        stage.Scenes.LoadAsync("Game");
        stage.Step(0);
        Assert.Empty(stage.Sound.Mixer.Playing());
    }

    [Fact]
    public void A_loop_that_was_stopped_while_it_was_loaded_never_begins()
    {
        var loading = sounds_.PlaySoundAsync(SOUNDS.PIGGY_BANK_OVERFLOW, SOUNDPOOL.GAME, true);
        // The stop comes while the clip is still loading. The loop below then steps until the load
        // is done, when a forgotten stop would show as a playing voice.
        sounds_.StopChannel(SOUNDPOOL.GAME);
        for (; !loading.IsCompleted; Thread.Sleep(1)) stage.Step(0);
        Assert.Empty(stage.Sound.Mixer.Playing());
    }

    [Fact]
    public void What_nobody_has_heard_for_some_scenes_makes_room()
    {
        // Hands out a weak reference from a function of its own, so that the test itself keeps no
        // clip alive and the collection below can tell whether the manager does.
        WeakReference Play(string path) => new(sounds_.PlaySoundSync(path, SOUNDPOOL.COMMON)!.Clip);
        stage.Scenes.Builder = _ => [];
        var (once, often) = (Play(SOUNDS.WIN_POPUP), Play(SOUNDS.RESULT_SCREEN_LIKE));
        for (var scene = 0; scene < 4; scene++)
        {
            stage.Scenes.LoadAsync("Game");
            stage.Step(0);
            Play(SOUNDS.RESULT_SCREEN_LIKE);
            Loudness();
        }
        GC.Collect();
        Assert.False(once.IsAlive);
        Assert.True(often.IsAlive);
    }

    [Fact]
    public void Music_of_a_popup_gives_way_to_the_background_again()
    {
        // The popups' own scene comes with the first frames, and begins in silence too.
        LoopbackServer.Await(stage, SceneController.Instance.IsPopupSceneLoaded);
        var clip = new SoundClip("party", new float[48000]);
        sounds_.PlayBgMusic(clip, SOUNDPOOL.MUSIC, true, "Party");
        // Closing another popup must leave the music alone; closing the one it was started for
        // brings the background back, after a load that has to be awaited.
        sounds_.OnPopupViewStateChanged("Other", false, POPUPS.Hash("Other"));
        Assert.Same(clip, Assert.Single(stage.Sound.Mixer.Playing()).Clip);
        sounds_.OnPopupViewStateChanged("Party", false, POPUPS.Hash("Party"));
        LoopbackServer.Await(stage, () => stage.Sound.Mixer.Playing().Any(v => v.Clip.Name == Utils.GetDeviceCountrySpecificBgAudioName()));
    }
}
