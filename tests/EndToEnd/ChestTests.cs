/*
 * Follows chests from the first game to the purse and compares what the window shows with what the
 * back end has stored. The first chest is won by playing, unlocked and opened card by card; four
 * more are then written straight into the database while no window is open. A second window
 * unlocks one, pays to open another at once and is left in the middle of opening a third. The last
 * window must show the stored coins, and the stored amounts must be unchanged.
 */
using Duzu.Backend.Chests;
using Duzu.Backend.Players;

namespace Duzu.EndToEnd;

public sealed class ChestTests() : RealGame("chest-", 8)
{
    /// <summary>Coins, cash and pieces in the back end's books.</summary>
    private (long Coins, long Cash, int Pieces) Stored()
    {
        // Single throws unless there is exactly one player. The sum over no fragments is NULL in
        // SQL, so coalesce turns it into 0.
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        var (coins, cash) = database.Query("SELECT coins, cash FROM players", row => (row.GetInt64(0), row.GetInt64(1))).Single();
        return (coins, cash, (int)database.Query("SELECT coalesce(sum(count), 0) FROM fragments", row => row.GetInt64(0)).Single());
    }

    private void Win(params string[] types)
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        var states = new PlayerStates(database);
        var state = states.Read<ChestsState>(database.Query("SELECT pid FROM players", row => row.GetString(0)).Single());
        // Zip stops at the shorter list, so slots beyond the given types stay as they are. Numbers
        // go on from the count of chests won: after 1, four types get 2 to 5 and won ends at 5.
        foreach (var (slot, type) in state.slots.Zip(types)) (slot.type, slot.number) = (type, ++state.won);
        database.Change(() => states.Save(state));
    }

    private void Play(WindowDriver game)
    {
        PlayOnline(game);
        new Hand(game).PlayToTheEnd();
    }

    private static void Unlock(WindowDriver game, string slot)
    {
        game.Tap(slot);
        game.Tap("UnlockButton");
        // Escape must wait until the button has gone, or it could close the chest's window before
        // the unlocking has gone through.
        game.Until(seen => !seen.Any(sight => sight.Is("UnlockButton")), "the chest to unlock");
        game.Press("Escape");
    }

    /// <summary>
    /// The label groups its digits, so 1,400 is compared as 1400. Only the exact amount ends the
    /// wait.
    /// </summary>
    private static void WaitForPurse(WindowDriver game, long coins) =>
        game.Until(seen => seen.Any(sight => sight.Is("CoinsValue") && sight.Text.Replace(",", "") == $"{coins}"), $"{coins} coins");

    [WindowFact]
    public void The_first_game_brings_a_chest_and_all_that_was_in_it_stays()
    {
        using (var game = Start(720, 1280))
        {
            game.Tap("LanguageCard", "English");
            Play(game);
            Picture(game, "won");
            new Hand(game).LeaveBy("LobbyBtn");
            game.Until(seen => seen.Any(sight => sight.Is("Chest1/ChestContainer")), "the chest");
            Picture(game, "lobby");
            Unlock(game, "Chest1");
            var before = Stored();
            game.Tap("OpenButton");
            Picture(game, "closed");
            // The reward is booked when the chest is opened, before any card is collected. Coins
            // and cash are compared with the amounts before, but the pieces with a total of 4.
            Assert.Equal((before.Coins + 400, before.Cash + 5, 4), Stored());
            for (var card = 1; card <= 6; card++)
            {
                game.Tap("CollectButton");
                Thread.Sleep(300);
                Picture(game, $"card-{card}");
            }
            game.Until(seen =>
            {
                // It may go while it's being tapped.
                if (seen.FirstOrDefault(sight => sight.Is("CollectButton")) is not { } button) return true;
                game.Tap(button.Place);
                return false;
            }, "the lobby");
            WaitForPurse(game, before.Coins + 400);
            Picture(game, "collected");
            Assert.Equal(0, game.Close());
        }
        Win("GOLD", "SILVER", "BRONZE", "GOLD");
        (long Coins, long Cash, int Pieces) stored;
        using (var later = Start(1280, 800))
        {
            // The lobby stands before the server has told of them.
            later.Until(seen => seen.Any(sight => sight.Is("Chest2/ChestContainer")), "the chests");
            later.Tap("Chest2");
            later.Until(seen => seen.Any(sight => sight.Is("UnlockButton")), "its contents");
            Picture(later, "broad-info");
            later.Press("Escape");
            Unlock(later, "Chest2");
            later.Tap("Chest3");
            // Read before paying. A chest can bring cash as well as cost it, so the check further
            // down asks only for a different amount.
            var cash = Stored().Cash;
            later.Tap("OpenNowLayer");
            later.Tap("GenericPopUp/PrimaryButton");
            later.Tap("CollectButton");
            Picture(later, "broad-card");
            later.Press("Escape");
            // Some chests offer something more before all of it is seen.
            Thread.Sleep(300);
            if (later.Look().Any(sight => sight.Is("cashButton")))
            {
                Picture(later, "broad-offer");
                later.Press("Escape");
            }
            Picture(later, "broad-all");
            later.Press("Escape");
            WaitForPurse(later, Stored().Coins);
            Assert.NotEqual(cash, Stored().Cash);
            Picture(later, "broad-lobby");
            // A pack of stickers that was in it opens now.
            later.Until(seen =>
            {
                // The store can be in sight beneath something else, so it counts only once it
                // takes taps; until then each look presses Escape once more.
                if (seen.Any(sight => sight.Is("store") && sight.TakesTaps)) return true;
                later.Press("Escape");
                return false;
            }, "the lobby without a pack");
            later.Tap("store");
            later.Tap("Chests");
            Picture(later, "broad-store");
            later.Press("Escape");

            // Whoever is cut off while it opens finds all of it in their purse, once.
            later.Tap("Chest4");
            later.Tap("OpenNowLayer");
            later.Tap("GenericPopUp/PrimaryButton");
            later.Until(seen => seen.Any(sight => sight.Is("CollectButton")), "the chest to open");
            // Taken once the chest is open but nothing is collected; the window then goes without
            // Close. Equal amounts after the restart show that the reward was neither lost nor
            // paid twice.
            stored = Stored();
        }
        using var again = Start(1280, 800);
        WaitForPurse(again, stored.Coins);
        Assert.Equal(stored, Stored());
        again.Until(seen => seen.Any(sight => sight.Is("Chest2/ChestContainer")) && !seen.Any(sight => sight.Is("Chest4/ChestContainer")), "the other chests");
        Assert.Equal(0, again.Close());
    }
}
