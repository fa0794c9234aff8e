using System.Diagnostics;
using System.Net;
using System.Text;
using Duzu.Backend;
using Engine;
using Engine.Testing;
using Engine.Tests;

namespace Duzu.Tests;

/// <summary>A present of the real back end on its way into the purse, and what can happen to it there.</summary>
public sealed class ClaimTests : ClientWorld
{
    private const int Before = 5000, After = 5500;

    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly HttpClient http_ = new();
    private readonly ManualResetEventSlim mayAnswer_ = new(true);
    private readonly HashSet<long> seen_ = [];
    private volatile BackendHost host_;
    private readonly LoopbackServer line_;
    private readonly TestStage play_;
    private volatile int lost_, claims_;
    private volatile bool restarts_;
    private volatile string? refusal_;

    private static bool InLobby => SceneController.Instance.IsInLobby() && LoginController.Instance.IsLoggedIn;
    private static UserModel Player => UserController.Instance.User!;

    public ClaimTests()
    {
        host_ = Task.Run(() => BackendHost.Start(new(folder_, 0))).Result;
        line_ = new(Carry);
        play_ = new(stage);
        DuzuCache.Language = Languages.ENGLISH;
        var addresses = ConfigurationController.Instance.BaseConfiguration;
        addresses.StateServerAddress = addresses.StateServerAddressFallback = line_.Url.TrimEnd('/');
        UserApiController.Forget();
        _ = SceneController.Instance;
        _ = ActionController.Instance;
        stage.Scenes.LoadAsync(SceneController.LOADING_SCENE_NAME);
    }

    public override void Dispose()
    {
        mayAnswer_.Set();
        line_.Dispose();
        base.Dispose();
        Task.Run(async () => await host_.DisposeAsync()).Wait();
        Directory.Delete(folder_, true);
        UserApiController.Forget();
    }

    /// <summary>Between the game and the back end: it can lose an answer, or keep it for a while.</summary>
    private async Task Carry(HttpListenerContext context)
    {
        var (path, form) = (context.Request.Url!.AbsolutePath, LoopbackServer.Read(context));
        var answer = await http_.PostAsync(host_.Address + path, new StringContent(form, Encoding.UTF8, "application/x-www-form-urlencoded"));
        var text = await answer.Content.ReadAsStringAsync();
        // Who came today has had a present already.
        if (path == "/user/new_v2") host_.Database.Change(() => host_.Database.Execute("UPDATE players SET created = 0"));
        if (path == DailyBonusController.Grant)
        {
            claims_++;
            if (Interlocked.Decrement(ref lost_) >= 0)
            {
                if (restarts_) await StartAgain();
                context.Response.ContentLength64 = 1000;
                context.Response.OutputStream.WriteByte((byte)'{');
                context.Response.Abort();
                return;
            }
            mayAnswer_.Wait();
        }
        LoopbackServer.Write(context, path == DailyBonusController.Grant && refusal_ is { } reason ? $$"""{"returnCode":1,"payload":"{}","h":"1","errorMsg":"{{reason}}"}""" : text, (int)answer.StatusCode);
    }

    /// <summary>The back end has ended right after it had paid.</summary>
    private async Task StartAgain()
    {
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, 0));
    }

    /// <summary>Lets time go on until it happens; a login is waited for.</summary>
    private void Await(Func<bool> happened)
    {
        for (var clock = Stopwatch.StartNew(); !happened();)
        {
            if (clock.Elapsed.TotalSeconds > 30) Assert.Fail("It didn't happen: " + string.Join('|', play_.Texts) + ReadLog("client.log"));
            stage.Step(1 / 60.0);
            Thread.Sleep(1);
            LoopbackServer.Await(stage, () => !UserController.Instance.userFetchInProgress_);
            if (InLobby) seen_.Add(Player.Coins);
        }
    }

    private void Fetch()
    {
        var fetched = false;
        void Ended(bool _) => fetched = true;
        UserController.Instance.AddReceiptFetchListener(Ended);
        UserController.Instance.FetchPlayerReceipt(false);
        Await(() => fetched);
        UserController.Instance.RemoveReceiptFetchListener(Ended);
    }

    private static void Close() => PopupController.Instance.HidePopup(POPUPS.DAILY_BONUS_POPUP);

    private static void SignOut()
    {
        LoginController.Instance.OnLogout(false, true);
        DuzuCache.BlockAutoGuestLogin = false;
        LoginController.Instance.ReloadGame();
    }

    [Theory]
    [InlineData("nothing")]
    [InlineData("lost answers")]
    [InlineData("restart")]
    [InlineData("receipt", true)]
    [InlineData("receipt")]
    [InlineData("closed", true)]
    [InlineData("closed")]
    [InlineData("reload", true)]
    [InlineData("reload")]
    public void What_was_won_is_seen_once_whatever_comes_in_between(string what, bool beforeTheAnswer = false)
    {
        (lost_, restarts_) = (what switch { "lost answers" => 3, "restart" => 1, _ => 0 }, what == "restart");
        Collect(beforeTheAnswer);
        Action between = what switch { "receipt" => Fetch, "closed" => Close, "reload" => LoginController.Instance.ReloadGame, _ => () => { } };
        between();
        Assert.Equal(Before, seen_.Single());
        mayAnswer_.Set();

        Await(() => InLobby && Player.Coins == After && !IsShown);
        stage.Advance(3);
        Fetch();
        Assert.Equal([Before, After], seen_);
        Assert.Equal(("5,500", After), (play_.Text("CoinsValue"), host_.Players.Find(Player.Pid)!.Coins));
        Assert.Equal(1, host_.Database.Query("SELECT count(*) FROM ledger WHERE reason = 'daily bonus'", row => row.GetInt32(0))[0]);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_signs_in_meanwhile_gets_nothing_of_it(bool beforeTheAnswer)
    {
        Collect(beforeTheAnswer);
        var first = Player.Pid;
        SignOut();
        mayAnswer_.Set();
        Await(() => InLobby && Player.Pid != first && IsShown);
        Fetch();
        Assert.Equal([Before], seen_);
        Assert.Equal((After, Before), (host_.Players.Find(first)!.Coins, host_.Players.Find(Player.Pid)!.Coins));
    }

    [Theory]
    [InlineData("COLLECTED_ALREADY", "You've already collected this present.")]
    [InlineData("row 7 is locked", "Something went wrong. Please try again.")]
    [InlineData(null, "We can't reach your game right now.")]
    public void Who_is_refused_is_told_why_in_plain_words(string? reason, string told)
    {
        Await(() => InLobby && play_.Find("CollectBtn") != null);
        stage.Advance(1);
        (refusal_, lost_) = (reason, reason == null ? 99 : 0);
        play_.Tap("CollectBtn");
        Await(() => play_.Texts.Contains(told));
        Assert.True(play_.Find<Button>("CollectBtn").IsInteractable);
    }

    /// <summary>Presses the button, and waits until the coins fly or the back end has paid.</summary>
    private void Collect(bool beforeTheAnswer)
    {
        Await(() => InLobby && play_.Find("CollectBtn") != null);
        stage.Advance(1);
        seen_.Clear();
        if (beforeTheAnswer) mayAnswer_.Reset();
        play_.Tap("CollectBtn");
        Await(() => beforeTheAnswer ? claims_ > 0 : play_.Find("Coin") != null);
    }

    private static bool IsShown => PopupController.Instance.IsActive(POPUPS.DAILY_BONUS_POPUP);
}
