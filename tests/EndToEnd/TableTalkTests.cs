/*
 * Seats two people at one online table and checks in each window what the other one does. They
 * exchange typed words, an emoji and a gift; then the upright window mutes the broad one, whose
 * words must no longer appear there, while the other direction still works. See waits for a text
 * in one window, and OpenCardOfOther reaches the card that holds both the gift and the mute
 * button.
 */
namespace Duzu.EndToEnd;

/// <summary>Two windows at one table, an upright and a broad one.</summary>
public sealed class TableTalkTests() : RealGame("talk-")
{
    /// <summary>
    /// Both the id and the exact text must match, so the same words in another kind of bubble don't
    /// count.
    /// </summary>
    private static void See(WindowDriver game, string ids, string text) =>
        game.Until(seen => seen.Any(sight => sight.Is(ids) && sight.Text == text), $"'{text}'");

    /// <summary>Opens the card of the other player: the lower left seat is the own one. When the first turn comes, its hint may take the tap.</summary>
    private static void OpenCardOfOther(WindowDriver game) => game.Until(seen =>
    {
        if (seen.Any(sight => sight.TakesTaps && sight.Is("mute"))) return true;
        // Above the middle Y is positive, which leaves out the own seat below. Single throws
        // unless exactly one profile is there, so this holds for tables of two only.
        game.Tap(seen.Single(sight => sight.Is("PlayerProfile") && sight.Y > 0).Place);
        Thread.Sleep(1000);
        return false;
    }, "the other's card");

    [WindowFact]
    public void Two_people_talk_and_one_has_heard_enough()
    {
        // This must come before the first Start, which would otherwise write its own content where
        // none is yet.
        LeaveSeatsToPeople();
        using var upright = Start(player: "first");
        using var broad = Start(1280, 800, "second");
        foreach (var game in new[] { upright, broad }) game.Tap("LanguageCard", "English");
        PlayOnline(upright, broad);
        upright.Tap("ChatButton");
        upright.Type("Hello <b>there");
        upright.Press("Return");
        // The angle brackets are dropped and the letter between them stays: "<b>there" becomes
        // "bthere", for the sender as well as for the other.
        See(upright, "UserText", "Hello bthere");
        See(broad, "TextMsg", "Hello bthere");
        Picture(broad, "heard");
        broad.Tap("UserInputText");
        broad.Type("Hi! May the better mouse win, and may it not be you");
        broad.Press("Return");
        // The last ones are still to be had.
        broad.Tap(broad.Look().First(sight => sight.Is("EmojiLayer/Emoji")).Place);
        // Only the upper half counts, where the other player sits; the own row of emoji may show
        // the same art.
        upright.Until(seen => seen.Any(sight => sight.Y > 0 && sight.Art.StartsWith("Art/emoji", StringComparison.Ordinal)), "the emoji");
        Picture(upright, "emoji-seen");
        Picture(broad, "table");

        OpenCardOfOther(broad);
        Picture(broad, "card");
        broad.Tap("gift");
        Picture(broad, "gifts");
        broad.Tap(text: "20");
        upright.Until(seen => seen.Any(sight => sight.Art == "Art/gift-tea"), "the gift");
        Picture(upright, "gift-flies");
        // The gift costs 20, and 4,900 less 20 is 4,880.
        broad.Until(seen => seen.Any(sight => sight.Is("CoinLabel") && sight.Text == "4,880"), "the price paid");
        upright.Until(seen => seen.Any(sight => sight.Is("Last") && sight.Art == "Art/gift-tea"), "the gift on the picture");
        upright.Tap("GiftTapArea");
        Picture(upright, "gift-choice");
        upright.Tap("ChatButton");

        OpenCardOfOther(upright);
        upright.Tap("mute");
        upright.Tap("CloseButton");
        upright.Until(seen => seen.Any(sight => sight.Is("MuteUnmuteParentLayer")), "the sign of silence");
        broad.Tap("QuickButton");
        Picture(broad, "choice");
        broad.Tap(text: "Good luck!");
        // The sender still sees the own words, which proves that they were said before their
        // absence is checked in the other window.
        See(broad, "UserText", "Good luck!");
        // Absence can't be waited for, so the words get half a second in which they could arrive.
        Thread.Sleep(500);
        Assert.DoesNotContain(upright.Look(), sight => sight.Text == "Good luck!");
        upright.Until(seen => seen.Any(sight => sight.Is("Hint") && sight.Text.EndsWith("'s turn")), "the other's turn");
        Picture(upright, "said");
        // The choice closes when a turn begins, also under the finger: who wasn't heard says it again.
        upright.Until(seen =>
        {
            // Success is read in the broad window, although the taps go to the upright one: muting
            // works in one direction only.
            if (broad.Look().Any(sight => sight.Is("TextMsg") && sight.Text == "Nice move!")) return true;
            var words = seen.LastOrDefault(sight => sight.TakesTaps && sight.Text == "Nice move!");
            // The words are tapped if the choice is open; otherwise this round only comes back to
            // the game or opens the choice, and the next one looks again.
            if ((words ?? seen.LastOrDefault(sight => sight.TakesTaps && (sight.Text == "I'm back" || sight.Is("EmojiButton")))) is { } next) upright.Tap(next.Place);
            Thread.Sleep(700);
            return false;
        }, "the words heard");
    }
}
