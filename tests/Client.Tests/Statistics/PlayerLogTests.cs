/*
 * Plays one session of a player who has agreed to reporting, from a closed store through a
 * purchase to leaving a table, and then reads the events back from reports.log. Learned takes the
 * word after "EVENT " on each line and leaves out two names, so the test compares both the names
 * and their order. That order follows the order of the steps, so moving a step changes the
 * expected list.
 */
namespace Duzu.Tests;

public sealed class PlayerLogTests : OnlineLobby
{
    /// <summary>The names of events, without the statistics that the server asks for, and without what comes once in a process.</summary>
    private string[] Learned =>
        [.. ReadLog("reports.log").Split('\n').Where(line => line.Contains("EVENT ")).Select(line => line.Split("EVENT ")[1].Split(' ')[0])
            .Where(name => name is not ("client_stats" or "first_iap_purchase"))];

    [Fact]
    public void What_a_player_does_who_has_agreed_is_in_the_log()
    {
        TWLogger.InitReporting();
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Accepted;
        ActionShowStore.Create("coins", source: "test").RunAction();
        stage.Advance(1);
        PopupController.Instance.HidePopup(POPUPS.STORE_POPUP_NEW);
        PaymentController.Instance.Purchase(PaymentController.Instance.Products.Keys.First(id => id.StartsWith("coins_pack", StringComparison.Ordinal)), "test");
        stage.Advance(1);
        Tap("PayButton");
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        GameController.Instance.ManualUserLeaveGame();
        Await(() => SceneController.Instance.IsLobbyLoaded());
        Assert.Equal(["store_close", "first_purchase", "nth_game_start", "game_mid_drop", "login_after_game"], Learned);
        var log = ReadLog("reports.log");
        // These four may stand on any line, because only their presence in the whole log is
        // checked.
        Assert.All(new[] { "payment_type", "amount", "bundle_id", "interstitial_tried" }, name => Assert.Contains(name, log));
    }
}
