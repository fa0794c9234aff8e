namespace Vantor.ExposedInterface;

/// <summary>The one sound that the live-ops library asks for by name.</summary>
public enum SoundName { CLICK }
public enum SoundPool { COMMON }

/// <summary>Sounds, as the live-ops library plays them.</summary>
public interface ISoundManager
{
    Voice? PlaySoundSync(string audioName, string channelName, bool loop);
    string GetSoundPath(SoundName soundName);
    string GetSoundPool(SoundPool pool);
    void PlayClickSound();
    Voice? PlayBgMusic(SoundClip? clip, string channelName, bool loop, string popupName);
    Voice? PlaySound(SoundClip? clip, string channelName, float start);
}
