using Engine;

namespace Duzu.Tests.User;

public class UserAnswerTests
{
    /// <summary>As the web client reads an answer: first by name, then key by key.</summary>
    private static UserGetResponse Answer(string user, string more = "")
    {
        var node = JSONNode.Parse($$"""{ "user": {{user}} {{more}} }""");
        var answer = Records.Read<UserGetResponse>(node);
        answer.Deserialize(node);
        return answer;
    }

    [Fact]
    public void A_broken_key_costs_only_itself()
    {
        var failures = new List<Exception>();
        var read = new List<int>();
        Log.Failure += failures.Add;
        new KeyReaders<List<int>> { { "x", (_, _) => throw new InvalidOperationException("odd") }, { "gems", (list, node) => list.Add(node.Int) } }.Read(read, JSONNode.Parse("""{ "x": 1, "gems": 7 }"""));
        var user = Answer("""
            {
              "pid": "7", "chips_free": 100, "chips_paid": "50", "gems": 7, "experiments": 3,
              "notificationPermissionGap": { "x": 1, "2": 3 }, "ruleUI": { "odd": {}, "3": { "uLvl": 2, "st": 3 } }, "leagueDefs": 5, "duzuBets": [],
              "games_played_per_mode": { "CLASSIC": { "TYPE_1v1": "12" }, "9": { "3": 4 } }, "gameServerMapping": { "no": "list" },
              "days_since_account_create": 3, "profileMeta": { "gamesPlayed": 3, "gamesWon": 2 }, "loginCount": 9
            }
            """).user;
        Log.Failure -= failures.Add;

        Assert.Equal([7], read);
        Assert.Contains("'x'", Assert.Single(failures).Message);
        Assert.Equal((2, 3), (user.ruleUI[RuleType.BOLT].lvl, user.notificationPermissionGap[2]));
        Assert.Equal((12, 4), (user.games_played_per_mode[RuleType.CLASSIC][GameType.TYPE_1v1], user.games_played_per_mode[RuleType.PARCHEESI][GameType.TYPE_4p]));
        Assert.Equal((3, "66", 9), (user.daysSinceAccountCreated, user.profileMeta.WinRate, user.loginCount));

        var model = new UserModel();
        model.SetUserGetData(new() { user = user });
        Assert.Equal((150, 7), (model.Coins, model.Cash));
    }

    [Fact]
    public void No_value_however_odd_stops_a_login()
    {
        var odd = new[] { "null", "-7", "1e300", "true", "\"text\"", "\"\"", "[]", "[null, 1, \"x\", {}]", "{}", """{ "": null, "x": [[{}]], "1": { "1": "x" }, "version": 1, "config": [] }""" };
        void Ignore(Exception exception) { }
        Log.Failure += Ignore;
        foreach (var key in typeof(UserGetResponseData).GetFields().Select(field => field.Name).Concat(UserGetResponseData.ReadKeys).Except(["pid", "chips_free", "chips_paid"]).Distinct())
            foreach (var value in odd)
            {
                var answer = Answer($$"""{ "pid": "7", "chips_free": 100, "chips_paid": 50, "{{key}}": {{value}} }""");
                var model = new UserModel();
                model.SetUserGetData(answer);
                Assert.Equal((key, "7", 150), (key, model.Pid, model.Coins));
                Assert.Equal(150, UserModel.FromJson(model.ToJson())!.Coins);
            }
        Log.Failure -= Ignore;
    }

    [Fact]
    public void Keys_mean_what_their_rules_say()
    {
        var user = Answer("""
            {
              "duzuBets": { "newBets": { "3": { "1": [[100, 1.5], [500, 1.8, 0, 0, 0, 7, 9]] }, "odd": { "2": [] } } }
            }
            """, """, "roomInfo": { "roomId": "r", "gameType": 999 }, "oldRoomInfo": { "gameType": 7 }""");
        var data = user.user;
        Assert.Equal(["3_1", "0_2"], data.duzuBets.Keys);
        Assert.Equal([100, 500], data.duzuBets["3_1"].BetAmount);
        Assert.Equal([-1, 7], data.duzuBets["3_1"].StartTimer);
        Assert.Equal((GameType.TYPE_PRIVATE, GameType.NONE), (user.RoomInfo!.GType, user.OldRoomInfo!.GType));
        // Silence has meanings of its own.
        Assert.Equal((0, 5), (data.maxBetThreshold, data.reRollUnlockLevel));
    }

    [Fact]
    public void What_features_are_told_arrives_as_their_records()
    {
        var user = Answer("""
            {
              "emojiDeck": ["x", "y"], "rentedItems": { "dice": { "21": 60000 } },
              "piggy_wallet_config": [{ "minLevel": 2, "price": ["80", "1"] }]
            }
            """).user;
        Assert.Equal((2, 60000), (user.emojiDeck.Count, user.rentedItems["dice"]["21"]));
        Assert.Equal("1", user.piggy_wallet_config[0].price[1]);
    }

    [Fact]
    public void A_receipt_tells_what_it_says_and_what_it_leaves_out()
    {
        var receipt = new ReceiptGetResponse();
        receipt.Deserialize(JSONNode.Parse("""{ "rcpt": "r", "rcptChips": "12", "gemsCount": 5, "duzuBets": {} }"""));
        Assert.Equal(("r", null, 5, null, null), (receipt.Receipt, receipt.Coins, receipt.Cash, receipt.xp, receipt.avatarId));
        Assert.Empty(receipt.duzuBets);
    }

    [Fact]
    public void Features_read_their_parts_of_the_second_answer()
    {
        var extended = new UserGetExtendedResponse();
        extended.Deserialize(JSONNode.Parse("""
            {
              "pdbMeta": { "time_remaining_in_next_collect": 9, "progressiveDbData": { "currentDay": 2, "doubleup": { "1": true }, "config": { "1": { "coins": 50, "chest": "GOLD" }, "2": { "coins": 80, "2x": false }, "odd": {} } } }
            }
            """));
        var bonus = PDBData.From(extended.dataNode["pdbMeta"])!;
        var days = bonus.progressiveDbData.RewardData;
        Assert.Equal((2, true, true, "GOLD", false), (days.Count, days[1].Doubleup, days[1].isDoubleUpEnabled, days[1].ChestType, days[2].isDoubleUpEnabled));
        Assert.Equal(9, bonus.time_remaining_in_next_collect);
    }
}
