namespace Duzu;

/// <summary>How many clips may come by themselves.</summary>
public sealed class InterstitialConfig
{
    /// <summary>Once this many clips have come by themselves since the player signed in, none comes in the lobby any more.</summary>
    public int LobbyMaxLimit;
    /// <summary>After every so many games a clip comes before the next game; 0 for never.</summary>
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
    /// <summary>Whether the result waits until a clip has gone.</summary>
    internal bool PreResultInterstitialInProgress { get; set; }

    public InterstitialConfig? InterstitialAdConfig { get; private set; }
    /// <summary>Whether the player has played since the last clip in the lobby.</summary>
    public bool HasPlayed { get; set; }

    /// <summary>
    /// Whether the clip after a game comes before its result, and not later. After private games, and games that the player could go on watching, it comes
    /// later all the same.
    /// </summary>
    private static bool ComesBeforeResult => ExperimentController.Variant(ExperimentNames.DUZU_PRE_RESULT_INTERSTITIAL) > 1;

    /// <summary>Whether a clip is due in the lobby: the game before had none, and isn't one of a tournament.</summary>
    internal bool IsDueInLobby =>
        HasPlayed && Match.Last is var last && !last.IsTournamentRoom() && (!ComesBeforeResult || last.IsPrivate || last.spectatingAvailable);

    /// <summary>Told when a clip has gone, with its placement.</summary>
    public News<string> OnInterstitialAdClosed { get; } = new();
    public News<string> OnInterstitialAdShowFailed { get; } = new();
    public News<string> OnInterstitialAdShowSucess { get; } = new();

    /// <summary>Stores how many clips may come by themselves; without a configuration none does.</summary>
    public void OnInterstitialConfigReceived(InterstitialConfig? config) => InterstitialAdConfig = config;

    public bool IsInterstitialVideoAvailable(string placement) =>
        !AdsManager.Provider.BlockInterstitial && CanShowInterstitialByPlacement(placement) && AdsManager.Provider.IsInterstitialVideoAvailable(placement);

    public bool CanShowInterstitialByPlacement(string placement)
    {
        if (InterstitialAdConfig is not { } config) return false;
        var showAds = UserController.GetCurrentUser()?.ShowAds;
        TW.StatsController.CountV2("debug", 1, "showAds", showAds is { } isTold ? $"{isTold}" : "NA", placement,
            $"{config.LobbyMaxLimit}", $"{interstitialCount_}");
        return showAds == true && (placement is not (InterstitalPlacements.DEFAULT_INTERSTITAL or InterstitalPlacements.VOICE_CHAT_INTERSTITAL)
            || interstitialCount_ < config.LobbyMaxLimit);
    }

    public void OnInterstitialClosed(string placement) => OnInterstitialAdClosed.Tell(placement);
    public void OnInterstitialShowFailed(string placement) => OnInterstitialAdShowFailed.Tell(placement);
    public void OnInterstitialShowSuccess(string placement) => OnInterstitialAdShowSucess.Tell(placement);

    /// <returns>Whether a clip began. It counts, however it ends.</returns>
    public bool ShowInterstitial(string placement)
    {
        if (!IsInterstitialVideoAvailable(placement) || !AdsManager.Provider.ShowInterstitial(placement)) return false;
        interstitialCount_++;
        return true;
    }

    /// <summary>Counts that the player is back in the lobby, with or without a clip.</summary>
    internal static void LogLoginAfterGame(bool isTried) =>
        TWLogger.LogAnalyticsEvent("login_after_game", new TWLogger.Parameter("interstitial_tried", $"{isTried}"));

    /// <summary>Shows a clip, and ends when it has been seen or closed; at once when there is none.</summary>
    private Task WaitForInterstitial(string placement)
    {
        var end = new TaskCompletionSource();
        void Ended(string which)
        {
            if (which != placement) return;
            OnInterstitialAdClosed.Remove(Ended);
            OnInterstitialAdShowFailed.Remove(Ended);
            end.TrySetResult();
        }
        OnInterstitialAdClosed.Add(Ended);
        OnInterstitialAdShowFailed.Add(Ended);
        if (!ShowInterstitial(placement)) Ended(placement);
        return end.Task;
    }

    /// <summary>Shows a popup. Ends when it's closed and the player has seen what they bought there; at once when there is no popup.</summary>
    internal static Task ShowToItsEnd(SceneObject? popup)
    {
        if (popup == null) return Task.CompletedTask;
        var end = new TaskCompletionSource();
        PopupController.Instance.ShowPopup(popup);
        popup.GetComponent<PopupComponent>()!.SetHideCallBack(() => DuzuRewardController.Instance.GoOnAfter(() => end.TrySetResult()));
        return end.Task;
    }
}

/// <summary>Shows a clip by itself when the player is back from a game.</summary>
public sealed class InterstitialAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.HOUSE_AD_POPUP;
    public int GetPriority() => 499;
    /// <summary>Urgent: on the next visit it would be too late.</summary>
    public LobbyWeight Weight => LobbyWeight.Urgent;
    public bool CanShow() =>
        AdsController.Instance.IsDueInLobby && !EcpmPotentialPayer.Instance.BlockInterstitialAd() && UserController.GetCurrentUser() is { ShowAds: true }
            && !LobbyAutoShowScheduler.IsNewcomer;

    /// <summary>Shows the clip. An offer of time without clips may come before it; what else the lobby shows waits until the clip has gone.</summary>
    public void GetPopUp(Action<SceneObject?> onLoaded)
    {
        AdsController.Instance.HasPlayed = false;
        static void Show()
        {
            if (AdsController.Instance.ShowInterstitial(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL))
            {
                LobbyTurn.CountShown();
                return;
            }
            AdsController.LogLoginAfterGame(false);
            Log.Watch(NoAdsController.Instance.OfferClip(PopupPlacement.AFTERINTERSTITIAL));
        }
        var offer = AdsController.Instance.IsInterstitialVideoAvailable(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL)
            ? NoAdsController.Instance.TakePackOffer(PopupPlacement.BEFOREINTERSTITIAL)
            : null;
        offer?.GetComponent<PopupComponent>()!.SetHideCallBack(() => DuzuRewardController.Instance.GoOnAfter(Show));
        if (offer == null) Show();
        onLoaded(offer);
    }
}

public static partial class ExperimentNames
{
    public const string DUZU_PRE_RESULT_INTERSTITIAL = "duzu_pre_result_interstitial";
}
