/*
 * Plays the lucky spinner's client against documented server answers in a lobby, and checks that
 * reading them loses nothing and that turns, prizes and popups follow from them. The lobby tests
 * share the one LuckySpinnerController instance, so they close the open popups before they act and
 * then either tap through the wheel or hand the controller a state directly. SpinnerGrantTests
 * needs no lobby: it turns an answer into the grant that it stands for and compares the text.
 */
namespace Duzu.Tests;

public sealed class LuckySpinnerDocumentTests() : DocumentedLobby("LuckySpinner")
{
    private static LuckySpinnerController Spinner => LuckySpinnerController.Instance;

    [Fact]
    public void The_wheel_stops_where_servers_say_and_its_prize_is_collected()
    {
        // Documents.Lost is asked about the part of the answer that the client's type reads, and
        // whatever it yields is named when the comparison with the empty list fails.
        static IEnumerable<string> Of(string path) =>
            Documents.Calls("LuckySpinner", path).Answers.SelectMany(answer => Documents.Lost<LuckySpinnerUserData>(answer["luckySpinnerUserData"]));
        Assert.Equal<string>([], [.. Of("/user/onLuckySpinner"), .. Of("/user/onCollectLuckySpinnerReward")]);
        Assert.Equal((8, 8, "gold_spin_b"),
            (Spinner.FieldsOf(SpinnerType.normalSpinner).Length, Spinner.FieldsOf(SpinnerType.goldSpinner).Length, Spinner.GoldPack));

        Spinner.MergeRefreshRewardData(Documents.Read("LuckySpinner/calls.json")["/user/refreshRewardsConfig"]["answer"]["luckySpinner"]);
        Assert.Equal(520, Spinner.FieldsOf(SpinnerType.normalSpinner)[0].Promised["coins"].Int);

        PopupController.Instance.HideAllActivePopups();
        Spinner.Open();
        Await(() => PopupController.Instance.IsActive(POPUPS.LUCKY_SPINNER_POPUP));
        stage.Advance(1);
        Tap("SpinButton");
        Await(() => Spinner.HasPrize(SpinnerType.normalSpinner));
        // HasPrize is true as soon as the answer is known, while the wheel still turns. The button
        // for collecting needs this time to pass first.
        stage.Advance(14);
        // Read before the tap, so the prize itself is not in the 48250 that are expected below.
        var coins = UserController.Instance.User!.Coins;
        Tap("CollectButton");
        Await(() => !Spinner.HasPrize(SpinnerType.normalSpinner));
        Assert.Empty(Differences);
        Assert.Equal(48250, coins);
    }

    [Fact]
    public void A_server_may_have_no_golden_turn_to_sell_and_keep_what_was_collected()
    {
        const string state = "/user/onCollectLuckySpinnerReward";
        nodded = state;
        PopupController.Instance.HideAllActivePopups();
        Spinner.SetLuckySpinnerUserData(new());
        Spinner.Open();
        Await(() => asked.Contains(state));
        // A hundred more rounds of waiting give a client that repeats its question the time to do
        // so. Assert.Single then proves that it asked once.
        for (var frame = 0; frame < 100; frame++) Await(() => true);
        Assert.Single(asked, state);

        // A completed task is worth one turn although the timer still runs. The unresolved reward
        // is an empty object, and that means no prize, whatever the resolved one beside it says.
        Spinner.SetLuckySpinnerUserData(Records.Read<LuckySpinnerUserData>(JSONNode.Parse("""
            { "spinnerTimer": 60000, "tasks": { "istaskCompleted": true }, "spinnerRewardNormal": {}, "spinnerRewardNormalResolved": { "reward": { "coins": 5 } } }
            """)));
        Assert.Equal((1, false), (Spinner.TurnsOn(SpinnerType.normalSpinner), Spinner.HasPrize(SpinnerType.normalSpinner)));
        Spinner.SetLuckySpinnerUserData(Records.Read<LuckySpinnerUserData>(JSONNode.Parse("""
            { "spinnerRewardGold": { "spinnerType": "goldSpinner" }, "spinnerRewardNormal": { "coins": "", "spinnerType": "normalSpinner" } }
            """)));
        Assert.DoesNotContain(LuckySpinnerController.Wheels, Spinner.HasPrize);
    }

    [Fact]
    public void A_clip_brings_a_turn_where_the_server_counts_none()
    {
        // Neither answer speaks of a turn, so the one counted after the clip comes from the client
        // itself, and spinning has to use it up again.
        said["/payment/ClientOfferWallReward"] = "{}";
        said["/user/onCollectLuckySpinnerReward"] = """{ "luckySpinnerUserData": { "spinnerTimer": 60000 } }""";
        PopupController.Instance.HideAllActivePopups();
        Spinner.TriggerAd();
        stage.Advance(7);
        play.Tap("CollectButton");
        Await(() => Spinner.TurnsOn(SpinnerType.normalSpinner) == 1);
        said["/user/onLuckySpinner"] = """{ "spinWinIndex": 3, "luckySpinnerUserData": { "spinnerTimer": 60000 } }""";
        Log.Watch(Spinner.OnLuckySpinnerSpins(SpinnerType.normalSpinner));
        Await(() => Spinner.TurnsOn(SpinnerType.normalSpinner) == 0);
    }
}

public sealed class SpinnerGrantTests
{
    /// <summary>
    /// The first answer names a dice by its bare id, "27", which becomes an asset of type dice with
    /// the id 27. The second names a chest by its type, and its contents are taken from rewardObj:
    /// SILVER with five fragments of dice 12.
    /// </summary>
    [Theory]
    [InlineData("""{ "reward": { "dice": "27", "spinnerType": "normalSpinner" } }""", """{"assets":{"dice":{"assetId":[27],"assetType":"dice","emojiDeck":[]}}}""")]
    [InlineData("""{ "reward": { "chest": "SILVER" }, "rewardObj": { "chest": [{ "chestType": "SILVER" }], "rewards": [{ "fragments": { "dice": { "12": 5 } } }] } }""",
        """{"chests":[{"type":"SILVER","rewards":{"rewards":{"fragments":{"dice":{"12":5}}}}}]}""")]
    public void A_prize_may_be_said_in_short(string answer, string granted) =>
        Assert.Equal(granted, AnswerForm.Of(typeof(CollectedSpin)).Granted(JSONNode.Parse(answer)).Single().ToString());
}
