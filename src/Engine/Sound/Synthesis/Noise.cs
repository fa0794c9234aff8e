namespace Engine;

/// <summary>Noise that is the same every time.</summary>
internal struct Noise(uint seed)
{
    private uint state_ = seed * 2654435761u | 1;

    /// <summary>The next sample, from -1 to 1.</summary>
    public float Next()
    {
        state_ ^= state_ << 13;
        state_ ^= state_ >> 17;
        state_ ^= state_ << 5;
        return (int)state_ / 2147483648f;
    }
}

/// <summary>Lets a band of pitches through.</summary>
internal struct BandFilter
{
    private float low_, band_;

    public float Next(float sample, float pitch, float width)
    {
        var f = 2 * MathF.Sin(MathF.PI * MathF.Min(pitch, 7500) / SoundClip.OutputRate);
        var high = sample - low_ - width * band_;
        band_ += f * high;
        low_ += f * band_;
        return width * band_;
    }
}
