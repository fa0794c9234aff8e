/*
 * Checks the coins given to players who have run out, first against a running server and then
 * against documented answers. FreeCoinsTests spends the purse on the server, lets the game fetch
 * the receipt, and collects through the popup, with a refusal in between. FreeCoinsDocumentTests
 * reads the newcomers' offers and follows the order in which their popups come.
 */
namespace Duzu.Tests;

public sealed class FreeCoinsTests : OnlineLobby
{
    [Fact]
    public void Who_cannot_pay_the_cheapest_table_has_coins_for_it_once_a_day()
    {
        // Spent on the server only; the game learns of it through FetchReceipt, so that has to
        // follow before CanShow is asked.
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", coins: 4950));
        FetchReceipt();
        Assert.True(new FreeCoinsAutoShow().CanShow());
        Tap("reward_hub");
        stage.Advance(1);
        Tap("free_coins");
        stage.Advance(1);
        // They wait when something goes wrong.
        Refuse("/claimFreeCoins", "row 7 is locked");
        Tap("CollectBtn");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SOMETHING_WENT_WRONG")));
        // The refusal is lifted before the second try, which then brings the coins and closes the
        // popup.
        Refuse("/claimFreeCoins", null);
        stage.Advance(1);
        PopupController.Instance.TryClosingActivePopup();
        Tap("CollectBtn");
        Await(() => Player.Coins == 250 && !IsShown(POPUPS.FREE_COIN_GRANT_POPUP));
        // What was said before holds no longer.
        BustRecoveryController.Instance.SetBustRecoveryDTO(new() { eligibleForFreeCoinGrant = true });
        Assert.False(BustRecoveryController.Instance.EligibleForFreeCoinGrant);
        // 250 less 200 leaves 50 coins, so the player is poor again, yet the day's grant is used
        // up.
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", coins: 200));
        FetchReceipt();
        Assert.False(BustRecoveryController.Instance.EligibleForFreeCoinGrant);
        // The game is made to believe in a grant that the server has already given; collecting
        // must still close the popup and end the belief.
        BustRecoveryController.Instance.SetBustRecoveryDTO(new() { eligibleForFreeCoinGrant = true });
        ActionShowPopup.Create(POPUPS.FREE_COIN_GRANT_POPUP).RunAction();
        stage.Advance(1);
        Tap("CollectBtn");
        Await(() => !IsShown(POPUPS.FREE_COIN_GRANT_POPUP));
        Assert.False(BustRecoveryController.Instance.EligibleForFreeCoinGrant);
    }
}

public sealed class FreeCoinsDocumentTests() : DocumentedLobby("FreeCoins")
{
    [Fact]
    public void What_is_offered_stays_when_the_server_says_that_it_has_not_changed()
    {
        Assert.Equal("30", NewPlayerOffers.Version);
        // The answer carries only a flag and no lists, so the lists found below must come from
        // what was kept under version 30.
        var answer = new UserGetExtendedResponse
        {
            Node = Engine.JSONNode.Parse("""{ "newPlayerEarlyRewardGrantConfig": { "isFreeCoinGrantAvailable": true } }"""),
        };
        Assert.NotEmpty(NewPlayerOffers.Read<FreeCoinsLogin>(answer).newPlayerEarlyRewardGrantConfig!.config!.freeCoinsConfigList);
        Assert.NotEmpty(NewPlayerOffers.Read<EarlyPayerLogin>(answer).newPlayerEarlyRewardGrantConfig!.config!.iapConfigList!);
    }

    [Fact]
    public void Newcomers_are_offered_what_fits_them()
    {
        Await(() => BustRecoveryController.Instance.EligibleForFreeCoinGrant);
        // Help comes by itself; the newcomers' coins follow the packs and the ladder of clips, while a table is chosen.
        Await(() => PopupController.Instance.IsActive(POPUPS.FREE_COIN_GRANT_POPUP));
        stage.Advance(1);
        Tap("CollectBtn");
        Await(() => !PopupController.Instance.IsActive(POPUPS.FREE_COIN_GRANT_POPUP));
        // The choice of tables stays open beneath the pack offer, as the newcomers' coins appear
        // only once that offer is hidden.
        ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
        stage.Advance(1);
        ActionShowPopup.Create(POPUPS.NEWPLAYER_IAP_POPUP).RunAction();
        stage.Advance(1);
        PopupController.Instance.HidePopup(POPUPS.NEWPLAYER_IAP_POPUP);
        Await(() => PopupController.Instance.IsActive(POPUPS.FREE_COIN_GRANT_POPUP));
        stage.Advance(1);
        Assert.Contains(Utils.GetLocaleNumber(1500L), play.Texts);
        Tap("CollectBtn");
        Await(() => !PopupController.Instance.IsActive(POPUPS.FREE_COIN_GRANT_POPUP));
        // Joined into one text, so that a failure shows the differences themselves.
        Assert.Equal("", string.Join("; ", Differences));
    }
}
