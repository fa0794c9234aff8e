/*
 * Feeds messages kept in Race/router.json to the client's router handler and checks what the race
 * controllers and popups make of them. Told picks a message and Hear hands it to VantorController;
 * then the tests read RaceLevelController, move the play on and look at popups, texts and coins.
 * Several tests change the JSON between these two steps to get a case that the kept messages lack.
 * The controllers are reached as shared instances, so what one message leaves behind is the ground
 * for the next, and their order matters.
 */
using Vantor;

namespace Duzu.Tests;

/// <summary>Races as servers tell them that don't write down by themselves what a finish brings.</summary>
public sealed class RaceDocumentTests() : DocumentedLobby("Race")
{
    private static RaceLevelController Race => RaceLevelController.Instance;
    /// <summary>
    /// Gives "rank name points" in the order of playersInfo, so that one comparison checks the
    /// sorting as well as the numbers.
    /// </summary>
    private static string Racers => string.Join(", ", Race.Event.playersInfo.Select(racer => $"{racer.Rank} {racer.Name} {racer.CurrentPoints}"));

    /// <summary>
    /// Message 0 brings level 3 of the sledrace, message 1 further points for it, and message 2 a
    /// snowrace season that is over.
    /// </summary>
    private static JSONNode Told(int message) => Documents.Read("Race/router.json")["from server"].ElementAt(message);
    private static void Hear(JSONNode message) => VantorController.Instance.OnRouterMessageReceived(message);

    [Fact]
    public void A_level_has_its_racers_and_they_come_further()
    {
        Hear(Told(0));
        Assert.Equal(("sledrace-level3", 3, 80, 3, 2),
            (Race.Event.eventId, Race.Event.currentLevel, Race.Event.target, Race.Event.HighestRewardRank, Race.GetSelfRank()));
        Assert.Equal("1 Player 3 55, 2 Player 2 41, 3 Tove 33, 4 Idris 0", Racers);
        // The placeholder names follow the language without a new message. Resolved names then
        // take their place and stay when the next message comes.
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        Assert.StartsWith("1 Spieler 3 55", Racers);
        // Their names come later.
        ProfileServiceController.Instance.Cache(null).UpsertResolvedBatch(
            new Dictionary<string, string> { ["51740266"] = "Mira", ["70415523"] = "Meera" }, isFbSource: true);
        Assert.StartsWith("1 Mira 55, 2 Meera 41", Racers);
        Hear(Told(1));
        Assert.Equal("1 Mira 57, 2 Meera 44, 3 Tove 35, 4 Idris 2", Racers);
        // Message 1 has left the leaders at 57 and 44. Opening the popup brings them to 61 and 48,
        // although the test hands over no further message.
        RaceEventService.Instance.ShowRaceEventPopupIfEligible();
        Await(() => Racers == "1 Mira 61, 2 Meera 48, 3 Tove 37, 4 Idris 3");
        Assert.Empty(Differences);
    }

