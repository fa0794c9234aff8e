namespace Duzu.Backend.Games;

/// <summary>
/// One table from its first player to after the result. All of it runs on the table's own thread of work; the rules are
/// those of the room, and what a client says only ever chooses among what they allow.
/// </summary>
public sealed partial class GameTable : IRoomHost
{
    private readonly GameServer server_;
    private readonly ITableThread thread_;
    private readonly Random random_;
    private BaseSimulationRoom room_;
    private readonly TableMessenger messenger_;
    /// <summary>The kind of table as its host has chosen it. The bet of <see cref="Kind"/> can be lower, but not higher.</summary>
    internal readonly TableKind Asked;
    /// <summary>The people at the table, also those whose link is cut.</summary>
    private readonly Dictionary<string, Guest> guests_ = [];
    /// <summary>The computer players, and people who have left.</summary>
    private readonly Dictionary<string, Person> persons_ = [];
    private int games_;
    private bool isGone_;

    // The server's lock guards these.
    /// <summary>The places of whoever is here or on the way.</summary>
    internal readonly List<Reservation> Places = [];
    internal bool IsDoorOpen = true;
    /// <summary>The only player who may come in, to play again; empty for everybody.</summary>
    internal string Called = "";
    /// <summary>The number of people who can play here. Two friends who play as partners meet a team of the computer's.</summary>
    internal int PlacesForPeople => Kind.WithFriend ? Partners : Kind.Seats;
    internal bool Awaits(string pid) => Called.Length == 0 || Called == pid;
    /// <param name="apart">The players who don't sit at one table with this player, as one of the two has blocked the other. A match of a tournament
    /// ignores that.</param>
    internal bool HasPlaceFor(HashSet<string> apart) =>
        IsDoorOpen && Places.Count < PlacesForPeople && (Kind.Match != null || !Places.Exists(place => apart.Contains(place.Pid)));

    internal GameTable(GameServer server, ITableThread thread, Random random, TableKind kind, string id, string code, string host)
    {
        (server_, thread_, random_, Kind, Id, Code, HostPid) = (server, thread, random, kind, id, code, host);
        Asked = kind;
        messenger_ = new(this);
        // Who learns the game has one thing at a time: no features.
        Features = kind.IsTutorial ? [] : server.Features.JoinTable(kind);
        foreach (var feature in Features) feature.Table = this;
        if (kind.IsTutorial) Guide = server.Tutorial?.Begin();
        room_ = OpenRoom();
        names_ = kind.Match is { Computer.Length: > 0 } match ? [match.Computer[(PlayerNames.Computer.Length + 1)..]] : [.. Settings.ComputerNames];
        random.Shuffle(names_);
        prizes_ = new(kind, kind.Prize, Settings, kind.Seats);
        GiftPrices = Settings.Gifts;
    }

    private BaseSimulationRoom OpenRoom()
    {
        var room = Guide?.OpenRoom(messenger_, this, random_) ?? BaseSimulationRoom.For(Kind.Rule, messenger_, this, random_);
        room.RerollConf = new()
        {
            Variant = TakesRerolls, RerollTimer = PowerUps.RerollTime, SimulationRerollTimeOut = PowerUps.RerollTime,
            SimulateRerollThreshold = PowerUps.RerollTime,
        };
        room.NeedsWinner = Kind.Match != null;
        room.Initialize(Kind.Rule, Kind.Mode, Id);
        return room;
    }

    /// <summary>The kind of table. The bet of a private one is what everybody there can pay.</summary>
    public TableKind Kind { get; private set; }
    /// <summary>The guide of a tutorial; null at other tables.</summary>
    internal ITableGuide? Guide { get; }
    public string Id { get; }
    /// <summary>What friends type to join the table; empty when it isn't for friends.</summary>
    public string Code { get; }
    public string HostPid { get; private set; }
    internal IReadOnlyList<TableFeature> Features { get; }
    public bool HasVoices => Features.Any(feature => feature.HasVoices);
    /// <summary>The id of the game that is played or waited for; each rematch has one of its own.</summary>
    internal string Instance => $"{Id}-{games_}";
    /// <summary>The number of games at this table, with the present one.</summary>
    internal int GamesPlayed => games_ + 1;
    internal RoomState State { get; private set; } = RoomState.WAITING_FOR_PLAYERS;
    /// <summary>Whether friends can come. A private table that plays again is like a new one: they come and go until the host begins.</summary>
    private bool IsOpen => State == RoomState.WAITING_FOR_PLAYERS || State == RoomState.REMATCH && Kind.IsPrivate;
    private bool IsBeforeGame => State is RoomState.WAITING_FOR_PLAYERS or RoomState.COUNTDOWN or RoomState.REMATCH;
    internal BaseSimulationRoom Room => room_;
    internal GameSettings Settings => server_.Settings;
    /// <summary>The experience that a pawn brings the player, without a booster.</summary>
    internal long PawnXpOf(string pid) => Settings.PawnXp * PerksOf(pid).XpFactor;
    internal ILogger Log => server_.Log;
    internal Database Database => server_.Database;
    internal Purses Purses => server_.Purses;

    long IRoomHost.MillisecondsNow => thread_.MillisecondsNow;
    IDisposable IRoomHost.After(long milliseconds, Action action) => After(milliseconds, action);

    private IDisposable After(long milliseconds, Action action) => thread_.After(milliseconds, () => Do(action));

    /// <summary>Plans the table's next step, in place of the one that it was waiting for.</summary>
    private void Plan(long milliseconds, Action step)
    {
        stage_?.Dispose();
        stage_ = After(milliseconds, step);
    }

