/*
 * Plays random games in simulated time and then checks the ledger for coins made, lost or paid
 * twice. For each seed, Play seats two to four people and runs up to three games in a row, while
 * Disturb cuts lines, reconnects people or lets them go. At the end the server must have no table
 * left, and CheckPay goes through the bookings game by game. The seed drives the random choices
 * made here, and the story collected on the way is the message of a failed check.
 */
namespace Duzu.Backend.Tests;

/// <summary>Tables of all kinds at which lines are cut and come back, and people go, at any moment.</summary>
public sealed class AnyTableTests : IDisposable
{
    private const long Bet = 100;
    private static readonly RuleType[] rules_ = [RuleType.CLASSIC, RuleType.BOLT, RuleType.RUSH];
    private readonly GameWorld world_ = new();
    private Random random_ = new();
    private string story_ = "";
    /// <summary>The final ranks by game and player, for players who have seen the end of the game.</summary>
    private readonly Dictionary<string, Dictionary<string, int>> ranks_ = [];

    public void Dispose() => world_.Dispose();

    /// <summary>
    /// Somebody at the table, whatever client they use at the moment. A new connection replaces the
    /// client while the place in the array stays, and that place is the number used in the story.
    /// </summary>
    private sealed class Person(ScriptedClient client)
    {
        public ScriptedClient Client = client;
        public bool IsCut, HasLeft;
        public bool IsThere => !IsCut && !HasLeft;
    }

    [Theory]
    [InlineData(GameType.TYPE_PRIVATE, GameType.TYPE_PRIVATE)]
    [InlineData(GameType.TYPE_PRIVATE, GameType.TYPE_2v2)]
    [InlineData(GameType.TYPE_1v1, GameType.TYPE_1v1)]
    [InlineData(GameType.TYPE_4p, GameType.TYPE_4p)]
    [InlineData(GameType.TYPE_2v2, GameType.TYPE_2v2)]
    public void Whoever_goes_or_is_cut_off_each_game_pays_what_it_has_taken_and_only_to_winners(GameType type, GameType mode)
    {
        // Each seed starts its own random sequence and story, so a failure names the seed that
        // leads to it.
        for (var seed = 1; seed <= 6; seed++)
        {
            (random_, story_) = (new(seed), $"{type} {mode} {seed}:");
            Play(type, mode);
        }
    }

    private void Play(GameType type, GameType mode)
    {
        var isPrivate = type == GameType.TYPE_PRIVATE;
        // The upper bound of Next is excluded: a game for two gets exactly 2 people, the others
        // get 2 to 4.
        var people = Enumerable.Range(0, random_.Next(2, mode == GameType.TYPE_1v1 ? 3 : 5)).Select(_ => new Person(world_.NewPlayer())).ToArray();
        var (rule, host) = (rules_[random_.Next(rules_.Length)], people[0].Client);
        if (isPrivate) host.OpenPrivateTable(rule, mode, Bet);
        foreach (var person in people.Skip(isPrivate ? 1 : 0)) person.Client.Join(rule, type, Bet, isPrivate ? host.Game!.RoomId : "");
        for (var game = 0; game < 3; game++)
        {
            if (isPrivate) foreach (var person in people.Where(person => person.IsThere)) person.Client.Say(new GameStartActionPacket(false, random_.Next(3)));
            var begins = world_.Time.MillisecondsNow + 5000;
            // Runs for 5 seconds in any case, so that a game can begin. After that it goes on
            // while somebody who hasn't left is cut off or in an unfinished game, but for
            // 1,000,000 ms at most, so a stuck game can't hang the test.
            bool GoesOn(long time) => time < begins
                || time < begins + 1_000_000 && people.Any(person => !person.HasLeft && (person.IsCut || person.Client.Game?.IsGameOver == false));
            while (GoesOn(world_.Time.MillisecondsNow))
            {
                // Before the game one step in 4 is disturbed on average, later one in 60, as a
                // game has many more steps.
                if (random_.Next(world_.Time.MillisecondsNow < begins ? 4 : 60) == 0) Disturb(people);
                if (!world_.Time.RunNext()) break;
            }
            foreach (var person in people.Where(person => person.IsThere && person.Client.Game is { IsGameOver: true }))
            {
                var ended = person.Client.Game!;
                if (!ranks_.TryGetValue(ended.InstanceId, out var ranks)) ranks_[ended.InstanceId] = ranks = [];
                // Ranks are noted before the rematch is asked for, since that may replace the game
                // the client shows.
                ranks[person.Client.Pid] = ended.GetMyRank();
            }
            foreach (var person in people.Where(person => person.IsThere && person.Client.Game != null))
                person.Client.Say(new RematchRequestPacket(person.Client.Game!.RoomId, 0));
        }
        foreach (var person in people.Where(person => person.IsThere)) person.Client.Leave();
        // Runs what is still planned until nothing is left; a table that remains after that would
        // stay for good.
        while (world_.Time.RunNext()) { }
        Assert.True(world_.Server.TableCount == 0, story_);
        CheckPay(people, type, mode);
    }

