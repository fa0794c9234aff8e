/*
 * Checks the popup in which a player picks the kind of game, the rule, the bet and the pawn, from
 * its first values to the start of a game. Open runs one of the actions that show it and lets a
 * second pass before handing over the popup's component; Close taps it away and makes sure that it
 * has gone. Choices outlive the popup and some outlive a restart, so several tests close and open
 * it again to see what was kept. Experiments and user data are set before opening, because they
 * decide what it shows.
 */
namespace Duzu.Tests;

/// <summary>The start popup, opened from the lobby as a player does.</summary>
public sealed class StartPopupTests : LobbyWorld
{
    private static readonly int Popup = POPUPS.ONLINE_GAME_POPUPV4;

    /// <summary>
    /// Time must move on after the action, since the popup isn't ready at once. The result is used
    /// only by tests that ask the component itself; the others find their objects by name.
    /// </summary>
    private OnlineStartPopUpV3 Open(ActionShowOnlineGamePopup how)
    {
        how.RunAction();
        play.Advance(1);
        return PopupController.Instance.GetPopup(Popup, true)!.GetComponent<OnlineStartPopUpV3>()!;
    }

    private void Close()
    {
        Tap("CloseButton");
        Assert.False(IsShown(Popup));
    }

    [Fact]
    public void What_second_place_wins_is_said_where_it_wins_something()
    {
        user.BetConfigs[$"{(int)RuleType.CLASSIC}_{(int)GameType.TYPE_4p}"] = new();
        // A tier is the bet followed by what each winning place gets as a multiple of it: for a
        // bet of 100, second place wins 100 × 1.4 = 140. The other tab offers a game without a
        // second prize, so the whole field must go there.
        user.BetConfigs[$"{(int)RuleType.CLASSIC}_{(int)GameType.TYPE_4p}"].Add([100, 2.4, 1.4]);
        Open(ActionShowOnlineGamePopup.Create(RuleType.CLASSIC, GameType.TYPE_4p));
        Assert.Equal("140", play.Text("SecondPrizeText"));
        Tap("HeadFirstButton");
        Assert.Null(play.Find("SecondPrize"));
    }

    [Fact]
    public void What_was_chosen_is_chosen_again_after_a_restart_and_only_for_that_player()
    {
        SetExperiment("duzu_game_join_revamp", 5);
        // NONE for both rule and game leaves the choice to the popup, which falls back on what it
        // remembers. A caller that named them would hide whether anything was kept.
        Open(ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE));
        Assert.Equal("100", play.Text("BetTxtValV5"));
        Tap("HeadSecondButton");
        Tap("plusButtonRefV5");
        Tap("greenPawns");
        Close();
        Restart();
        // Choices are kept for each Pid, so the same one has to be set again after the restart to
        // find them. Further down "sister" gets the first values instead: two players and a bet of
        // 100.
        DuzuCache.Pid = "me";

