using System.Security.Cryptography;
using System.Text;

namespace Duzu.Backend.Voice;

/// <summary>The channels of all who talk. Each key belongs to one player and one table.</summary>
[Service]
public sealed class VoiceChannels(TableTalk talk, Routers routers, Database database)
{
    /// <summary>One lock for all channels.</summary>
    internal readonly Lock Lock = database.NewLock();
    private readonly Dictionary<string, (VoiceChannel Channel, string Pid)> keys_ = [];

    public VoiceChannel Open() => new(this, talk, routers);

    /// <summary>Brings a line into the channel that its key belongs to; null when there is no such key any more, or no room in the channel.</summary>
    public VoiceChannel? Enter(string key, VoiceLine line)
    {
        (VoiceChannel Channel, string Pid) place;
        lock (Lock)
            if (!keys_.TryGetValue(key, out place)) return null;
        line.Pid = place.Pid;
        return place.Channel.Enter(line) ? place.Channel : null;
    }

    internal void Add(string key, VoiceChannel channel, string pid) { lock (Lock) keys_[key] = (channel, pid); }
    internal void Remove(string key) { lock (Lock) keys_.Remove(key); }
}

/// <summary>One player's end of a channel.</summary>
/// <param name="deliver">Takes sound, or a text that says who is there. It never waits.</param>
/// <param name="end">Cuts the line.</param>
public sealed class VoiceLine(Action<byte[], bool> deliver, Action end)
{
    internal string Pid = "";
    internal readonly VoiceMember Member = new();
    internal HashSet<string> Deaf = [];
    internal long AskedAt = long.MinValue / 2;

    internal void Tell(VoiceMember member) => deliver(Encoding.UTF8.GetBytes(Records.Write(member)), true);
    internal void Play(byte[] sound) => deliver(sound, false);
    internal void End() => end();
}

/// <summary>The people of one table, who hear each other. What they say is passed on and forgotten.</summary>
public sealed class VoiceChannel(VoiceChannels channels, TableTalk talk, Routers routers)
{
    public const int MostInside = 8;
    /// <summary>Milliseconds after which somebody who was muted or blocked is silent at the latest.</summary>
    private const long AsksAgain = 1000;
    /// <summary>How long a channel waits for the first to come in, and for somebody whose line was cut to come back.</summary>
    private static readonly TimeSpan untilFirst_ = TimeSpan.FromSeconds(30), untilBack_ = TimeSpan.FromSeconds(5);

    private readonly Lock lock_ = channels.Lock;
    private readonly Dictionary<string, string> keys_ = [];
    private readonly List<VoiceLine> lines_ = [];
    private byte last_;
    private DateTimeOffset changedAt_ = ServerTime.Now;

    /// <summary>A key for the player: the same one for whoever comes back.</summary>
    public string Admit(string pid)
    {
        lock (lock_)
        {
            changedAt_ = ServerTime.Now;
            if (keys_.TryGetValue(pid, out var known)) return known;
            var key = keys_[pid] = RandomNumberGenerator.GetHexString(32, lowercase: true);
            channels.Add(key, this, pid);
            return key;
        }
    }

    /// <summary>Who is on the line.</summary>
    public string[] People { get { lock (lock_) return [.. lines_.Select(line => line.Pid)]; } }

    /// <summary>Whether nobody has come, or all have left.</summary>
    public bool IsOver
    {
        get { lock (lock_) return lines_.Count == 0 && ServerTime.Now - changedAt_ >= (last_ == 0 ? untilFirst_ : untilBack_); }
    }

    public void Dismiss(string pid)
    {
        VoiceLine? line;
        lock (lock_)
        {
            if (!keys_.Remove(pid, out var key)) return;
            channels.Remove(key);
            line = lines_.Find(other => other.Pid == pid);
        }
        line?.End();
    }

    public void Close()
    {
        string[] pids;
        lock (lock_) pids = [.. keys_.Keys];
        foreach (var pid in pids) Dismiss(pid);
    }

    internal bool Enter(VoiceLine line)
    {
        VoiceLine? old;
        lock (lock_)
        {
            if (!keys_.ContainsKey(line.Pid)) return false;
            // Each player has one line.
            old = lines_.Find(other => other.Pid == line.Pid);
            if (old != null) lines_.Remove(old);
            // Many can have got a key while there was room.
            else if (lines_.Count >= MostInside) return false;
            // Whoever stays long keeps theirs when the numbers begin again.
            do last_++;
            while (last_ == 0 || lines_.Exists(other => other.Member.number == last_));
            (line.Member.number, line.Member.pid) = (last_, line.Pid);
            foreach (var other in lines_) line.Tell(other.Member);
            lines_.Add(line);
        }
        Announce(line);
        if (old != null) TellEnd(old);
        old?.End();
        return true;
    }

    internal void Leave(VoiceLine line)
    {
        lock (lock_)
        {
            if (!lines_.Remove(line)) return;
            changedAt_ = ServerTime.Now;
        }
        TellEnd(line);
    }

    private void TellEnd(VoiceLine line)
    {
        (line.Member.isOpen, line.Member.hasLeft) = (false, true);
        Announce(line);
    }

    internal void OpenMicrophone(VoiceLine line, bool isOpen)
    {
        line.Member.isOpen = isOpen;
        Announce(line);
    }

    private void Announce(VoiceLine line)
    {
        foreach (var other in OthersThan(line)) other.Tell(line.Member);
    }

    private VoiceLine[] OthersThan(VoiceLine line) { lock (lock_) return [.. lines_.Where(other => other != line)]; }

    internal void Speak(VoiceLine line, ReadOnlySpan<byte> sound)
    {
        var now = Environment.TickCount64;
        if (now - line.AskedAt > AsksAgain)
        {
            // Who may not write may not talk either.
            var ban = talk.BannedUntil(line.Pid);
            line.Deaf = ban == null ? talk.DeafTo(line.Pid) : [.. OthersThan(line).Select(other => other.Pid)];
            line.AskedAt = now;
            if (ban is { } until) routers.Tell(line.Pid, new VoiceBanNews { until = until.ToUnixTimeMilliseconds() });
        }
        byte[] numbered = [line.Member.number, .. sound];
        foreach (var other in OthersThan(line))
            if (!line.Deaf.Contains(other.Pid)) other.Play(numbered);
    }
}
