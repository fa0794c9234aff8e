using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;

namespace Engine;

/// <summary>
/// Plays sounds on named channels, each in a group with a volume of its own. Without a sound device
/// all works the same and nothing is heard. Safe to call from any thread.
/// </summary>
public sealed unsafe class SoundPlayer : IDisposable
{
    private const int Frames = 2048;
    private readonly Lock lock_ = new();
    private readonly float[] buffer_ = new float[Frames * 2];
    private SDL_AudioStream* stream_;
    private GCHandle self_;
    private volatile bool isPaused_;

    public Mixer Mixer { get; } = new();
    public bool HasDevice => stream_ != null;

    /// <param name="start">Seconds into the clip.</param>
    public Voice Play(SoundClip clip, string channel, string group, bool loop = false, float volume = 1, double start = 0)
    {
        var voice = new Voice(clip, Mixer.Group(group), channel, loop, volume, start);
        // Held back, all that happens meanwhile would be heard at once when the game returns.
        if (isPaused_ && !loop) voice.Ended = true;
        else Mixer.Add(voice);
        return voice;
    }

    public void StopChannel(string channel) => Stop(Mixer.Playing(channel));
    public void StopAll() => Stop(Mixer.Playing());

    private static void Stop(Voice[] voices)
    {
        foreach (var voice in voices) voice.Stop();
    }

    /// <summary>Opens the machine's sound device; false when it has none, which is no error.</summary>
    public bool OpenDevice()
    {
        lock (lock_)
        {
            if (stream_ != null) return true;
            QuietLibrary();
            if (!SDL3.SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return Silent();
            if (!self_.IsAllocated) self_ = GCHandle.Alloc(this);
            var format = new SDL_AudioSpec { format = SDL3.SDL_AUDIO_F32, channels = 2, freq = SoundClip.OutputRate };
            stream_ = SDL3.SDL_OpenAudioDeviceStream(SDL3.SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(self_));
            if (stream_ == null)
            {
                SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
                return Silent();
            }
            if (!isPaused_) SDL3.SDL_ResumeAudioStreamDevice(stream_);
            return true;
        }
    }

    /// <summary>Silences Linux's sound library, which fills the terminal when there is no device. The log has the reason anyway.</summary>
    private static void QuietLibrary()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libasound.so.2", out var library)
            || !NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out var set))
            return;
        ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void>, int>)set)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore(byte* file, int line, byte* function, int error, byte* format) { }

    private static bool Silent()
    {
        Log.Write($"No sound: {SDL3.SDL_GetError()}");
        return false;
    }

    public void CloseDevice()
    {
        lock (lock_)
        {
            if (stream_ == null) return;
            SDL3.SDL_DestroyAudioStream(stream_);
            stream_ = null;
            SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        }
    }

    /// <summary>Starts the output anew: after a change of device, or when it got stuck.</summary>
    public void Reset()
    {
        if (!HasDevice) return;
        CloseDevice();
        OpenDevice();
    }

    /// <summary>Holds the output and all voices while the game is in the background. Short sounds that start meanwhile are left out.</summary>
    public void Pause(bool paused)
    {
        isPaused_ = paused;
        lock (lock_)
        {
            if (stream_ == null) return;
            if (paused) SDL3.SDL_PauseAudioStreamDevice(stream_);
            else SDL3.SDL_ResumeAudioStreamDevice(stream_);
        }
    }

    /// <summary>Keeps the voices going where no device does.</summary>
    internal void Step()
    {
        if (!HasDevice) Mixer.Skip(Clock.RealDelta);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Feed(nint player, SDL_AudioStream* stream, int needed, int total)
    {
        // An exception would end the process here: there is nobody above to catch it.
        try { ((SoundPlayer)GCHandle.FromIntPtr(player).Target!).Feed(stream, needed); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    private void Feed(SDL_AudioStream* stream, int bytes)
    {
        for (var samples = (bytes + 7) / 8 * 2; samples > 0; samples -= buffer_.Length)
        {
            var part = buffer_.AsSpan(0, Math.Min(samples, buffer_.Length));
            Mixer.Mix(part);
            fixed (float* data = part) SDL3.SDL_PutAudioStreamData(stream, (nint)data, part.Length * sizeof(float));
        }
    }

    public void Dispose()
    {
        CloseDevice();
        if (self_.IsAllocated) self_.Free();
    }
}

public sealed partial class Stage
{
    public SoundPlayer Sound { get; } = new();
    /// <summary>The microphone that the game uses; tests put another one in its place.</summary>
    public IMicrophone Microphone { get; set; } = new Microphone();
}
