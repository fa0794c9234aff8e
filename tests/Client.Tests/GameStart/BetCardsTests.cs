/*
 * Drives the start popup in its card form and checks which card, tag and reward a bet gets, and
 * where the row of cards stands. Each test starts from one login that hands the configuration to
 * the shared controller; a test may log in again with other data to replace it or switch it off.
 * The popup is then opened through its action and time is advanced by hand, because the row moves
 * while time passes. The row, its cards and the chosen bet are read back afterwards.
 */
namespace Duzu.Tests;

/// <summary>The start popup with a card for every bet. Three tiers of 100, 500 and 2,000, and 700 coins.</summary>
public sealed class BetCardsTests : LobbyWorld
{
    /// <summary>
    /// Both ends of a range belong to it and -1 stands for any rule or game type. A bet of 500 fits
    /// BRONZE and SILVER alike, so the order of the list decides. The last entry has only one bound
    /// and fits nothing, not even 2,000, which therefore gets the fallback.
    /// </summary>
    private const string Configuration = """
        {"betSelectionUI": {"featureActive": true, "NudgeCountLimit4p": 1, "data": {"version": "3",
          "Cards": [{"match": {"ruleType": [-1], "gameType": [1], "betAmountRange": [0, 500]}, "card": {"cardId": "BRONZE", "nameToken": "A"}},
                    {"match": {"ruleType": [1], "gameType": [1], "betAmountRange": [500, 1500]}, "card": {"cardId": "SILVER", "nameToken": "B"}},
                    {"match": {"ruleType": [1], "gameType": [1], "betAmountRange": [2000]}, "card": {"cardId": "SILVER", "nameToken": "B"}}],
          "Tags": [{"match": {"ruleType": [1], "gameType": [-1], "betAmountRange": [500, 500]}, "tagToken": "T"}],
          "fallbackCard": {"cardId": "GOLD", "nameToken": "C"}}}}
        """;

    private static BetSelectionUIController Cards => BetSelectionUIController.Instance;
    private static void Login(string data) => Cards.OnExtendedLogin(new() { dataNode = JSONNode.Parse(data) });

    /// <summary>
    /// The test framework builds a new instance for each case, so this login comes before every
    /// test body.
    /// </summary>
    public BetCardsTests() => Login(Configuration);

