/*
 * Follows things a player owns from the shop to the eyes of another player. A die is bought and
 * put into use in the first window; after that window has closed, GiveAndUse writes four more
 * things straight into the database. Then buyer and other play at one table, and the other window
 * must show the buyer's art. GiveAndUse has to run between the sessions, while exactly one player
 * is stored.
 */
using Duzu.Backend.Inventory;
using Microsoft.Extensions.Logging.Abstractions;

namespace Duzu.EndToEnd;

public sealed class InventoryTests() : RealGame("items-", 4)
{
    /// <summary>Gives the player things and puts them into use, while no back end runs.</summary>
    private void GiveAndUse(params (string Kind, string Id)[] things)
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        var items = new Items(database, new(new(BackendData), NullLogger<ContentFiles>.Instance));
        // Single throws unless there is exactly one player, so this must be called before the
        // second window signs in.
        var pid = database.Query("SELECT pid FROM players", row => row.GetString(0)).Single();
        database.Change(() =>
        {
            foreach (var (kind, id) in things)
            {
                // Added first and equipped after, so that what is put into use is already owned. A
                // kind or id that the catalogue lacks is a mistake in the test.
                items.Add(pid, Catalogue.Shipped.Find(kind, id)!);
                items.Equip(pid, Catalogue.Shipped.Find(kind, id)!);
            }
        });
    }

    [WindowFact]
    public void A_die_bought_in_one_window_is_rolled_before_the_eyes_of_another()
    {
        LeaveSeatsToPeople();
        using (var first = Start(player: "first"))
        {
            first.Tap("LanguageCard", "English");
            // Newcomers are shown where to begin.
            first.Tap("FTUEOverlay");
            first.Tap("inventory");
            first.Tap("m_searchInput");
            Picture(first, "before");
            first.Type("warm");
            // The list follows the words a moment later.
            first.Until(seen => seen.Any(sight => sight.Text == "Found: 1"), "the one thing of that name");
            first.Tap("Act");
            Picture(first, "price");
            first.Tap("GenericPopUp/PrimaryButton", "Buy");
            first.Tap("CollectButton");
            // It can be played with at once.
            first.Tap("EquipButton", "Use");
            first.Until(seen => seen.Any(sight => sight.Text == "In use"), "the new die in use");
            Picture(first, "in-use");
            // An exit code of 0 shows that the first session ended in good order, and the window
            // is gone before the database is changed.
            Assert.Equal(0, first.Close());
        }
        // The die is missing here on purpose: it was bought and put into use through the window,
        // and must have been kept.
        GiveAndUse(("pawn", "12"), ("frame", "6"), ("board", "9"), ("trail", "10"));
        using var buyer = Start(1280, 800, "first");
        using var other = Start(player: "second");
        other.Tap("LanguageCard", "English");
        buyer.Tap("FTUEOverlay");
        buyer.Tap("inventory");
        // Only what is owned is listed now, so finding the loaf proves that the purchase outlived
        // the restart.
        buyer.Tap("OWNED");
        buyer.Until(seen => seen.Any(sight => sight.Text == "Warm loaf"), "the die of the day before");
        Picture(buyer, "broad");
        buyer.Press("Escape");
        // The buyer is named first and the checks below look only into the other window, so they
        // prove that the things travel and aren't just drawn for their owner.
        PlayOnline(buyer, other);
        // The die is only there when it's rolled: last.
        foreach (var art in new[] { "Art/board-tray-sky", "Art/frame-blossom", "Art/pawn-knight", "Art/die-bread" })
            other.Until(seen => seen.Any(sight => sight.Art.StartsWith(art, StringComparison.Ordinal)), "the other player's " + art);
        Picture(other, "seen-by-other");
        Picture(buyer, "own-table");
    }
}
