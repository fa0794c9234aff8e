/*
 * Claims daily bonuses as a client does, and checks what each day brings, what a clip doubles and
 * how coins grow with the level. Days pass by moving the stored last day back, not by waiting. The
 * creation time is set to 0 first, so that the account is an old one.
 */
using Duzu.Backend.DailyBonus;

namespace Duzu.Backend.Tests;

public sealed class DailyBonusTests : RunningBackend
{
    [Fact]
    public async Task Each_day_brings_its_own_and_money_once_more_for_a_clip()
    {
        var (pid, token) = await Guest();
        Change(() => host_.Database.Execute("UPDATE players SET created = 0"));
        var (days, doubled) = (new List<string>(), new List<int>());
        for (var day = 1; day <= 8; day++)
        {
            // Some come every day, some don't.
            Change(() =>
            {
                // The last bonus moves back by day % 3 + 1 days: two on day 1, three on day 2, one
                // on day 3. A gap doesn't start the row of days anew.
                var (bonus, ads) = (Service<PlayerStates>().Read<BonusState>(pid), Service<PlayerStates>().Read<Backend.Ads.AdsState>(pid));
                (bonus.lastDay, ads.day) = (bonus.lastDay - day % 3 - 1, 0);
                Service<PlayerStates>().Save(bonus);
                Service<PlayerStates>().Save(ads);
            });
            var told = (await Post("/user/grantDailyBonus", ("pid", pid), ("access_token", token))).Payload["pdbMeta"]["progressiveDbData"];
            Assert.Equal(((day - 1) % 7 + 1, 7), (told["currentDay"].Int, told["config"].Count));
            days.Add(string.Join(',',
                told["reward"].Entries.Select(part => part.Key).Where(key => key is "coins" or "cash" or "xp" or "chests" or "boosters" or "assets")));
            // The first clip of a day doubles coins, cash or experience; chests, boosters and
            // assets are refused. By day 4 that makes 5000 + 1600 + 750 = 7350 coins, 56 cash and
            // 120 experience.
            if ((await Watch(pid, token, "duzu_daily_bonus_v1", $"{day}")).Code == 0) doubled.Add(day);
            Assert.NotEqual(0, (await Watch(pid, token, "duzu_daily_bonus_v1", $"{day} again")).Code);
            // Experience has led three levels up.
            if (day == 4)
                Assert.Equal((5000 + 2 * (300 + 500) + 3 * 250, 50 + 2 * 3, 2 * 60),
                    host_.Players.Find(pid) is { } player ? (player.Coins, player.Cash, player.Xp) : default);
        }
        Assert.Equal(["coins", "cash", "coins", "xp", "chests", "boosters", "assets", "coins"], days);
        Assert.Equal([1, 2, 3, 4, 8], doubled);
    }

    [Fact]
    public async Task Its_coins_follow_the_players_level_and_are_what_was_told()
    {
        var (pid, token) = await Guest();
        Change(() =>
        {
            host_.Database.Execute("UPDATE players SET created = 0");
            // The experience lifts the player's level, so the bonus has to bring more than 300
            // coins.
            Service<Purses>().Add(pid, "test", xp: 100_000);
        });
        var before = host_.Players.Find(pid)!.Coins;
        var told = (await Post("/user/grantDailyBonus", ("pid", pid), ("access_token", token))).Payload["pdbMeta"]["progressiveDbData"];
        var given = host_.Players.Find(pid)!.Coins - before;
        Assert.True(given > 300);
        Assert.Equal((given, given), (told["reward"]["coins"].Long, told["config"]["1"]["coins"].Long));
    }
}