        Assert.Equal(GameType.TYPE_4p, Open(ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE)).GetGameType());
        Assert.Equal("500", play.Text("BetTxtValV5"));
        Assert.Equal("1,000", play.Text("betTextV3_REROLL_V5"));
        Assert.True(play.Find<BasePawnSelection>("greenPawns").IsSelected);
        Close();

        DuzuCache.Pid = "sister";
        Assert.Equal(GameType.TYPE_1v1, Open(ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE)).GetGameType());
        Assert.Equal("100", play.Text("BetTxtValV5"));
    }

    [Fact]
    public void Only_the_chosen_pawn_leaves_its_podium_and_it_grows_once()
    {
        // Goes through all four pawns, so a second one left selected, or one that has lost its
        // podium, fails as well. The name stands in the tuple only to show which pawn was wrong.
        void Check(string chosen)
        {
            foreach (var name in new[] { "redPawns", "greenPawns", "yellowPawns", "bluePawns" })
            {
                var pawn = play.Find<BasePawnSelection>(name);
                var figure = pawn.Object.GetComponentInChildren<Animator>()!;
                Assert.Equal((name, name == chosen, name != chosen, name == chosen ? 1.2f : 1, name == chosen ? "highlite" : "Idle"),
                    (name, pawn.IsSelected, pawn.Object.FindDeep("Podium")!.IsActive, figure.Frame.Scale.X, figure.State));
            }
        }
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        Check("bluePawns");
        // The second tap on the same pawn must change nothing: its scale stays 1.2 and doesn't
        // grow to 1.2 × 1.2 = 1.44.
        Tap("greenPawns");
        Tap("greenPawns");
        Check("greenPawns");
        Tap("yellowPawns");
        Close();
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        Check("yellowPawns");
    }

    [Fact]
    public void Who_wants_another_bet_after_a_game_keeps_its_colour_and_the_next_start_has_the_chosen_one()
    {
        // A colour that is handed over counts for this opening, here red. The tap on green
        // replaces it and is stored, so the next opening, which names no colour, shows green.
        Open(ActionShowOnlineGamePopup.Create(RuleType.CLASSIC, GameType.TYPE_1v1, TeamPartnerType.NONE, PawnSelectionController.ToColor("red")));
        Assert.True(play.Find<BasePawnSelection>("redPawns").IsSelected);
        Tap("greenPawns");
        Close();
        Open(ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE));
        Assert.True(play.Find<BasePawnSelection>("greenPawns").IsSelected);
    }

    [Fact]
    public void Who_only_looks_at_another_kind_of_game_keeps_their_colour()
    {
        PawnSelectionController.Instance.SetPawnColor(PawnSelectionController.ToColor("green"));
        // Neither popup may write a colour of its own merely by being opened and closed. Green is
        // set beforehand, and must still be there after both.
        foreach (var way in new[] { ActionShowOnlineGamePopup.CreatePrivate("", RuleType.CLASSIC), ActionShowOnlineGamePopup.CreateOffline() })
        {
            Open(way);
            Close();
        }
        Assert.Equal("green", PawnSelectionController.Instance.SelectedPawnColorName);
    }

    /// <summary>Three tiers of 100, 500 and 2,000, and 700 coins.</summary>
    [Theory]
    [InlineData("", 0, 0, "100")]
    [InlineData("duzu_game_join_revamp", 5, 2000, "500")]
    [InlineData("duzu_game_join_revamp", 2, 500, "100")]
    [InlineData("duzu_max_bet_v3", 2, 0, "500")]
    [InlineData("duzu_bet_max_v2", 3, 0, "500")]
    public void The_first_bet(string experiment, int variant, int remembered, string expected)
    {
        if (variant > 0) SetExperiment(experiment, variant);
        // Stored as if chosen in an earlier game. A remembered 2,000 is beyond 700 coins and comes
        // down to 500, the highest tier they cover; variant 2 of the same experiment opens at 100
        // although 500 is remembered. The two rows on the highest bet reach 500 with nothing to
        // remember.
        new StartChoices(GameType.TYPE_1v1, false).Bet = remembered;
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        Assert.Equal(expected, play.Text("BetTxtValV5"));
    }

    [Fact]
    public void Too_few_coins_start_no_game_and_lead_to_a_bet_that_fits()
    {
        SetExperiment("duzu_insufficient_popup", 2);
        // 1500 is no tier, so the popup goes up to the next one, 2,000. That is the last, which is
        // why the plus button is dead, and it is more than the 700 coins of the player.
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC, 1500));
        Assert.Equal("2,000", play.Text("BetTxtValV5"));
        Assert.False(play.Find<Button>("plusButtonRefV5").Interactable);
        Tap("StartButton");
        Assert.False(GameController.Instance.IsJoiningRoom());
        Tap("OtherWay");
        // The way out leads to 500, the highest tier that 700 coins can pay, and the start button
        // works again.
        Assert.Equal("500", play.Text("BetTxtValV5"));
        Assert.True(play.Find<Button>("StartButton").IsInteractable);
    }

    [Fact]
    public void A_bet_is_red_until_the_player_has_the_coins_for_it()
    {
        // The bet becomes 2,000, for which 700 coins are too few. The popup stays open while the
        // coins arrive, so the label has to change its colour by itself. Only the change is
        // checked, not the shade.
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC, 1500));
        var tooHigh = play.Find<Label>("BetTxtValV5").Color;
        UserController.Instance.OnCoinsGrant(5000);
        play.Advance(1);
        Assert.NotEqual(tooHigh, play.Find<Label>("BetTxtValV5").Color);
    }

    [Fact]
    public void One_game_is_looked_for_at_a_time_and_who_closes_the_popup_gives_it_up()
    {
        // A login on its way counts as a connection; there is no server.
        SessionController.Instance.OnlineLoginInProgress = true;
        user.Receipt = "valid";
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        Tap("StartButton");
        // Another tap while the search is on must neither end it nor begin a second one.
        Tap("plusButtonRefV5");
        Assert.True(GameController.Instance.IsJoiningRoom());
        Assert.False(play.Find<Button>("StartButton").Interactable);
        Close();
        Assert.False(GameController.Instance.IsJoiningRoom());
        // A minute is time enough for a failed search to report itself, had it gone on after the
        // closing.
        play.Advance(60);
        // Nobody is told that a game can't begin which they don't want any more.
        Assert.False(PopupController.Instance.IsAnyPopupActive());
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        Assert.True(play.Find<Button>("StartButton").Interactable);
    }

    [Fact]
    public void The_highest_bet_is_pointed_at_a_few_times_a_day()
    {
        SetExperiment("duzu_max_bet_v3", 3);
        // Two a day: the first and second opening point at the highest bet, the third no longer
        // does.
        user.userData_.maxNBetSelectPerDay = 2;
        for (var opening = 1; opening <= 3; opening++)
        {
            Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
            // Taken while the bet is being pointed at. Three seconds later the pointer has gone
            // and the colour must differ from this one, except at the third opening, where nothing
            // was pointed at and it stays the same.
            var pointed = play.Find<Label>("BetTxtValV5").Color;
            Assert.Equal(opening <= 2, play.Find("maxBetReference") != null);
            play.Advance(3);
            Assert.Null(play.Find("maxBetReference"));
            Assert.Equal(opening <= 2, play.Find<Label>("BetTxtValV5").Color != pointed);
            Close();
        }
    }

    [Fact]
    public void A_rule_opens_by_level_and_by_time_and_closes_again()
    {
        user.BetConfigs[$"{(int)RuleType.BOLT}_{(int)GameType.TYPE_1v1}"] = user.BetConfigs[$"{(int)RuleType.CLASSIC}_{(int)GameType.TYPE_1v1}"];
        var now = Clock.UtcNow;
        // The window opens after 90 seconds and closes after 200. The 95 seconds below lead into
        // it, and the 110 after that go past its end, since 95 + 110 = 205.
        user.userData_.RuleUI[RuleType.BOLT] = new() { state = RuleUIState.LIVE, timeWindow = [now.AddSeconds(90), now.AddSeconds(200)] };
        user.userData_.RuleUI[RuleType.RUSH] = new() { state = RuleUIState.LIVE, lvl = 5 };
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        // Finds the button again at each call, so that the checks after a change of tab don't rest
        // on an object from before it.
        Toggle Rule(RuleType rule) => stage.Scenes.FindComponents<BaseRuleSelectionButton>().First(b => b.Rule == rule).GetComponent<Toggle>()!;

        // The shine is a material on the button's shape; without one there is none.
        bool Shines(RuleType rule) => Rule(rule).GetComponent<Shape>()!.Material != null;
        Assert.False(Rule(RuleType.BOLT).Interactable || Shines(RuleType.BOLT));
        Assert.False(Rule(RuleType.RUSH).Interactable);
        // BOLT and RUSH have buttons that are locked for now, whereas this rule must not appear at
        // all.
        Assert.DoesNotContain(stage.Scenes.FindComponents<BaseRuleSelectionButton>(), b => b.Rule == RuleType.DASH_DEATH);
        play.Advance(95);
        // It has never been played.
        Assert.True(Shines(RuleType.BOLT));
        play.Tap(Rule(RuleType.BOLT).Object);
        Assert.True(Rule(RuleType.BOLT).IsOn);
        // Going to the other tab and back makes the popup lay out its rules again. BOLT has been
        // chosen by now, so it mustn't shine any more.
        Tap("HeadSecondButton");
        Tap("HeadFirstButton");
        Assert.False(Shines(RuleType.BOLT));
        play.Advance(110);
        // It says so, and falls back to what is always open.
        Tap("ContinueButton");
        Assert.True(Rule(RuleType.CLASSIC).IsOn);
    }

    [Theory]
    [InlineData("TwoVsTwoButton")]
    [InlineData("PrivateButton")]
    [InlineData("OnlineButton")]
    public void Without_a_connection_the_way_leads_to_the_computer(string button)
    {
        // Set before the lobby is entered, since it concerns a button there that one of the rows
        // taps.
        SetExperiment("duzu_2v2_button", 2);
        EnterLobby();
        Tap(button);
        // A message comes first instead of the start popup; only its ContinueButton opens that,
        // and then without the part about bets, as a game against the computer has none.
        Assert.False(IsShown(Popup));
        Tap("ContinueButton");
        Assert.True(IsShown(Popup));
        Assert.Null(play.Find("betSelectScreenReRollOptinV5"));
    }

    [Fact]
    public void A_server_that_was_asked_twice_in_vain_isnt_counted_on()
    {
        SessionController.Instance.OnlineLoginInProgress = true;
        Assert.False(NetworkController.Instance.IsUserOffline());
        // The login under way counts as a connection at first. Two answers in a row with an error
        // turn that round, so the client stops relying on the server.
        for (var i = 0; i < 2; i++) Log.Watch(LoginController.Instance.OnUserGetComplete(new() { ErrorCode = -1 }));
        Assert.True(NetworkController.Instance.IsUserOffline());
    }

    [Fact]
    public void What_is_chosen_and_started_is_counted_by_screen_tab_and_rule()
    {
        Open(ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC));
        Tap("HeadSecondButton");
        Tap("StartButton");
        Tap("CloseButton");
        OnlineGameStartPopupResolver.Hide();
        Open(ActionShowOnlineGamePopup.CreateOffline());
        Tap("StartButton");
        play.Until(SceneController.Instance.IsInGame);
        string[] expected =
        [
            "popup/lobby_play_settings/show/online//", "button/lobby_play_settings/online/player_selection/4P/", "button/play_start/online/4P/classic/100",
            "popup/lobby_play_settings/hide/online/CLASSIC/online", "popup/lobby_play_settings/show/computer//", "button/play_start/2/offline//classic",
            "button/play_start/computer/2//",
        ];
        // Keeps only the expected rows, each at its first appearance, and compares them in order.
        // Other rows in between and repeated ones do no harm, but a missing row or a changed order
        // fails.
        Assert.Equal(expected, counted.Where(expected.Contains).Distinct());
    }
}
