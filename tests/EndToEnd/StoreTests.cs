/*
 * Visits the store twice as the same player. The first window takes the gift, buys a frame with
 * what a newcomer has, wears it, and then tries for one that costs too much. The second, a broad
 * one, pays money for the smallest pack of cash and goes back to the coins, where the gift must
 * still count as taken. Both windows share the player's folder and the back end's data, which is
 * what carries the state over.
 */
namespace Duzu.EndToEnd;

public sealed class StoreTests() : RealGame("store-", 4)
{
    [WindowFact]
    public void A_visit_brings_a_gift_and_a_frame_and_both_are_there_the_next_time()
    {
        using (var game = Start(720, 1280))
        {
            game.Tap("LanguageCard", "English");
            // Newcomers are shown where to begin. On a slow machine the sped-up sign-in has asked first whether to try again.
            CloseUntil(game, "FTUEOverlay");
            game.Tap("FTUEOverlay");
            Picture(game, "lobby");
            game.Tap("store");
            Picture(game, "open");
            game.Tap("RewardButton");
            // The countdown takes the place of the gift as the sign that it has been received.
            game.Until(seen => seen.Any(sight => sight.Is("TimerTextView")), "the time until the next gift");
            Picture(game, "gift");
            game.Tap("Cash");
            Picture(game, "cash");
            game.Tap("Looks");
            Picture(game, "looks");
            game.Tap("SearchButton");
            game.Type("garland");
            Picture(game, "search");
            game.Tap("BuyButton");
            Picture(game, "question");
            // The purchase is asked about first; only this second button buys.
            game.Tap("GenericPopUp/PrimaryButton", "Buy");
            game.Until(seen => seen.Any(sight => sight.Text == "Yours"), "the bought frame");
            Picture(game, "bought");
            game.Tap("CollectButton");
            // It can be worn at once.
            game.Tap("EquipButton", "Use");
            // An accepted frame has no EquipButton any more, so its absence shows that the change
            // went through.
            game.Until(seen => !seen.Any(sight => sight.Is("EquipButton")), "the new frame in use");
            game.Tap("SearchButton");
            // Two presses in one go are one.
            Thread.Sleep(400);
            game.Tap("SearchButton");
            game.Type("clingy");
            game.Tap("BuyButton");
            Picture(game, "too-little");
            Assert.Equal(0, game.Close());
        }
        // The first window is closed by now, so whatever this one shows of the gift must have been
        // stored.
        using var later = Start(1280, 800);
        CloseUntil(later, "FTUEOverlay");
        later.Tap("FTUEOverlay");
        Picture(later, "broad-lobby");
        later.Tap("MoreCash");
        Picture(later, "broad-cash");
        // Money buys cash, and that leads along the trail.
        Sight? price = null;
        // The lambda keeps the sight it has found, so the tap below goes to the very place where
        // "$1" was seen.
        later.Until(seen => (price = seen.FirstOrDefault(sight => sight.Is("Cards/BuyButtonText") && sight.Text == "$1")) != null, "the smallest pack");
        later.Tap(price!.Place);
        later.Tap("PayButton");
        later.Tap("CollectButton");
        Picture(later, "broad-collected", 2500);
        // What the purchase has opened is closed step by step until the Coins tab can be tapped.
        CloseUntil(later, "Coins");
        Picture(later, "broad-trail", 2500);
        later.Tap("Coins");
        later.Until(seen => seen.Any(sight => sight.Is("TimerTextView")), "the gift that was taken");
        Picture(later, "broad");
        later.Tap("Looks");
        Picture(later, "broad-looks");
        Assert.Equal(0, later.Close());
    }
}
