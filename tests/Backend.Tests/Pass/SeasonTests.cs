/*
 * Checks that the season pass holds up when its content files are edited while the backend runs.
 * Each test writes an altered file into the content folder, asks the running host again over HTTP
 * and compares the answer with what was told before. Points and passes are given directly through
 * the Passes service, while rewards are collected by requests as a client would. The files stay in
 * the folder until overwritten, so the order of the edits matters.
 */
using System.Text.RegularExpressions;
using Duzu.Backend.Pass;

namespace Duzu.Backend.Tests;

public sealed class SeasonTests : RunningBackend
{
    /// <summary>
    /// Each call starts from the shipped text, so a second edit of the same file replaces the first
    /// one and doesn't add to it.
    /// </summary>
    private void Change(string name, string pattern, string to)
    {
        using var shipped = new StreamReader(typeof(ContentFiles).Assembly.GetManifestResourceStream(name + ".json")!);
        var text = shipped.ReadToEnd();
        // Without this check a pattern that no longer fits would write the file unchanged, and the
        // test would pass without having tried anything.
        Assert.Matches(pattern, text);
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, name + ".json"), Regex.Replace(text, pattern, to));
    }

    [Fact]
    public async Task A_slip_in_its_rules_takes_the_pass_from_nobody()
    {
        var player = await Guest();
        (string, string)[] form = [("pid", player.Pid), ("access_token", player.Token)];
        async Task<(double Price, int Tiers)> Told()
        {
            var config = (await Post("/user/tokkarapass/data", form)).Payload["tokkaraPassData"]["config"];
            var season = Records.Read<TokkaraPassConfig>(config).data.Values.First().variants["2"];
            // The list of tiers has one entry more than there are tiers to reach, hence the
            // subtraction.
            return (season.DPriceInfo!.goldInfo.amount[1], season.tiers.Count - 1);
        }
        Assert.Equal((4.99, 30), await Told());
        // A missing pass, a price of zero and an amount without its second number are each refused
        // as a whole file, so price and tiers stay as they were.
        foreach (var (slip, to) in new[] { ("\"season_gold\": \\{ \"amount\": \\[399, 4.99\\] \\},", ""), ("\\[399, 4.99\\]", "[399, 0]"), ("\\[319, 3.99\\]", "[319]") })
        {
            Change("seasons", slip, to);
            Assert.Equal((4.99, 30), await Told());
        }
        // The other tiers can't be reached.
        Change("seasons", "\"points\": \\[50, [^]]*\\]", "\"points\": [50, 80]");
        // Two numbers of points leave two tiers: a shorter list is a valid edit, unlike the slips
        // above, and takes effect at once.
        Assert.Equal((4.99, 2), await Told());

        async Task<double> QuestPass() => Records.Read<EventsConfiguration>((await Post($"/user/{player.Pid}/get_v2", [.. form, ("tolviQuestConfigVersion", "")]))
            .Payload["user"]["questConfig"]["config"]).premium.priceInfo.Values.First().amount[1];
        Change("quests", "\"passPrice\": 2.99", "\"passPrice\": 0");
        Assert.Equal(2.99, await QuestPass());
    }

    [Fact]
    public async Task What_is_ready_waits_and_what_is_reached_stays_so_when_tiers_take_more_or_go()
    {
        var player = await Guest();
        async Task<(int Points, int Tier, int Drops, int Left)> Told()
        {
            var told = Records.Read<TokkaraPassData>((await Post("/user/tokkarapass/data", ("pid", player.Pid), ("access_token", player.Token)))
                .Payload["tokkaraPassData"]);
            return (told.MilestoneProgress, told.CurrentMilestone, told.luckyDrop!.progressPoints, told.uncollectedRewards?.rewards.Count ?? 0);
        }
        Change("seasons", "\"points\": \\[50, [^]]*\\]", "\"points\": [50, 80]");
        Assert.Equal((0, 0, 0, 0), await Told());
        // The tiers take 50 + 80 = 130 of the 440 points, and the other 310 count towards the
        // lucky drop.
        Change(() => Service<Passes>().Give(player.Pid, 440));
        Assert.Equal((130, 2, 310, 0), await Told());
        // Raises both tiers and the drop in one edit, since a second call would undo the first.
        // The braces in ${2} keep the digits of 400 out of the group number.
        Change("seasons", "(\"points\": )\\[50, [^]]*\\]([^!]*\"points\": )300", "$1[60, 90]${2}400");
        // Both tiers stay reached, so the progress rises to 60 + 90 = 150. The drop that was ready
        // at 300 isn't lost to the new 400: it leaves 310 - 300 = 10 points, and rewards now wait
        // as uncollected.
        Assert.Equal((150, 2, 10, 3), await Told());
        Change("seasons", "\"points\": \\[50, [^]]*\\]", "\"points\": [50]");
        Assert.Equal((150, 1, 10, 3), await Told());
    }

    /// <summary>Three tiers are reached, and the first two collected with the gold pass; the diamond pass comes later.</summary>
    [Fact]
    public async Task Rewards_of_tiers_are_paid_once_whatever_becomes_of_their_list()
    {
        // Each letter has three bits of its own: A is 1, B is 8, C is 64. A reward that is paid
        // twice or left out therefore shows in the sum and can't be hidden by another.
        static int CoinsOf(char reward) => 1 << 3 * (reward - 'A');
        void Lay(string rewards)
        {
            // Five letters take 15 bits, so the shift keeps the coins of the second track clear of
            // those of the first. The third track pays in cash and needs no shift.
            string Reward(char reward, int track) => $$"""{ "coins": {{CoinsOf(reward) << 15 * track}} }""";
            File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "spring.json"), $$"""
                { "title": "SEASON_STARFALL", "theme": "season-starfall", "themeVersion": 2,
                  "tiers": [{{string.Join(", ", rewards.Select(one => $"[{Reward(one, 0)}, {Reward(one, 1)}, {{ \"cash\": {CoinsOf(one)} }}]"))}}] }
                """);
        }
        Lay("ABCE");
        Change("seasons", "\"order\": [^]]*\\]", "\"order\": [\"spring\"]");
        var player = await Guest();
        (string, string)[] form = [("pid", player.Pid), ("access_token", player.Token)];
        // Tries each type of reward for each tier up to the given one, with a new request id every
        // time so that no call counts as a repeat. The answers aren't checked, as many are
        // refusals; the balances at the end decide.
        async Task Collect(int most)
        {
            await Post("/user/tokkarapass/data", form);
            foreach (var type in Enum.GetValues<TokkaraPassRewardType>())
                for (var tier = 1; tier <= most; tier++)
                    await Post("/user/tokkarapass/rewardCollect", [.. form, ("request_id", $"{Guid.NewGuid()}"), ("type", $"{(int)type}"), ("tier", $"{tier}")]);
        }
        await Post("/user/tokkarapass/data", form);
        var had = Service<PlayerStore>().Find(player.Pid)!;
        Change(() =>
        {
            Service<Passes>().Own(player.Pid, Backend.Pass.Track.Gold);
            Service<Passes>().Give(player.Pid, 230);
        });
        await Collect(2);
        // The lists put a new tier in front, drop the first one and change the order, so a reward
        // that was remembered by its position would be paid again or missed.
        foreach (var tiers in new[] { "DABCE", "BCE", "CABE" })
        {
            Lay(tiers);
            await Collect(9);
        }
        Change(() => Service<Passes>().Own(player.Pid, Backend.Pass.Track.Diamond));
        await Collect(9);
        var has = Service<PlayerStore>().Find(player.Pid)!;
        // D and E are never earned, so each track owes 1 + 8 + 64 = 73, once.
        var all = "ABC".Sum(CoinsOf);
        Assert.Equal((all + ((long)all << 15), all), (has.Coins - had.Coins, has.Cash - had.Cash));
    }
}
