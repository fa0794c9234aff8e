namespace Engine;

/// <summary>A sound that arrives piece by piece, such as somebody's voice over a line: mono, at <see cref="SoundClip.OutputRate"/>. Any thread may call.</summary>
public sealed class SoundStream(SoundGroup group)
{
    /// <summary>What waits before it's heard evens out how unsteadily it arrives; what waits longer is too old to be heard.</summary>
    private const int Ahead = SoundClip.OutputRate * 6 / 100, Most = SoundClip.OutputRate * 4 / 10;

    private readonly Lock lock_ = new();
    private readonly Queue<float> waiting_ = new(Most);
    private bool isPlaying_;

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
            for (var i = 0; isPlaying_ && i + 1 < output.Length; i += 2)
            {
                if (!(isPlaying_ = waiting_.TryDequeue(out var sample))) break;
                output[i] += sample * group.Gain;
                output[i + 1] += sample * group.Gain;
            }
        }
    }
}
