using System.Collections.Concurrent;
using System.Net.WebSockets;
using System.Text;
using Concentus;
using Concentus.Enums;
using Duzu;

namespace TW;

/// <summary>A place where people talk: a table, or a room.</summary>
/// <param name="channelName">The place's id.</param>
/// <param name="channelKeys">What the server has given the player to enter the place.</param>
public sealed class ChannelProfile(string channelName, Dictionary<string, string> channelKeys)
{
    public const string KEY_PROVIDER = "provider";

    public readonly string channelName = channelName;
    public readonly string channelKey = channelKeys.GetValueOrDefault("channelKey", "");
    /// <summary>Whether the place's voices can be heard here. Those of other providers can't: such a table counts as one without voices.</summary>
    public bool CanJoin => channelKey.Length > 0 && !channelKeys.ContainsKey(KEY_PROVIDER);
}

/// <summary>
/// The line on which the people of one table talk. What arrives is played at once, the microphone is read only while it's open, and
/// nothing is kept. All of it happens beside the game; any thread may call.
/// </summary>
/// <param name="server">The back end's address for voices.</param>
/// <param name="myPid">The player at this device.</param>
public sealed class AVTalk(Uri server, string myPid, SoundPlayer sound, IMicrophone microphone)
{
    private const int FrameSize = SoundClip.OutputRate / 25, BitRate = 24_000, LongestMessage = 1500;
    /// <summary>Milliseconds after which somebody of whom nothing more has come is silent.</summary>
    private const long SilentAfter = 250;
    private const float Quietest = -50, Loudest = -12, Speaks = .25f;
    private const string Provider = "duzu";
    private static readonly TimeSpan readEvery_ = TimeSpan.FromMilliseconds(20), untilNextTry_ = TimeSpan.FromSeconds(2);
    /// <summary>
    /// How often the line sends a ping, and how long it waits for the answer. While nobody speaks, only this tells that the line has been cut.
    /// </summary>
    private static readonly TimeSpan asksEvery_ = TimeSpan.FromSeconds(4), patience_ = TimeSpan.FromSeconds(4);

    /// <summary>The loudness of a voice at this moment.</summary>
    private sealed class Loudness
    {
        private float level_;
        private long heardAt_;

        public void Hear(ReadOnlySpan<float> samples)
        {
            var sum = 0f;
            foreach (var sample in samples) sum += sample * sample;
            level_ = Math.Clamp((10 * MathF.Log10(sum / samples.Length + 1e-10f) - Quietest) / (Loudest - Quietest), 0, 1);
            heardAt_ = Environment.TickCount64;
        }

        public float Now => Environment.TickCount64 - heardAt_ < SilentAfter ? level_ : 0;
    }

    private sealed class Speaker(VoiceMember member, SoundStream stream)
    {
        public readonly VoiceMember Member = member;
        public readonly SoundStream Stream = stream;
        public readonly IOpusDecoder Decoder = OpusCodecFactory.CreateDecoder(SoundClip.OutputRate, 1);
        public readonly Loudness Loudness = new();
    }

    private readonly CancellationTokenSource end_ = new();
    private readonly ConcurrentDictionary<byte, Speaker> remoteStreams = [];
    /// <summary>The people who have been heard to speak.</summary>
    private readonly ConcurrentDictionary<string, bool> activePlayers = [];
    private readonly ConcurrentDictionary<string, bool> muted_ = [];
    private readonly Loudness own_ = new();
    private volatile bool isOpen_, isConnected_;
    private ChannelProfile channelProfile = null!;
    private TWSDK sdk_ = null!;
    private long joinedAt_;

    public void JoinChannel(ChannelProfile profile)
    {
        (channelProfile, sdk_) = (profile, TWSDK.Instance);
        joinedAt_ = Environment.TickCount64;
        Log.Watch(Task.Run(Talk));
    }

    public void LeaveChannel()
    {
        CloseMicrophone();
        if (end_.IsCancellationRequested) return;
        end_.Cancel();
        Count("onleave", $"{(Environment.TickCount64 - joinedAt_) / 1000}");
    }

    private void Count(string what, string family = "", string genus = "") =>
        sdk_.EnqueueOnMainThread(() => StatsController.CountV2("debug", 1, "twsdk.c.av." + what, Provider, channelProfile.channelName, family, genus));

    /// <summary>Opens the microphone. False when there is none.</summary>
    public bool OpenMicrophone() => isOpen_ = microphone.Open();

    public void CloseMicrophone()
    {
        isOpen_ = false;
        microphone.Close();
    }

    public void Mute(string pid)
    {
        if (muted_.TryAdd(pid, true)) Count("onusermute", pid);
    }

    public void UnMute(string pid)
    {
        if (muted_.TryRemove(pid, out _)) Count("onuserunmute", pid);
    }

    private Speaker? Find(string pid)
    {
        foreach (var (_, speaker) in remoteStreams)
            if (speaker.Member.pid == pid) return speaker;
        return null;
    }

