using System.Collections.Concurrent;
using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>
/// Every sound of the game, by its path and on a channel. The player's two switches act on the groups behind the channels:
/// what is silent plays on, and is heard at once when switched on.
/// </summary>
public sealed class SoundManager : AbstractController<SoundManager>, ISoundManager
{
    protected override bool BelongsToDevice => true;

    private const string Effects = "sfx", Music = "music";
    private const float Silent = -80;
    /// <summary>Sounds that are rendered ahead, so that the first of them comes as promptly as the next.</summary>
    private static readonly string[] frequent_ =
    [
        SOUNDS.CLICK_1, SOUNDS.DICE_ROLL, SOUNDS.PAWN_MOVE, SOUNDS.PAWN_SAFE, SOUNDS.KILL, SOUNDS.HOME, SOUNDS.WIN, SOUNDS.CONFITI,
    ];

    /// <summary>A rendered sound, or a missing one, and the last scene that needed it.</summary>
    private sealed record CachedSound(SoundClip? Clip)
    {
        public int Scene { get; set; }
    }

    private const int ScenesToKeep = 2;
    private static readonly ConcurrentDictionary<string, CachedSound> soundCache = new();
    private static volatile int scene_;
    /// <summary>The group of each channel: that of its first sound.</summary>
    private readonly Dictionary<string, string> soundChannels_ = [];
    private int? featureMusicPopupHashId_;
    private float vol_ = -1;

    /// <summary>Told when the sound effects were switched on or off.</summary>
    public News SoundFxSwitched { get; } = new();

    protected override void Initialize()
    {
        Follow(Stage.Scenes.SceneLoaded, scene =>
        {
            StopAllSounds();
            scene_++;
            // What was missing may have been downloaded meanwhile. All sounds together would take more than everything else.
            foreach (var sound in soundCache.Where(sound => sound.Value.Clip == null || sound.Value.Scene < scene_ - ScenesToKeep)) soundCache.TryRemove(sound);
            // Until a scene stands there is enough to do without them.
            if (scene.Name is SceneController.LOBBY_SCENE_NAME or SceneController.GAME_SCENE_NAME)
                Tween.Call(.5f, static () => Task.Run(() => Array.ForEach(frequent_, path => Find(path))));
        });
        Follow(Application.LowMemory, soundCache.Clear);
        Follow(PopupController.Instance.OnPopUpViewStateChangedEvent, OnPopupViewStateChanged);
        ApplySettings();
    }

    /// <summary>Plays a sound as soon as it can, and lets the caller go on.</summary>
    public void PlaySound(string audioName, string channelName, bool loop = false) => Log.Watch(PlaySoundAsync(audioName, channelName, loop));

    /// <summary>
    /// Plays a sound, and loads it in the background when it isn't there yet. A sound that is stopped while it loads is never heard: nobody would end a loop
    /// that began later.
    /// </summary>
    public async Task<Voice?> PlaySoundAsync(string audioName, string channelName, bool loop = false)
    {
        var stops = StopsOf(channelName);
        var clip = await Load(audioName);
        if (clip == null) TWLogger.Log($"PlaySoundAsync: failed to load clip {audioName}");
        return stops == StopsOf(channelName) ? Play(clip, channelName, Effects, loop, vol_) : null;
    }

    private int StopsOf(string channel) => stops_ + channelStops_.GetValueOrDefault(channel);
    private readonly Dictionary<string, int> channelStops_ = [];
    private int stops_;

    public Voice? PlaySoundSync(string audioName, string channelName, bool loop = false) =>
        Play(Find(audioName), channelName, Effects, loop, vol_);

    public Voice? PlaySound(SoundClip? clip, string channelName, float start = 0) => Play(clip, channelName, Effects, false, vol_, start);

    public async Task<Voice?> PlayMusic(string audioName, string channelName, bool isLoop)
    {
        TWLogger.Log($"Trying to play Music async : {audioName} ; channel : {channelName}");
        var clip = await Load(audioName);
        if (clip == null) TWLogger.Log($"PlayMusicAsync: failed to load clip {audioName}");
        return Play(clip, channelName, Music, isLoop);
    }

    /// <summary>Plays the theme's music, or that of the player's country. It starts when it is ready; another music begun meanwhile stays.</summary>
    public void PlayBGMusic(bool isLoop = true) => Log.Watch(PlayBackground(isLoop));

    /// <summary>The recipe of a theme's own music, if it has any.</summary>
    internal static Func<string?>? ThemeMusic { private get; set; }

