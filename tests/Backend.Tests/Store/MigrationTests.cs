/*
 * Checks that a start of the back end brings older databases up to date and loses nothing. One
 * test builds a database from first-version.sql and starts twice; the other starts on an empty
 * folder, sets the tables back to how they were before a migration, and starts again. Each host is
 * disposed before the next one opens the same file.
 */
using Duzu.Backend.DailyBonus;
using Duzu.Backend.Statistics;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Backend.Tests;

public sealed class MigrationTests : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;

    public void Dispose() => Directory.Delete(folder_, true);

    /// <summary>
    /// The compiler fills in the path of this source file when the argument is left out, so the
    /// script is read from beside the source, which must be there when the tests run.
    /// </summary>
    private static string Script([CallerFilePath] string file = "") => File.ReadAllText(Path.Combine(Path.GetDirectoryName(file)!, "first-version.sql"));

    [Fact]
    public async Task A_file_of_the_first_version_opens_with_all_that_was_in_it()
    {
        using (var old = new Database(Path.Combine(folder_, "backend.db"))) old.Change(() => old.Execute(Script()));
        // Twice: nothing may run again, and no bet comes back once more.
        for (var start = 0; start < 2; start++)
        {
            await using var host = await BackendHost.Start(new(folder_, Ports.Take()));
            var player = host.Players.Find("2068409057")!;
            Assert.True(host.Players.Knows(player.Pid, "token"));
            Assert.Equal(("Ada", 7, 5090L, 50L, 35L, 2L, 1L, 190L, 3L, 4L),
                (player.Name, player.Avatar, player.Coins, player.Cash, player.Xp, player.GamesPlayed, player.GamesWon, player.Earnings,
                    player.Captures, player.LoginCount));
            Assert.Equal((1798054130, 4100214130272, 2, 1, 1),
                (player.LastLogin, player.DeletionAt, player.Games.rules[1][1], player.Games.won[1], player.Games.bestStreak));
            Assert.Equal(20810, host.Services.GetRequiredService<PlayerStates>().Read<BonusState>(player.Pid).lastDay);
            // Bet a-0 is followed by its game, while bet b-0 has none and is returned; another
            // return at the second start would show as a fifth row.
            Assert.Equal([(1, "bet a-0"), (2, "game a-0"), (7, "bet b-0"), (8, "returned b-0")],
                host.Database.Query("SELECT id, reason FROM ledger ORDER BY id", row => (row.GetInt32(0), row.GetString(1))));
            Assert.Equal("Damaged", host.Players.Find("2068409058")!.Name);
            Assert.Equal(["button,1"], host.Services.GetServices<Feature>().OfType<StatisticsFeature>().Single().Store.All().Select(row => row.Row));
        }
    }

    /// <summary>The feature's folder can have another name by now.</summary>
    [Fact]
    public async Task What_was_kept_under_the_name_of_a_folder_is_still_the_players()
    {
        var pid = "";
        await using (var host = await BackendHost.Start(new(folder_, Ports.Take())))
        {
            pid = host.Players.Create("GB", 1).Player.Pid;
            // With its record deleted, the migration runs again at the next start. The others keep
            // what follows the slash, so that Folder/3-name becomes Earlier/3-name, and must still
            // be known as done. The states go in under names with folders, which this migration
            // has to change.
            host.Database.Change(() => host.Database.Execute("""
                DELETE FROM migrations WHERE name LIKE '%/8-states-without-folders';
                UPDATE migrations SET name = 'Earlier' || substr(name, instr(name, '/'));
                INSERT INTO playerStates (pid, name, version, state) VALUES
                  ($pid, 'AdsMilestone.LadderState', 1, '{"watched":1}'), ($pid, 'Offers.LadderState', 1, '{"climbs":{"a":{"tier":2}}}'),
                  ($pid, 'Profile.FeedbackFeature+RatingState', 1, '{"isGiven":true}'), ($pid, 'Community.RatingState', 1, '{"askedAt":4}'),
                  ($pid, 'Accounts.AccountsFeature+AccountState', 1, '{"rewarded":["google"]}')
                """, ("$pid", pid)));
        }
        await using var again = await BackendHost.Start(new(folder_, Ports.Take()));
        var states = again.Services.GetRequiredService<PlayerStates>();
        // Two of the old names end in LadderState and two in RatingState, yet each pair has to end
        // up in two different types, so the last part of a name alone can't decide.
        Assert.Equal((1, 2, true, 4, "google"), (states.Read<Backend.AdsMilestone.AdsMilestoneState>(pid).watched,
            states.Read<Backend.Offers.LadderState>(pid).climbs["a"].tier, states.Read<Backend.Profile.FeedbackFeature.FeedbackState>(pid).isGiven,
            states.Read<Backend.Community.RatingState>(pid).askedAt, states.Read<Backend.Accounts.AccountsFeature.AccountState>(pid).rewarded[0]));
    }
}
