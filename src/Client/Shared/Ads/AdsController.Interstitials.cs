namespace Duzu;

/// <summary>How many clips may come by themselves.</summary>
public sealed class InterstitialConfig
{
    /// <summary>In the lobby, since the game was started.</summary>
    public int LobbyMaxLimit;
    /// <summary>After so many games one comes before the next; 0 for never.</summary>
    public int NextGameOffset;
}

public sealed class InterstitialLogin
{
    public InterstitialConfig? intrstlConfig;
}

/// <summary>
/// Clips that nobody has asked for: between games, after one, and before the result. The server's "showAds" brings them, and whoever pays
/// has none.
/// </summary>
public sealed partial class AdsController
{
    public static class InterstitalPlacements
    {
        public const string DEFAULT_INTERSTITAL = "duzu_app_interstitial";
        public const string VOICE_CHAT_INTERSTITAL = "voice_chat_interstitial";
        public const string NEXT_GAME_INTERSTITAL = "duzu_app_interstitial_nextgame";
        public const string REMATCH_INTERSTITIAL = "duzu_app_interstitial_rematchgame";
        public const string PRE_GAME_INTERSTITAL = "duzu_app_interstitial_pregame";
    }

    private int interstitialCount_;
    /// <summary>The result waits until it has gone.</summary>
    internal bool PreResultInterstitialInProgress { get; set; }
    /// <summary>Where the last game was: another one there is a rematch.</summary>
    private string lastRoom_ = "";

    public InterstitialConfig? InterstitialAdConfig { get; private set; }
    /// <summary>Since the last clip in the lobby.</summary>
    public bool HasPlayed { get; set; }

    /// <summary>Each with the placement.</summary>
    public event Action<string>? OnInterstitialAdClosed, OnInterstitialAdShowFailed, OnInterstitialAdShowSucess;

    private static GameController Games => GameController.Instance;

    protected override void Initialize()
    {
        AdsManager.Provider.AddCallbackReceivers(this);
        Games.BeforeNextGame = BeforeNextGame;
        Games.GameEnded += OnGameEnded;
        Games.GameStarted += ShowPendingInterstitial;
        Games.HoldResultWhile(() => PreResultInterstitialInProgress);
    }

    protected override void OnDestroyed()
    {
        AdsManager.Forget(this);
        if (GameController.NullableInstance is { } games)
        {
            // The next player's may stand there already.
            if (games.BeforeNextGame == BeforeNextGame) games.BeforeNextGame = null;
            games.GameEnded -= OnGameEnded;
            games.GameStarted -= ShowPendingInterstitial;
        }
        base.OnDestroyed();
    }

    /// <summary>Without any, none comes.</summary>
    public void OnInterstitialConfigReceived(InterstitialConfig? config) => InterstitialAdConfig = config;

    public bool IsInterstitialVideoAvailable(string placement) =>
        !AdsManager.Provider.BlockInterstitial && CanShowInterstitialByPlacement(placement) && AdsManager.Provider.IsInterstitialVideoAvailable(placement);

    public bool CanShowInterstitialByPlacement(string placement)
    {
        if (InterstitialAdConfig is not { } config) return false;
        var showAds = UserController.GetCurrentUser()?.ShowAds == true;
        TW.StatsController.CountV2("debug", 1, "showAds", $"{showAds}", placement, $"{config.LobbyMaxLimit}", $"{interstitialCount_}");
        return showAds && (placement is not (InterstitalPlacements.DEFAULT_INTERSTITAL or InterstitalPlacements.VOICE_CHAT_INTERSTITAL)
            || interstitialCount_ < config.LobbyMaxLimit);
    }

    public void OnInterstitialClosed(string placement) => Log.Tell(OnInterstitialAdClosed, placement);
    public void OnInterstitialShowFailed(string placement) => Log.Tell(OnInterstitialAdShowFailed, placement);
    public void OnInterstitialShowSuccess(string placement) => Log.Tell(OnInterstitialAdShowSucess, placement);

    /// <returns>Whether one began. It counts, however it ends.</returns>
    public bool ShowInterstitial(string placement)
    {
        if (!IsInterstitialVideoAvailable(placement) || !AdsManager.Provider.ShowInterstitial(placement)) return false;
        interstitialCount_++;
        return true;
    }

    /// <summary>Back in the lobby, with or without one.</summary>
    internal static void LogLoginAfterGame(bool isTried) =>
        TWLogger.LogAnalyticsEvent("login_after_game", new TWLogger.Parameter("interstitial_tried", $"{isTried}"));

    /// <summary>Ends when it has been seen or closed; at once when there is none.</summary>
    private Task WaitForInterstitial(string placement)
    {
        var end = new TaskCompletionSource();
        void Ended(string which)
        {
            if (which != placement) return;
            OnInterstitialAdClosed -= Ended;
            OnInterstitialAdShowFailed -= Ended;
            end.TrySetResult();
        }
        OnInterstitialAdClosed += Ended;
        OnInterstitialAdShowFailed += Ended;
        if (!ShowInterstitial(placement)) Ended(placement);
        return end.Task;
    }

