namespace Engine;

/// <summary>Voices that share a volume, such as the effects or the music.</summary>
public sealed class SoundGroup(string name)
{
    internal float Gain { get; private set; } = 1;

    public string Name => name;

    /// <summary>How loud the group is: 0 is as recorded, -80 and less is silence.</summary>
    public float Decibels
    {
        get => Gain == 0 ? -80 : 20 * MathF.Log10(Gain);
        set => Gain = value <= -80 ? 0 : MathF.Pow(10, value / 20);
    }
}

/// <summary>One sound being played.</summary>
public sealed class Voice
{
    internal double Place;
    /// <summary>The gain at which the sound was last heard, so that the gain can change without a click; less than 0 before the first time.</summary>
    internal float Heard = -1;
    internal volatile bool Stopping, Ended;

    internal Voice(SoundClip clip, SoundGroup group, string channel, bool loop, float volume, double start)
    {
        (Clip, Group, Channel, Loop, Volume) = (clip, group, channel, loop, volume);
        Place = Math.Max(0, start) * clip.Rate;
    }

    public SoundClip Clip { get; }
    public SoundGroup Group { get; }
    public string Channel { get; }
    public bool Loop { get; set; }
    public float Volume { get; set; }
    public bool IsPlaying => !Ended && !Stopping;
    /// <summary>Seconds from the start of the clip.</summary>
    public float Time => (float)(Place / Clip.Rate);

    /// <summary>Ends the sound for good: it can't go on later.</summary>
    public void Stop() => Stopping = true;
}

/// <summary>Adds up all voices. Any thread may call; none of it needs a sound device.</summary>
public sealed class Mixer
{
    private const int Ramp = SoundClip.OutputRate / 200;
    private readonly Lock lock_ = new();
    private readonly List<Voice> voices_ = [];
    private readonly List<SoundStream> streams_ = [];
    private readonly Dictionary<string, SoundGroup> groups_ = [];

    public SoundGroup Group(string name)
    {
        lock (lock_)
        {
            if (!groups_.TryGetValue(name, out var group)) groups_[name] = group = new(name);
            return group;
        }
    }

    public void Add(Voice voice)
    {
        lock (lock_) voices_.Add(voice);
    }

    public void Add(SoundStream stream)
    {
        lock (lock_) streams_.Add(stream);
    }

    public void Remove(SoundStream stream)
    {
        lock (lock_) streams_.Remove(stream);
    }

    /// <summary>The voices still playing, of one channel when it is named.</summary>
    public Voice[] Playing(string? channel = null)
    {
        lock (lock_) return [.. voices_.Where(v => v.IsPlaying && (channel == null || v.Channel == channel))];
    }

    /// <summary>Fills the buffer with what comes next: left and right in turn.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        lock (lock_)
        {
            foreach (var voice in voices_) Add(voice, output);
            foreach (var stream in streams_) stream.AddTo(output);
            voices_.RemoveAll(static v => v.Ended);
        }
        foreach (ref var sample in output) sample = Limit(sample);
    }

    /// <summary>Moves all voices on by some time, without any sound.</summary>
    public void Skip(double seconds)
    {
        lock (lock_)
        {
            foreach (var voice in voices_)
            {
                voice.Place += seconds * voice.Clip.Rate;
                if (voice.Stopping || voice.Place >= voice.Clip.Frames && !Rewind(voice)) voice.Ended = true;
            }
            voices_.RemoveAll(static v => v.Ended);
        }
    }

    private static bool Rewind(Voice voice)
    {
        if (!voice.Loop || voice.Clip.Frames == 0) return false;
        voice.Place %= voice.Clip.Frames;
        return true;
    }

    private static void Add(Voice voice, Span<float> output)
    {
        var (clip, samples, stereo) = (voice.Clip, voice.Clip.Samples, voice.Clip.Channels > 1);
        var step = (double)clip.Rate / SoundClip.OutputRate;
        var goal = voice.Stopping ? 0 : voice.Volume * voice.Group.Gain;
        // A new voice starts at full strength, or its attack would be lost.
        var gain = voice.Heard < 0 ? goal : voice.Heard;
        var change = (goal - gain) / Ramp;
        for (var i = 0; i + 1 < output.Length; i += 2)
        {
            if (voice.Place >= clip.Frames && !Rewind(voice)) { voice.Ended = true; return; }
            if (i / 2 < Ramp) gain += change;
            var at = (int)voice.Place;
            var next = at + 1 < clip.Frames ? at + 1 : voice.Loop ? 0 : at;
            var part = (float)(voice.Place - at);
            if (stereo)
            {
                output[i] += gain * (samples[at * clip.Channels] * (1 - part) + samples[next * clip.Channels] * part);
                output[i + 1] += gain * (samples[at * clip.Channels + 1] * (1 - part) + samples[next * clip.Channels + 1] * part);
            }
            else
            {
                var value = gain * (samples[at] * (1 - part) + samples[next] * part);
                output[i] += value;
                output[i + 1] += value;
            }
            voice.Place += step;
        }
        voice.Heard = gain;
        if (voice.Stopping && gain < .001f) voice.Ended = true;
    }

    /// <summary>Leaves most of the range alone and bends the rest, so that many sounds at once don't crackle.</summary>
    private static float Limit(float x)
    {
        const float knee = .7f;
        var size = MathF.Abs(x);
        return size <= knee ? x : MathF.Sign(x) * (knee + (1 - knee) * MathF.Tanh((size - knee) / (1 - knee)));
    }
}
