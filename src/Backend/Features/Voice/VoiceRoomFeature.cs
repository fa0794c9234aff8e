/*
 * Opens a talking room for a host on entry and lets the host's friends join while it exists.
 * Entering returns a channel key, which the client then presents at the voice socket; the channel
 * itself tracks who is on the line. Rooms that are over are cleared away whenever rooms are listed
 * or entered, as no timer does it. A newly opened room is announced to the host's friends, at most
 * once in half an hour.
 */
namespace Duzu.Backend.Voice;

/// <summary>Every player has a room where their friends can come in to talk.</summary>
public sealed class VoiceRoomFeature(VoiceChannels channels, Friendships friends, Routers routers, TableTalk talk, Database database) : Feature
{
    /// <summary>Milliseconds after which friends are called again.</summary>
    private const long BetweenCalls = 1_800_000;

    /// <summary>
    /// Guards rooms_ and called_. The channels' own lock is taken inside this one, so code holding
    /// that lock must not ask for this one.
    /// </summary>
    private readonly Lock lock_ = database.NewLock();
    private readonly Dictionary<string, VoiceChannel> rooms_ = [];
    /// <summary>
    /// When each host's friends were last called, in TickCount64 milliseconds. It outlasts the
    /// room, so reopening doesn't call them again at once.
    /// </summary>
    private readonly Dictionary<string, long> called_ = [];

    public override void Map(Routes routes)
    {
        routes.Read("/voice/rooms", call => new VoiceRooms { rooms = [.. Open(friends.FriendsOf(call.Pid).Append(call.Pid))] });
        routes.Read("/voice/rooms/enter", call => new VoiceKey { channelKey = Enter(call.Pid, call.Read<EnterVoiceRoom>().host) });
        routes.Choose("/voice/rooms/hear", call =>
        {
            var asked = call.Read<HearAgain>();
            talk.Mute(call.Pid, asked.other, false);
            return asked;
        });
    }

    private List<VoiceRoom> Open(IEnumerable<string> hosts)
    {
        lock (lock_)
        {
            CloseEmpty();
            return [.. hosts.Where(rooms_.ContainsKey).Select(host => new VoiceRoom { host = host, pids = [.. rooms_[host].People] })
                .Where(room => room.pids.Count > 0)];
        }
    }

    /// <summary>
    /// The caller must hold lock_.
    /// </summary>
    private void CloseEmpty()
    {
        foreach (var (host, room) in rooms_.Where(room => room.Value.IsOver).ToArray())
        {
            room.Close();
            rooms_.Remove(host);
        }
    }

    private string Enter(string pid, string host)
    {
        if (pid != host && !friends.AreFriends(pid, host)) throw new ApiException(ReturnCode.Error, EnterVoiceRoom.Closed);
        bool isNew, isCalled;
        string key;
        lock (lock_)
        {
            // Whoever follows an old invitation would be alone there.
            CloseEmpty();
            isNew = !rooms_.TryGetValue(host, out var room);
            if (isNew && pid != host) throw new ApiException(ReturnCode.Error, EnterVoiceRoom.Closed);
            room ??= rooms_[host] = channels.Open();
            // Somebody already on the line may enter a full room, since their new line replaces
            // the old one.
            if (room.People is var people && people.Length >= VoiceChannel.MostInside && !people.Contains(pid))
                throw new ApiException(ReturnCode.Error, "VOICE_ROOM_FULL");
            key = room.Admit(pid);
            // The default lies far in the past, yet halved so that the subtraction can't overflow.
            isCalled = Environment.TickCount64 - called_.GetValueOrDefault(host, long.MinValue / 2) < BetweenCalls;
            if (isNew && !isCalled) called_[host] = Environment.TickCount64;
        }
        if (isNew && !isCalled)
            foreach (var friend in friends.FriendsOf(host)) routers.Tell(friend, new VoiceRoomNews { pid = host });
        return key;
    }
}
