namespace Duzu.Backend.Players;

/// <summary>Moves coins, cash and experience: only here, within a change, and every movement is written down with its reason.</summary>
[Service]
public sealed class Purses(Database database)
{
    public void Add(string pid, string reason, long coins = 0, long cash = 0, long xp = 0)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(Math.Min(coins, Math.Min(cash, xp)));
        if (!Move(pid, reason, coins, cash, xp)) throw new InvalidOperationException("There is no player " + pid);
    }

    /// <summary>Takes coins and cash. When the purse holds too little, this ends the call: the whole change is taken back, and the player is told.</summary>
    public void Spend(string pid, string reason, long coins = 0, long cash = 0)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(Math.Min(coins, cash));
        // Clients show a reason that is the name of a text.
        if (!Move(pid, reason, -coins, -cash, 0)) throw new ApiException(ReturnCode.NotEnough, cash == 0 ? "INSUF_COIN_TOKEN" : "INSUF_CASH_TOKEN");
    }

    public void Spend(string pid, string reason, ItemPrice price)
    {
        if (price.purchaseWith == "cash") Spend(pid, reason, cash: price.amount);
        else Spend(pid, reason, coins: price.amount);
    }

    private bool Move(string pid, string reason, long coins, long cash, long xp)
    {
        var changed = database.Execute("""
            UPDATE players SET coins = coins + $coins, cash = cash + $cash, xp = xp + $xp
            WHERE pid = $pid AND coins + $coins >= 0 AND cash + $cash >= 0
            """, ("$pid", pid), ("$coins", coins), ("$cash", cash), ("$xp", xp));
        if (changed == 0) return false;
        database.Execute("INSERT INTO ledger (pid, reason, coins, cash, xp, at) VALUES ($pid, $reason, $coins, $cash, $xp, $now)",
            ("$pid", pid), ("$reason", reason), ("$coins", coins), ("$cash", cash), ("$xp", xp), ("$now", ServerTime.Now.ToUnixTimeMilliseconds()));
        return true;
    }

    /// <param name="what">The beginning of the reasons that count.</param>
    public long CashSpentOn(string pid, string what, DateTimeOffset since) => database.Query(
        "SELECT coalesce(-sum(cash), 0) FROM ledger WHERE pid = $pid AND cash < 0 AND at > $since AND reason LIKE $what || '%'",
        row => row.GetInt64(0), ("$pid", pid), ("$since", since.ToUnixTimeMilliseconds()), ("$what", what))[0];

    /// <summary>Whether the player has spent something, also when more has come in meanwhile.</summary>
    /// <param name="n">The number of the last movement before.</param>
    internal bool HasSpentSince(string pid, long n) => database.Query("SELECT 1 FROM ledger WHERE pid = $pid AND id > $n AND (coins < 0 OR cash < 0) LIMIT 1",
        _ => true, ("$pid", pid), ("$n", n)).Count > 0;

    /// <summary>What a player has; null when there is no such player.</summary>
    public PurseBalances? BalancesOf(string pid) => database.Query("""
        SELECT coins, cash, xp, coalesce((SELECT max(id) FROM ledger WHERE ledger.pid = players.pid), 0) FROM players WHERE pid = $pid
        """, row => new PurseBalances { coins = row.GetInt64(0), cash = row.GetInt64(1), xp = row.GetInt64(2), n = row.GetInt64(3) }, ("$pid", pid))
        .FirstOrDefault();
}
