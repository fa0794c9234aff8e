namespace Engine;

/// <summary>A sound ready to play: samples from -1 to 1, of each channel in turn.</summary>
public sealed record SoundClip(string Name, float[] Samples, int Channels = 1, int Rate = SoundClip.OutputRate)
{
    public const int OutputRate = 48000;

    public int Frames => Samples.Length / Channels;
    /// <summary>The length in seconds.</summary>
    public float Length => (float)Frames / Rate;
}
