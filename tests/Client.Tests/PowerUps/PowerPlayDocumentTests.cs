/*
 * Compares recorded server answers with what the client reads from them and then shows. The first
 * test takes power play from offer to claimed reward and countdown; the second reads a booster's
 * description and the store's prices. Differences is checked last, once the whole exchange has
 * taken place.
 */
namespace Duzu.Tests;

public sealed class PowerPlayDocumentTests() : DocumentedLobby("PowerUps", "Boosters")
{
    private static PowerPlayController Power => PowerPlayController.Instance;

    [Fact]
    public void Power_play_is_offered_and_switched_on_as_servers_tell_it()
    {
        // The pattern is anchored only at its start, so any key beginning with one of the three
        // prefixes passes.
        Assert.All(Documents.Lost<PowerUpsLogin>(Documents.Read("PowerUps/login.json")["user"]),
            key => Assert.Matches("^(experiments|reRollUnlockLevel|rrToggle)", key));
        Assert.Equal(["free_powerup_cooldown"], Documents.Lost<PowerPlayLogin>(Documents.Read("PowerUps/extended.json")));
        Assert.Empty(Documents.Lost<PowerPlayClaimData>(Documents.Calls("PowerUps", "/user/powerPlay/activate").Answers[0]));
        Await(Power.IsFeatureFreePowerUpActive);
        Assert.Equal((22, 900, false), (Power.GetFreePowerUpPrice, Power.GetBoosterTimer(), Power.IsRewardCollected()));
        // The range leaves 20 seconds for the steps before it.
        Assert.InRange(Power.GetCurrentTimeLeft(), 5380, 5400);

        // The two dice are new to this player.
        Await(() => PopupController.Instance.IsActive(POPUPS.MULTIROLL_PROMO_POPUP));
        PopupController.Instance.HidePopup(POPUPS.MULTIROLL_PROMO_POPUP);
        // After two days without it, the lobby tells of re-rolls, too.
        Await(() => PopupController.Instance.IsActive(POPUPS.REROLL_LOBBY_POPUP));
        PopupController.Instance.HidePopup(POPUPS.REROLL_LOBBY_POPUP);
        ActionShowPopup.Create(POPUPS.POWER_PLAY_PROMO_POPUP).RunAction();
        stage.Advance(1);
        Tap("BuyBtn");
        Await(Power.IsRewardCollected);
        Await(() => UserController.Instance.User!.Cash == 115);
        // Claiming replaces the offer's countdown with one that starts from the 900 of
        // GetBoosterTimer.
        Assert.InRange(Power.GetCurrentTimeLeft(), 880, 900);
        UserController.Instance.FetchPlayerReceipt(false);
        // Since at least 880 remained, reaching 840 shows that the countdown still falls by 40 or
        // more after the receipt is fetched.
        Await(() => Power.GetCurrentTimeLeft() <= 840);
        Assert.Empty(Differences);
    }

    [Fact]
    public void Boosters_promise_and_cost_only_what_a_server_says()
    {
        Await(() => BoosterController.Instance.CanShowBooster);
        PopupController.Instance.HideAllActivePopups();
        ActionShowBoosterPreviewPopup.Create(BoosterType.RecoverCoinBooster).RunAction();
        stage.Advance(1);
        Assert.EndsWith("3% of your bet comes back. Not at private tables.", play.Text("BoosterDesc"));
        // Single throws unless exactly one section has this name, and Equal also checks the cards'
        // order and number.
        Assert.Equal(["39", "18", "Season pass", "24"], StoreSections.All.Single(section => section.Name == "boosters").GetCardsData().Select(card => card.price));
    }
}
