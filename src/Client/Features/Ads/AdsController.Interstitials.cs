/*
 * Decides when a clip comes unasked and shows it. Initialize hooks the controller into the game's
 * events: before a next game, at the start of a game in the same room, and at the end of one,
 * while InterstitialAutoShow serves the lobby. All of them go through LoadInterstitial, which
 * checks, counts and prepares the popup, and the paths during play wait on ShowToItsEnd.
 * OnGameEnded leaves lastRoom_ for the next start and HasPlayed for the lobby.
 */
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

/// <summary>Clips that nobody has asked for: between games, after one, and before the result. The server's "showAds" brings them, and whoever pays has none.</summary>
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

    /// <summary>
    /// Goes up with each clip loaded, at whatever placement, and isn't reset here.
    /// </summary>
    private int interstitialCount_;
    private bool PreResultInterstitialInProgress;
    /// <summary>Where the last game was: another one there is a rematch.</summary>
    private string lastRoom_ = "";

    public InterstitialConfig? InterstitialAdConfig { get; private set; }
    /// <summary>Since the last clip in the lobby.</summary>
    public bool HasPlayed { get; set; }

    private static GameController Games => GameController.Instance;

    protected override void Initialize()
    {
        Games.BeforeNextGame = BeforeNextGame;
        Games.GameEnded += OnGameEnded;
        Games.GameStarted += ShowPendingInterstitial;
        // The condition reads the field anew at each call, so ShowBeforeResult steers it just by
        // setting the flag.
        Games.HoldResultWhile(() => PreResultInterstitialInProgress);
    }

    protected override void OnDestroyed()
    {
        // The game controller may be gone already when this one is destroyed, and then there is
        // nothing to unhook.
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

    public bool IsInterstitialVideoAvailable(string placement) => !DuzuCache.blockInterstitial && CanShowInterstitialByPlacement(placement) && MaxAdsController.Instance.IsInterstitialVideoAvailable();

    public bool CanShowInterstitialByPlacement(string placement)
    {
        // Until a configuration has come the answer is no, and nothing is counted for statistics.
        if (InterstitialAdConfig is not { } config) return false;
        var showAds = UserController.GetCurrentUser()?.ShowAds == true;
        TW.StatsController.CountV2("debug", 1, "showAds", $"{showAds}", placement, $"{config.LobbyMaxLimit}", $"{interstitialCount_}");
        // The limit holds for the default and the voice chat placement only. With LobbyMaxLimit 3
        // they are refused once the count is 3, while the others need just ShowAds.
        return showAds && (placement is not (InterstitalPlacements.DEFAULT_INTERSTITAL or InterstitalPlacements.VOICE_CHAT_INTERSTITAL) || interstitialCount_ < config.LobbyMaxLimit);
    }

    /// <summary>The clip, ready to be shown; null when none may come.</summary>
    public SceneObject? LoadInterstitial(string placement)
    {
        // The count below rises only when the checks have passed and a popup exists, so a refused
        // clip uses up nothing.
        if (!IsInterstitialVideoAvailable(placement) || PopupController.Instance.CreateAndGetPopup(POPUPS.HOUSE_AD_POPUP) is not { } popup) return null;
        interstitialCount_++;
        MaxAdsController.Instance.OnShowRequested(placement, isInterstitial: true);
        var clip = popup.GetComponent<HouseAdPopup>()!;
        (clip.currentPlacement, clip.IsInterstitial) = (placement, true);
        return popup;
    }

    /// <summary>Ends when it has been seen or closed; at once when there is none.</summary>
    public Task ShowInterstitial(string placement) => ShowToItsEnd(LoadInterstitial(placement));

    internal static Task ShowToItsEnd(SceneObject? popup)
    {
        if (popup == null) return Task.CompletedTask;
        var end = new TaskCompletionSource();
        PopupController.Instance.ShowPopup(popup);
        // TrySetResult lets the callback run twice without an exception. The task ends only
        // through this callback, so whoever waits depends on the popup being hidden.
        popup.GetComponent<PopupComponent>()!.SetHideCallBack(() => end.TrySetResult());
        return end.Task;
    }

    /// <summary>
    /// With NextGameOffset 3 this is true for 3, 6 and 9 games. The test for more than 0 comes
    /// first and also keeps the remainder from dividing by zero.
    /// </summary>
    private bool IsDue(int games) => InterstitialAdConfig is { NextGameOffset: > 0 and var every } && games % every == 0;

    private void ShowPendingInterstitial(Game game)
    {
        // Has to be worked out before lastRoom_ is cleared. Clearing it means that a room counts
        // only for the very next start.
        var isRematch = game.RoomId == lastRoom_ && IsDue(Games.NextGamePlayedCount);
        lastRoom_ = "";
        if (isRematch && !EcpmPotentialPayer.Instance.BlockInterstitialAd()) Log.Watch(ShowInterstitial(InterstitalPlacements.REMATCH_INTERSTITIAL));
    }

    private void BeforeNextGame(Action goOn) => Log.Watch(ShowBeforeNextGame(goOn));

    /// <summary>However it goes, the next game begins.</summary>
    private async Task ShowBeforeNextGame(Action goOn)
    {
        const string Placement = InterstitalPlacements.NEXT_GAME_INTERSTITAL;
        try
        {
            // The count is taken less one: with NextGameOffset 3, a clip is due here when
            // NextGamePlayedCount is 4. Returning early still runs goOn, through the finally.
            if (!IsDue(Games.NextGamePlayedCount - 1) || !IsInterstitialVideoAvailable(Placement)) return;
            if (EcpmPotentialPayer.Instance.BlockInterstitialAd())
            {
                // Whoever is spared the clip sees this popup in its place, and the next game waits
                // for it.
                await EcpmPotentialPayer.Instance.ShowIAPPopup();
                return;
            }
            await NoAdsController.Instance.Offer(PopupPlacement.BEFOREINTERSTITIAL);
            // Availability is checked again in here, since it may have changed during the offer.
            // Without a clip this ends at once and the second offer follows.
            await ShowInterstitial(Placement);
            await NoAdsController.Instance.Offer(PopupPlacement.AFTERINTERSTITIAL);
        }
        finally { goOn(); }
    }

    private void OnGameEnded(GameEndPacket packet)
    {
        (HasPlayed, lastRoom_) = (true, packet.IsRematchAvailable ? packet.RoomId : "");
        // The fields above are set before this, so offline games and lower variants still count
        // for the lobby and for a rematch.
        if (Games.IsOffline() || ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_PRE_RESULT_INTERSTITIAL) < 2) return;
        Log.Watch(ShowBeforeResult());
    }

    private async Task ShowBeforeResult()
    {
        // Set before the first await, so it already holds when OnGameEnded returns. The finally
        // clears it even if showing fails; otherwise the result would stay held back.
        PreResultInterstitialInProgress = true;
        try { await ShowInterstitial(InterstitalPlacements.PRE_GAME_INTERSTITAL); }
        finally { PreResultInterstitialInProgress = false; }
    }
}

/// <summary>Back from a game.</summary>
public sealed class InterstitialAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.HOUSE_AD_POPUP;
    public int GetPriority() => 499;
    public bool CanShow() => AdsController.Instance.HasPlayed && !EcpmPotentialPayer.Instance.BlockInterstitialAd() && AdsController.Instance.IsInterstitialVideoAvailable(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL);
    public void GetPopUp(Action<SceneObject?> onLoaded)
    {
        // Cleared before loading, so that even when no clip comes CanShow stays false until
        // another game has ended.
        AdsController.Instance.HasPlayed = false;
        onLoaded(AdsController.Instance.LoadInterstitial(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL));
    }

    public void OnShowComplete(bool shown) { }
}

public static partial class ExperimentNames
{
    public const string DUZU_PRE_RESULT_INTERSTITIAL = "duzu_pre_result_interstitial";
}
