using System.Security.Cryptography;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Games;

/// <summary>Brings players to tables: to any that fits, to a friend's, or back to their own.</summary>
public sealed class GameServer(PlayerStore players, Bets bets, Receipts receipts, ContentFiles content, ILogger<GameServer> log,
    Func<ITableThread>? threads = null, Func<Random>? random = null)
{
    private const string CodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    private const int CodeLength = 7;

    // The lock guards these and each table's count of free places. No table does any work under it.
    private readonly Lock lock_ = new();
    private readonly Dictionary<string, GameTable> tables_ = [];
    private readonly Dictionary<string, GameTable> codes_ = [];
    /// <summary>The table of a kind that fills up at the moment.</summary>
    private readonly Dictionary<TableKind, GameTable> filling_ = [];
    private readonly Dictionary<string, GameTable> playing_ = [];

    private readonly Content<GameSettings> settings_ = content.Open<GameSettings>("games");
    private readonly Content<BetTable> offer_ = content.Open<BetTable>("bets");

    public PlayerStore Players => players;
    public Bets Bets => bets;
    public GameSettings Settings => settings_.Always;
    public BetTable Offer => offer_.Always;
    public ILogger Log => log;

    /// <summary>Somebody's game goes on, whether they are there or not.</summary>
    public bool IsPlaying { get { lock (lock_) return playing_.Count > 0; } }
    public int TableCount { get { lock (lock_) return tables_.Count; } }
    /// <summary>The private table with that code, when the player can join it or come back to it.</summary>
    public GameTable? FindPrivateTable(string code, string pid)
    {
        lock (lock_)
            return codes_.TryGetValue(code.Trim().ToUpperInvariant(), out var table) && (table.Places > 0 || playing_.GetValueOrDefault(pid) == table) ? table : null;
    }

    /// <summary>Where the player still has a game going.</summary>
    public GameTable? FindTableOf(string pid) { lock (lock_) return playing_.GetValueOrDefault(pid); }

    internal async Task Join(GameLine line, RoomJoinPacketParams join)
    {
        if (!receipts.Proves(join.AT, join.UI) || players.Find(join.UI) is not { } player)
        {
            line.Send("FK", Flags(RECEIPT_RETRY));
            return;
        }
        line.Pid = player.Pid;
        var table = Reserve(join, player);
        var entered = false;
        if (table != null) await table.Run(() => entered = table.Enter(line, player));
        if (entered)
        {
            // Another window of the player may have found a table before there was a seat here to give up.
            if (FindTableOf(player.Pid) is { } other && other != table) GiveUp(table, player.Pid);
        }
        else if (table == null || join.RI.Length > 0) Refuse(line, player, isNamed: join.RI.Length > 0);
        // It has begun in the meantime.
        else await Join(line, join);
    }

    /// <summary>A place for the player, at their own table or at another one instead; null when there is none.</summary>
    private GameTable? Reserve(RoomJoinPacketParams join, Player player)
    {
        GameTable? table, before;
        lock (lock_)
        {
            before = playing_.GetValueOrDefault(player.Pid);
            table = join.RI.Length > 0 ? tables_.GetValueOrDefault(join.RI) : KindOf(join) is { } kind && player.Coins >= kind.Bet ? FindOrOpen(kind, player.Pid) : null;
            if (table == null || table == before) return table;
            if (table.Places == 0 || player.Coins < table.Kind.Bet) return null;
            table.Places--;
            playing_[player.Pid] = table;
        }
        GiveUp(before, player.Pid);
        return table;
    }

    /// <summary>Whoever begins another game leaves the one before.</summary>
    private static void GiveUp(GameTable? table, string pid) => table?.Post(() => table.Leave(pid));

    private static void Refuse(GameLine line, Player player, bool isNamed)
    {
        if (isNamed)
        {
            line.Send("RP");
            return;
        }
        var kick = Flags(INVALID_BET, INSTANT_FETCH_RECIEPT);
        kick[CASH_IN_HAND] = player.Coins;
        line.Send("FK", kick);
    }

    private static JSONNode Flags(params string[] names)
    {
        var node = JSONNode.Object();
        foreach (var name in names) node[name] = true;
        return node;
    }

    /// <summary>What the player asks for; null when it isn't offered.</summary>
    private TableKind? KindOf(RoomJoinPacketParams join)
    {
        var isPrivate = join.CP || join.GID == (int)GameType.TYPE_PRIVATE;
        // A host's wishes are in the options.
        var (rule, mode, bet) = isPrivate && join.CO.MID > 0 ? (join.CO.MID, join.CO.GID, join.CO.BAMT) : (join.MID, join.GID, join.BAMT);
        if (!GameTypeConfiguration.Packed.Modes.ContainsKey((GameType)mode)) return null;
        var type = isPrivate ? GameType.TYPE_PRIVATE : (GameType)mode;
        return Offer.FindPrize((RuleType)rule, type, bet) == null ? null : new((RuleType)rule, type, (GameType)mode, bet, type == GameType.TYPE_2v2 && join.TPT == (int)TeamPartnerType.FRIENDS);
    }

    private GameTable FindOrOpen(TableKind kind, string pid)
    {
        if (!kind.HasCode && filling_.TryGetValue(kind, out var filling) && filling.Places > 0) return filling;
        var id = RandomNumberGenerator.GetHexString(24, lowercase: true);
        var code = "";
        while (kind.HasCode && (code.Length == 0 || codes_.ContainsKey(code))) code = RandomNumberGenerator.GetString(CodeLetters, CodeLength);
        var table = new GameTable(this, threads?.Invoke() ?? new TableThread(), random?.Invoke() ?? new(), kind, id, code, pid, Offer.FindPrize(kind.Rule, kind.Type, kind.Bet)!.Value);
        tables_[id] = table;
        if (kind.HasCode) codes_[code] = table;
        else filling_[kind] = table;
        return table;
    }

    internal Task Reconnect(GameLine line, ReconnectPacketParams back)
    {
        GameTable? table;
        lock (lock_) table = tables_.GetValueOrDefault(back.RI);
        if (table != null) return table.Run(() => table.Return(line, back.UI, back.SK));
        line.Send("RK", TableMessenger.NotBack);
        return Task.CompletedTask;
    }

    /// <summary>The answer to a client that leaves: what its player owns now, or -1 when it hasn't proven who that is; it then asks elsewhere.</summary>
    internal void SendBalances(GameLine line, int exitType)
    {
        var player = players.Find(line.Pid);
        var balances = JSONNode.Object();
        balances[CASH_IN_HAND] = player?.Coins ?? -1;
        balances[GEMS] = player?.Cash ?? -1;
        balances[GAME_EXIT_TYPE] = exitType;
        line.Send("CK", balances);
    }

    /// <summary>Lets nobody else in, and gives how many will have come when all who were let in are there.</summary>
    internal int CloseDoor(GameTable table)
    {
        lock (lock_)
        {
            var come = table.Kind.Seats - table.Places;
            table.Places = 0;
            if (filling_.GetValueOrDefault(table.Kind) == table) filling_.Remove(table.Kind);
            return come;
        }
    }

    /// <summary>Others may come to a table that plays again.</summary>
    internal void OpenDoor(GameTable table, int places) { lock (lock_) table.Places = places; }

    /// <summary>The player plays here again.</summary>
    internal void Hold(GameTable table, string pid)
    {
        GameTable? before;
        lock (lock_)
        {
            before = playing_.GetValueOrDefault(pid);
            playing_[pid] = table;
        }
        if (before != table) GiveUp(before, pid);
    }

    /// <param name="freesPlace">Somebody else may still come instead.</param>
    internal void Release(GameTable table, string pid, bool freesPlace)
    {
        lock (lock_)
        {
            if (playing_.GetValueOrDefault(pid) == table) playing_.Remove(pid);
            if (freesPlace) table.Places++;
        }
    }

    internal void Remove(GameTable table)
    {
        lock (lock_)
        {
            table.Places = 0;
            tables_.Remove(table.Id);
            codes_.Remove(table.Code);
            if (filling_.GetValueOrDefault(table.Kind) == table) filling_.Remove(table.Kind);
            foreach (var (pid, _) in playing_.Where(entry => entry.Value == table).ToArray()) playing_.Remove(pid);
        }
    }
}