    /// <summary>
    /// Changes the state of one random person: who is cut off comes back, others leave in one case
    /// of ten and are cut off in the rest. Nothing happens to those who have left or have no game.
    /// </summary>
    private void Disturb(Person[] people)
    {
        var who = random_.Next(people.Length);
        var person = people[who];
        if (person.HasLeft || person.Client.Game is not { } game) return;
        if (person.IsCut)
        {
            person.Client = world_.Connect(person.Client.Pid);
            person.Client.ComeBack(game);
            // The table has done without them.
            person.HasLeft = person.Client.Game == null;
        }
        else if (random_.Next(10) == 0)
        {
            person.Client.Leave();
            person.HasLeft = true;
        }
        else world_.Cut(person.Client);
        // Must come after the branches, which still need the old value. Back at the table: true
        // becomes false. Newly cut: false becomes true. Whoever has left ends with false.
        person.IsCut = !person.IsCut && !person.HasLeft;
        story_ += $" {who} {(person.HasLeft ? "goes" : person.IsCut ? "is cut off" : "is back")} at {game.RoomState};";
    }

    /// <summary>
    /// Groups the bookings by game and checks that nobody bets or is paid twice in one, and that no
    /// more is paid than the game allows.
    /// </summary>
    private void CheckPay(Person[] people, GameType type, GameType mode)
    {
        var pids = people.Select(person => person.Client.Pid).ToHashSet();
        // A reason is split at its spaces: the first word is the kind of booking, the second the
        // game it belongs to.
        var rows = world_.Service<Database>().Query("SELECT pid, reason, coins FROM ledger WHERE reason LIKE 'bet %' OR reason LIKE 'game %' OR reason LIKE 'returned %'",
            row => (Pid: row.GetString(0), What: row.GetString(1).Split(' '), Coins: row.GetInt64(2))).Where(row => pids.Contains(row.Pid));
        foreach (var game in rows.GroupBy(row => row.What[1]))
        {
            var story = story_ + " " + string.Join(", ", game.Select(row => $"{people.ToList().FindIndex(person => person.Client.Pid == row.Pid)} {row.What[0]} {row.Coins}"));
            var (bets, paid) = (game.Where(row => row.What[0] == "bet").ToArray(), game.Where(row => row.What[0] != "bet").ToArray());
            Assert.True(bets.Length == bets.DistinctBy(row => row.Pid).Count() && paid.Length == paid.DistinctBy(row => row.Pid).Count(), story);
            // At a private table bets and payments cancel out exactly. Elsewhere there is an upper
            // limit: two bets of 100 may pay up to 190, four up to 380.
            if (type == GameType.TYPE_PRIVATE) Assert.True(game.Sum(row => row.Coins) == 0, story);
            else Assert.True(paid.Sum(row => row.Coins) <= (mode == GameType.TYPE_1v1 ? 190 : 380), story);
            // Ranks can be compared only if somebody saw the end and a winner is among those
            // noted.
            if (mode != GameType.TYPE_2v2 || !ranks_.TryGetValue(game.Key, out var ranks) || !ranks.ContainsValue(1)) continue;
            // Who didn't see the end counts as rank 1 here, so only people known to have lost fail
            // the check for being paid.
            Assert.True(paid.All(row => row.Coins == 0 || ranks.GetValueOrDefault(row.Pid, 1) == 1), story);
        }
    }
}
