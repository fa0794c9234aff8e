/*
 * Keeps one voice room per host in memory and lets the host and their friends in. Entering creates
 * the room when the host comes first, admits the player to its channel and may call the host's
 * friends. Listing the rooms also clears away the empty ones. Both dictionaries are used only
 * under lock_.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Friends;
using Duzu.Backend.Presence;

namespace Duzu.Backend.Voice;

/// <summary>Every player has a room where their friends can come in to talk.</summary>
public sealed class VoiceRoomFeature(VoiceChannels channels, Friendships friends, Routers routers) : Feature
{
    private const int MostInside = 8;
    /// <summary>Milliseconds for who opens a room to come in, and after which friends are called again.</summary>
    private const long UntilEmpty = 30_000, BetweenCalls = 1_800_000;

    private sealed record Room(VoiceChannel Channel, long OpenedAt);

    private readonly Lock lock_ = new();
    private readonly Dictionary<string, Room> rooms_ = [];
    private readonly Dictionary<string, long> called_ = [];

    public override void Map(Routes routes)
    {
        routes.Read("/voice/rooms", call => new VoiceRooms { rooms = [.. Open(friends.FriendsOf(call.Pid).Append(call.Pid))] });
        routes.Read("/voice/rooms/enter", call => new VoiceKey { channelKey = Enter(call.Pid, call.Read<EnterVoiceRoom>().host) });
    }

    private List<VoiceRoom> Open(IEnumerable<string> hosts)
    {
        lock (lock_)
        {
            foreach (var (host, room) in rooms_.ToArray())
            {
                // The age counts from the opening, not from when the last person left: a room
                // emptied after 40 seconds goes at the next listing, one emptied after 10 stays
                // until it is 30 seconds old.
                if (room.Channel.People.Length > 0 || Environment.TickCount64 - room.OpenedAt < UntilEmpty) continue;
                room.Channel.Close();
                rooms_.Remove(host);
            }
            return [.. hosts.Where(rooms_.ContainsKey).Select(host => new VoiceRoom { host = host, pids = [.. rooms_[host].Channel.People] }).Where(room => room.pids.Count > 0)];
        }
    }

    private string Enter(string pid, string host)
    {
        if (pid != host && !friends.AreFriends(pid, host)) throw new ApiException(ReturnCode.Error, "VOICE_ROOM_CLOSED");
        bool isNew, isCalled;
        string key;
        lock (lock_)
        {
            isNew = !rooms_.TryGetValue(host, out var room);
            // Only the host can open the room; a friend who comes before them is turned away.
            if (isNew && pid != host) throw new ApiException(ReturnCode.Error, "VOICE_ROOM_CLOSED");
            room ??= rooms_[host] = new(channels.Open(), Environment.TickCount64);
            // Somebody already inside can enter a full room again, as they take no further place.
            if (room.Channel.People is var people && people.Length >= MostInside && !people.Contains(pid)) throw new ApiException(ReturnCode.Error, "VOICE_ROOM_FULL");
            key = room.Channel.Admit(pid);
            // Half of the smallest value stands for "never called". Subtracting the smallest value
            // itself would overflow to a negative number and look like a recent call.
            isCalled = Environment.TickCount64 - called_.GetValueOrDefault(host, long.MinValue / 2) < BetweenCalls;
            if (isNew && !isCalled) called_[host] = Environment.TickCount64;
        }
        // Friends are told after the lock is released, so that sending doesn't hold up other
        // players' rooms.
        if (isNew && !isCalled)
            foreach (var friend in friends.FriendsOf(host)) routers.Tell(friend, new VoiceRoomNews { pid = host });
        return key;
    }
}
