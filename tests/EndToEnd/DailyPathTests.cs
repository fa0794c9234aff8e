/*
 * Plays one long day of a returning player through real game windows, with the back end's data in
 * BackendData. A short first session creates ada and ben. PassADay then edits their stored state
 * while both windows are closed, and the later windows find a bonus, a chest, season points and a
 * friend waiting. The steps depend on that order: the players must exist before PassADay runs, and
 * ada must be the older one. At the end the ledger is read to see that the sources of the day left
 * their entries.
 */
using Duzu.Backend.Chests;
using Duzu.Backend.Friends;
using Duzu.Backend.Pass;
using Duzu.Backend.Players;
using Microsoft.Extensions.Logging.Abstractions;

namespace Duzu.EndToEnd;

/// <summary>What somebody does who plays every day.</summary>
public sealed class DailyPathTests() : RealGame("day-", 4)
{
    /// <summary>
    /// One day in milliseconds: 24 * 60 * 60 * 1000. PassADay subtracts it from players.created, so
    /// that column counts in the same unit.
    /// </summary>
    private const long Day = 86_400_000;

    /// <summary>The first one has played before, has a friend, an open chest, and something to collect in the season.</summary>
    private void PassADay()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        // The oldest comes first, so pids[0] is ada: the test waits for her name in the lobby
        // before it starts ben's window.
        var pids = database.Query("SELECT pid FROM players ORDER BY created", row => row.GetString(0));
        var states = new PlayerStates(database);
        database.Change(() =>
        {
            // Moving ada three days back makes her older still, so the query at the end of the
            // test, which takes the oldest player, still finds her.
            database.Execute("UPDATE players SET created = created - $days, xp = 60, played = 5 WHERE pid = $pid", ("$days", 3 * Day), ("$pid", pids[0]));
            new Friendships(database, new(new(BackendData), NullLogger<ContentFiles>.Instance)).Befriend(pids[0], pids[1]);
            var chests = states.Read<ChestsState>(pids[0]);
            // The slots are replaced by a single chest. The increment comes before the value is
            // used: with none won so far the chest gets number 1 and won becomes 1, so the two
            // stay in step. Both times are 1, so nothing is left to wait for.
            chests.slots = [new() { type = "GOLD", number = ++chests.won, startsAt = 1, opensAt = 1 }];
            states.Save(chests);
            var season = states.Read<PassState>(pids[0]);
            // These points are what the season's CollectButton has to give later in the test.
            season.points = 100;
            states.Save(season);
        });
    }

    [WindowFact]
    public void Who_comes_back_collects_dresses_up_plays_opens_a_chest_and_writes_to_a_friend()
    {
        TellAllAtOnce();
        // The names are read so that both players are stored before the block ends and closes the
        // windows; PassADay needs two rows.
        using (var first = Start(player: "ada"))
        {
            first.Tap("LanguageCard", "English");
            first.Read("PlayerName");
            using var second = Start(player: "ben");
            second.Tap("LanguageCard", "English");
            second.Read("PlayerName");
        }
        PassADay();
        using var ada = Start(720, 1280, "ada");
        // Coins of the house may come before.
        CloseUntil(ada, "claimButton");
        ada.Tap("claimButton");
        ReturnToLobby(ada);
        Open(ada, "inbox", "TakeButton");
        // On a busy machine the first press may come before the letters take any.
        var letters = ada.Look().Count(sight => sight.Is("TakeButton"));
        // Done as soon as fewer buttons are seen than were counted: with 3 letters, a look that
        // finds 2 is enough. The count is taken anew in each round, so a press that was lost is
        // simply made again.
        ada.Until(seen =>
        {
            if (seen.Count(sight => sight.Is("TakeButton")) < letters) return true;
            // When no TakeButton takes taps, something else lies in the way and is sent off first.
            if (seen.LastOrDefault(sight => sight.TakesTaps && sight.Is("TakeButton")) is { } take) ada.Tap(take.Place);
            else TapWayOut(ada, seen);
            // Gives the press time to show, or the next round could press again on an old picture.
            Thread.Sleep(1000);
            return false;
        }, "a gift that is taken");
        Picture(ada, "letters");
        ada.Press("Escape");

        Open(ada, "inventory", "m_searchInput");
        ada.Tap("m_searchInput");
        ada.Type("warm");
        // The list follows the words a moment later.
        ada.Until(seen => seen.Any(sight => sight.Text == "Found: 1"), "the one thing of that name");
        // This button has no text to tell one thing from another, so the search must have left
        // just one in the list.
        ada.Tap("Act");
        ada.Tap("GenericPopUp/PrimaryButton", "Buy");
        ada.Tap("CollectButton");
        ada.Tap("EquipButton", "Use");
        ada.Until(seen => seen.Any(sight => sight.Text == "In use"), "the new die in use");
        Picture(ada, "die");
        ada.Press("Escape");
        // Each Escape is one step back, and the pause lets it finish before the next key arrives.
        Thread.Sleep(500);
        // First the search ends.
        ada.Press("Escape");
        Thread.Sleep(500);
        ada.Press("Escape");

        // The chest that PassADay put into the slot.
        Open(ada, "OpenButton", "CollectButton");
        ada.Tap("CollectButton");
        ReturnToLobby(ada);
        Picture(ada, "chest");

        ada.Tap("season_pass");
        // The first time it tells where points come from.
        ada.Tap("TokkaraPassInfoPopup/CloseButton");
        ada.Tap("CollectButton", "Collect");
        Picture(ada, "season");
        ReturnToLobby(ada);

        ada.Tap("OnlineButton");
        ada.Until(seen =>
        {
            // The return below judges the same look as this tap, so a table that the tap brings is
            // noticed one round later. Until then the button may be pressed again.
            if (seen.LastOrDefault(sight => sight.TakesTaps && sight.Is("StartButton")) is { } start) ada.Tap(start.Place);
            Thread.Sleep(500);
            return seen.Any(sight => sight.Is("DiceRef"));
        }, "the table");
        var hand = new Hand(ada);
        hand.PlayToTheEnd();
        hand.LeaveBy("LobbyBtn");
        ReturnToLobby(ada);

        using var ben = Start(1280, 800, "ben");
        // Newcomers are shown where to begin.
        ben.Tap("FTUEOverlay");
        // The friendship made in PassADay puts ben into this list, so the two need not exchange a
        // code here.
        Open(ada, "friends", "Card/Play");
        ada.Tap("Card/Play");
        ada.Tap(text: "Create");
        // Ada's table has to be created before ben's card for her can offer to join it.
        Open(ben, "friends", "Card/Join");
        ben.Tap("Card/Join");
        ada.Until(seen => seen.Any(sight => sight.Text == "Start when everybody's here!"), "the friend at the table");
        ada.Tap("StartButton");
        ada.Tap("ChatButton");
        ada.Type("Same time tomorrow?");
        ada.Press("Return");
        ben.Until(seen => seen.Any(sight => sight.Is("TextMsg") && sight.Text == "Same time tomorrow?"), "what the friend has written");
        Picture(ben, "friend");

        // Read from the file itself, since the windows show purses but not what each payment was
        // for.
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        var reasons = database.Query("SELECT reason FROM ledger WHERE pid = (SELECT pid FROM players ORDER BY created LIMIT 1)", row => row.GetString(0));
        // Only the beginning has to match, because a reason may go on with details. A source
        // without any entry fails the test by itself.
        foreach (var source in new[] { "daily bonus", "letter", "inventory", "GOLD chest", "season" })
            Assert.Contains(reasons, reason => reason.StartsWith(source, StringComparison.Ordinal));
    }

    /// <summary>
    /// The OnlineButton stands for the lobby: whatever lies over it is closed until it can be
    /// reached.
    /// </summary>
    private static void ReturnToLobby(WindowDriver game) => CloseUntil(game, "OnlineButton");
}
