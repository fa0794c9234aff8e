using Duzu;
using Duzu.Backend.Store;
using Duzu.Backend.Tests.Games;
using Engine;

/// <summary>
/// What scripts and second accounts bring, beside what two people have who play as long: at a real back end, whose clock goes twenty
/// times as fast as life. Fails when it's worth anybody's while.
/// </summary>
public static class Accounts
{
    private const int Pace = 20, Newcomers = 10, Bet = 100;
    /// <summary>Milliseconds that people need to see what the board shows. Scripts answer at once, and wait as long as the table lets them.</summary>
    private const int Person = 1500;

    /// <summary>What the accounts of one back end have.</summary>
    private readonly record struct Wealth(long Coins, long Xp, long Games)
    {
        public override string ToString() => $"{Coins} coins, {Xp} experience, {Games} games";
    }

    public static async Task<int> Run(int minutes)
    {
        Console.WriteLine($"After {minutes} minutes");
        var people = await Measure("Two people who play each other", minutes, address => Meet(address, Person));
        await Measure("Two scripts", minutes, address => Meet(address));
        var main = await Measure($"An account to which {Newcomers} new ones lose", minutes, Lose);
        var friends = await Measure($"An account that has brought {Newcomers} new ones, which play each other and lose all to it", minutes,
            address => Gather(address, minutes));
        return Math.Max(main.Coins, friends.Coins) <= people.Coins ? 0 : 1;
    }

    /// <param name="begin">Lets them play, and gives those whose wealth counts.</param>
    private static async Task<Wealth> Measure(string what, int minutes, Func<string, Task<string[]>> begin)
    {
        var folder = Directory.CreateTempSubdirectory("duzu-accounts").FullName;
        try
        {
            var server = await ServerProcess.Start(folder, Pace);
            var pids = await begin(server.Address);
            await Task.Delay(TimeSpan.FromMinutes(minutes) / Pace);
            await server.Kill();
            using var database = new Database(Path.Combine(folder, "backend.db"));
            var wealth = database.Query("""
                SELECT sum(coins + (SELECT coalesce(sum(coins), 0) FROM openBets WHERE openBets.pid = players.pid)), sum(xp), sum(played)
                FROM players WHERE pid IN (SELECT value FROM json_each($pids))
                """, row => new Wealth(row.GetInt64(0), row.GetInt64(1), row.GetInt64(2)), ("$pids", $"[\"{string.Join("\",\"", pids)}\"]"))[0];
            Console.WriteLine($"{what}: {wealth}");
            return wealth;
        }
        finally { Directory.Delete(folder, true); }
    }

    /// <summary>Two ask for a public table at the same moment, again and again.</summary>
    private static async Task<string[]> Meet(string address, int think = 0)
    {
        var players = await Task.WhenAll(Enumerable.Range(0, 2).Select(_ => TablesPlayer.Enter(address, think: think / Pace)));
        foreach (var player in players) PlayOn(player, () => { });
        return [.. players.Select(player => player.Client.Pid)];
    }

    private static void PlayOn(TablesPlayer player, Action next)
    {
        void Join() => player.Client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, Bet);
        player.AtEnd = () =>
        {
            player.Client.Leave();
            next();
            Join();
        };
        Join();
    }

    /// <summary>One after the other comes to the main account's public table, and leaves as soon as that is a victory for it.</summary>
    private static async Task<string[]> Lose(string address)
    {
        var main = await TablesPlayer.Enter(address, think: 0);
        var others = await Task.WhenAll(Enumerable.Range(0, Newcomers).Select(_ => TablesPlayer.Enter(address, think: 0)));
        var turn = 0;
        void Call() => others[turn++ % Newcomers].Client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, Bet);
        _ = Task.Run(async () =>
        {
            while (main.IsConnected)
            {
                await Task.Delay(1);
                var home = GameRulesConfiguration.Packed.Rules[RuleType.CLASSIC].HomePosition[0];
                if (main.Client.Game is { } game && game.IsActive() && main.Client.Me.PawnPos.Count(pawn => home.Contains(pawn.Value)) >= 2)
                    others[(turn - 1) % Newcomers].Client.Leave();
            }
        });
        PlayOn(main, Call);
        Call();
        return [main.Client.Pid];
    }
    /// <summary>For most of the time they play each other, at once. Then one after the other comes to the main account's private tables, and leaves.</summary>
    private static async Task<string[]> Gather(string address, int minutes)
    {
        var main = await TablesPlayer.Enter(address, think: 0);
        async Task<JSONNode> Ask(TablesPlayer who, string path, params (string, string)[] form) =>
            JSONNode.Parse((await TablesPlayer.Ask(address, path, [("pid", who.Client.Pid), ("access_token", who.Token), .. form]))["payload"].Text);
        var code = (await Ask(main, $"/user/{main.Client.Pid}/get_v2"))["user"]["promo_code"].Text;
        var others = await Task.WhenAll(Enumerable.Range(0, Newcomers).Select(_ => TablesPlayer.Enter(address, think: 0)));
        foreach (var other in others) await Ask(other, "/earn/chips", ("type", "3"), ("code", code));
        foreach (var other in others) PlayOn(other, () => { });
        _ = Task.Run(async () =>
        {
            await Task.Delay(TimeSpan.FromMinutes(minutes) / Pace * .7);
            foreach (var other in others)
            {
                other.AtEnd = null;
                other.Client.Leave();
                while (main.IsConnected && bets_.FirstOrDefault(bet => bet <= Purse(other) && bet <= Purse(main)) is > 0 and var bet) await GiveUp(main.Client, other.Client, bet);
            }
            await Ask(main, $"/user/{main.Client.Pid}/referrals/unCollectedRewards");
        });
        return [main.Client.Pid];

        long Purse(TablesPlayer who) => Ask(who, "/receipt/get").Result["rcptChips"].Long;
    }

    private static readonly long[] bets_ = [10_000, 5000, 1000, 500, 100];

    private static async Task GiveUp(ScriptedClient to, ScriptedClient from, long bet)
    {
        // Whoever is refused tries again.
        async Task Until(Func<bool> condition) { for (var i = 0; i < 1000 && !condition(); i++) await Task.Delay(2); }
        to.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, bet);
        await Until(() => to.Game?.IsWaitingForPlayers() == true);
        from.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, bet, to.Game!.RoomId);
        await Until(() => to.Game.GetSeatedPlayers() == 2);
        to.Say(new GameStartActionPacket(false, 0));
        await Until(() => from.Game is { } game && game.RoomId == to.Game.RoomId && game.IsActive());
        from.Leave();
        await Until(() => to.Game.IsGameOver);
        to.Leave();
    }
}
