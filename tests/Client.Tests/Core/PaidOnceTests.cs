using System.Numerics;
using System.Text.RegularExpressions;

namespace Duzu.Tests;

/// <summary>Somebody presses whatever there is around the lobby, hears nothing of what takes coins or cash, and presses the same again.</summary>
public sealed partial class PaidOnceTests : OnlineLobby
{
    private const int MostPresses = 300, MostAlike = 2;

    /// <param name="line">The last line of the ledger before the attempt.</param>
    private sealed class Attempt(long line)
    {
        public long Line => line;
        /// <summary>The call that has taken money in this attempt. Nobody hears its answer.</summary>
        public volatile string Path = "";
    }

    private volatile Attempt? attempt_;
    private readonly List<string> paid_ = [], paidTwice_ = [];
    /// <summary>The buttons that were pressed, and the lists that were read to their end.</summary>
    private readonly HashSet<string> pressed_ = [], read_ = [];

    public PaidOnceTests()
    {
        BeginEvents(hoursAgo: 30, "winStreak", "collectionEvent", "race", "puzzles", "miniEvents", "coOp", "referralProgramme");
        SetContent("tournaments", QuietDays.BeginAt(Calendar.Now.AddMinutes(24).UtcDateTime, QuietDays.Shipped("tournaments")));
        Levels.Reach(backend, 25);
        backend.Database.Change(() =>
        {
            backend.Database.Execute("UPDATE players SET played = 40");
            Service<Purses>().Add(Player.Pid, "test", coins: 10_000_000, cash: 100_000);
        });
        BeginAnew();
        Connect();
    }

    [GeneratedRegex("[0-9.,]+")]
    private static partial Regex Number();

    private static SceneObject? Foremost => PopupController.Instance.Foremost;
    private static PopUp? Message => Foremost?.GetComponent<PopUp>();

    private long LastLine => backend.Database.Query("SELECT max(id) FROM ledger", row => row.GetInt64(0))[0];

    /// <summary>What has cost coins or cash since a line of the ledger, but for bets: tables have a line of their own.</summary>
    private string[] SpentSince(long line) => [.. backend.Database.Query("""
        SELECT reason, coins, cash FROM ledger WHERE id > $line AND (coins < 0 OR cash < 0) AND reason NOT LIKE 'bet %'
        """, row => $"{row.GetString(0)}: {-row.GetInt64(1)} coins, {-row.GetInt64(2)} cash", ("$line", line))];

    protected override string? Deliver(string path, string answer)
    {
        if (attempt_ is not { } attempt) return answer;
        if (attempt.Path.Length == 0 && SpentSince(attempt.Line).Length > 0) attempt.Path = path;
        return path == attempt.Path ? null : answer;
    }

    private void Live(double seconds)
    {
        for (var end = Clock.Time + seconds; Clock.Time < end;)
        {
            stage.Step(.1);
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
        }
    }

    /// <summary>Names a kind of button by the names and classes around it: the cards of a list are alike.</summary>
    private static string KindOf(SceneObject item) => (item.GetComponent<PopupComponent>() == null ? KindOf(item.Parent!) : "") + "/" + item.Name
        + string.Concat(item.GetComponents<Component>().Select(part => part.GetType()).Where(type => type.Assembly == typeof(Feature).Assembly));

    private static bool CanPress(Engine.Button button) => button.Exists() && button is { IsRunning: true, Interactable: true }
        && button.Object.GetComponentInParent<PopupComponent>()?.Object == Foremost;

    private Engine.Button? FindNew(SceneObject popup) => popup.GetComponentsInChildren<Engine.Button>()
        .Where(button => CanPress(button) && button.Object.Name is not ("OverLay" or "CloseButton"))
        .GroupBy(button => KindOf(button.Object)).SelectMany(alike => alike.Take(MostAlike).Index().Select(one => (Name: $"{alike.Key} {one.Index}", one.Item)))
        .FirstOrDefault(one => pressed_.Add(one.Name)).Item;

    /// <summary>What is to be read around a button, but for numbers: a list may have another thing in that place by now.</summary>
    private static string LookOf(Engine.Button button)
    {
        if (button.Object.GetComponentInParent<ScrollView>() == null) return "";
        var card = button.Object.Parent!;
        return string.Join('|', card.GetComponentsInChildren<Label>().Select(label => Number().Replace(label.Text, ""))
            .Concat(card.GetComponentsInChildren<Picture>().Select(picture => picture.Art)));
    }

    /// <summary>Presses a button, and says yes when the game asks whether to pay.</summary>
    private void Press(Engine.Button button)
    {
        button.Click();
        Live(.5);
        if (Message is not { } message || !message.BodyTxt.Text.Contains("<sprite", StringComparison.Ordinal)) return;
        message.PrimaryButton.Click();
        Live(.5);
    }

    /// <param name="opener">Led to where the button is, which may have closed by then.</param>
    private void PressTwice(Engine.Button button, Engine.Button? opener)
    {
        var way = new[] { opener, button }.OfType<Engine.Button>().Where(step => step.Exists()).Select(step => (step, LookOf(step))).ToArray();
        var attempt = attempt_ = new(LastLine);
        Press(button);
        if (attempt.Path.Length > 0 && InLobby)
        {
            // Until the game gives up, and the player has read so.
            Live(10);
            for (; Message is { } message; Live(.5)) PopupController.Instance.HidePopup(message.PopupComponent);
            attempt_ = null;
            FetchReceipt();
            Live(.5);
            var line = LastLine;
            foreach (var (step, look) in CanPress(button) ? way[^1..] : way)
                if (CanPress(step) && LookOf(step) == look) Press(step);
            paid_.Add(attempt.Path);
            paidTwice_.AddRange(SpentSince(line));
        }
        attempt_ = null;
    }

    private void LookInto(LobbyEntry entry)
    {
        for (var known = -1; known < pressed_.Count;)
        {
            known = pressed_.Count;
            entry.Press();
            Live(1);
            Engine.Button? opener = null;
            for (var press = 0; press < MostPresses && InLobby && Foremost is { } popup; press++)
            {
                if (Message == null && FindNew(popup) is { } button)
                {
                    PressTwice(button, opener);
                    if (Foremost != popup) opener = button;
                }
                else if (popup.GetComponentsInChildren<ScrollView>().FirstOrDefault(list => list.IsRunning && !read_.Contains(KindOf(list.Object))) is { } list)
                {
                    if (list.Offset.Y >= list.Range.Y - 1) read_.Add(KindOf(list.Object));
                    list.ScrollTo(list.Offset + new Vector2(0, list.Frame.Height * .8f));
                }
                else play.Press(Key.Escape);
                Live(.1);
            }
            if (!InLobby) VisitLobby();
            PopupController.Instance.HideAllActivePopups();
            Live(.5);
        }
    }

    [Fact]
    public void What_takes_money_takes_it_once_when_it_is_pressed_again_after_a_lost_answer()
    {
        // Where one signs out.
        const string Accounts = "linked_accounts";
        foreach (var entry in Enum.GetValues<LobbyPlace>().SelectMany(LobbyEntries.Running).Where(entry => entry.Name != Accounts).ToArray()) LookInto(entry);
        Assert.True(paidTwice_.Count == 0, "Paid twice:\n" + string.Join('\n', paidTwice_));
        Assert.True(paid_.Distinct().Count() > 5, "Hardly anything was found that takes money: " + string.Join(' ', paid_));
    }
}
