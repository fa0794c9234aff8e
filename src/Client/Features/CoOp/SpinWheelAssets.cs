using Vantor;

namespace Duzu;

/// <summary>How an event's wheel looks and sounds, as its bundle says; what is missing there is the game's own.</summary>
public sealed class GameAsset : LocalizeFeatureAsset
{
    /// <summary>The names of pictures.</summary>
    public string m_rim = "", m_hub = "", m_pointer = "";
    /// <summary>The names of sounds.</summary>
    public string m_sfxSpinButtonClick = "", m_sfxMultiplierButtonClick = "", m_sfxSpinStop = "", m_sfxArrowTick = "", m_sfxSlotHighlight = "";
}

public sealed class SpinWheelAssets() : EventAssets<GameAsset>(_ => [])
{
    private static readonly GameAsset none_ = new();

    /// <param name="usual">The game's own picture, where the event brings none.</param>
    public string ArtOf(Func<GameAsset, string> picture, string usual) => ArtOf(picture(Config ?? none_)) ?? usual;

    /// <param name="usual">The game's own sound; null for silence.</param>
    public void Play(Func<GameAsset, string> sound, string? usual)
    {
        if (sound(Config ?? none_) is { Length: > 0 } own) PlaySound(own);
        else if (usual != null) SoundManager.Instance.PlaySound(usual, SOUNDPOOL.COMMON);
    }
}
