/*
 * Lets a guest join a host's private table from a second window and then close it, and watches the
 * host's StartButton, which takes taps only while the guest is seated.
 */
namespace Duzu.EndToEnd;

public sealed class ClosedWindowTests() : RealGame("closed-window-")
{
    [WindowFact]
    public void Who_closes_the_game_at_a_friends_table_before_it_begins_has_left_it()
    {
        using var host = Start(player: "host");
        using var guest = Start(1280, 800, "guest");
        foreach (var game in new[] { host, guest })
        {
            game.Tap("LanguageCard", "English");
            game.Tap("FTUEOverlay");
            game.Tap("PrivateButton");
        }
        host.Tap("StartButton");
        var table = host.Read("PrivateKey");
        guest.Tap("joinLayer");
        guest.Tap("UserInputText");
        guest.Type(table);
        guest.Tap("EntryCode");
        host.Until(seen => seen.Any(sight => sight.Is("StartButton") && sight.TakesTaps), "a guest");
        Picture(host, "waits");
        guest.Close();
        // The button may stay in sight; it's enough that it no longer takes taps within 10
        // seconds.
        host.Until(seen => !seen.Any(sight => sight.Is("StartButton") && sight.TakesTaps), "a free seat", seconds: 10);
        Picture(host, "free-seat");
    }
}
