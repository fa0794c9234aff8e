namespace Engine;

/// <summary>
/// A sound that arrives piece by piece, such as somebody's voice over a line: mono, at <see cref="SoundClip.OutputRate"/>. Any thread may
/// call.
/// </summary>
public sealed class SoundStream(SoundGroup group)
{
    /// <summary>Samples that wait before they are heard, which evens out how unsteadily they arrive; what waits much longer is too old to be heard.</summary>
    private const int Ahead = SoundClip.OutputRate * 6 / 100, Enough = 2 * Ahead, Most = SoundClip.OutputRate * 4 / 10;
    /// <summary>
    /// How much faster a voice is played after the line was held up, until it's back in time. Nobody hears that, but everybody hears late answers.
    /// </summary>
    private const float Hurry = 1.04f;

    private readonly Lock lock_ = new();
    private readonly Queue<float> waiting_ = new(Most);
    private bool isPlaying_;
    private float before_, now_, between_;

    public void Write(ReadOnlySpan<float> samples)
    {
        lock (lock_)
        {
            foreach (var sample in samples) waiting_.Enqueue(sample);
            while (waiting_.Count > Most) waiting_.Dequeue();
        }
    }

    internal void AddTo(Span<float> output)
    {
        lock (lock_)
        {
            isPlaying_ |= waiting_.Count >= Ahead;
            var step = waiting_.Count > Enough ? Hurry : 1;
            for (var i = 0; isPlaying_ && i + 1 < output.Length; i += 2)
            {
                for (between_ += step; isPlaying_ && between_ >= 1; between_--)
                {
                    before_ = now_;
                    isPlaying_ = waiting_.TryDequeue(out now_);
                }
                var sample = (before_ + (now_ - before_) * between_) * group.Gain;
                output[i] += sample;
                output[i + 1] += sample;
            }
        }
    }
}
