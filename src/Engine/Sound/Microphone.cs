using SDL;

namespace Engine;

/// <summary>Records sound. Any thread may call.</summary>
public interface IMicrophone
{
    /// <summary>Opens the microphone. False when there is none, or the system doesn't allow it.</summary>
    bool Open();
    /// <summary>Reads what has been heard since the last call: mono, at <see cref="SoundClip.OutputRate"/>. Returns the number of samples.</summary>
    int Read(Span<float> samples);
    void Close();
}

/// <summary>The machine's own microphone. It records only while it's open.</summary>
public sealed unsafe class Microphone : IMicrophone
{
    private readonly Lock lock_ = new();
    private SDL_AudioStream* stream_;

    public bool Open()
    {
        lock (lock_)
        {
            if (stream_ != null) return true;
            if (!SDL3.SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return Deaf();
            var format = new SDL_AudioSpec { format = SDL3.SDL_AUDIO_F32, channels = 1, freq = SoundClip.OutputRate };
            stream_ = SDL3.SDL_OpenAudioDeviceStream(SDL3.SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &format, null, 0);
            if (stream_ != null && SDL3.SDL_ResumeAudioStreamDevice(stream_)) return true;
            var isDeaf = Deaf();
            Release();
            return isDeaf;
        }
    }

    private static bool Deaf()
    {
        Log.Write($"No microphone: {SDL3.SDL_GetError()}");
        return false;
    }

    public int Read(Span<float> samples)
    {
        lock (lock_)
        {
            if (stream_ == null) return 0;
            fixed (float* data = samples) return Math.Max(0, SDL3.SDL_GetAudioStreamData(stream_, (nint)data, samples.Length * sizeof(float))) / sizeof(float);
        }
    }

    public void Close()
    {
        lock (lock_)
            if (stream_ != null) Release();
    }

    private void Release()
    {
        if (stream_ != null) SDL3.SDL_DestroyAudioStream(stream_);
        stream_ = null;
        SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }
}
