using System.Security.Cryptography;

namespace Duzu.Backend.Games;

/// <summary>Brings players to tables: to any that fits, to a friend's, or back to their own.</summary>
[Service]
public sealed class GameServer(PlayerStore players, PlayerPictures pictures, Friendships friends, Items items, Bets bets, Gifts gifts, TableTalk talk,
    Purses purses, Receipts receipts, Features features, ContentFiles content, Database database, ILogger<GameServer> log,
    ITutorial? tutorial = null, Func<ITableThread>? threads = null, Func<Random>? random = null) : IDisposable
{
    private const string CodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    private const int CodeLength = 7;
    /// <summary>The flow id with which a client asks for the tutorial.</summary>
    private const int TutorialFlow = 3;

    // The lock guards these and each table's places. No table does any work under it.
    private readonly Lock lock_ = database.NewLock();
    private readonly Dictionary<string, GameTable> tables_ = [];
    private readonly Dictionary<string, GameTable> codes_ = [];
    /// <summary>The tables of each kind that are filling up: one, and more only when players have blocked each other.</summary>
    private readonly Dictionary<TableKind, List<GameTable>> filling_ = [];
    private readonly Dictionary<string, Reservation> playing_ = [];

    private readonly Content<GameSettings> settings_ = content.Open<GameSettings>("games");
    private readonly Content<PowerUpSettings> powerUps_ = content.Open<PowerUpSettings>("powerUps");
    private readonly Content<BetTable> offer_ = content.Open<BetTable>("bets");

    internal Database Database => database;
    internal Purses Purses => purses;
    public PlayerStore Players => players;
    public Friendships Friends => friends;
    public Items Items => items;
    /// <summary>What others see of a player at a table: the things in use, and how the name shines.</summary>
    internal Looks LooksOf(string pid) => items.LooksOf(pid) with
    {
        Name = features.FindNameLook(pid),
        League = features.FindLeague(pid),
        Picture = pictures.NameOf(pid),
    };
    /// <summary>Shows how the player looks now, at the table where they sit.</summary>
    public void ShowLooks(string pid)
    {
        if (FindTableOf(pid) is not { } table) return;
        var looks = LooksOf(pid);
        table.Post(() => table.ChangeLooks(pid, looks));
    }

    /// <summary>Tells a player something at the table where they still have a game going, once the change that it belongs to has happened.</summary>
    public void TellAtTable(string pid, InGamePacket news)
    {
        if (FindTableOf(pid) is { } table) database.AfterChange(() => table.Post(() => table.Tell(pid, news)));
    }

    public Bets Bets => bets;
    public Gifts Gifts => gifts;
    public TableTalk Talk => talk;
    public Features Features => features;
    public ITutorial? Tutorial => tutorial;
    public GameSettings Settings => settings_.Always;
    public PowerUpSettings PowerUps => powerUps_.Always;
    public BetTable Offer => offer_.Always;
    public ILogger Log => log;

    /// <summary>Whether any player has a game going, also one whose link is cut.</summary>
    public bool IsPlaying { get { lock (lock_) return playing_.Count > 0; } }
    public int TableCount { get { lock (lock_) return tables_.Count; } }
    /// <summary>The private table with a code, when the player can join it or come back to it.</summary>
    public GameTable? FindPrivateTable(string code, string pid)
    {
        var apart = friends.ApartFrom(pid);
        lock (lock_)
            return codes_.TryGetValue(code.Trim().ToUpperInvariant(), out var table)
                && (table.HasPlaceFor(apart) || playing_.GetValueOrDefault(pid)?.Table == table)
                ? table
                : null;
    }

    public bool HasPrivateTable(string code) { lock (lock_) return codes_.ContainsKey(code); }

    /// <summary>Raised when a player has sat down at a private table and named friends to be invited there: the player's id, and theirs.</summary>
    public event Action<string, IReadOnlyCollection<string>>? Challenged;

    /// <summary>Raised when a table has no place for others any more, as it's full, or about to play: its code.</summary>
    public event Action<string>? Filled;

    /// <summary>Whether a player who has left a table can be asked to come back.</summary>
    public Func<string, bool> CanBeCalled { get; set; } = _ => false;
    /// <summary>Asks a player who has left a table to come back: who, the invitation, and for how many milliseconds the place is kept.</summary>
    public Action<string, InviteStatus, long> Call { get; set; } = (_, _, _) => { };

    /// <summary>The table for a match of a tournament, by player and bracket; null when the player isn't called to it.</summary>
    public Func<string, string, TableKind?> FindMatch { get; set; } = (_, _) => null;

    /// <summary>The table where the player still has a game going.</summary>
    public GameTable? FindTableOf(string pid) { lock (lock_) return playing_.GetValueOrDefault(pid)?.Table; }
    /// <summary>
    /// The table where the player's pawns are still on their way. Not that of a tutorial, which begins anew, nor that of a tournament, which calls its players
    /// itself.
    /// </summary>
    public GameTable? FindUnfinishedGame(string pid)
    {
        lock (lock_)
            return playing_.GetValueOrDefault(pid) is { IsDecided: false, Table: { State: RoomState.ACTIVE, Kind: { IsTutorial: false, Match: null } } table }
                ? table : null;
    }

    /// <summary>
    /// The id of the game during which a reward is collected, when it still goes on: by it the client asks its table to look again at what the player has.
    /// </summary>
    public string? FindGame(string pid, CollectInGame asked) =>
        FindTableOf(pid) is { } table && table.Id == asked.reward_room_id && table.Instance == asked.reward_instance_id ? table.Instance : null;

    public int CountFreePlaces(GameTable table)
    {
        lock (lock_) return table is { IsDoorOpen: true, Called: "" } ? table.PlacesForPeople - table.Places.Count : 0;
    }

    /// <summary>Brings a player to a table.</summary>
    /// <param name="tries">How often it's tried: a table that lets nobody in must not be asked for ever.</param>
    internal async Task Join(GameLine line, RoomJoinPacketParams join, int tries = 10)
    {
        // The client reads the reason in a new receipt.
        if (!receipts.Proves(join.Receipt, join.Pid) || players.Find(join.Pid) is not { } player || !features.MayPlay(player.Pid))
        {
            line.Send(new ForceKickPacket { RetryReceipt = true });
            return;
        }
        line.Pid = player.Pid;
        var isMatch = join.BracketId.Length > 0;
        var wanted = isMatch ? FindMatch(player.Pid, join.BracketId) : KindOf(join, Records.Read<ReadPrize>(line.Said[ReadPrize.FeatureKey]));
        if (isMatch && (wanted == null || join.IsMatchRejected))
        {
            line.Send(new ForceKickPacket
            {
                Reason = (int)(join.IsMatchRejected ? ForceKickReason.TOURNAMENT_MATCH_REJECTED : ForceKickReason.INVALID_TOURNAMENT_ROOM),
            });
            return;
        }
        if (Reserve(player, join.RoomId, wanted, join.SkipRoomId) is not { } place)
        {
            Refuse(line, player, isNamed: join.RoomId.Length > 0, wanted);
            return;
        }
        if (place.Table.Id != join.SkipRoomId) LeaveBehind(join.SkipRoomId, player.Pid);
        var entered = false;
        await place.Table.Run(() => entered = place.Table.Enter(line, player, place, join));
        if (entered && place.Table.Kind.HasCode && CountFreePlaces(place.Table) == 0) Filled?.Invoke(place.Table.Code);
        if (entered && join.Options.Challenged.Count > 0) Challenged?.Invoke(player.Pid, join.Options.Challenged);
        if (entered) return;
        // The game has begun in the meantime, or the seat there was given up; unless another window has found a table.
        if (tries > 1 && FindTableOf(player.Pid) == null) await Join(line, join, tries - 1);
        else line.Send(new ForceKickPacket { Disconnect = true });
    }

    /// <summary>Tells a table whose result the player has read that they have gone on: another player may be asking them there to play again.</summary>
    private void LeaveBehind(string table, string pid)
    {
        GameTable? left;
        lock (lock_) left = tables_.GetValueOrDefault(table);
        left?.Post(() => left.Leave(pid));
    }

    /// <summary>Hears that the player is in the lobby, also when no good-bye has reached the table where they have sat.</summary>
    public void OnInLobby(string pid)
    {
        if (FindTableOf(pid) is { } table) table.Post(() => table.HearOfLobby(pid));
    }

    /// <summary>Keeps a place for the player, at their own table or at another one instead; null when there is none.</summary>
    /// <param name="name">The table's name; empty for any of the kind.</param>
    /// <param name="leaves">The name of the table that they are leaving.</param>
    private Reservation? Reserve(Player player, string name, TableKind? kind, string leaves)
    {
        Reservation? before, place;
        var apart = friends.ApartFrom(player.Pid);
        lock (lock_)
        {
            before = playing_.GetValueOrDefault(player.Pid);
            var table = name.Length > 0 ? FindByName(name, player, before, apart) : FindByKind(kind, player, before, apart, leaves);
            if (table == null) return null;
            if (table == before?.Table) return before;
            place = Take(table, player.Pid);
        }
        before?.GiveUp();
        return place;
    }

    /// <summary>The table of a name, when it's the player's own one, or has a place for them.</summary>
    private GameTable? FindByName(string name, Player player, Reservation? before, HashSet<string> apart)
    {
        if (tables_.GetValueOrDefault(name) is not { } table) return null;
        if (table == before?.Table) return table;
        // Only who is called to a match finds its table, and whoever learns is alone with the computer.
        var isOpen = table.Kind is { Match: null, IsTutorial: false } && table.HasPlaceFor(apart) && table.Awaits(player.Pid);
        return isOpen && (table.Kind.IsPrivate || player.Coins >= table.Kind.Bet) ? table : null;
    }

    /// <summary>
    /// A table of a kind that is filling up, or a new one. Null when the player can't pay, or when the bet isn't offered, or not with this prize.
    /// </summary>
    private GameTable? FindByKind(TableKind? wanted, Player player, Reservation? before, HashSet<string> apart, string leaves)
    {
        // A client asks again when the first answer has got lost. One that wants another game names the table that it leaves.
        if (before is { IsDecided: false, Table: { Asked.IsTutorial: false } own } && own.Asked == wanted && own.Id != leaves) return own;
        if (wanted is not { } kind || player.Coins < kind.Bet) return null;
        return filling_.GetValueOrDefault(kind)?.Find(filling => filling.HasPlaceFor(apart)) ?? (Offered(kind) == kind ? Open(kind, player.Pid) : null);
    }

    private Reservation Take(GameTable table, string pid)
    {
        var place = playing_[pid] = new(table, pid);
        table.Places.Add(place);
        return place;
    }

    /// <summary>Refuses a player, who pays nothing.</summary>
    /// <param name="line">The player's line.</param>
    /// <param name="player">The player.</param>
    /// <param name="isNamed">Whether they have asked for a certain table.</param>
    /// <param name="asked">The kind of table that they wanted.</param>
    private void Refuse(GameLine line, Player player, bool isNamed, TableKind? asked) =>
        line.Send(isNamed ? new RejoinPacket() : new ForceKickPacket
        {
            InvalidBet = true, InstantFetchReceipt = true, Coins = player.Coins,
            flowId = asked is { } kind && Offered(kind) is { } now && now != kind ? ForceKickFlows.PrizeChanged : "",
        });

    /// <summary>The kind of table as it's offered now; null when its bet isn't offered.</summary>
    private TableKind? Offered(TableKind kind) =>
        kind.IsTutorial || kind.Match != null ? kind
        : Offer.FindPrize(kind.Rule, kind.Type, kind.Bet) is { } prize ? kind with { Prize = prize, SecondPrize = SecondPrizeOf(kind.Type) }
        : null;

    /// <summary>
    /// The second prize, as a multiple of the bet. At a private table the number of players decides whether there is one, and nobody is told it.
    /// </summary>
    internal double? SecondPrizeOf(GameType type) =>
        type != GameType.TYPE_PRIVATE && Settings.FurtherPrizes.GetValueOrDefault((int)type) is [var second, ..] ? second : null;

    /// <summary>The kind of table that the player asks for; null when there is no such game.</summary>
    private TableKind? KindOf(RoomJoinPacketParams join, ReadPrize read)
    {
        if (join.FlowId == TutorialFlow && tutorial != null) return new(RuleType.CLASSIC, GameType.TYPE_1v1, GameType.TYPE_1v1, 0, IsTutorial: true);
        var isPrivate = join.CP || join.GameType == (int)GameType.TYPE_PRIVATE;
        // A host's wishes are in the options.
        var (rule, mode, bet) = isPrivate && join.Options is { AreGiven: true } host ? (host.RuleType, host.GameType, host.BetAmount)
            : (join.RuleType, join.GameType, join.BetAmount);
        if (!GameTypeConfiguration.Packed.Modes.ContainsKey((GameType)mode)) return null;
        // Friends play each for themselves or in teams; a newcomer's table asks for two, and shows places for all.
        if (isPrivate && mode != (int)GameType.TYPE_2v2) mode = (int)GameType.TYPE_PRIVATE;
        var type = isPrivate ? GameType.TYPE_PRIVATE : (GameType)mode;
        var kind = new TableKind((RuleType)rule, type, (GameType)mode, bet, type == GameType.TYPE_2v2 && join.Partner == TeamPartnerType.FRIENDS);
        kind = Offered(kind) ?? kind;
        return kind with { Prize = Compare(read.first, kind.Prize) ?? 0, SecondPrize = Compare(read.second, kind.SecondPrize) };
    }

    /// <summary>
    /// The multiple of the bet that is offered now, when the player has read the same, but for digits that clients drop; otherwise what they have read.
    /// </summary>
    private static double? Compare(double? read, double? now) => read is not { } seen || Math.Abs(seen - (now ?? 0)) <= 1e-6 * seen ? now : seen;

    private GameTable Open(TableKind kind, string host)
    {
        var id = RandomNumberGenerator.GetHexString(24, lowercase: true);
        var code = "";
        while (kind.HasCode && (code.Length == 0 || codes_.ContainsKey(code))) code = RandomNumberGenerator.GetString(CodeLetters, CodeLength);
        var table = new GameTable(this, threads?.Invoke() ?? new TableThread(), random?.Invoke() ?? new(), kind, id, code, host);
        tables_[id] = table;
        if (kind.HasCode) codes_[code] = table;
        else if (!kind.IsTutorial && !filling_.TryAdd(kind, [table])) filling_[kind].Add(table);
        return table;
    }

    internal Task Reconnect(GameLine line, ReconnectPacketParams back)
    {
        GameTable? table;
        lock (lock_) table = tables_.GetValueOrDefault(back.RI);
        if (table != null) return table.Run(() => table.Return(line, back.UI, back.SK));
        line.Send(new ReconnectAckPacket());
        return Task.CompletedTask;
    }

    /// <summary>Answers a client that leaves with what its player owns now, or -1 when it hasn't proven who that is; it then asks elsewhere.</summary>
    internal void SendBalances(GameLine line, CloseConnectionAckPacket answer)
    {
        if (players.Find(line.Pid) is { } player) (answer.Coins, answer.Cash) = (player.Coins, player.Cash);
        line.Send(answer);
    }

    /// <summary>Lets nobody else in. Returns the number of people who have a place, also of those who are still on their way.</summary>
    internal int CloseDoor(GameTable table)
    {
        int people;
        lock (lock_)
        {
            (table.IsDoorOpen, table.Called) = (false, "");
            filling_.GetValueOrDefault(table.Kind)?.Remove(table);
            people = table.Places.Count;
        }
        if (table.Kind.HasCode) Filled?.Invoke(table.Code);
        return people;
    }

    /// <summary>Lets others come to a table that plays again, beside those who are still there.</summary>
    /// <param name="called">The only player who may come; empty for everybody.</param>
    internal void OpenDoor(GameTable table, IEnumerable<Reservation> there, string called = "")
    {
        lock (lock_)
        {
            table.Called = called;
            table.Places.Clear();
            table.Places.AddRange(there);
            table.IsDoorOpen = true;
        }
    }

    /// <summary>Whether the player still has the place, and hasn't gone elsewhere.</summary>
    internal bool IsHeld(Reservation place) { lock (lock_) return playing_.GetValueOrDefault(place.Pid) == place; }

    /// <summary>Keeps a player's place for another game at the same table.</summary>
    internal Reservation Renew(Reservation place)
    {
        Reservation? before, now;
        lock (lock_)
        {
            before = playing_.GetValueOrDefault(place.Pid);
            place.Table.Places.Remove(place);
            now = Take(place.Table, place.Pid);
        }
        if (before?.Table != place.Table) before?.GiveUp();
        return now;
    }

    internal void Release(Reservation place) { lock (lock_) Free(place); }

    private void Free(Reservation place)
    {
        place.Table.Places.Remove(place);
        if (playing_.GetValueOrDefault(place.Pid) == place) playing_.Remove(place.Pid);
    }

    /// <summary>Ends all tables: none plays on without the store. At the next start their bets go back.</summary>
    public void Dispose()
    {
        GameTable[] tables;
        lock (lock_) tables = [.. tables_.Values];
        foreach (var table in tables) table.Stop();
    }

    internal void Remove(GameTable table)
    {
        lock (lock_)
        {
            table.IsDoorOpen = false;
            tables_.Remove(table.Id);
            codes_.Remove(table.Code);
            filling_.GetValueOrDefault(table.Kind)?.Remove(table);
            foreach (var place in table.Places.ToArray()) Free(place);
        }
    }
}
