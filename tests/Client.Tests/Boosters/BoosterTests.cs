/*
 * Buys and switches on the XP booster through the popups while answers of the server get lost,
 * come late or tell of a new price. A test opens the preview with Open, presses Buy or the
 * activation button, and then waits until Now shows the expected cash, stock and effect. Deliver
 * drops answers by the count in lost_, so even the plain purchase has to survive a repeated
 * request. The player begins with 50 cash and a booster costs 8, from which the expected sums
 * follow.
 */
namespace Duzu.Tests;

public sealed class BoosterTests : OnlineLobby
{
    private static BoosterController Boosters => BoosterController.Instance;
    /// <summary>
    /// Cash is read from the player store, stock and effect from the game's controller, so a
    /// comparison with Now checks that both sides have arrived at the same result.
    /// </summary>
    private (long Cash, int Stock, bool Runs) Now =>
        (Service<PlayerStore>().Find(Player.Pid)!.Cash, Boosters.GetCurrentBalance(BoosterType.XpBooster),
            Boosters.IsBoosterEffectActive(BoosterType.XpBooster));
    /// <summary>
    /// Counts the answers under /user/boosters/ only, as other paths end the condition before the
    /// increment. An even count loses the next answer and an odd one lets it through, so a test
    /// that sets it to 1 gets its next answer.
    /// </summary>
    private int lost_;

    /// <summary>Loses every other answer to a change: the game has to ask twice.</summary>
    protected override string? Deliver(string path, string answer) => path.StartsWith("/user/boosters/") && lost_++ % 2 == 0 ? null : answer;

    private void Open()
    {
        Await(() => Boosters.CanShowBooster);
        ActionShowInventoryPopup.Create(InventoryCardType.BOOSTER).RunAction();
        Await(() => play.Find("m_boosterTab") is { IsActive: true });
        play.Advance(1);
        play.Tap(play.Find("m_boosterTab")!.GetComponentInChildren<BoosterPrimitive>()!.Object);
        Await(() => IsShown(POPUPS.BOOSTER_PREVIEW_POPUP));
        play.Advance(1);
    }

    /// <summary>
    /// Presses the button and then the confirmation, but doesn't wait for the booster; callers do
    /// that, which lets them hold back or lose the answer.
    /// </summary>
    private void Buy()
    {
        Tap("BuyButtonComp");
        Tap("PrimaryButton");
    }

    [Fact]
    public void A_booster_is_paid_once_kept_and_switched_on()
    {
        Open();
        Buy();
        Await(() => Boosters.GetCurrentBalance(BoosterType.XpBooster) == 1);
        Assert.Equal((42L, 1, false), Now);
        play.Advance(1);
        Tap("ActivateAddButtonComp");
        Await(() => Boosters.IsBoosterEffectActive(BoosterType.XpBooster));
        Assert.Equal((42L, 0, true), Now);
        Assert.InRange(Boosters.GetCurrentTimeLeft(BoosterType.XpBooster).TotalMinutes, 55, 60);
    }

    [Fact]
    public void A_booster_of_which_nothing_was_heard_is_there_and_the_next_press_pays_for_no_other()
    {
        Open();
        Lose("/user/boosters", 99);
        Buy();
        Await(() => Boosters.GetCurrentBalance(BoosterType.XpBooster) == 1);
        play.Advance(1);
        Tap("ContinueButton");
        Lose("", 0);
        // The popup hasn't been opened anew, so this press counts as a repetition of the unheard
        // purchase: cash stays at 42 instead of falling to 34, and the stock stays at 1.
        Buy();
        Await(() => IsShown(POPUPS.BOOSTER_CONGRATS_POPUP));
        Assert.Equal((42L, 1, false), Now);
    }