    [Fact]
    public void Whoever_comes_in_is_paid_once_and_only_their_own_finish_counts_while_cups_are_left()
    {
        Hear(Told(0));
        Assert.Equal((true, true), (Race.IsIntroDue, Race.canShowRedDot()));
        Hear(Told(1));
        Assert.Equal((false, false), (Race.IsIntroDue, Race.canShowRedDot()));

        RaceEventService.Instance.ShowRaceEventPopupIfEligible();
        Await(() => Race.Me!.CurrentPoints == 48);
        var (coins, news) = (UserController.GetCurrentUser()!.Coins, Told(1));
        // This is a node inside news, so writing to it changes the message that is heard next. The
        // second hearing therefore carries both finishes.
        var points = news["PY"]["EVI"]["sledrace"]["embedded"]["MMC"]["sledrace-level3"]["PE"]["DT"];
        // This is another racer, whose 80 points reach the target; the player's coins must stay as
        // they are. Only when the player, 70415523, has 80 too does the chest come, and with it
        // 6400 coins.
        points["51740266"]["points"] = 80;
        Hear(news);
        play.Advance(9);
        Assert.Equal(coins, UserController.GetCurrentUser()!.Coins);
        points["70415523"]["points"] = 80;
        Hear(news);
        Await(() => PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP));
        play.Advance(1);
        PopupController.Instance.TryClosingActivePopup();
        PopupController.Instance.TryClosingActivePopup();
        Await(() => UserController.GetCurrentUser()!.Coins == coins + 6400);
        Await(() => !PopupController.Instance.IsActive(POPUPS.RACE_EVENT_POPUP));
        // Time goes on after the payment, so that a second one would show.
        play.Advance(9);
        Assert.Equal(coins + 6400, UserController.GetCurrentUser()!.Coins);
        Assert.Empty(Differences);
    }

    [Fact]
    public void Who_comes_in_when_all_cups_are_taken_is_behind_and_nobody_flies_past_the_finish()
    {
        Hear(Told(0));
        var news = Told(1);
        var racers = news["PY"]["EVI"]["sledrace"]["embedded"]["MMC"]["sledrace-level3"]["PE"]["DT"];
        // The player has the most points, 95 against 82, and still gets place 4, because the three
        // others hold the places up to the last cup. Points are cut to the target, so 95 and 82
        // both read 80.
        foreach (var (pid, racer) in racers.Entries) racer["points"] = pid == "70415523" ? 95 : 82;
        Hear(news);
        Assert.Equal((4, 80), (Race.Me!.Rank, Race.Me.CurrentPoints));
        Assert.All(Race.Event.playersInfo, racer => Assert.Equal(80, racer.CurrentPoints));
    }

    [Fact]
    public void A_link_waits_until_the_race_is_known_and_the_race_closes_with_its_event()
    {
        // The link comes before a race is known. It must be neither refused with a text nor lost:
        // hearing message 0 opens the promo popup without a second trigger.
        PopupSurfacingHelper.OnPromoUIActionTrigger("/race_event");
        play.Advance(1);
        Assert.DoesNotContain(play.Texts, text => text.StartsWith("That isn't on", StringComparison.Ordinal));
        Hear(Told(0));
        Await(() => PopupController.Instance.IsActive(POPUPS.RACE_EVENT_PROMO_POPUP));
        PopupController.Instance.HideAllActivePopups();

        Hear(Told(1));
        RaceEventService.Instance.ShowRaceEventPopupIfEligible();
        Await(() => PopupController.Instance.IsActive(POPUPS.RACE_EVENT_POPUP));
        // Moves the server's time to five seconds past the end of the event. Telling Changed is
        // then enough to close the popup; no message has to say so.
        DuzuCache.ServerSecondsAhead += RaceEventController.Instance.EventSecondsLeft + 5;
        RaceEventController.Instance.Changed.Tell();
        Await(() => !PopupController.Instance.IsActive(POPUPS.RACE_EVENT_POPUP));
    }

    [Fact]
    public void Somebody_may_race_alone_and_a_place_between_two_others_may_bring_nothing()
    {
        nodded = FeatureApiRoutes.FeatureProgress("sledrace-level3");
        int Shown<T>() where T : Component => stage.Scenes.FindComponents<T>(false).Count(part => part.Object.IsActive);
        foreach (var message in new[] { Told(0), Told(1) })
        {
            // Message 0 keeps the level under FURD, message 1 directly under EVI, so the second
            // path is taken when the first doesn't exist.
            var level = message["PY"]["FURD"]["MMC"]["EVI"]["sledrace"]["embedded"]["minirace"]["sledrace-level3"];
            if (!level.Exists) level = message["PY"]["EVI"]["sledrace"]["embedded"]["MMC"]["sledrace-level3"];
            // With the second reward moved to place 3, place 2 brings nothing: HighestRewardRank
            // is 3, but only two prize views may be shown.
            if (level["EC"].Exists) level["EC"]["featureMeta"]["rangeRewards"][1]["rewards"][0]["range"] = 3;
            level["PE"]["DT"] = JSONNode.Parse("""{ "70415523": { "state": 4, "points": 41 } }""");
            Hear(message);
            PopupController.Instance.HideAllActivePopups();
            play.Advance(1);
            Race.CheckToSpawnRaceEventPopup();
            play.Advance(3);
            Assert.Equal((3, 1), (Race.Event.HighestRewardRank, Race.Event.playersInfo.Length));
            if (PopupController.Instance.IsActive(POPUPS.RACE_EVENT_PROMO_POPUP)) Assert.Equal(2, Shown<RacePrizeView>());
        }
        Assert.True(PopupController.Instance.IsActive(POPUPS.RACE_EVENT_POPUP));
    }

    [Fact]
    public void A_race_without_a_finish_has_a_way_on_which_nobody_has_come_further()
    {
        nodded = FeatureApiRoutes.FeatureProgress("sledrace-level3");
        var message = Told(0);
        // Points such as 57 and 44 still come with message 1, but without milestones there is no
        // finish to measure them by. The tracks stay at 0 and four labels read "0/1".
        message["PY"]["FURD"]["MMC"]["EVI"]["sledrace"]["embedded"]["minirace"]["sledrace-level3"]["EC"]["featureMeta"].Remove("milestones");
        Hear(message);
        Hear(Told(1));
        Race.CheckToSpawnRaceEventPopup();
        play.Advance(9);
        Assert.Equal(4, play.Texts.Count(text => text == "0/1"));
        Assert.All(stage.Scenes.FindComponents<RaceTrack>(false), track => Assert.Equal(0, track.Progress));
    }

    [Fact]
    public void What_a_season_that_is_over_has_brought_waits_in_the_lobby()
    {
        Hear(Told(2));
        Await(() => PopupController.Instance.IsActive(POPUPS.VANTOR_END_RESULT_POPUP));
        Assert.Equal(("Your place: 2", "Congratulations!", true), (play.Text("rewardImageText"), play.Text("subHeaderText2"), play.Find("collectBtn") != null));
    }

    [Fact]
    public void A_single_prize_that_a_season_has_left_is_seen()
    {
        var over = Told(2);
        // RW is a single object here, not an array as in the test of the running race's own key,
        // and must still be shown as a prize.
        over["PY"]["RE"]["snowrace-level2_5"]["RW"] = JSONNode.Parse("""{ "coins": 4321 }""");
        Hear(over);
        Await(() => PopupController.Instance.IsActive(POPUPS.VANTOR_END_RESULT_POPUP));
        Await(() => play.Texts.Contains("4,321"));
    }

    [Fact]
    public void A_place_that_only_the_result_names_is_the_players()
    {
        // By points the player's 41 would be third, behind 60 and 50. The result in the same
        // message names place 2, and that is what Me has to show.
        var over = Told(2);
        over["PY"]["EVI"]["snowrace"]["embedded"]["minirace"]["snowrace-level2"]["PE"] = JSONNode.Parse(
            """{ "DT": { "70415523": { "state": 4, "points": 41 }, "BOT7": { "state": 4, "points": 60 }, "BOT12": { "state": 4, "points": 50 } } }""");
        Hear(over);
        Assert.Equal((2, 3), (Race.Me!.Rank, Race.Event.playersInfo.Length));
    }

    [Fact]
    public void What_a_server_keeps_under_the_running_races_own_key_leaves_the_race_in_sight()
    {
        // The race must be known first, since GetIdWithSeason gives the key for the result below.
        // A result under that key mustn't end the race: the event stays and its result is null.
        Hear(Told(0));
        var news = Told(0);
        news["PY"]["FURD"]["MMC"]["RE"] = JSONNode.Parse($$"""{ "{{RaceEventController.Instance.GetIdWithSeason()}}": { "RW": [{ "coins": 5 }], "CRI": 0 } }""");
        Hear(news);
        Assert.Equal(("sledrace-level3", null), (Race.Event.eventId, Race.Event.result));
    }
}
