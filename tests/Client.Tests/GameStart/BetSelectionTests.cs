/*
 * Checks what the start popup with plus and minus buttons shows and allows for a bet: event
 * multipliers, the piggy bank notice, closed bets and the reroll wish. Each test first sets
 * experiments, user data or controller logins, since the popup draws on them, then opens the popup
 * and taps through the bets. Event handlers are registered and removed while the popup stands
 * open, and the badges have to follow.
 */
namespace Duzu.Tests;

/// <summary>What a bet means besides its prize.</summary>
public sealed class BetSelectionTests : LobbyWorld
{
    private sealed class Event(bool isBoosted) : IEventMultiplierHandler
    {
        /// <summary>
        /// The assignment fills the out parameter and its value is compared at once: boosted gives
        /// 2 and true, otherwise 1 and false.
        /// </summary>
        public bool CheckForDoubleUp(out float boosterMultiplier) => (boosterMultiplier = isBoosted ? 2 : 1) > 1;
        public bool CheckEventIsActive(int ruleType, int gameType) => true;
    }

    private void Open()
    {
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC).RunAction();
        play.Advance(1);
    }

    /// <summary>
    /// The bet starts at 100. Ranking points have one bracket, from 200, whose 2 is doubled by the
    /// boosted handler to 4; the mini event has 1.5 for 100 and no boost. At 500 ranking points
    /// stay at 4, while the mini event shows its mbmp of 3.5 instead of its mp of 2, because 500 is
    /// the highest bet within reach.
    /// </summary>
    [Fact]
    public void Higher_bets_earn_more_for_the_events_that_run()
    {
        SetExperiment(ExperimentNames.DUZU_BET_AMOUNT_BELOW_START_V1, 2);
        SetExperiment(ExperimentNames.DUZU_EVENTS_MULTIPLIER, 2);
        var events = EventsMultiplierController.Instance;
        events.OnLogin(JSONNode.Parse("""
            {"version": "7", "priority": {"rankingPoints": 1, "miniEvent": 2},
             "config": {"1": {"1": {"miniEvent": [{"bet": 500, "mp": 2, "mbmp": 3.5}, {"bet": 100, "mp": 1.5}], "rankingPoints": [{"bet": 200, "mp": 2}]},
             "3": {"puzzleMania": [{"bet": 100, "mp": 2}]}}}}
            """));
        events.RegisterHandlers(EventMultiplierEvents.MINIEVENT, new Event(false));
        events.RegisterHandlers(EventMultiplierEvents.RANKINGPOINTS, new Event(true));
        Open();
        string[] Badges() => [.. play.Find<EventsMultiplierSpawner>("multiplierSpawner").eventsMultiplerObj.Where(badge => badge.Object.IsActive)
            .Select(badge => badge.Object.GetComponentInChildren<Label>()!.Text)];

        // The more important one first; a bet below all brackets counts as the first of them.
        Assert.Equal(["x4", "x1.5"], Badges());
        Tap("plusButtonRefV5");
        // More can't be afforded.
        Assert.Equal(["x4", "x3.5"], Badges());
        // The count names the events and their multipliers in the order of the badges.
        Assert.Contains("button/event_multiplier/game_start/RP_ME/4_3.5/", counted);
        events.UnRegisterHandlers(EventMultiplierEvents.RANKINGPOINTS);
        Assert.Equal(["x3.5"], Badges());
        // One runs, but no bet here counts for it.
        events.RegisterHandlers(EventMultiplierEvents.PUZZLE, new Event(false));
        events.UnRegisterHandlers(EventMultiplierEvents.MINIEVENT);
        // The puzzle event is configured only under "3", not for the classic game for two, so a
        // text takes the place of the badges. Once no handler is left, the text goes too.
        Assert.NotNull(play.Find("levelupTextForEventsMultplier"));
        events.UnRegisterHandlers(EventMultiplierEvents.PUZZLE);
        Assert.Null(play.Find("levelupTextForEventsMultplier"));
        // The computer's games count for none.
        events.RegisterHandlers(EventMultiplierEvents.MINIEVENT, new Event(false));
        Open();
        Assert.NotNull(play.Find("multiplierSpawner"));
        ActionShowOnlineGamePopup.CreateOffline().RunAction();
        play.Advance(1);
        Assert.Null(play.Find("multiplierSpawner"));
    }

    [Fact]
    public void High_bets_tell_that_they_feed_the_piggy_bank_once_a_day()
    {
        SetExperiment(ExperimentNames.DUZU_MANDATORY_RAKE, 2);
        UserController.Instance.UserOnlineLoginComplete = true;
        // The notice begins at 500: the opening bet of 100 stays below it and one tap on plus
        // reaches it.
        user.userData_.MinBetMandateRakeConfig = new() { ["1"] = 500 };
        Open();
        Assert.False(IsShown(POPUPS.MANDATE_PIGGY_POPUP));
        Tap("plusButtonRefV5");
        Assert.True(IsShown(POPUPS.MANDATE_PIGGY_POPUP));
        Tap("CloseButton");
        Tap("minusButtonRefV5");
        Tap("plusButtonRefV5");
        // The bet has dropped to 100 and come back to 500, which must not bring the notice again.
        Assert.False(IsShown(POPUPS.MANDATE_PIGGY_POPUP));
    }

    [Fact]
    public void A_bet_that_is_closed_is_neither_proposed_nor_reached()
    {
        SetExperiment(ExperimentNames.DUZU_MAX_BET_V3, 2);
        // Index 1 is the bet of 500, whose window has not opened yet. That leaves 100 to propose;
        // 2,000 is open but costs too much, so plus has nowhere to go.
        var bets = user.BetConfigs[$"{(int)RuleType.CLASSIC}_{(int)GameType.TYPE_1v1}"];
        (bets.StartTimer[1], bets.EndTimer[1]) = (Utils.SecondsNow() + 100, Utils.SecondsNow() + 200);
        Open();
        Assert.Equal("100", play.Text("BetTxtValV5"));
        Assert.False(play.Find<Button>("plusButtonRefV5").Interactable);
    }

    [Fact]
    public void Who_wants_rerolls_says_so_once()
    {
        var config = JSONNode.Parse("""{"reroll_opt_in": true, "pt": 2}""");
        RerollToggleController.Instance.OnUserLogin(config);
        user.ReRollUnlockLevel = 5;
        Open();
        // Not before the level that has them.
        Assert.Null(play.Find("RerollToggle"));
        user.ReRollUnlockLevel = 0;
        Open();
        // Seeing the toggle is not yet a wish; the packet says no until it is tapped.
        Assert.False(RerollToggleController.Instance.GetCurrentGamePrefServerPacket().RRE);
        play.Tap("RerollToggle");
        play.Advance(.3);
        Assert.NotNull(play.Find("feedBackLayerRef"));
        play.Advance(5);
        Assert.Null(play.Find("feedBackLayerRef"));
        // After the restart the wish can only come from what was stored. It is kept per player:
        // "me" finds it again, while "sister" on the same device starts without it.
        Restart();
        DuzuCache.Pid = "me";
        RerollToggleController.Instance.OnUserLogin(config);
        Assert.True(RerollToggleController.Instance.GetCurrentGamePrefServerPacket().RRE);
        DuzuCache.Pid = "sister";
        RerollToggleController.Instance.OnUserLogin(config);
        Assert.False(RerollToggleController.Instance.GetCurrentGameValue());
    }
}
