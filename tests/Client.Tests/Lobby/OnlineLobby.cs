using System.Diagnostics;
using System.Globalization;
using System.Net;
using System.Text;
using System.Text.RegularExpressions;
using Duzu.Backend;
using Microsoft.Extensions.DependencyInjection;
using Vantor;

namespace Duzu.Tests;

/// <summary>A new player in the lobby, signed in to a real back end of the test's own.</summary>
public abstract class OnlineLobby : ClientWorld
{
    private string folder_ = Directory.CreateTempSubdirectory("duzu").FullName, otherFolder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly HttpClient http_ = new();
    private readonly LoopbackServer line_;
    private static readonly string bundlesAtFirst_ = ConstantsDuzu.AssetBundleBaseUrl;
    protected readonly TestStage play;
    protected volatile BackendHost backend;

    protected static UserModel Player => UserController.Instance.User!;
    protected static bool InLobby => SceneController.Instance.IsInLobby() && !SceneController.Instance.IsSwitching && LoginController.Instance.IsLoggedIn;
    protected static bool IsShown(int popup) => PopupController.Instance.IsActive(popup);

    /// <summary>Whether the player is asked what to begin with, as every newcomer is. In other tests they are in the lobby at once.</summary>
    protected virtual bool BeginsWithFirstGame => false;
    /// <summary>Whether the tables go by the test's clock. Otherwise the test's clock may run ahead of theirs.</summary>
    protected virtual bool HasOneClock => false;

    protected OnlineLobby()
    {
        if (!BeginsWithFirstGame) SetContent("firstGames", """{ "games": [] }""");
        foreach (var (name, json) in QuietDays.Content) SetContent(name, json);
        if (!HasOneClock) SetTables(atOnce: false);
        SetContent("theme", """{ "name": "none", "version": 1, "until": "2000-01-01" }""");
        // As a fresh process has it: nothing is there, nothing is fetched from where the test before had its bundles, and nothing has failed.
        ConstantsDuzu.AssetBundleBaseUrl = bundlesAtFirst_;
        AssetBundleManager.Forget();
        DownloadManager.Instance.ForgetFailures();
        backend = StartBackend(Ports.Take());
        line_ = new(Carry);
        play = new(stage);
        try
        {
            SignInAt(line_.Url);
            if (BeginsWithFirstGame) return;
            Await(AllIsAnswered);
            stage.Advance(1);
            // Newcomers are shown where to begin.
            if (play.Find("FTUEOverlay") is { } veil) veil.GetComponent<Button>()!.Click();
            TWLogger.Log(TestBegins);
        }
        catch
        {
            // Nobody else tidies up after a constructor, and the next tests would meet this game.
            End();
            throw;
        }
    }

    public override void Dispose() => End();

    private void End()
    {
        late_?.Arrive();
        Server.Patience = Server.Usually;
        line_.Dispose();
        base.Dispose();
        StopBackend();
        ServerTime.Ahead = TimeSpan.Zero;
        Folders.Remove(folder_);
        Folders.Remove(otherFolder_);
        UserApiController.Forget();
    }

