using System.Text.RegularExpressions;

namespace Duzu.Tests;

/// <summary>A fresh process: an empty stage, its own data folder, and scenes made of what the test says.</summary>
public abstract class ClientWorld : IDisposable
{
    // Not "duzu-": whoever tidies up after games they played by hand must not take a running test's files.
    private readonly string folder_ = Path.Combine(Path.GetTempPath(), $"test-of-client-{Guid.NewGuid():N}");
    protected readonly Stage stage;
    protected readonly List<string> counted = [];

    /// <param name="now">What the clock says at first.</param>
    protected ClientWorld(DateTime? now = null)
    {
        AppFolder.Path = folder_;
        // A thread of the test before may have opened its log again.
        TWLogger.Forget();
        StoredSettings.Current = new StoredSettings(AppFolder.Inside("settings.json"));
        DuzuCache.Forget();
        DuzuCache.LastGameRoom = "";
        TW.DiskCacheHandler.Forget();
        stage = new Stage(start: now ?? Calendar.Now.UtcDateTime);
        TW.StatsController.OnCountV2.Add(Count);
        // The question comes once in a player's life, and over anything.
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Accepted;
        TestCheckoutPopup.HasOtherEnds = true;
    }

    /// <summary>Sets the address at which the game finds its server from now on.</summary>
    protected static void SetServer(string address)
    {
        var addresses = ConfigurationController.Instance.BaseConfiguration;
        addresses.StateServerAddress = addresses.StateServerAddressFallback = address.TrimEnd('/');
        UserApiController.Forget();
    }

    /// <summary>Starts the game with a server at this address.</summary>
    protected void SignInAt(string server)
    {
        (DuzuCache.Language, DuzuCache.CmpConsentAcceptStatusCode) = (Languages.ENGLISH, ConsentGrantStatus.Declined);
        SetServer(server);
        _ = SceneController.Instance;
        _ = ActionController.Instance;
        stage.Scenes.LoadAsync(SceneController.LOADING_SCENE_NAME);
    }

    /// <summary>A condition to wait for: the lobby is there, and all that the login has asked was answered.</summary>
    protected static Func<bool> AllIsAnswered
    {
        get
        {
            var quiet = 0;
            // An answer may lead to the next question.
            return () => (quiet = SceneController.Instance.IsLobbyLoaded() && LoginController.Instance.IsLoggedIn
                && UserController.Instance.ExtendedUserDataFetchComplete
                && !UserController.Instance.IsReceiptFetchInProgress() && NetworkController.Instance.OpenCalls == 0 ? quiet + 1 : 0) > 10;
        }
    }

    /// <summary>The machine has slept, and its player is back. A laptop that wakes by itself is <see cref="Stage.WakeUp"/> alone.</summary>
    protected void ComeBackAfter(double seconds)
    {
        stage.WakeUp(seconds);
        stage.Inputs.Press(Key.None);
        stage.Step(0);
    }

    private void Count(string[] statistic) => counted.Add(string.Join('/', statistic));

    /// <summary>Ends the process and starts it again: what is on disk remains.</summary>
    protected static void Restart(bool flush = true)
    {
        if (flush) StoredSettings.Current.Flush();
        StoredSettings.Current = new StoredSettings(AppFolder.Inside("settings.json"));
        DuzuCache.Forget();
        TW.DiskCacheHandler.Forget();
        DuzuCache.Init();
    }

    protected string ReadLog(string name)
    {
        TWLogger.Forget();
        var path = AppFolder.Inside("logs", name);
        return File.Exists(path) ? File.ReadAllText(path) : "";
    }

    /// <summary>The line that separates, in the log, the way into the lobby from the test itself.</summary>
    protected const string TestBegins = "Here the test itself begins";

    /// <summary>What the game has logged since the test began, for whoever reads of a failure. An entry that comes again and again stands there once.</summary>
    protected string SumUpLog() => string.Join('\n', Regex.Split(ReadLog("client.log").Split(TestBegins)[^1].Trim(), @"\n(?=\d{4}-\d\d-\d\d )")
        .GroupBy(entry => entry[Math.Min(24, entry.Length)..])
        .Select(same => same.Count() is > 1 and var times ? $"{same.First()} ({times} times)" : same.First()));

    public virtual void Dispose()
    {
        TW.StatsController.OnCountV2.Remove(Count);
        TW.StatsController.GetInstance()?.ReleaseReference();
        stage.Dispose();
        PlayerSession.End();
        TWLogger.Forget();
        // Also waits for another thread that writes them.
        StoredSettings.Current.Flush();
        Folders.Remove(folder_);
        GC.SuppressFinalize(this);
    }
}
