/*
 * Takes three friends through a private table, a whole game with voices, a rematch without them,
 * and a power-up that the others can see. The host opens the table and reads its key, which the
 * guests type to join; the host alone starts each game. All three windows then play at the same
 * time, each in a task of its own, and the test waits for all of them before it compares results.
 * In the second game only the host acts, while the second window is watched for the effect.
 */
namespace Duzu.EndToEnd;

/// <summary>Three windows at a table of their own, with their voices in the first game and without them in the next.</summary>
public sealed class ThreeFriendsTests() : RealGame("friends-table-", speed: 5)
{
    private static void See(WindowDriver game, string ids, string what) => game.Until(seen => seen.Any(sight => sight.Is(ids)), what);

    /// <summary>Refuses the microphone, for which the game asks once, before it begins.</summary>
    private static void RefuseMicrophone(WindowDriver game)
    {
        // Both answers are needed before the game goes on: the refusal, then the OK to what
        // follows it.
        game.Tap(text: "Not now");
        game.Tap(text: "OK");
    }

    [WindowFact]
    public void They_talk_play_again_and_see_who_uses_a_power_up()
    {
        // SDL's dummy driver needs no sound hardware. Each call makes a new dictionary, because
        // Start writes the window's own settings into it.
        WindowDriver Friend(string name, int width, int height) => Start(width, height, name, new() { ["SDL_AUDIO_DRIVER"] = "dummy" });
        using var host = Friend("host", 640, 1138);
        using var second = Friend("second", 1280, 800);
        using var third = Friend("third", 640, 1138);
        WindowDriver[] all = [host, second, third];
        foreach (var game in all)
        {
            game.Tap("LanguageCard", "English");
            game.Tap("FTUEOverlay");
            game.Tap("PrivateButton");
        }
        host.Tap("VoiceTick1V5");
        RefuseMicrophone(host);
        host.Tap("StartButton");
        // The key exists only once the table has been opened, so the guests can't be sent to join
        // earlier.
        var table = host.Read("PrivateKey");
        foreach (var guest in all[1..])
        {
            guest.Tap("joinLayer");
            guest.Tap("UserInputText");
            guest.Type(table);
            guest.Tap("EntryCode");
            See(guest, "PrivateKey", "the table");
            // The guests are asked only after they have joined, the host already before the table
            // opens.
            RefuseMicrophone(guest);
        }
        Picture(host, "waits");
        // The first StartButton opened the table; this one begins the game with those who have
        // come.
        host.Tap("StartButton");
        // Three microphones are shown in each window, though everybody has refused to use their
        // own.
        foreach (var game in all) game.Until(seen => seen.Count(sight => sight.Path.Contains("/voiceOb/mic")) == 3, "three microphones");
        second.Tap("UserInputText");
        second.Type("Good evening");
        second.Press("Return");
        foreach (var game in all) game.Until(seen => seen.Any(sight => sight.Text == "Good evening"), "what was said");
        Picture(second, "table");

        // Each plays by mouse, at the same time.
        Task.WaitAll([.. all.Select(game => Task.Run(() => new Hand(game).PlayToTheEnd(400)))]);
        // All windows must show the winner's 200, not just the winner's own.
        foreach (var game in all) game.Until(seen => seen.Any(sight => sight.Text == "200"), "what the winner has, on their first evening");
        Picture(second, "result");
        host.Tap("RematchBtn");
        Picture(host, "voices");
        host.Tap("WithoutButton");
        foreach (var guest in all[1..]) guest.Tap("acceptButton");
        // Two are enough to begin.
        host.Until(seen => seen.Count(sight => sight.Art == "Art/badge-check") == 3, "three who play again");
        Picture(host, "again");
        host.Tap("StartButton");
        foreach (var game in all) See(game, "DiceRef", "the next game");
        // The host chose to go on without voices, so the second game must show no microphones.
        Assert.DoesNotContain(host.Look(), sight => sight.Path.Contains("/voiceOb/mic"));
        Picture(host, "next-game");

        // The rounds below can reach the power-ups several times, but one picture is enough.
        var isPictured = false;
        host.Until(seen =>
        {
            // Searches the look that this round began with, not a new one.
            Sight? Find(string ids) => seen.FirstOrDefault(sight => sight.TakesTaps && sight.Is(ids));
            // The proof is in the second window; that the host has tapped something isn't enough.
            if (second.Look().Any(sight => sight.Art.StartsWith("Art/powerup-", StringComparison.Ordinal))) return true;
            // The order matters: first the host takes the seat back, then finishes a move that
            // waits for a pawn, and only then turns to the power-ups.
            if (seen.FirstOrDefault(sight => sight.TakesTaps && sight.Text == "I'm back") is { } back) host.Tap(back.Place);
            else if (seen.FirstOrDefault(sight => sight.Art == "Art/pawn-ring") is { } pawn) host.Tap(pawn.Place);
            else if (Find("Options/Option") is { } power)
            {
                host.Tap(power.Place);
                if (!isPictured) Picture(host, "power-ups", wait: 0);
                isPictured = true;
                // A negative X and Y mean the lower left, the host's own seat. The die is rolled
                // right after the choice, from the same look.
                if (seen.FirstOrDefault(sight => sight is { TakesTaps: true, X: < 0, Y: < 0 } && sight.Is("DiceRef")) is { } die) host.Tap(die.Place);
            }
            else if (Find("PowerupMainButton") is { } button) host.Tap(button.Place);
            return false;
        }, "a power-up that the others see", 120);
        // Taken without a wait, as the effect may be gone half a second later.
        Picture(second, "power-up-used", wait: 0);
    }
}