    /// <summary>Collects a grant thing by thing, and returns all texts that were shown meanwhile.</summary>
    protected List<string> CollectGrant()
    {
        var seen = new List<string>();
        for (; PopupController.Instance.GetPopup(POPUPS.SEQUENTIAL_GRANT_POPUP, true)?.FindDeep("CollectButton") is { IsActive: true } button; stage.Advance(.1))
        {
            stage.Advance(1);
            seen.AddRange(play.Texts);
            play.Tap(button);
        }
        Await(() => !IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        return seen;
    }

    /// <summary>Collects a purchase, which comes all at once, and closes the previews of new things after it.</summary>
    protected void CollectPurchase()
    {
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        stage.Advance(2);
        Tap("CollectButton");
        Await(() => !IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        for (stage.Advance(2); IsShown(POPUPS.ASSET_PREVIEW_POPUP); stage.Advance(1)) PopupController.Instance.HidePopup(POPUPS.ASSET_PREVIEW_POPUP);
    }

    private BackendHost StartBackend(int port) => Task.Run(() => BackendHost.Start(new(folder_, port), Replace)).Result;
    private void StopBackend() => Task.Run(async () => await backend.DisposeAsync()).Wait();

    /// <summary>Ends the back end and starts it again at the same address: what is in its files remains.</summary>
    /// <param name="away">The time that passes meanwhile.</param>
    protected void RestartBackend(TimeSpan away = default)
    {
        StopBackend();
        ServerTime.Ahead += away;
        backend = StartBackend(new Uri(backend.Address).Port);
    }

    /// <summary>Puts another machine's back end, which knows nobody from here, in the place of this one. Called again, it brings this one back.</summary>
    protected void ChangeBackend()
    {
        StopBackend();
        (folder_, otherFolder_) = (otherFolder_, folder_);
        var content = Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName;
        foreach (var file in Directory.GetFiles(Path.Combine(otherFolder_, "content"))) File.Copy(file, Path.Combine(content, Path.GetFileName(file)), true);
        backend = StartBackend(new Uri(backend.Address).Port);
    }

    /// <summary>Puts something else in the place of the back end's services. It's called before the constructors of tests.</summary>
    protected virtual void Replace(IServiceCollection services) { }

    /// <summary>Replaces what the back end's file of that name says.</summary>
    protected void SetContent(string name, string json)
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content", name + ".json"), json);
    }

    /// <summary>Gives a list of events another beginning: what runs ends, and the first one begins with the file that it has now.</summary>
    /// <param name="name">The name of the rules' file: "quests".</param>
    protected void BeginAgain(string name)
    {
        var text = File.ReadAllText(Path.Combine(folder_, "content", name + ".json"));
        SetContent(name, Regex.Replace(text, "(?<=\"begins\": \")[^\"]*",
            begins => $"{DateTimeOffset.Parse(begins.Value, CultureInfo.InvariantCulture).AddSeconds(1):O}"));
    }

    /// <summary>Lets events run for some hours, with the files that ship. Those that were taken away are passed over.</summary>
    protected void BeginEvents(int hoursAgo, params string[] names)
    {
        foreach (var name in names.Where(QuietDays.IsThere))
            SetContent(name, QuietDays.BeginAt(Calendar.Now.AddHours(-hoursAgo).UtcDateTime, QuietDays.Shipped(name)));
    }

    /// <summary>The keeper changes something in a file that <see cref="SetContent"/> has written.</summary>
    protected void ChangeContent(string name, string from, string to)
    {
        var text = File.ReadAllText(Path.Combine(folder_, "content", name + ".json"));
        Assert.Contains(from, text);
        SetContent(name, text.Replace(from, to));
    }

    protected T Service<T>() where T : notnull => backend.Services.GetRequiredService<T>();

    /// <summary>
    /// Hands each answer of the back end to the game, on a thread of its own. It may wait, say something else, or
    /// lose the answer by giving null. A file comes without a text.
    /// </summary>
    protected virtual string? Deliver(string path, string answer) => answer;

    // What can come in between: paths are named by a part of them, and the last word counts.

    private sealed record Refusal(string Path, string Reason);

    /// <summary>An answer of the back end that reaches the game only when the test lets it.</summary>
    protected sealed class LateAnswer(string path)
    {
        private readonly ManualResetEventSlim mayArrive_ = new();
        private volatile bool isGiven_;
        public bool IsGiven => isGiven_;
        public void Arrive() => mayArrive_.Set();

        internal void Keep(string asked)
        {
            if (mayArrive_.IsSet || !asked.Contains(path, StringComparison.Ordinal)) return;
            isGiven_ = true;
            mayArrive_.Wait();
        }
    }

    private volatile string lost_ = "";
    private volatile Refusal? refusal_;
    private volatile LateAnswer? late_;
    private int losses_;

    /// <summary>Loses the answers to some calls: the back end does what they ask, and the game doesn't hear of it.</summary>
    /// <param name="times">How many answers are lost; 0 for none any more.</param>
    protected void Lose(string path, int times = 1) => (lost_, losses_) = (path, times);

    private bool IsLost(string path) => lost_.Length > 0 && path.Contains(lost_, StringComparison.Ordinal) && Interlocked.Decrement(ref losses_) >= 0;

    /// <summary>Refuses a call: the back end does nothing, and the game hears that it can't have it.</summary>
    /// <param name="reason">The token of a text for players, or words that only developers read; null for no refusal any more.</param>
    protected void Refuse(string path, string? reason) => refusal_ = reason == null ? null : new(path, reason);

    /// <summary>Delays the answers to some calls: the back end does what they ask, and the game waits.</summary>
    protected LateAnswer Delay(string path)
    {
        late_?.Arrive();
        // The test says when it comes, and a busy machine may take long until then.
        Server.Patience = 60;
        return late_ = new(path);
    }

    /// <summary>Calls the back end as the player's other device would: the game hears nothing of it.</summary>
    protected void DoElsewhere(string path, object? request = null)
    {
        var fields = Records.ToNode(request ?? new object()).Entries.Append(new("pid", Player.Pid)).Append(new("access_token", Player.AccessToken));
        using var form = new FormUrlEncodedContent(fields.Select(field => KeyValuePair.Create(field.Key, field.Value.Text)));
        using var answer = http_.PostAsync(backend.Address + path, form).Result;
        Assert.Equal(0, JSONNode.Parse(answer.Content.ReadAsStringAsync().Result)["returnCode"].Int);
    }

    /// <summary>Any button, for methods that let one wait while the server is asked.</summary>
    protected Engine.Button AnyButton => stage.Scenes.FindComponents<Engine.Button>().First(button => button.Object.IsActive);

    /// <summary>Asks for something that the back end does, while the player reads that there is no answer.</summary>
    protected void GoUnheard(string path, Action ask)
    {
        Lose(path, int.MaxValue);
        ask();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("LIVESERVER_CONNECTION_ISSUE_TEXT")));
        Lose(path, 0);
        GoOn();
    }

    /// <summary>Waits until the player reads that a price, or something else, has changed, and goes on.</summary>
    protected void ReadChange()
    {
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText(SeenAttribute.Changed)));
        GoOn();
    }

    private void GoOn()
    {
        stage.Advance(1);
        Tap("ContinueButton");
        Await(AllIsAnswered);
    }

    /// <summary>Ends the session and begins another, as after a long sleep or another login: only what is stored remains.</summary>
    protected void BeginAnew()
    {
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(AllIsAnswered);
    }

    private async Task Carry(HttpListenerContext context)
    {
        if (context.Request.HttpMethod == "GET")
        {
            if (Deliver(context.Request.Url!.AbsolutePath, "") == null)
            {
                LoopbackServer.Break(context);
                return;
            }
            using var found = await http_.GetAsync(backend.Address + context.Request.Url!.AbsolutePath);
            context.Response.StatusCode = (int)found.StatusCode;
            await using var file = context.Response.OutputStream;
            await file.WriteAsync(await found.Content.ReadAsByteArrayAsync());
            return;
        }
        var (path, form) = (context.Request.Url!.AbsolutePath, LoopbackServer.Read(context));
        if (refusal_ is { } no && path.Contains(no.Path, StringComparison.Ordinal))
        {
            late_?.Keep(path);
            LoopbackServer.Write(context, $$"""{"returnCode":1,"payload":"{}","h":"1","errorMsg":"{{no.Reason}}"}""");
            return;
        }
        using var question = new HttpRequestMessage(HttpMethod.Post, backend.Address + path)
        {
            Content = new StringContent(form, Encoding.UTF8, "application/x-www-form-urlencoded"),
        };
        foreach (var header in new[] { RequestId.Header, RequestId.SeenHeader })
            if (context.Request.Headers[header] is { } value) question.Headers.Add(header, value);
        var answer = await http_.SendAsync(question);
        var said = await answer.Content.ReadAsStringAsync();
        late_?.Keep(path);
        if (!IsLost(path) && Deliver(path, said) is { } text) LoopbackServer.Write(context, text, (int)answer.StatusCode);
        else LoopbackServer.Break(context);
    }

    /// <summary>Called after each step of the clock.</summary>
    protected virtual void OnStep() { }

    private string SumUp() => $"To be read is: {string.Join('|', play.Texts)}\n{SumUpLog()}";

    /// <summary>Lets time go on until something happens; a login is waited for.</summary>
    protected void Await(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "")
    {
        // On a busy machine the game's own time goes by more slowly, and it may wait for a minute of that.
        var patience = Clock.Time + 120;
        for (var clock = Stopwatch.StartNew(); !happened();)
        {
            if (clock.Elapsed.TotalSeconds > 60 && Clock.Time > patience)
                Assert.Fail($"It didn't happen within a minute: {what}\n{SumUp()}");
            stage.Step(1 / 60.0);
            Thread.Sleep(1);
            LoopbackServer.Await(stage, () => !UserController.Instance.userFetchInProgress_);
            OnStep();
        }
    }

    /// <summary>Rolls and moves at an online table until something is reached.</summary>
    protected void PlayUntil(Func<bool> isReached, [CallerArgumentExpression(nameof(isReached))] string what = "") => Await(() =>
    {
        if (ActionController.Instance.componentHolder_ is not { boardComponent.IsInitialized: true } table
            || GameController.Instance.Game is not { MyIndex: >= 0 } game)
            return false;
        if (table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive) is { } pawn) play.Tap(pawn.Frame.Position);
        if (game.CurrentIndex == game.MyIndex
            && table.PlayerController.GetPlayerComponent(game.MyIndex)!.DiceRef is { IsRunning: true, CanTap: true, isRolling_: false } die)
            play.Tap(die.Object);
        return isReached();
    }, what);

    /// <summary>
    /// Plays on at an online table in place of the computer: on a busy machine a turn's time may be over before the game has seen its beginning.
    /// </summary>
    protected static void ComeBack()
    {
        var seat = ActionController.Instance.componentHolder_!.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex)!;
        if (seat.GetAutoBot() is { isAutoBot: true } bot && bot.Object.GetComponentInChildren<Engine.Button>() is { } back && !Utils.IsBusy(back.Object)) back.Click();
    }

    /// <param name="atOnce">Whether the computer takes the other seat at once, as if nobody else looked for a game.</param>
    private void SetTables(bool atOnce)
    {
        var games = JSONNode.Parse(File.ReadAllText(Sources.Inside("src", "Backend", "Shared", "Games", "Content", "games.json")));
        games["Heartbeat"] = 10_000_000;
        if (atOnce) (games["WaitForPeople"], games["Countdown"]) = (1, 1);
        SetContent("games", games.ToString());
    }

    protected void JoinTable(GameType table = GameType.TYPE_1v1)
    {
        DuzuCache.StreakInfoShown = true;
        SetTables(atOnce: true);
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, table, 100, ConstantsDuzu.GameColorOrder[0]);
    }

    /// <summary>Lets the player win so many online games for two.</summary>
    /// <param name="prize">What each game pays. As a rule that is the bet: the player's purse stays as it was.</param>
    /// <param name="homes">Pawns brought home in each.</param>
    protected void WinGames(int games, long prize = 100, int homes = 0) =>
        PlayGames(games, new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, prize, 0, true, 0) { Homes = homes });

    /// <summary>Lets the player come in second in so many online games for two.</summary>
    protected void LoseGames(int games, long prize = 100) =>
        PlayGames(games, new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, prize, 0, false, 0));

    /// <summary>Lets the player have so many online games with the same result.</summary>
    protected void PlayGames(int games, GameResult result)
    {
        for (var i = 0; i < games; i++)
        {
            var room = $"{Guid.NewGuid()}";
            Service<Bets>().Take(room, [Player.Pid], 100);
            Service<Bets>().Settle(room, [result]);
        }
        FetchReceipt();
    }

    /// <summary>Signs the player in once more, where they are: that tells what is sold by now.</summary>
    protected void SignInAnew()
    {
        UserController.Instance.TellAnew();
        Await(() => UserController.LanguageTold != null);
        Await(AllIsAnswered);
    }

    /// <summary>Asks the back end what the player owns, as after a game.</summary>
    protected void FetchReceipt()
    {
        // One that is on its way may know nothing yet of what has just happened.
        Await(() => !UserController.Instance.IsReceiptFetchInProgress());
        var fetched = false;
        // On a busy machine an answer may come too late: the game asks again by itself.
        void Ended(bool hasFailed) => fetched |= !hasFailed;
        UserController.Instance.AddReceiptFetchListener(Ended);
        UserController.Instance.FetchPlayerReceipt(false);
        Await(() => fetched);
        UserController.Instance.RemoveReceiptFetchListener(Ended);
    }

    /// <summary>Asks for the features around the game, as after a login.</summary>
    protected void FetchExtended()
    {
        // The login's own answer may be on its way.
        Await(() => UserController.Instance.ExtendedUserDataFetchComplete);
        var fetched = false;
        void Ended(UserGetExtendedResponse _) => fetched = true;
        LoginSteps.Extended.Add(Ended);
        UserController.Instance.StartExtendedUserDataGet();
        Await(() => fetched);
        LoginSteps.Extended.Remove(Ended);
    }

    /// <summary>Asks how live events stand, and waits for the answer.</summary>
    protected void Connect()
    {
        Await(RouterController.Instance.IsConnected);
        var answers = 0;
        void Answer() => answers++;
        VantorController.Instance.PlayerMetaChanged.Add(Answer);
        // The first may be the answer to an earlier question, and features that are asked for one by one have answered before the last.
        for (var question = 1; question <= 3; question++)
        {
            VantorController.Instance.SendVantorServiceConnect();
            Await(() => answers >= question);
        }
        VantorController.Instance.PlayerMetaChanged.Remove(Answer);
    }

    protected void VisitLobby()
    {
        SceneController.Instance.loadLobbyScene(true);
        Await(() => SceneController.Instance.IsLobbyLoaded() && PopupController.Instance.AutoPopupsInitialized);
    }

    /// <summary>Comes back to the lobby until one of these popups has its turn: each visit shows one thing.</summary>
    protected void AwaitTurn(params int[] popups)
    {
        for (var visit = 0; visit < 9; visit++)
        {
            var until = Clock.Time + 5;
            Await(() => popups.Any(IsShown) || Clock.Time > until);
            if (popups.Any(IsShown)) return;
            VisitLobby();
        }
        Assert.Fail($"It wasn't the turn of {string.Join(" or ", popups.Select(POPUPS.PathOf))} in nine visits\n{SumUp()}");
    }

    /// <summary>Presses something, and waits until what that opens stands still.</summary>
    protected void Tap(string id)
    {
        play.Tap(id);
        play.Advance(1);
    }
}
