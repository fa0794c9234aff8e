namespace Duzu.EndToEnd;

/// <summary>Three windows are three players in one team.</summary>
public sealed class CoOpTests() : RealGame("coop-", speed: 2)
{
    private void Publish(string name, string json) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, $"{name}.json"), json);

    private void Publish()
    {
        Publish("treetop", """
            { "name": "Treetop home", "bundle": "coop-treetop", "version": 1,
              "milestones": [{ "target": 200, "reward": { "coins": 11 } }, { "target": 500, "reward": { "coins": 12 } }, { "target": 900, "reward": { "coins": 13 } }],
              "wheel": { "cost": 10, "multipliers": [1], "fields": [{ "colour": "#D63A63", "points": 100 }, { "colour": "#FFF3DC", "points": 100 }, { "colour": "#1E8A86", "points": 100 }] } }
            """);
        Publish("coOp", $$"""
            { "when": {{Calendar.When(hoursAgo: 1, hours: 96, everyDays: 14)}}, "announcedHours": 48, "cooldownHours": 6,
              "games": 0, "seats": 4, "suggestions": 8, "baseBundle": "coop-base", "freeCurrency": 30, "currency": { "win": 12, "finish": 5 },
              "computers": { "count": 2, "everyMinutes": 100000, "names": ["Clover", "Pepper"] }, "order": ["treetop"] }
            """);
    }

    /// <summary>What the event has paid to each.</summary>
    private string Paid()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return string.Join(' ', database.Query("SELECT SUM(coins) FROM ledger WHERE reason LIKE 'co-op %' GROUP BY pid", row => $"{row.GetInt64(0)}"));
    }

    private static void Befriend(WindowDriver who, WindowDriver whom)
    {
        // Gifts for an earlier code may come at any moment.
        Open(whom, "friends", "Foot/CodeText");
        var code = whom.Read("Foot/CodeText");
        Open(who, "friends", "SearchByRefCodeBtn");
        who.Tap("SearchByRefCodeBtn");
        who.Tap("codeInput");
        who.Type(code);
        who.Press("Return");
        who.Tap("Found/Add");
        CloseUntil(whom, "Requests");
        whom.Tap("Requests");
        whom.Tap("Accept");
        CloseUntil(who, "coop");
        CloseUntil(whom, "coop");
    }

    /// <summary>Turns the wheel and takes what it brings until there is nothing left to turn it for.</summary>
    private static void Play(WindowDriver game, Func<IReadOnlyList<Sight>, bool> isDone) => game.Until(seen =>
    {
        if (isDone(seen)) return true;
        if (seen.LastOrDefault(sight => sight.TakesTaps && sight.Is("CollectButton")) is { } reward) game.Tap(reward.Place);
        else if (seen.LastOrDefault(sight => sight.TakesTaps && sight.Is("SpinButton")) is { } wheel) game.Tap(wheel.Place);
        Thread.Sleep(500);
        return false;
    }, "the end of the way", 120);

    [WindowFact]
    public void Three_people_form_a_team_turn_the_wheel_at_the_same_moment_and_each_is_paid_once_although_one_is_killed()
    {
        Publish();
        var pictures = Directory.CreateDirectory(Path.Combine(data_, "pictures")).FullName;
        using var ada = Start(1280, 720, "ada", new() { ["XDG_PICTURES_DIR"] = pictures });
        using var ben = Start(player: "ben");
        var eva = Start(player: "eva");
        try
        {
            foreach (var game in new[] { ada, ben, eva })
            {
                game.Tap("LanguageCard", "English");
                game.Tap("FTUEOverlay");
            }
            Befriend(ben, ada);
            Befriend(eva, ada);
            Open(ada, "coop", "SpinButton");
            Picture(ada, "alone", 6000);
            Open(ada, "InviteButton", "Invite");
            ada.Tap("Invite");
            ada.Tap("Invite");
            // The one answers the banner, which soon leaves; the other finds the invitation in the event.
            ben.Tap(text: "Accept");
            Open(eva, "coop", "SpinButton");
            Open(eva, "InviteButton", "Join");
            eva.Tap("Join");
            Open(ben, "coop", "SpinButton");
            CloseUntil(ada, "SpinButton", "coop");
            Picture(ada, "team", 2000);
            var hasReward = false;
            Parallel.Invoke(() => Play(ada, _ => hasReward), () => Play(ben, _ => hasReward), () => eva.Until(seen =>
            {
                // A press while another's progress is shown only shakes the button. Once it has turned for her, another could take her reward as it comes.
                var hasTurned = !seen.Any(sight => sight.Is("CurrencyLabel") && sight.Text == "30");
                if (!hasTurned && seen.LastOrDefault(sight => sight.TakesTaps && sight.Is("SpinButton")) is { } wheel) eva.Tap(wheel.Place);
                Thread.Sleep(500);
                return hasReward = seen.Any(sight => sight.Is("CollectButton"));
            }, "her reward", 120));
            Picture(eva, "reward");
        }
        finally { eva.Dispose(); }
        // She was killed with the reward on the screen.
        using var again = Start(player: "eva");
        again.Tap("FTUEOverlay");
        Open(again, "coop", "SpinButton");
        // What the others have reached while one collects is offered a moment later.
        Parallel.Invoke([.. new[] { ada, ben, again }.Select(game => (Action)(() => Play(game, seen =>
            seen.Any(sight => sight.Is("ShareButton") && sight.TakesTaps) && !seen.Any(sight => sight.Is("CollectButton")) && Paid() == "36 36 36")))]);
        Picture(ada, "end", 2000);
        Picture(ben, "end-upright");
        ada.Tap("ShareButton");
        Picture(ada, "share", 1000);
        Assert.True(File.Exists(Path.Combine(pictures, "share_co_op.png")));
        Assert.Equal("36 36 36", Paid());
    }
}
