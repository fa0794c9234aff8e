using Duzu.Backend.Players;
using Duzu.Backend.Subscriptions;

namespace Duzu.Tests;

public sealed class SubscriptionTests : OnlineLobby
{
    private const long Day = 86_400_000;

    private void LetPass(int days)
    {
        var state = Service<PlayerStates>().Read<SubscriptionState>(Player.Pid);
        foreach (var running in state.running) (running.from, running.until) = (running.from - days * Day, running.until - days * Day);
        backend.Database.Change(() => Service<PlayerStates>().Save(state));
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(() => InLobby);
        stage.Advance(1);
    }

    private static long[] Waiting => [.. InboxController.Instance.Letters.Where(letter => letter.title == "DAILY_CASH_DROP").Select(letter => letter.gift["cash"].Long).Order()];

    [Fact]
    public void A_subscription_brings_cash_every_day_renews_itself_and_ends_when_the_player_wants_it()
    {
        GemsDropSubscriptionPopup.Show("subscription_week");
        stage.Advance(1);
        Tap("buyButton");
        Tap("PayButton");
        // What comes at once is shown with what is to follow.
        Await(() => IsShown(POPUPS.DUZU_REWARD_POPUP));
        Assert.Superset(new HashSet<string> { "30", "Each day's cash waits for you in your inbox." }, play.Texts.ToHashSet());
        stage.Advance(1);
        Tap("CollectButton");
        Await(() => Player.Cash == 80 && !IsShown(POPUPS.DUZU_REWARD_POPUP));
        Await(() => Waiting.Length > 0);
        Assert.Equal(80, Service<PlayerStore>().Find(Player.Pid)!.Cash);
        Assert.Equal([10], Waiting);
        Await(() => GemsDropController.Instance.Data.configs.Exists(pack => pack is { pkgId: "subscription_week", timeLeft: > 0, renews: true }));

        // The days missed come together, and nothing comes twice.
        LetPass(3);
        Assert.Equal([10, 30], Waiting);
        LetPass(0);
        Assert.Equal([10, 30], Waiting);

        // Renewed: what every period begins with, and its first day.
        LetPass(4);
        Assert.Equal([10, 30, 30, 40], Waiting);

        GemsDropSubscriptionPopup.Show("subscription_week");
        stage.Advance(1);
        Tap("Renews");
        Await(() => !Service<PlayerStates>().Read<SubscriptionState>(Player.Pid).running[0].renews);
        LetPass(30);
        Assert.Equal([10, 30, 30, 40, 60], Waiting);
        Assert.All(GemsDropController.Instance.Data.configs, pack => Assert.Equal(0, pack.timeLeft));
    }
}