    /// <summary>
    /// Advancing by 2 lets the row finish its run from the highest bet, so callers find it at rest.
    /// </summary>
    private void Open(long atLeast = 0)
    {
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC, atLeast).RunAction();
        play.Advance(2);
    }

    private BannerScrollSnapPooled Row => play.Find<BannerScrollSnapPooled>("betCarousel");
    /// <summary>
    /// Cells are pooled, so a page has a card only while its cell is live; asking for one out of
    /// reach fails on the null. Look the card up again after the row has moved.
    /// </summary>
    private BetTierCardView Card(int page) => Row.GetCellForPage(page)!.GetComponent<BetTierCardView>()!;

    /// <summary>
    /// BOLT at 501 misses BRONZE by its amount and SILVER by its rule, which leaves GOLD. Four
    /// players at 500 miss every card by game type, yet the tag takes any game type and still
    /// applies.
    /// </summary>
    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_1v1, 500, "BRONZE", "T")]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_1v1, 501, "SILVER", null)]
    [InlineData(RuleType.BOLT, GameType.TYPE_1v1, 501, "GOLD", null)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_1v1, 2000, "GOLD", null)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_4p, 500, "GOLD", "T")]
    public void The_first_rule_that_fits_dresses_a_bet(RuleType rule, GameType table, long bet, string card, string? tag)
    {
        Assert.Equal(card, Cards.GetCard(rule, table, bet)?.cardId);
        Assert.Equal(tag, Cards.GetTagToken(rule, table, bet));
        // The server sends them once; what it sent is still known the next time.
        DuzuCache.BetSelectionUIConfigVersion.Value = "3";
        // No data comes with this login, but the cached version equals the configured one, so the
        // cards from the constructor must survive.
        Login("""{"betSelectionUI": {"featureActive": true}}""");
        Assert.Equal(card, Cards.GetCard(rule, table, bet)?.cardId);
        // Without the feature's node even the fallback card is gone, and the resolver goes back to
        // the popup without cards.
        Login("{}");
        Assert.Null(Cards.GetCard(rule, table, bet));
        Assert.Equal(POPUPS.ONLINE_GAME_POPUPV4, OnlineGameStartPopupResolver.GetPopupHash());
    }

    [Fact]
    public void Empty_lists_can_also_be_null()
    {
        Login("""
            {"betSelectionUI": {"featureActive": true, "data": {"Tags": null, "fallbackCard": {"cardId": "GOLD", "nameToken": null},
              "Cards": [{"match": {"ruleType": null, "gameType": null, "betAmountRange": null}, "card": {"cardId": "SILVER"}}]}}}
            """);
        Open();
        // The pages come from the bets and not from the cards, so one card entry still gives
        // three.
        Assert.Equal(3, Row.PageCount);
        // Null match lists fit no bet, unlike -1, so SILVER is passed over for the fallback.
        Assert.Equal("GOLD", Cards.GetCard(RuleType.CLASSIC, GameType.TYPE_1v1, 500)?.cardId);
    }

    [Fact]
    public void The_row_of_bets_runs_back_once_and_plays_only_the_one_in_the_middle()
    {
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC).RunAction();
        play.Advance(.2);
        // The row is caught at the highest bet, page 2, before it runs back to page 0. A longer
        // first step would miss this.
        Assert.Equal(2, Row.CurrentPage);
        play.Advance(2);
        Assert.Equal((0, 3), (Row.CurrentPage, Row.PageCount));

        // A card at the side only comes nearer.
        Card(1).PlayButton.Click();
        play.Advance(1);
        Assert.Equal(1, Row.CurrentPage);
        Assert.False(GameController.Instance.IsJoiningRoom());
        // Moving the row also stores the bet: page 1 is the tier of 500, which 700 coins can pay.
        Assert.Equal(500, new StartChoices(GameType.TYPE_1v1, false).Bet);
        // A login on its way counts as a connection.
        SessionController.Instance.OnlineLoginInProgress = true;
        Card(1).PlayButton.Click();
        Assert.True(GameController.Instance.IsJoiningRoom());
        // While a room is being joined no live card may start a second one; ResetSpinner gives the
        // buttons back.
        Row.ForEachLiveCell((cell, _) => Assert.False(cell.GetComponent<BetTierCardView>()!.PlayButton.Interactable));
        OnlineGameStartPopupResolver.ResetSpinner();
        Assert.True(Card(1).PlayButton.Interactable);

        OnlineGameStartPopupResolver.Hide();
        play.Advance(1);
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC).RunAction();
        play.Advance(.2);
        // At the same moment of the first opening the row was still at page 2, so page 0 here
        // shows that it did not run again.
        Assert.Equal(0, Row.CurrentPage);
    }

    [Fact]
    public void Who_presses_before_the_row_has_run_back_plays_for_what_the_card_says()
    {
        // The third tier costs 2,000, more than the usual 700 coins, and a refusal for lack of
        // coins would hide what is tested.
        user.Coins = 5000;
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC).RunAction();
        play.Advance(.2);
        SessionController.Instance.OnlineLoginInProgress = true;
        // The row is still on its way to page 0, so the bet must come from the pressed card and
        // not from where the row would end.
        Card(2).PlayButton.Click();
        Assert.Equal((true, 2000), (GameController.Instance.IsJoiningRoom(), new StartChoices(GameType.TYPE_1v1, false).Bet));
    }

    [Fact]
    public void A_card_says_what_its_bet_wins_now()
    {
        Open();
        // Another login finds the popup still open.
        UserController.Instance.ParseUserGetResponse(new()
        {
            user = new() { pid = user.Pid, duzuBets = new() { newBets = new() { [1] = new() { [1] = [[50, 3], [100, 1.5], [500, 1.5]] } } } },
        });
        play.Advance(1);
        // The new tiers are 50, 100 and 500. The bet of 100 stays chosen and so moves from page 0
        // to page 1; its reward is 100 times 1.5, which is 150.
        Assert.Equal((1, 3), (Row.CurrentPage, Row.PageCount));
        Assert.Equal("150", Card(1).Object.FindDeep("RewardText")!.GetComponent<Label>()!.Text);
    }

    [Fact]
    public void A_bet_without_a_name_has_none_beside_the_middle_either()
    {
        Open(2000);
        var card = Card(2);
        string Name() => card.Object.FindDeep("AsideName")!.GetComponent<Label>()!.Text;
        Assert.Equal("C", Name());
        // Cards are used again for other bets.
        card.Init(new(0, 2, 100, 190, 0, RuleType.CLASSIC, GameType.TYPE_1v1, null, null));
        // The same card showed C a moment ago; Init has to clear the old name when it is given
        // none.
        Assert.Equal("", Name());
    }

    [Fact]
    public void A_wanted_bet_is_in_the_middle_and_a_closed_one_ends_the_row()
    {
        // Also the highest, where the row begins to run back.
        Open(2000);
        Assert.Equal((2, 3), (Row.CurrentPage, Row.PageCount));
        OnlineGameStartPopupResolver.Hide();
        play.Advance(1);
        Open(400);
        // No tier is 400, so the row stops at the next one above it, 500 on page 1.
        Assert.Equal((1, 3), (Row.CurrentPage, Row.PageCount));
        OnlineGameStartPopupResolver.Hide();
        play.Advance(1);
        // The key is rule type and game type. Index 2 is the bet of 2,000, and its window opens
        // only 100 seconds from now, so its page disappears and two remain.
        var bets = user.BetConfigs["1_1"];
        (bets.StartTimer[2], bets.EndTimer[2]) = (Utils.SecondsNow() + 100, Utils.SecondsNow() + 200);
        Open();
        Assert.Equal((0, 2), (Row.CurrentPage, Row.PageCount));
    }

    /// <summary>
    /// The configured limit is 1: after one showing and a visit to the other tab, the hint stays
    /// away in a newly opened popup too.
    /// </summary>
    [Fact]
    public void Tables_for_four_are_pointed_at_until_the_player_knows_them()
    {
        Open();
        Assert.NotNull(play.Find("nudge4P"));
        Tap("HeadSecondButton");
        Assert.Null(play.Find("nudge4P"));
        Tap("HeadFirstButton");
        OnlineGameStartPopupResolver.Hide();
        play.Advance(1);
        Open();
        Assert.Null(play.Find("nudge4P"));
    }

    [Fact]
    public void Who_wants_rerolls_can_say_so_here_too()
    {
        RerollToggleController.Instance.OnUserLogin(JSONNode.Parse("""{"reroll_opt_in": true, "pt": 2}"""));
        Open();
        Tap("RerollToggle");
        Assert.True(RerollToggleController.Instance.GetCurrentGamePrefServerPacket().RRE);
    }

    [Fact]
    public void Who_has_never_paid_finds_the_small_packs_beside_the_bets()
    {
        var told = Records.Read<EarlyPayerLogin>(Documents.Read("FreeCoins/extended.json")).newPlayerEarlyRewardGrantConfig!;
        told.config!.iapConfigList!.RemoveAt(0);
        // The first pack has just been removed, so this is the former second one. Without
        // conditions of its own, nothing on the client's side holds it back.
        told.config.iapConfigList[0].clientConditions = null;
        EarlyPayerIapController.Instance.OnLogin(told);
        SessionController.Instance.OnlineLoginInProgress = true;
        Open();
        Assert.Null(Packs);
        // The popup is already open when the experiment changes, and the packs must appear in it
        // without a new opening.
        SetExperiment(ExperimentNames.DUZU_BET_SCREEN_SALE_PROMOTION, 2);
        play.Advance(1);
        Packs!.Click();
        play.Advance(1);
        Assert.True(IsShown(POPUPS.NEWPLAYER_IAP_POPUP));
        Tap("CloseButton");
        play.Advance(1);
        ActionShowNewIAPPopup.Create("", ignoreFrequency: true, lacksCoins: true).RunAction();
        play.Advance(1);
        Assert.Contains(LanguageManager.Instance.GetText("INSUF_COIN_TOKEN"), play.Texts);
    }

    /// <summary>
    /// Looked up afresh on each use, and null when either the promo area or the button is missing,
    /// so tests can ask for its absence.
    /// </summary>
    private Button? Packs => play.Find("Promos")?.FindDeep("early_packs")?.GetComponent<Button>();
}