    [Fact]
    public void A_booster_that_comes_when_a_game_has_begun_is_celebrated_after_it()
    {
        Open();
        var answer = Delay("/user/boosters");
        Buy();
        // The purchase must be answered before the game starts, while the answer itself is still
        // held back until Arrive.
        Await(() => answer.IsGiven);
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        answer.Arrive();
        Await(() => Boosters.GetCurrentBalance(BoosterType.XpBooster) == 1);
        stage.Advance(2);
        // The stock has already grown, yet no popup may cover the running game; the congratulation
        // waits until the player has left.
        Assert.Null(PopupController.Instance.Foremost);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => IsShown(POPUPS.BOOSTER_CONGRATS_POPUP));
    }

    [Fact]
    public void Who_hears_that_the_price_has_changed_sees_the_new_one()
    {
        Open();
        // The price changes after the preview has been opened, so the purchase is sent with the
        // old one. It must leave the 50 cash alone and bring the new price to the game.
        SetContent("boosters", QuietDays.Shipped("boosters").Replace("\"Cash\": 8", "\"Cash\": 9"));
        Buy();
        Await(() => Boosters.GetPurchaseOption(BoosterType.XpBooster).Value!.Cost == 9);
        Assert.Equal((50L, 0, false), Now);
    }

    /// <summary>Each answer may be there before the next press.</summary>
    [Fact]
    public void A_booster_is_used_once_however_often_its_button_is_pressed_in_one_go()
    {
        backend.Database.Change(() => Service<Grants>().Give(Player.Pid, "test", Reward.Parse("""{ "boosters": { "reward": { "0": { "quantity": 3 } } } }""")));
        FetchReceipt();
        Open();
        void Press()
        {
            play.Tap("ActivateAddButtonComp");
            var button = play.Find("ActivateAddButtonComp")!;
            LoopbackServer.Await(stage, () => !Utils.IsBusy(button));
            // The button is no longer busy here, so it isn't a pending request that holds off the
            // next press. The short gap does: five presses .06 apart use one booster (3 to 2), and
            // one after a pause of .4 uses the next (2 to 1).
            play.Advance(.06);
        }
        for (var press = 0; press < 5; press++) Press();
        Assert.Equal(2, Now.Stock);
        play.Advance(.4);
        Press();
        Assert.Equal(1, Now.Stock);
    }

    [Fact]
    public void One_that_is_used_while_another_is_bought_is_used_after_it()
    {
        backend.Database.Change(() => Service<Grants>().Give(Player.Pid, "test", Reward.Parse("""{ "boosters": { "reward": { "0": { "quantity": 1 } } } }""")));
        FetchReceipt();
        Open();
        // Set anew before each of the steps below, because every counted answer moves it on and
        // the next one would be lost.
        lost_ = 1;
        var answer = Delay("/user/boosters/purchase");
        Buy();
        Await(() => answer.IsGiven);
        lost_ = 1;
        play.Tap("ActivateAddButtonComp");
        stage.Advance(.5);
        lost_ = 1;
        answer.Arrive();
        // One was given, one bought and one used, which leaves one in stock with the effect
        // running.
        Await(() => Now == (42L, 1, true));
    }

    [Fact]
    public void Who_has_seen_the_one_arrive_of_which_nothing_was_heard_can_buy_and_use_another()
    {
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", cash: 50));
        FetchReceipt();
        // Closing and reopening the popups shows the player the new stock. A press after that is a
        // new wish and not a repetition of the unheard one, unlike a press in a popup that stayed
        // open.
        void OpenAnew()
        {
            PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
            Open();
        }
        Open();
        GoUnheard("/user/boosters", Buy);
        OpenAnew();
        Buy();
        // 100 cash less two purchases at 8 leaves 84. Had the second press been taken for the
        // first, it would be 92 with one booster.
        Await(() => Now == (84L, 2, false));
        OpenAnew();
        GoUnheard("/user/boosters", () => Tap("ActivateAddButtonComp"));
        OpenAnew();
        // The unheard activation has used one of the two boosters, so this one must take the other
        // and bring the stock to 0.
        Tap("ActivateAddButtonComp");
        Await(() => Now == (84L, 0, true));
    }
}
