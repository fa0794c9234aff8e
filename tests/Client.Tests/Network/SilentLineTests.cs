using System.Collections.Concurrent;
using System.Text.RegularExpressions;
using Duzu.Backend;
using Duzu.Backend.Inbox;

namespace Duzu.Tests;

/// <summary>Whatever the game asks for by itself while the line is dead, the player finds it when the line stands again.</summary>
public sealed partial class SilentLineTests : SlowTable
{
    private const double Silence = 20, Afterwards = 45;

    private readonly ConcurrentDictionary<string, double> askedAt_ = [];
    private double now_;
    private volatile bool isSilent_;

    public SilentLineTests()
    {
        BeginEvents(hoursAgo: 30, "winStreak", "collectionEvent", "race", "puzzles", "miniEvents", "coOp", "albums", "quests");
        SetContent("referralProgramme", QuietDays.Shipped("referralProgramme"));
        // The evening lasts: what is announced stays so.
        SetContent("tournaments", Pause().Replace(QuietDays.Shipped("tournaments"), "\"everyMinutes\": 1440"));
        Levels.Reach(backend, 12);
        var (friend, _) = Service<PlayerStore>().Create("DE", 0);
        backend.Database.Change(() =>
        {
            backend.Database.Execute("UPDATE players SET played = 40");
            Service<Friendships>().Befriend(friend.Pid, Player.Pid);
        });
        Service<Letters>().Send(Player.Pid, "news", new("gift", "INBOX_NEWS", "INBOX_EMPTY_TEXT") { From = friend.Pid });
        ConstantsDuzu.AssetBundleBaseUrl = UserApiController.Instance.getActiveApiUrl() + "/content/assets/bundles/";
        DownloadManager.Instance.Reset();
        AssetBundleManager.Forget();
    }

    [GeneratedRegex("\"everyMinutes\": [0-9]+")]
    private static partial Regex Pause();

    /// <summary>A number in a text; the time that is left is one, too.</summary>
    [GeneratedRegex("[0-9]+([dhms]\\b( [0-9]+[hms]\\b)?)?")]
    private static partial Regex Number();

    /// <summary>Each question has no answer for a while after it was first put, and so has each file.</summary>
    protected override string? Deliver(string path, string answer) =>
        isSilent_ && Volatile.Read(ref now_) - askedAt_.GetOrAdd(Number().Replace(path, ""), Volatile.Read(ref now_)) < Silence ? null : answer;

    private void Live(double seconds)
    {
        for (var end = Clock.RealTime + seconds; Clock.RealTime < end;)
        {
            stage.Step(1 / 20.0);
            Volatile.Write(ref now_, Clock.RealTime);
            // The router has a line of its own, which goes by the real clock.
            Thread.Sleep(1);
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0 && DownloadManager.Instance.InProgressDownloadsCount == 0);
        }
    }

    private void Begin(Action begin)
    {
        begin();
        do Live(1); while (!SceneController.Instance.IsLobbyLoaded());
        Live(Silence + Afterwards);
    }

    private static bool IsSeen(Component part)
    {
        for (var item = part.Object; item != null; item = item.Parent)
            if (item.GetComponent<CanvasGroup>() is { Opacity: 0 }) return false;
        return true;
    }

    /// <summary>Whether a text or picture is a price: the same thing is sold for a clip now, and for money the next time.</summary>
    private static bool IsPrice(string text) => text[0] == '$' || text == "Art/free-video";

    /// <summary>The entries of the lobby, and all that can be seen behind them, without numbers and prices.</summary>
    private HashSet<string> Look()
    {
        HashSet<string> seen = [];
        void Clear()
        {
            while (PopupController.Instance.StackCount > 0)
            {
                PopupController.Instance.HideAllActivePopups();
                Live(1);
            }
        }

        Clear();
        // What is on sale takes turns there.
        foreach (var entry in Enum.GetValues<LobbyPlace>().SelectMany(LobbyEntries.Running).Where(entry => entry.Name is not ("offers" or "store")).ToArray())
        {
            seen.Add($"{entry.Name}: {LobbyEntries.Ask(entry.Title)} {LobbyEntries.Ask(entry.Face)}");
            entry.Press();
            // Some show first what the last game has brought.
            Live(4);
            var page = PopupPool.instance!.Object;
            seen.UnionWith(page.GetComponentsInChildren<Label>().Where(IsSeen).Select(label => label.Text)
                .Concat(page.GetComponentsInChildren<Picture>().Where(IsSeen).Select(picture => picture.Art))
                .Where(text => text.Length > 0 && !IsPrice(text)).Select(text => $"{entry.Name}: {Number().Replace(text, "#")}"));
            Clear();
        }
        return seen;
    }

    [Theory, InlineData("login"), InlineData("day"), InlineData("game")]
    public void What_was_asked_for_in_vain_is_there_when_the_line_stands_again(string moment)
    {
        Begin(LoginController.Instance.ReloadGame);
        // What is new is only so the first time.
        Look();
        isSilent_ = true;
        Begin(() =>
        {
            switch (moment)
            {
                case "login":
                    LoginController.Instance.ReloadGame();
                    break;
                case "game":
                    Join(RuleType.CLASSIC, GameType.TYPE_1v1);
                    PlayOn(() => Game.IsGameOver);
                    Live(Silence);
                    SceneController.Instance.loadLobbyScene(true);
                    break;
                case "day":
                    ServerTime.Ahead += TimeSpan.FromHours(12.5);
                    stage.Step(12.5 * 3600);
                    break;
            }
        });
        isSilent_ = false;
        var seen = Look();
        Begin(LoginController.Instance.ReloadGame);
        Assert.Empty(Look().Except(seen));
    }
}
