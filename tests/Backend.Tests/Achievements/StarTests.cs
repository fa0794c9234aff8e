/*
 * Checks how achievements are counted at login and paid out on request, through the same paths
 * that clients ask. One test compares the versions of a player's stored states after two visits.
 * The other writes its own achievements.json, takes some stars, changes what they need and takes
 * the rest. Rewards of 1, 10 and 100 coins make the sum tell which stars were paid.
 */
using Duzu.Backend.Achievements;

namespace Duzu.Backend.Tests;

public sealed class StarTests : RunningBackend
{
    /// <summary>Each write to the store holds up all games.</summary>
    [Fact]
    public async Task Who_comes_twice_on_a_day_has_nothing_written_the_second_time()
    {
        var (pid, token) = await Guest();
        async Task<string> Come()
        {
            await Post($"/user/{pid}/get_v2", ("access_token", token));
            return string.Join(", ", host_.Database.Query("SELECT name, version FROM playerStates WHERE pid = $pid ORDER BY name",
                row => $"{row.GetString(0)} {row.GetInt32(1)}", ("$pid", pid)));
        }
        // The first visit may write, so its rows are the measure: the second must leave the same
        // names with the same versions.
        Assert.Equal(await Come(), await Come());
    }

    private void Need(string quantity) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "achievements.json"), $$"""
        { "rewards": { "small": [{ "coins": 1 }, { "coins": 10 }, { "coins": 100 }] }, "tasks": { "gifts": { "counts": "Gift", "quantity": [{{quantity}}] } } }
        """);

    /// <param name="had">How many stars were taken when they needed 5, 50 and 300 gifts.</param>
    /// <param name="coins">The coins that all stars have brought, once those reached by the changed needs are taken, too.</param>
    [Theory]
    [InlineData(60, 1, "10, 60, 400", 11)]
    [InlineData(60, 1, "10, 70, 400", 1)]
    [InlineData(310, 3, "10, 100, 310", 111)]
    [InlineData(60, 2, "1, 2, 3", 111)]
    public async Task Each_star_is_taken_once_whatever_it_needs_by_now(int gifts, int had, string changed, int coins)
    {
        // The needs must be in place before the first login and the presses, for these decide
        // which stars had are taken.
        Need("5, 50, 300");
        foreach (var isOld in new[] { false, true })
        {
            // A new guest in each round, so that the second starts again from 5000 coins and no
            // stars.
            var (pid, token) = await Guest();
            async Task<JSONNode> Come() => (await Post($"/user/{pid}/get_v2", ("access_token", token))).Payload["user"]["achievementData"]["gifts"];
            async Task Take(int times)
            {
                for (var press = 0; press < times; press++) await Post("/user/collectAchievementReward", ("pid", pid), ("access_token", token), ("task_id", "gifts"));
            }
            await Come();
            Change(() =>
            {
                var state = Service<PlayerStates>().Read<AchievementsState>(pid);
                state.counts["gifts"] = gifts;
                Service<PlayerStates>().Save(state);
            });
            await Take(had);
            // As it was kept once.
            if (isOld) Change(() => host_.Database.Execute("""
                UPDATE playerStates SET state = json_set(json_remove(state, '$.stars'), '$.rewarded', json_object('gifts', $needed)) WHERE pid = $pid AND name = 'AchievementsState'
                """, ("$pid", pid), ("$needed", new[] { 5, 50, 300 }[had - 1])));
            Need(changed);
            // After the change, the star taken last shows its new need: with one star had and "10,
            // 60, 400", that's "10".
            Assert.Equal(changed.Split(", ")[had - 1], (await Come())["reward"].Text);
            // Four presses for three stars, so at least one finds nothing to take. With 60 gifts
            // and needs of 10, 60 and 400 the second star adds 10 to the first one's 1, which
            // makes 11.
            await Take(4);
            Assert.Equal(5000 + coins, Service<PlayerStore>().Find(pid)!.Coins);
            Need("5, 50, 300");
        }
    }
}
