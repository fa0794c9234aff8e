namespace Duzu.Backend.Presence;

/// <summary>Reaches the players whose game is open, and tells them how their friends are.</summary>
[Service]
public sealed class Routers(Database database, Receipts receipts, PlayerStore players, GameServer games, Friendships friends)
{
    private readonly Lock lock_ = database.NewLock();
    private readonly Dictionary<string, RouterLine> lines_ = [];
    private readonly Dictionary<string, Action<string, string, JSONNode>> services_ = [];
    /// <summary>The players' states, as friends were last told of them.</summary>
    private readonly Dictionary<string, FriendStatus> told_ = [];

    /// <summary>Lets in two changes at a time, as the API does: when all windows come back at once, others still find a thread, and soon their turn.</summary>
    internal SemaphoreSlim Gate { get; } = new(2);

    /// <summary>
    /// Says something to the player's game, once the present change has happened. False when it isn't open: what they must know waits for
    /// the next login.
    /// </summary>
    public bool Tell<T>(string pid, T message) where T : notnull
    {
        if (Find(pid) is not { } line) return false;
        database.AfterChange(() => line.Send(message));
        return true;
    }

    /// <summary>Says something as <see cref="Tell{T}"/> does, for a service with messages in a form of its own.</summary>
    public bool Send<T>(string pid, WsRouterMessage<T> message)
    {
        if (Find(pid) is not { } line) return false;
        database.AfterChange(() => line.Send(message));
        return true;
    }

    /// <summary>Hears what clients say to a service: who, what, and the whole message.</summary>
    public void Listen(string service, Action<string, string, JSONNode> hear) => services_[service] = hear;

    internal void Hear(RouterLine line, string service, string uri, JSONNode message)
    {
        if (services_.TryGetValue(service, out var hear)) Log.Guard(() => hear(line.Pid, uri, message));
    }

    public bool IsPresent(string pid) => Find(pid) != null;
    /// <summary>The players whose game is open.</summary>
    public string[] Present { get { lock (lock_) return [.. lines_.Keys]; } }

    /// <summary>What the player is doing at this moment.</summary>
    public FriendStatus StatusOf(string pid) => StatusOf(pid, players.CoinsOf([pid]));

    private FriendStatus StatusOf(string pid, Dictionary<string, long> purses)
    {
        if (Find(pid) is not { } line || !purses.TryGetValue(pid, out var coins)) return FriendStatus.Offline;
        // To a private table only its code leads, or an invitation.
        if (games.FindTableOf(pid) is { Kind: var kind } table)
            return new(PlayerStatus.STATUS_GAME, kind.HasCode ? "" : table.Id, kind.HasCode ? 0 : games.CountFreePlaces(table), "", kind.Bet,
                coins, (int)kind.Rule);
        return line.IsReady ? new(PlayerStatus.STAUS_LOBBY, chipAmount: coins) : FriendStatus.Offline;
    }

    private RouterLine? Find(string pid) { lock (lock_) return lines_.GetValueOrDefault(pid); }

    internal GameServer Games => games;
    internal bool Proves(string receipt, string pid) => receipts.Proves(receipt, pid);

    /// <summary>Takes a player's new line. A player plays on one device: the one before is told to end.</summary>
    internal void Join(RouterLine line)
    {
        RouterLine? before;
        lock (lock_)
        {
            before = lines_.GetValueOrDefault(line.Pid);
            lines_[line.Pid] = line;
        }
        if (before != null && before.Device != line.Device) before.Send(new ConnectionRejectPacket());
        line.Send(new RouterJoinAckPacket { RouterServices = [PacketConstants.ROUTER_SERVICE.STATUS, .. services_.Keys] });
    }

    internal void Leave(RouterLine line)
    {
        lock (lock_)
            if (lines_.GetValueOrDefault(line.Pid) == line) lines_.Remove(line.Pid);
    }

    /// <summary>Raised when a player's game is open, or has a new line after one that was cut.</summary>
    public event Action<string>? Arrived;

    /// <summary>Tells a line how the player's friends are.</summary>
    /// <param name="line">The line, which asks for that now and then.</param>
    /// <param name="isNew">Whether it asks for the first time.</param>
    internal void Greet(RouterLine line, bool isNew)
    {
        TellAboutFriends(line);
        if (isNew) Log.Guard(() => Arrived?.Invoke(line.Pid));
    }

    private void TellAboutFriends(RouterLine line)
    {
        var known = friends.FriendsOf(line.Pid);
        var purses = players.CoinsOf(known);
        line.Send(new StatusUpdatePacket { FriendStatusCache = known.ToDictionary(pid => pid, pid => StatusOf(pid, purses)) });
    }

    /// <summary>Notes when the player was last online, which friends can see. The account may have gone since.</summary>
    private void MarkSeen(string pid) => database.Change(() => database.Execute(
        "INSERT OR REPLACE INTO lastSeen (pid, at) SELECT pid, $now FROM players WHERE pid = $pid",
        ("$pid", pid), ("$now", ServerTime.Now.ToUnixTimeMilliseconds())));

    /// <summary>Tells a player who has new friends how all of their friends are, once the present change has happened.</summary>
    public void TellAboutFriends(string pid) => database.AfterChange(() =>
    {
        if (Find(pid) is { } line) TellAboutFriends(line);
    });

    /// <summary>Tells people that a player's friendship with them has changed.</summary>
    /// <param name="pid">The player who has changed it, and knows.</param>
    /// <param name="others">The people concerned, who look again.</param>
    public void TellNews(string pid, params IReadOnlyCollection<string> others)
    {
        foreach (var other in others) Tell(other, new FriendNews());
        foreach (var friend in others.Prepend(pid)) TellAboutFriends(friend);
    }

    /// <summary>
    /// Tells friends when a player has come, gone, or begun something else. It looks at everybody who is or was there, so that it is right whatever has changed
    /// it: a table, a closed window or a cut cable.
    /// </summary>
    internal void TellChanges()
    {
        string[] known;
        lock (lock_) known = [.. lines_.Keys.Union(told_.Keys)];
        var purses = players.CoinsOf(known);
        foreach (var pid in known)
        {
            var status = StatusOf(pid, purses);
            if (told_.GetValueOrDefault(pid, FriendStatus.Offline) == status) continue;
            if (status != FriendStatus.Offline) told_[pid] = status;
            else
            {
                told_.Remove(pid);
                MarkSeen(pid);
            }
            foreach (var friend in friends.FriendsOf(pid)) Tell(friend, new StatusUpdatePacket { FriendStatusCache = { [pid] = status } });
        }
    }
}