    /// <summary>Ends when the popup is closed; at once when there is none.</summary>
    internal static Task ShowToItsEnd(SceneObject? popup)
    {
        if (popup == null) return Task.CompletedTask;
        var end = new TaskCompletionSource();
        PopupController.Instance.ShowPopup(popup);
        popup.GetComponent<PopupComponent>()!.SetHideCallBack(() => end.TrySetResult());
        return end.Task;
    }

    private bool IsDue(int games) => InterstitialAdConfig is { NextGameOffset: > 0 and var every } && games % every == 0;

    private void ShowPendingInterstitial(Game game)
    {
        var isRematch = game.RoomId == lastRoom_ && IsDue(Games.NextGamePlayedCount);
        lastRoom_ = "";
        if (!isRematch || EcpmPotentialPayer.Instance.BlockInterstitialAd()) return;
        ShowInterstitial(InterstitalPlacements.REMATCH_INTERSTITIAL);
        // Otherwise every further rematch would bring one, too.
        Games.NextGamePlayedCount++;
    }

    private void BeforeNextGame(Action goOn) => Log.Watch(ShowBeforeNextGame(goOn));

    /// <summary>However it goes, the next game begins.</summary>
    private async Task ShowBeforeNextGame(Action goOn)
    {
        const string Placement = InterstitalPlacements.NEXT_GAME_INTERSTITAL;
        try
        {
            if (!IsDue(Games.NextGamePlayedCount - 1) || !IsInterstitialVideoAvailable(Placement)) return;
            if (EcpmPotentialPayer.Instance.BlockInterstitialAd())
            {
                await EcpmPotentialPayer.Instance.ShowIAPPopup();
                return;
            }
            await NoAdsController.Instance.Offer(PopupPlacement.BEFOREINTERSTITIAL);
            await WaitForInterstitial(Placement);
            await NoAdsController.Instance.Offer(PopupPlacement.AFTERINTERSTITIAL);
        }
        finally { goOn(); }
    }

    private void OnGameEnded(GameEndPacket packet)
    {
        (HasPlayed, lastRoom_) = (true, packet.IsRematchAvailable ? packet.RoomId : "");
        if (Games.IsOffline() || ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_PRE_RESULT_INTERSTITIAL) < 2) return;
        ActionShowInterstitial.Create(InterstitalPlacements.PRE_GAME_INTERSTITAL).RunAction();
    }
}

/// <summary>One as a step: what is queued behind it comes when it has gone.</summary>
public sealed class ActionShowInterstitial : BoardAction
{
    private string placement = "";

    public static ActionShowInterstitial Create(string placement) => new() { placement = placement };

    private static AdsController Ads => AdsController.Instance;

    public override bool IsQueueable() => true;

    public override void Start()
    {
        Ads.OnInterstitialAdClosed += OnEnded;
        Ads.OnInterstitialAdShowFailed += OnEnded;
        // It may end, or fail, within the call.
        Ads.PreResultInterstitialInProgress = true;
        var isShown = PersistentComponent.Exists() && Ads.ShowInterstitial(placement);
        TWLogger.Log(GetName() + (isShown ? " Started" : " Failed"));
        if (!isShown) OnEnded(placement);
    }

    private void OnEnded(string which)
    {
        if (which != placement) return;
        ForceStop();
        OnComplete();
    }

    public override void ForceStop()
    {
        if (AdsController.NullableInstance is not { } ads) return;
        ads.OnInterstitialAdClosed -= OnEnded;
        ads.OnInterstitialAdShowFailed -= OnEnded;
        ads.PreResultInterstitialInProgress = false;
    }
}

/// <summary>Back from a game.</summary>
public sealed class InterstitialAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.HOUSE_AD_POPUP;
    public int GetPriority() => 499;
    public bool CanShow() =>
        AdsController.Instance.HasPlayed && !EcpmPotentialPayer.Instance.BlockInterstitialAd()
            && AdsController.Instance.IsInterstitialVideoAvailable(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL);

    /// <summary>An offer for a time without any may come before it. What else the lobby shows waits until it has gone.</summary>
    public void GetPopUp(Action<SceneObject?> onLoaded)
    {
        AdsController.Instance.HasPlayed = false;
        static void Show()
        {
            if (!AdsController.Instance.ShowInterstitial(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL)) AdsController.LogLoginAfterGame(false);
        }
        var offer = NoAdsController.Instance.TakePackOffer(PopupPlacement.BEFOREINTERSTITIAL);
        offer?.GetComponent<PopupComponent>()!.SetHideCallBack(Show);
        if (offer == null) Show();
        onLoaded(offer);
    }

    public void OnShowComplete(bool shown) { }
}

public static partial class ExperimentNames
{
    public const string DUZU_PRE_RESULT_INTERSTITIAL = "duzu_pre_result_interstitial";
}
