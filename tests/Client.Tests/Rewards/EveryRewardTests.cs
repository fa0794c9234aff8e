/*
 * Takes a table of promised rewards along the ways they reach a player and compares what is read
 * there with the text beside each promise. The first test needs no popup: it parses a promise,
 * turns it into four shapes and describes what comes back. The second writes the end of the table
 * into the daily bonus and reads the stage. The third fills a chest, sends it as a present and
 * gathers texts while it closes popups. In the first two, the texts pass through Plain, as the
 * table is written without the marks around numbers.
 */
using Duzu.Backend.Referral;

namespace Duzu.Tests;

/// <summary>Whatever content may promise can be read, collected and seen, wherever it comes from.</summary>
public sealed class EveryRewardTests : OnlineLobby
{
    /// <summary>Each kind of reward, and how players read it.</summary>
    private static readonly (string Promise, string Text)[] all_ =
    [
        ("""{ "coins": 500 }""", "500\u00a0<sprite name=\"coin\">"), ("""{ "xp": 20 }""", "20\u00a0<sprite name=\"xp\">"),
        ("""{ "assets": { "reward": { "dice": { "id": ["16"] } } } }""", "Lantern"),
        ("""{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 4 } } } }""", "Pieces x4"),
        ("""{ "boosters": { "reward": { "0": { "quantity": 2 } } } }""", "XP booster x2"),
        ("""{ "chests": { "reward": { "GOLD": { "count": 1 } } } }""", "Gold chest"),
        ("""{ "chests": { "reward": { "STARTER": { "count": 1 } } } }""", "Welcome chest"),
        ("""{ "surprise": { "rarity": "RARE" } }""", "A surprise"),
        ("""{ "assets": { "rent": { "dice": { "id": { "16": 86400000 } } } } }""", "Lantern 1d"),
        ("""{ "vantor": [{ "album": { "cardPack": { "id": "SILVER" } } }] }""", "Silver pack"),
        ("""{ "goldSpinner": 1 }""", "Golden spin"), ("""{ "blueOrbs": 40 }""", "Blue orbs 40"), ("""{ "miniEventKeys": 3 }""", "Short event +3"),
        ("""{ "perk": { "perks": [4], "days": 28 } }""", "One more chest slot +1"), ("""{ "voicepack": { "durationInHours": 24 } }""", "Voice chat 1d"),
    ];

    /// <summary>
    /// The cards are joined by a comma, so a reward that is read as two cards, or as none, differs
    /// from its text in the table.
    /// </summary>
    private static string Say(IEnumerable<TokkaraPassReward> rewards) =>
        Plain(string.Join(", ", TokkaraPassReward.MergeRewards(rewards).Select(BundleItemCard.Describe)));

    /// <summary>A text without the marks that keep its numbers in their place.</summary>
    private static string Plain(string text) => text.Replace("\u2068", "").Replace("\u2069", "");

    [Fact]
    public void Every_kind_is_promised_by_its_name_in_each_place()
    {
        // Fifteen promises in four places make sixty readings. Each place holds a function, so the
        // reading happens as the query runs, and a mismatch becomes a line of the report instead
        // of ending the test.
        var wrong = from one in all_
                   let reward = Reward.Parse(one.Promise)
                   from place in new (string Name, Func<IEnumerable<TokkaraPassReward>> Read)[]
                   {
                       ("wheel, or left by an event", () => TokkaraPassReward.DeserializeBulk(reward.ToNode())),
                       ("quest", () => TokkaraPassReward.FromMap(Records.ToNode(reward.ToMap()))),
                       ("tier", () => [TokkaraPassReward.Read(reward.ToNode())]),
                       ("friend's task", () => [TokkaraPassReward.FromFlat(ReferralPlan.Flatten(reward))]),
                   }
                   let text = Say(place.Read())
                   where text != one.Text
                   select $"{place.Name}: {one.Text} is {text}";
        // The query runs here, inside the join. An empty text means that nothing was wrong.
        if (string.Join('\n', wrong) is { Length: > 0 } all) Assert.Fail(all);
    }

    [Fact]
    public void Each_day_says_what_it_brings()
    {
        // The slice goes by position, from "Lantern 1d" to "Voice chat 1d". A row that is added at
        // the end of the table pushes the first of these out.
        var days = all_[^7..];
        SetContent("dailyBonus", $$"""{ "days": [{{string.Join(',', days.Select(day => $$"""{ "rewards": [{{day.Promise}}] }"""))}}] }""");
        FetchExtended();
        DailyBonusController.ShowDailyBonusPopup();
        stage.Advance(1);
        // Except leaves the expected texts that are missing, so a failure names them. Other texts
        // on the stage do no harm.
        Assert.Empty(string.Join('\n', days.Select(day => day.Text).Except(play.Texts.Select(Plain))));
    }

    [Fact]
    public void All_that_was_in_a_chest_is_seen()
    {
        var chests = JSONNode.Parse(QuietDays.Shipped("chests"));
        // Of the shipped chests, this replaces just what a bronze one holds for certain. The chest
        // within it must be opened and seen as well.
        chests["kinds"]["BRONZE"]["always"] = JSONNode.Parse("""
            {
              "boosters": { "reward": { "0": { "quantity": 2 } } }, "goldSpinner": 1, "blueOrbs": 40, "perk": { "perks": [4], "days": 28 },
              "chests": { "reward": { "STARTER": { "count": 1 } } }
            }
            """);
        SetContent("chests", chests.ToString());
        SignInAnew();
        Await(LobbyAction.IsLobbyFree);
        Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", Reward.Parse("""{ "chests": { "reward": { "BRONZE": { "count": 1 } } } }"""));
        FetchReceipt();
        var seen = new HashSet<string>();
        // The texts are gathered before Escape closes their popup, as they would be gone
        // afterwards. With no popup open the wait goes on until "400" has been seen, so a pause
        // between two popups doesn't end it too early.
        Await(() =>
        {
            seen.UnionWith(play.Texts);
            if (!PopupController.Instance.IsAnyPopupActive()) return seen.Contains("400");
            play.Press(Key.Escape);
            stage.Advance(1);
            return false;
        });
        Assert.Empty(new[] { "XP booster x2", "Golden spin", "40", "+1", "400" }.Except(seen));
        Assert.Equal(1, LuckySpinnerController.Instance.TurnsOn(SpinnerType.goldSpinner));
    }
}
