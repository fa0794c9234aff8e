/*
 * Plays the dice machine and the lucky charm beside an online game, with a backend that really
 * rolls and pays. Sit writes the machine's settings, joins a table and waits until the machine can
 * be opened; the charm's settings come from Replace unless a test sets its own before sitting
 * down. Cash is kept in several places, at the table, in the lobby's player and in the backend, so
 * the tests compare them after each payment. Some tests hand the client an acknowledgement
 * themselves, to show what a late or repeated one does.
 */
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>What can be played and used beside an online game.</summary>
public sealed class SideGamesTests : OnlineLobby
{
    private static InGameDiceJackPotController Machine => InGameDiceJackPotController.Instance;
    private static GamePlayer Me => GameController.Instance.Game!.GetMyPlayer()!;

    /// <summary>Charms in the looks of the game: nothing can be fetched here.</summary>
    protected override void Replace(IServiceCollection services) => SetContent("luckyCharm", """{ "present": 3, "cash": 8, "factor": 2 }""");

    /// <summary>
    /// With one side each die can only fall one way and every roll wins; with six the result is
    /// open, for tests that don't care about it. The settings must be there before the table is
    /// joined.
    /// </summary>
    private void Sit(int sides)
    {
        SetContent("diceMachine",
            $$"""{ "free": 1, "cost": 3, "prize": 40, "sides": {{sides}}, "hintHours": 24, "games": [{ "ruleType": 1, "allowedGameTypes": [1] }] }""");
        JoinTable();
        Await(() => GameController.Instance.IsActive() && play.Find("EntryButton") != null && Machine.IsIngameDiceJackpotEligibleToShow());
        stage.Advance(2);
    }

    [Fact]
    public void Three_right_dice_win_once_and_the_next_roll_costs_its_price()
    {
        Sit(sides: 1);
        var cash = Me.Cash;
        Tap("EntryButton");
        play.KeepPicture("dice-machine");
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        // One wide and one tall window: in both the open machine must cover neither the board nor
        // the button that opens it. Half a second lets the layout settle after each change.
        foreach (var window in new System.Numerics.Vector2[] { new(1280, 720), new(640, 1138) })
        {
            stage.Fit(window);
            stage.Advance(.5);
            var machine = play.Find("inGameMain")!.Frame.WorldBounds;
            Assert.False(machine.Overlaps(ActionController.Instance.componentHolder_!.boardComponent.Frame.WorldBounds));
            Assert.False(machine.Overlaps(play.Find("EntryButton")!.Frame.WorldBounds));
        }
        Tap("RollButton");
        Await(() => !Machine.HasBlockedGameScene && Machine.InGameDiceJackPotData!.rollCount == 1);
        // The free roll pays 40 and takes nothing, and all three purses have to agree on it.
        Assert.Equal((cash + 40, cash + 40, cash + 40), (Me.Cash, Player.Cash, backend.Players.Find(Player.Pid)!.Cash));
        stage.Advance(1);
        Tap("RollButton");
        Await(() => !Machine.HasBlockedGameScene && Machine.InGameDiceJackPotData!.rollCount == 2);
        // The second roll costs 3 and wins 40, so the total gain is 40 + 37 = 77.
        Assert.Equal((cash + 77, cash + 77), (Me.Cash, backend.Players.Find(Player.Pid)!.Cash));

        // The answer was lost: who asks for the same roll again hears of it again.
        Machine.InGameDiceJackPotData!.rollCount = 1;
        // With the count set back to 1 the client asks for the second roll again. The server
        // answers with count 2 but neither charges nor pays, so the gain stays at 77.
        Machine.SendPlayRequest();
        Await(() => Machine.InGameDiceJackPotData!.rollCount == 2);
        Assert.Equal(cash + 77, backend.Players.Find(Player.Pid)!.Cash);
    }

    [Fact]
    public void Escape_closes_the_machine_and_only_then_opens_the_menu()
    {
        Sit(sides: 6);
        Tap("EntryButton");
        var menu = ActionController.Instance.componentHolder_!.InGameHudComponent.BurgerMenu;
        // The first Escape closes only the machine, the second opens the menu and the third closes
        // it again.
        foreach (var isMenuOpen in new[] { false, true, false })
        {
            play.Press(Key.Escape);
            stage.Advance(.5);
            Assert.Equal((false, isMenuOpen), (play.Find("inGameMain") != null, menu.IsBurgerMenuOpen));
        }
    }

    [Fact]
    public void The_machine_keeps_its_place_when_a_tip_has_come_and_gone_there()
    {
        Sit(sides: 6);
        Tap("EntryButton");
        var layout = ActionController.Instance.componentHolder_!.InGameHudComponent.Layout;
        var tip = ActionController.Instance.componentHolder_!.Object.FindDeep("PowerupIntroPopup")!;
        tip.SetActive(true);
        // The tip takes the seat from the machine while it is shown. Hiding it is enough to give
        // the seat back; nothing has to place the machine again.
        layout.PlaceAtOwnSeat(tip.Frame);
        Assert.Equal(tip.Frame, layout.AtOwnSeat);
        tip.SetActive(false);
        Assert.Equal(play.Find("inGameMain")!.Frame, layout.AtOwnSeat);
    }