    private async Task PlayBackground(bool isLoop)
    {
        featureMusicPopupHashId_ = null;
        StopChannel(SOUNDPOOL.MUSIC);
        var asked = ++musicAsked_;
        var path = Utils.GetDeviceCountrySpecificBgAudioName();
        TWLogger.Log($"Trying to play BGMusic : {path} ; channel : {SOUNDPOOL.MUSIC}");
        var clip = ThemeMusic?.Invoke() is { } recipe ? await Task.Run(() => Render(path, () => SoundRecipe.Parse(recipe).Render(path))) : await Load(path);
        if (asked == musicAsked_ && !IsDestroyed) Play(clip, SOUNDPOOL.MUSIC, Music, isLoop);
    }
    private int musicAsked_;

    /// <summary>Plays a popup's own music until that popup closes.</summary>
    public Voice? PlayBgMusic(SoundClip? clip, string channelName, bool loop, string popupName)
    {
        if (clip == null)
        {
            TWLogger.Log($"Trying to play null clip in channel : {channelName}");
            return null;
        }
        StopMusic();
        featureMusicPopupHashId_ = popupName == "" ? null : POPUPS.Hash(popupName);
        return Play(clip, channelName, Music, loop);
    }

    /// <summary>Goes back to the usual music when the popup with music of its own has closed.</summary>
    internal void OnPopupViewStateChanged(string popupName, bool isVisible, int hashId)
    {
        if (isVisible || featureMusicPopupHashId_ != hashId) return;
        StopMusic();
        PlayBGMusic();
    }

    public void StopChannel(string channelName)
    {
        channelStops_[channelName] = channelStops_.GetValueOrDefault(channelName) + 1;
        Stage.Sound.StopChannel(channelName);
    }

    public void StopMusic() => StopGroup(Music);
    public void StopAllSfx() => StopGroup(Effects);
    public void StopPlayingOneShot() => StopAllSfx();

    public void StopAllSounds()
    {
        musicAsked_++;
        stops_++;
        Stage.Sound.StopAll();
    }

    private void StopGroup(string group)
    {
        if (group == Music) musicAsked_++;
        foreach (var (channel, _) in soundChannels_.Where(c => c.Value == group)) StopChannel(channel);
    }

    public void SetSoundFxState(bool enabled)
    {
        Stage.Sound.Mixer.Group(Effects).Decibels = enabled ? 0 : Silent;
        SoundFxSwitched.Tell();
    }

    public void SetMusicState(bool enabled) => Stage.Sound.Mixer.Group(Music).Decibels = enabled ? 0 : Silent;

    /// <summary>The volume of effects that start from now on; -1 is as recorded.</summary>
    public void SetVolume(float vol) => vol_ = vol;

    /// <summary>Opens the sound output anew: the player plugged in another one.</summary>
    public void ResetAudioSetting()
    {
        StopAllSounds();
        Stage.Sound.Reset();
        ApplySettings();
    }

    private void ApplySettings()
    {
        SetSoundFxState(DuzuCache.SfxEnabled);
        SetMusicState(DuzuCache.MusicEnabled);
    }

    public string GetSoundPath(SoundName soundName) => SOUNDS.CLICK_1;
    public string GetSoundPool(SoundPool pool) => SOUNDPOOL.COMMON;
    public void PlayClickSound() => PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);

    private Task<SoundClip?> Load(string path) =>
        soundCache.ContainsKey(path) ? Task.FromResult(Find(path)) : Task.Run(() => Find(path));

    private static SoundClip? Find(string path)
    {
        var sound = soundCache.GetOrAdd(path, static p => new(Render(p)));
        sound.Scene = scene_;
        return sound.Clip;
    }

    private static SoundClip? Render(string path) => Render(path, () => SoundRecipe.Load(path));

    private static SoundClip? Render(string name, Func<SoundClip?> render)
    {
        try { return render(); }
        catch (Exception exception)
        {
            TWLogger.LogException(new InvalidDataException($"The sound '{name}' can't be rendered", exception));
            return null;
        }
    }

    private Voice? Play(SoundClip? clip, string channel, string group, bool loop, float volume = -1, float start = 0)
    {
        if (clip == null || IsDestroyed) return null;
        if (!soundChannels_.TryGetValue(channel, out var own)) soundChannels_[channel] = own = group;
        return Stage.Sound.Play(clip, channel, own, loop, volume < 0 ? 1 : volume, start);
    }
}
