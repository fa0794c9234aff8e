/*
 * Keeps invitations in memory and judges them anew whenever they are read. Invite, called from a
 * table's Door or by the Challenged event, stores host, guest and code and sends the guest news;
 * Of then picks those that still hold. The set is touched only under lock_.
 */
using Duzu.Backend.Games;
using Duzu.Backend.Presence;

namespace Duzu.Backend.Friends;

/// <summary>Friends who are asked to a private table. It holds as long as there is a place for them, also for who comes online only then.</summary>
[Service]
public sealed class Invitations
{
    /// <summary>
    /// Compared by value, so inviting the same guest to the same table twice leaves one entry in
    /// the set.
    /// </summary>
    private readonly record struct Invitation(string Host, string Guest, string Code);

    private readonly GameServer games_;
    private readonly Friendships friends_;
    private readonly Routers routers_;
    private readonly Lock lock_ = new();
    private readonly HashSet<Invitation> open_ = [];

    public Invitations(GameServer games, Friendships friends, Routers routers)
    {
        (games_, friends_, routers_) = (games, friends, routers);
        games.Challenged += Invite;
    }

    /// <summary>To the table where the host sits.</summary>
    public void Invite(string host, IReadOnlyCollection<string> guests)
    {
        if (games_.FindTableOf(host) is not { Code: { Length: > 0 } code }) return;
        // Leaves only friends of the host, each once, whatever pids came in.
        foreach (var guest in friends_.FriendsOf(host).Intersect(guests))
        {
            lock (lock_)
            {
                open_.RemoveWhere(invitation => !games_.HasPrivateTable(invitation.Code));
                open_.Add(new(host, guest, code));
            }
            routers_.Tell(guest, new FriendNews());
        }
    }

    public List<TableInvitation> Of(string pid)
    {
        Invitation[] mine;
        lock (lock_) mine = [.. open_.Where(invitation => invitation.Guest == pid)];
        // An entry may be stored and still not show: if the host moves from table A to B, the
        // invitation to A fails the comparison with the host's table. The guest's own table and
        // hosts who are no longer friends drop out too.
        return
        [
            .. from invitation in mine
               let table = games_.FindPrivateTable(invitation.Code, pid)
               where table != null && table != games_.FindTableOf(pid) && table == games_.FindTableOf(invitation.Host)
               let host = friends_.FindFriend(pid, invitation.Host)
               where host != null
               select new TableInvitation { pid = host.pid, first_name = host.first_name, snAvatarId = host.snAvatarId, code = table.Code, bet = table.Kind.Bet, rule = (int)table.Kind.Rule },
        ];
    }
}