    internal void Stop() => thread_.Stop();
    internal void Post(Action work) => thread_.Post(() => Do(work));

    internal Task Run(Action work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        thread_.Post(() =>
        {
            try { Do(work); }
            finally { done.SetResult(); }
        });
        return done.Task;
    }

    private void Do(Action work)
    {
        try
        {
            work();
            ReplaceHost();
            WatchTurn();
        }
        catch (Exception exception)
        {
            // A table that may have lost track can't be played on; its bets go back.
            try { server_.Log.LogError(exception, "Table {Id} broke up in {State}", Id, room_.GetDebugState()); }
            finally { BreakUp(); }
        }
    }

    internal IEnumerable<LocalGamePlayer> People => guests_.Values.Select(guest => guest.Seat);
    /// <summary>
    /// The number of games that the player has played before; 0 when that was only the tutorial, which has no power-ups, and -1 for the computer.
    /// </summary>
    internal long GamesBefore(LocalGamePlayer player) =>
        guests_.GetValueOrDefault(player.Pid)?.Player is not { } person ? -1 : person is { GamesPlayed: 1, Games.Played: 0 } ? 0 : person.GamesPlayed;
    internal bool PlaysAgain(LocalGamePlayer player) => guests_.TryGetValue(player.Pid, out var guest) && guest.HasPlayed;
    internal string KeyOf(LocalGamePlayer player) => guests_.TryGetValue(player.Pid, out var guest) ? guest.Key : "";
    internal JSONNode SaidBy(string pid) => guests_.GetValueOrDefault(pid)?.Line?.Said ?? JSONNode.None;
    internal RoomJoinPacketParams JoinOf(string pid) => guests_.GetValueOrDefault(pid)?.Join ?? new();
    internal bool WantsRerolls(LocalGamePlayer player) => !guests_.TryGetValue(player.Pid, out var guest) || guest.WantsRerolls;
    internal void Tell(string pid, InGamePacket news) => messenger_.Tell(pid, news);
    internal void Deliver(string pid, string text) => guests_.GetValueOrDefault(pid)?.Line?.SendText(text);

    internal Person PersonOf(LocalGamePlayer player)
    {
        if (guests_.TryGetValue(player.Pid, out var guest)) return Person.Of(guest.Player, guest.Looks);
        if (persons_.TryGetValue(player.Pid, out var person)) return person;
        if (Kind.Match is { Face: > 0 } match) return persons_[player.Pid] = Person.Computer(match.Face);
        var seated = persons_.Where(other => room_.GetPlayerById(other.Key) is { Index: >= 0 }).Select(other => other.Value.Avatar);
        int[] taken = [.. guests_.Values.Select(other => other.Player.Avatar), .. seated];
        return persons_[player.Pid] = Person.Computer(random_, taken);
    }

    private void BreakUp()
    {
        var lines = guests_.Values.Select(guest => guest.Line).OfType<GameLine>().ToArray();
        foreach (var guest in guests_.Values) guest.Line = null;
        // Players are told their coins only when their bets have come back.
        try { Close(); }
        finally { foreach (var line in lines) Dismiss(line); }
    }

    /// <summary>Sends a client back to the lobby.</summary>
    private void Dismiss(Guest guest)
    {
        if (guest.Line is { } line) Dismiss(line);
        guest.Line = null;
    }

    private void Dismiss(GameLine line)
    {
        line.Send(new ForceKickPacket { RoomId = Id, RetryReceipt = true, Coins = server_.Players.Find(line.Pid)?.Coins ?? 0 });
        line.Table = null;
    }

    private void Close()
    {
        if (isGone_) return;
        isGone_ = true;
        turnTimer_?.Dispose();
        stage_?.Dispose();
        room_.DestroyRoom();
        foreach (var feature in Features) feature.Close();
        foreach (var guest in guests_.Values)
            if (guest.Line is { } line) line.Table = null;
        guests_.Clear();
        server_.Remove(this);
        // Bets that are still open go back: now or, should the store have failed, with the next start.
        server_.Bets.Return(Instance);
    }

    /// <summary>A person at the table.</summary>
    private sealed class Guest(Player player, Looks looks, Reservation place, LocalGamePlayer seat, string key, RoomJoinPacketParams join)
    {
        /// <summary>The message by which the player has asked for a place.</summary>
        public readonly RoomJoinPacketParams Join = join;
        public Reservation Place = place;
        /// <summary>The player's account, as the table has read it last.</summary>
        public Player Player = player;
        public Looks Looks = looks;
        public LocalGamePlayer Seat = seat;
        /// <summary>The key that brings the player back after the link was cut.</summary>
        public readonly string Key = key;
        public GameLine? Line;
        /// <summary>Whether the player has played here: the client knows the table and who is there.</summary>
        public bool HasPlayed;
        /// <summary>The wait for a player whose link is cut; disposing of it ends the wait.</summary>
        public IDisposable? Absence;
        /// <summary>
        /// Limits how fast the player chats. It lets lines come closer together than the client does: on the way here the time between them can shrink.
        /// </summary>
        public readonly ChatPace Pace = new(ChatPace.Within - 1000);
        /// <summary>The player's last line of chat, over which link it came, and when.</summary>
        public (GameLine? Line, string Text, long At) Said;
        public long LastGift = long.MinValue / 2;
        public bool WantsRerolls = join.PGP.RRE;
        /// <summary>Whether the player has said no to the game that the others ask for.</summary>
        public bool HasDeclined;
        public int PowerUpHints;
    }
}
