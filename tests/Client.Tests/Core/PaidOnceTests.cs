namespace Duzu.Tests;

/// <summary>Somebody presses whatever there is around the lobby, hears nothing of what takes coins or cash, and presses the same again.</summary>
public sealed class PaidOnceTests : OnlineLobby
{
    /// <summary>Its answers are lost.</summary>
    private volatile string? silent_;
    private long known_;
    private readonly List<string> log_ = [], faults_ = [];

    public PaidOnceTests()
    {
        foreach (var name in new[] { "winStreak", "collectionEvent", "race", "puzzles", "miniEvents", "coOp", "referralProgramme" })
            SetContent(name, QuietDays.Shipped(name));
        Levels.Reach(backend, 25);
        backend.Database.Change(() =>
        {
            backend.Database.Execute("UPDATE players SET played = 40");
            Service<Purses>().Add(Player.Pid, "test", coins: 10_000_000, cash: 100_000);
        });
        BeginAnew();
        Connect();
    }

    protected override string? Deliver(string path, string answer)
    {
        if (silent_ == null && answer.Length > 0 && known_ > 0 && Spent(known_).Count > 0) silent_ = path;
        return path == silent_ ? null : answer;
    }

    private List<string> Spent(long since) => [.. backend.Database.Query(
        "SELECT reason, coins, cash FROM ledger WHERE id > $since AND (coins < 0 OR cash < 0)",
        row => $"{row.GetString(0)} {row.GetInt64(1)} {row.GetInt64(2)}", ("$since", since))];

    private long Last() => backend.Database.Query("SELECT coalesce(max(id), 0) FROM ledger", row => row.GetInt64(0))[0];

    private void Live(double seconds)
    {
        for (var end = Clock.Time + seconds; Clock.Time < end;)
        {
            stage.Step(.1);
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
        }
    }

    private static string PathOf(SceneObject item, SceneObject root) => item == root ? root.Name : 
        $"{PathOf(item.Parent!, root)}/{item.Name}{string.Concat(item.GetComponents<Component>().Where(c => c.GetType().Assembly == typeof(Feature).Assembly).Select(c => $"[{c.GetType().Name}]"))}";

    private static IEnumerable<(string Path, Engine.Button Button)> ButtonsOf(SceneObject popup) =>
        from button in popup.GetComponentsInChildren<Engine.Button>()
        where button is { IsRunning: true, Interactable: true } && button.Object.Name is not ("OverLay" or "CloseButton")
        group button by PathOf(button.Object, popup) into alike
        from button in alike.Take(3).Index()
        select ($"{alike.Key} {button.Index}", button.Item);

    private readonly HashSet<string> pressed_ = [];
    private readonly List<Engine.Button> trail_ = [];
    private readonly System.Diagnostics.Stopwatch clock_ = System.Diagnostics.Stopwatch.StartNew();

    private SceneObject? Foremost => PopupController.Instance.Foremost;

    private void Press(Engine.Button button)
    {
        button.Click();
        Live(.5);
        if (Foremost?.GetComponent<PopUp>() is { } question && question.BodyTxt.Text.Contains("<sprite"))
        {
            log_.Add("    " + question.TitleTxt.Text + ": " + question.BodyTxt.Text);
            question.PrimaryButton.Click();
            Live(.5);
        }
    }

    private void LookInto(LobbyEntry entry)
    {
        for (var visits = 0; visits < 20; visits++)
        {
            var before = pressed_.Count;
            entry.Press();
            Live(1);
            trail_.Clear();
            for (var press = 0; press < 200 && InLobby && Foremost is { } popup; press++)
            {
                var (path, button) = ButtonsOf(popup).FirstOrDefault(button => pressed_.Add(button.Path));
                if (button == null && popup.GetComponentsInChildren<ScrollView>().FirstOrDefault(view => view.IsRunning && view.Offset.Y < view.Range.Y - 1) is { } list)
                {
                    log_.Add($"  scroll {list.Object.Name} {list.Offset} {list.Range}");
                    list.ScrollTo(list.Offset + new System.Numerics.Vector2(0, list.Frame.Height * .8f));
                }
                else if (button == null) play.Press(Key.Escape);
                else
                {
                    known_ = Last();
                    trail_.Add(button);
                    log_.Add($"{clock_.Elapsed.TotalSeconds:0.0} {entry.Name}: {path} {button.Label?.Text}");
                    Press(button);
                    if (silent_ is { } asked)
                    {
                        log_.Add($"!!!!! {silent_} {string.Join(',', Spent(known_))}");
                        // Until nobody asks any more, and the player has read so.
                        Live(10);
                        log_.Add($"   reads {string.Join(" ^ ", PopupController.Instance.Foremost?.GetComponent<PopUp>()?.BodyTxt.Text)}");
                        while (PopupController.Instance.Foremost?.GetComponent<PopUp>() is { } message)
                        {
                            PopupController.Instance.HidePopup(message.PopupComponent);
                            Live(.5);
                        }
                        (known_, silent_) = (0, null);
                        var mark = Last();
                        Live(1);
                        bool IsThere(Engine.Button b) => Foremost is { } now && b.Exists() && b is { IsRunning: true, Interactable: true }
                            && b.Object.GetComponentInParent<PopupComponent>()?.Object == now;
                        for (var i = trail_.FindLastIndex(IsThere); i >= 0 && i < trail_.Count; i++)
                            if (IsThere(trail_[i]))
                            {
                                log_.Add($"   again {trail_[i].Object.Name}");
                                Press(trail_[i]);
                            }
                        if (Spent(mark) is { Count: > 0 } twice) log_.Add($"????? {asked} {string.Join(',', twice)}");
                        else log_.Add("   once, then " + Foremost?.Name);
                    }
                    continue;
                }
                Live(.5);
            }
            if (!InLobby) { log_.Add("left the lobby"); VisitLobby(); }
            PopupController.Instance.HideAllActivePopups();
            Live(.5);
            if (pressed_.Count == before) return;
        }
    }

    [Fact]
    public void Explore()
    {
        try
        {
            foreach (var entry in Enum.GetValues<LobbyPlace>().SelectMany(LobbyEntries.Running).Where(entry => entry.Name != "linked_accounts").ToArray())
            {
                log_.Add($"{clock_.Elapsed.TotalSeconds:0.0} ==== {entry.Name}");
                LookInto(entry);
            }
        }
        finally { File.WriteAllLines("/tmp/requests-log.txt", log_); }
    }
}