    [Fact]
    public void A_roll_that_comes_late_is_seen_once_before_the_next()
    {
        Sit(sides: 1);
        var cash = Me.Cash;
        Tap("EntryButton");
        // Hands over the acknowledgement of a winning free roll without any request from this
        // client, as when the answer outlives the wait for it.
        void Hear(int roll) => GameController.Instance.FeatureData.DispatchInGameFeatureAck("igdj", Engine.JSONNode.Parse($$$"""
            { "data": { "cr": { "rc": {{{roll}}}, "pdr": "1_1_1", "nrv": "6_6_6", "uw": true, "rw": { "cash": 40 }, "cfg": { "cost": 0, "rewards": { "cash": 40 } } } }, "error": null }
            """));
        // Nobody waits for it any more.
        Hear(1);
        // The late roll is still played out: the scene is blocked and the button is off until it
        // has been seen.
        Assert.True(Machine.HasBlockedGameScene);
        Assert.False(play.Find("RollButton")!.GetComponent<Engine.Button>()!.Interactable);
        Await(() => !Machine.HasBlockedGameScene);
        // Who has pressed again meanwhile is told of the same roll.
        Hear(1);
        // The same roll count a second time starts no new show and pays no second 40.
        Assert.False(Machine.HasBlockedGameScene);
        Assert.Equal(cash + 40, Me.Cash);
    }

    [Fact]
    public void The_machine_introduces_itself_in_the_line_that_tells_what_to_do_while_another_plays()
    {
        // Set before sitting down, so that it already holds when the table opens and the machine
        // decides on its hint.
        Player.GamesPLayed = 10;
        Sit(sides: 1);
        var line = play.Find("HintLine")!;
        Await(() => line.GetComponentInChildren<Engine.Label>()!.Text == LanguageManager.Instance.GetText("MATCH_AND_WIN_CASH"));
        // Makes sure that the hint was seen during the other player's turn, when the line has
        // nothing else to ask of this one.
        Assert.False(GameController.Instance.IsMyTurn());
        stage.Advance(.5);
        play.KeepPicture("machine-introduced");
    }

    [Fact]
    public void A_charm_is_used_up_with_each_game_and_refilled_for_cash()
    {
        Sit(sides: 6);
        // Three were given and this game has used one.
        Assert.Equal(2, LuckyCharmController.Instance.LuckCounter);
        var cash = Me.Cash;
        play.KeepPicture("charm-flies");
        Await(() => play.Find("CharmButton") != null);
        stage.Advance(1);
        Tap("CharmButton");
        play.KeepPicture("charm");
        Tap("buyBtn");
        // The refill fills up to 5 rather than adding a fixed number: it starts from 2 here and
        // from 0 in the next test, and ends at 5 in both. It costs the 8 cash from the settings.
        Await(() => LuckyCharmController.Instance.LuckCounter == 5);
        Assert.Equal((cash - 8, cash - 8, cash - 8), (Me.Cash, Player.Cash, backend.Players.Find(Player.Pid)!.Cash));
        // What a receipt has told of already isn't paid again.
        GameController.Instance.FeatureData.DispatchInGameFeatureAck("iglc", Engine.JSONNode.Parse("""{ "data": { "lc": 5, "d": 8 } }"""));
        Assert.Equal(cash - 8, Player.Cash);
    }

    [Fact]
    public void The_last_charm_works_for_the_whole_game()
    {
        // Replaces the three charms from Replace with a single one, which this game uses up: the
        // counter shows 0 while the charm still works.
        SetContent("luckyCharm", """{ "present": 1, "cash": 8, "factor": 2 }""");
        Sit(sides: 6);
        Await(() => LuckyCharmController.Instance is { IsWorking: true, ShownCounter: 0 });
        stage.Advance(3);
        play.KeepPicture("last-charm");
        Assert.DoesNotContain("OFF", play.Texts);
        // Who has started the game anew is told of it when they come back.
        LuckyCharmController.Instance.HandleServerFeatureData(Engine.JSONNode.Object(), typeof(RoomJoinAckPacket));
        Assert.False(LuckyCharmController.Instance.IsWorking);
        stage.Advance(1);
        Assert.Contains("OFF", play.Texts);
        GameController.Instance.SendReinitializeRequest();
        Await(() => LuckyCharmController.Instance.IsWorking);
        // Who doesn't wait for new ones finds them there.
        Tap("CharmButton");
        Tap("buyBtn");
        // Closed before the answer is awaited, so the refill has to arrive without its popup.
        // Opened again, the button must not spin on; having no spinner at all passes too.
        PopupController.Instance.HidePopup(POPUPS.LUCKY_CHARM_INGAME_POPUP);
        Await(() => LuckyCharmController.Instance.LuckCounter == 5);
        Tap("CharmButton");
        Assert.False(play.Find("buyBtn")!.Find("ActivitySpinner") is { ActiveSelf: true });
    }
}
