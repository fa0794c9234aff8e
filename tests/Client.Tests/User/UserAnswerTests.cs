/*
 * Feeds answers with odd, missing or unusual values to the parser and checks that the damage stays
 * where it is. Read parses a node in two steps, and Answer wraps the text of a user into a whole
 * answer for it. Some tests look at the parsed answer only; others pass it on to a UserModel,
 * where the coins and the pid must survive. The last ones read the parts that belong to single
 * features, and a receipt.
 */
namespace Duzu.Tests;

public class UserAnswerTests
{
    /// <summary>Reads an answer as the web client does.</summary>
    private static T Read<T>(JSONNode node) where T : SharedAnswer, new()
    {
        var answer = Records.Read<T>(node);
        answer.Deserialize(node);
        return answer;
    }

    /// <summary>
    /// The second text lands right behind the user, so it must begin with a comma.
    /// </summary>
    private static UserGetResponse Answer(string user, string more = "") => Read<UserGetResponse>(JSONNode.Parse($$"""{ "user": {{user}} {{more}} }"""));

    [Fact]
    public void An_odd_value_costs_only_itself()
    {
        var user = Answer("""
            {
              "pid": "7", "chips_free": 100, "chips_paid": "50", "gems": 7, "experiments": 3,
              "notificationPermissionGap": { "x": 1, "2": 3 }, "ruleUI": { "odd": {}, "3": { "uLvl": 2, "st": 3 } }, "leagueDefs": 5, "duzuBets": [],
              "games_played_per_mode": { "CLASSIC": { "TYPE_1v1": "12" }, "9": { "3": 4 } }, "gameServerMapping": { "no": "list" },
              "days_since_account_create": 3, "profileMeta": { "gamesPlayed": 3, "gamesWon": 2 }, "loginCount": 9
            }
            """).user;
        // The entries "x" and "odd" don't fit their keys' types and are dropped, while their
        // neighbours stay.
        Assert.Equal((2, 3), (user.ruleUI[RuleType.BOLT].lvl, user.notificationPermissionGap[2]));
        // Rules and game types may be keyed by name or by number: "9" is PARCHEESI and "3" is
        // TYPE_4p.
        Assert.Equal((12, 4), (user.games_played_per_mode[RuleType.CLASSIC][GameType.TYPE_1v1],
            user.games_played_per_mode[RuleType.PARCHEESI][GameType.TYPE_4p]));
        // Two wins in three games are 66.67 percent, cut down to "66" and not rounded up.
        Assert.Equal((3, "66", 9), (user.daysSinceAccountCreated, user.profileMeta.WinRate, user.loginCount));

        var model = new UserModel();
        model.SetUserGetData(new() { user = user });
        // Coins are the free and the paid chips together, 100 + 50, even though the paid ones came
        // as text. Gems become cash.
        Assert.Equal((150, 7), (model.Coins, model.Cash));
    }

    [Fact]
    public void No_value_however_odd_stops_a_login()
    {
        var odd = new[]
        {
            "null", "-7", "1e300", "true", "\"text\"", "\"\"", "[]", "[null, 1, \"x\", {}]", "{}",
            """{ "": null, "x": [[{}]], "1": { "1": "x" }, "version": 1, "config": [] }""",
        };
        // The keys come from the record itself, so a member added later is tried as well. The
        // three left out are those that the assertions rely on.
        foreach (var key in Records.ToNode(new UserGetResponseData(), whole: true).Keys.Except(["pid", "chips_free", "chips_paid"]))
            foreach (var value in odd)
            {
                var answer = Answer($$"""{ "pid": "7", "chips_free": 100, "chips_paid": 50, "{{key}}": {{value}} }""");
                var model = new UserModel();
                model.SetUserGetData(answer);
                // The key stands on both sides only so that a failure names it.
                Assert.Equal((key, "7", 150), (key, model.Pid, model.Coins));
                // An odd value must not spoil the stored player either, or the next start would
                // fail on it.
                Assert.Equal(150, UserModel.FromJson(model.ToJson())!.Coins);
            }
    }

    [Fact]
    public void Keys_mean_what_their_rules_say()
    {
        var answer = Answer("""
            {
              "duzuBets": { "newBets": { "3": { "1": [[100, 1.5], [500, 1.8, 0, 0, 0, 7, 9]] }, "odd": { "2": [] } } }
            }
            """, """, "roomInfo": { "roomId": "r", "gameType": 999 }, "oldRoomInfo": { "gameType": 7 }""");
        // The first key is the rule and the second the game type, giving "3_1"; "odd" is no rule
        // and leaves no entry. Each row begins with its bet.
        var bets = BetConfiguration.Of(answer.user.duzuBets!);
        Assert.Equal(["3_1"], bets.Keys);
        Assert.Equal([100, 500], bets["3_1"].BetAmount);
        // The timer is the sixth value of a row. The first row ends after two values and gets -1,
        // which keeps both lists equally long.
        Assert.Equal([-1, 7], bets["3_1"].StartTimer);
        Assert.Equal((GameType.TYPE_PRIVATE, GameType.NONE), (answer.RoomInfo!.GType, answer.OldRoomInfo!.GType));
        // Silence has meanings of its own.
        Assert.Equal((0, 5), (answer.user.maxBetThreshold, answer.user.reRollUnlockLevel));
    }

    [Fact]
    public void Each_feature_reads_its_part()
    {
        var user = Answer("""{ "emojiData": { "emojiDeck": { "emoji_deck": ["x", "y"] } }, "rentItemData": { "rentedItems": { "dice": { "21": 60000 } } },"""
            + """ "piggy_wallet_config": [{ "minLevel": 2, "price": ["80", "1"] }] }""").user;
        var items = user.Part<OwnedItems>();
        // The deck lies one level deeper than its name suggests, and Deck reaches through to the
        // two emojis.
        Assert.Equal((2, 60000), (items.emojiData!.Deck.Count, items.rentItemData!.rentedItems!["dice"]["21"]));
        Assert.Equal("1", user.piggy_wallet_config![0].price[1]);

        var extended = Read<UserGetExtendedResponse>(JSONNode.Parse("""
            {
              "pdbMeta": { "time_remaining_in_next_collect": 9, "progressiveDbData": { "currentDay": 2, "doubleup": { "1": true },
              "config": { "1": { "coins": 50, "chest": "GOLD" }, "2": { "coins": 80, "2x": false }, "odd": {} } } }
            }
            """));
        // This part is read from the answer's raw node, as a feature does for itself.
        var bonus = Records.Read<PDBData>(extended.dataNode["pdbMeta"]);
        var days = bonus.progressiveDbData!;
        // Day 1 says nothing about "2x" and counts as enabled; only an explicit false, as on day
        // 2, turns it off.
        Assert.Equal((2, true, true, "GOLD", false),
            (days.CurrentDay, days.doubleup["1"], days.Find(1)!.isDoubleUpEnabled, days.Find(1)!.ChestType, days.Find(2)!.isDoubleUpEnabled));
        Assert.Equal(9, bonus.time_remaining_in_next_collect);
    }

    [Fact]
    public void What_a_receipt_leaves_out_stays_unknown()
    {
        var receipt = Read<ReceiptGetResponse>(JSONNode.Parse("""{ "rcpt": "r", "rcptChips": "many", "gemsCount": 5 }"""));
        // "many" is no number and reads as null, just like a value left out. Null must stay
        // distinct from 0, which would be an amount.
        Assert.Equal(("r", null, 5, null, null), (receipt.Receipt, receipt.Coins, receipt.Cash, receipt.xp, receipt.avatarId));
        Assert.Null(receipt.duzuBets);
    }
}