    /// <summary>Whether the player is on the line; false before it is there, and while it's cut.</summary>
    public bool IsConnected => isConnected_;
    /// <summary>The ids of the other people on the line.</summary>
    public IEnumerable<string> People => remoteStreams.Values.OrderBy(speaker => speaker.Member.number).Select(speaker => speaker.Member.pid);
    public bool IsThere(string pid) => Find(pid) != null;
    public bool IsMicrophoneOpen(string pid) => Find(pid)?.Member.isOpen == true;
    /// <summary>How loud somebody speaks, from 0 to 1.</summary>
    public float LevelOf(string pid) => Find(pid)?.Loudness.Now ?? 0;
    public float OwnLevel => isOpen_ ? own_.Now : 0;

    /// <summary>Keeps the line: one that is cut comes back by itself.</summary>
    private async Task Talk()
    {
        for (var hasJoined = false; !end_.IsCancellationRequested;)
        {
            var isConnected = false;
            using var line = CancellationTokenSource.CreateLinkedTokenSource(end_.Token);
            try
            {
                using var socket = new ClientWebSocket { Options = { KeepAliveInterval = asksEvery_, KeepAliveTimeout = patience_ } };
                await socket.ConnectAsync(server, line.Token);
                await socket.SendAsync(Encoding.UTF8.GetBytes(channelProfile.channelKey), WebSocketMessageType.Text, true, line.Token);
                Count(hasJoined ? "OnReJoinChannelSuccess" : "onuserjoin", myPid);
                hasJoined = isConnected = isConnected_ = true;
                Task[] work = [Hear(socket, line.Token), Speak(socket, line.Token)];
                await Task.WhenAny(work);
                await line.CancelAsync();
                await Task.WhenAll(work);
            }
            catch (Exception exception) when (exception is WebSocketException or IOException or OperationCanceledException) { }
            isConnected_ = false;
            if (isConnected && !end_.IsCancellationRequested) Count("OnConnectionLost");
            foreach (var (number, _) in remoteStreams) OnPlayerLeft(number, "dropped");
            await Task.Delay(untilNextTry_, end_.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }

    private void OnPlayerLeft(byte number, string reason)
    {
        if (!remoteStreams.TryRemove(number, out var gone)) return;
        sound.Mixer.Remove(gone.Stream);
        Count("onuseroffiline.remote", gone.Member.pid, reason);
        Count("onuserleft", gone.Member.pid);
    }

    private async Task Hear(WebSocket socket, CancellationToken end)
    {
        var (buffer, samples) = (new byte[LongestMessage], new float[FrameSize]);
        while (true)
        {
            var message = await socket.ReceiveAsync(buffer, end);
            if (message.MessageType == WebSocketMessageType.Close) return;
            if (message.MessageType == WebSocketMessageType.Text) Take(Records.Read<VoiceMember>(Encoding.UTF8.GetString(buffer, 0, message.Count)));
            else if (message.Count > 1 && remoteStreams.TryGetValue(buffer[0], out var speaker) && !muted_.ContainsKey(speaker.Member.pid))
                Play(speaker, buffer.AsSpan(1, message.Count - 1), samples);
        }
    }

    private void Play(Speaker speaker, ReadOnlySpan<byte> packet, float[] samples)
    {
        int length;
        try { length = speaker.Decoder.Decode(packet, samples, samples.Length); }
        // Whatever somebody sends, the others go on hearing each other.
        catch (OpusException) { return; }
        speaker.Stream.Write(samples.AsSpan(0, length));
        OnPlayerActivity(speaker, samples.AsSpan(0, length));
    }

    private void OnPlayerActivity(Speaker speaker, ReadOnlySpan<float> samples)
    {
        speaker.Loudness.Hear(samples);
        if (speaker.Loudness.Now > Speaks && activePlayers.TryAdd(speaker.Member.pid, true)) Count("onuseractivity", speaker.Member.pid);
    }

    private void Take(VoiceMember member)
    {
        if (member.hasLeft) OnPlayerLeft(member.number, "quit");
        else if (remoteStreams.TryGetValue(member.number, out var known)) known.Member.isOpen = member.isOpen;
        else OnPlayerJoined(member);
    }

    private void OnPlayerJoined(VoiceMember member)
    {
        var speaker = remoteStreams[member.number] = new(member, new(sound.Mixer.Group("voice")));
        sound.Mixer.Add(speaker.Stream);
        Count("onuserjoin.remote", member.pid);
        Count("onuserjoin", member.pid);
    }

    private async Task Speak(WebSocket socket, CancellationToken end)
    {
        using var timer = new PeriodicTimer(readEvery_);
        var encoder = OpusCodecFactory.CreateEncoder(SoundClip.OutputRate, 1, OpusApplication.OPUS_APPLICATION_VOIP);
        encoder.Bitrate = BitRate;
        var (samples, packet, count, wasOpen) = (new float[FrameSize], new byte[LongestMessage - 1], 0, false);
        while (await timer.WaitForNextTickAsync(end))
        {
            if (wasOpen != isOpen_)
            {
                (wasOpen, count) = (isOpen_, 0);
                await socket.SendAsync(Encoding.UTF8.GetBytes(Records.Write(new VoiceMember { isOpen = wasOpen })), WebSocketMessageType.Text, true, end);
            }
            while (wasOpen && (count += microphone.Read(samples.AsSpan(count))) == FrameSize)
            {
                count = 0;
                own_.Hear(samples);
                var length = encoder.Encode(samples, FrameSize, packet, packet.Length);
                await socket.SendAsync(packet.AsMemory(0, length), WebSocketMessageType.Binary, true, end);
            }
        }
    }
}
