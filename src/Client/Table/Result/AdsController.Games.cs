namespace Duzu;

// Clips before a rematch, before the next game, and before the result.
public sealed partial class AdsController
{
    /// <summary>The room of the last game: the next game in it is a rematch.</summary>
    private string lastRoom_ = "";

    private static GameController Games => GameController.Instance;

    protected override void Initialize()
    {
        AdsManager.Provider.AddCallbackReceivers(this);
        Follow(Games.GameEnded, OnGameEnded);
        Follow(Games.GameStarted, ShowPendingInterstitial);
        Games.HoldResultWhile(() => PreResultInterstitialInProgress);
    }

    protected override void OnDestroyed()
    {
        AdsManager.Forget(this);
        base.OnDestroyed();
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

    /// <summary>Offers a clip to a player who leaves for the lobby. Whatever they choose, they get there.</summary>
    internal static void OfferClipBefore(Action leave)
    {
        async Task Offer()
        {
            try { await NoAdsController.Instance.OfferClip(PopupPlacement.BEFOREINTERSTITIAL); }
            finally { leave(); }
        }
        Log.Watch(Offer());
    }

    internal async Task BeforeNextGame()
    {
        const string Placement = InterstitalPlacements.NEXT_GAME_INTERSTITAL;
        if (EcpmPotentialPayer.Instance.BlockInterstitialAd())
        {
            TW.StatsController.CountV2("ads", 1, "no_ads", "potential_payer");
            await EcpmPotentialPayer.Instance.ShowIAPPopup();
            return;
        }
        await NoAdsController.Instance.Offer(PopupPlacement.BEFOREINTERSTITIAL);
        var isDue = (!ComesBeforeResult || Match.Last.IsPrivate) && IsDue(Games.NextGamePlayedCount - 1) && IsInterstitialVideoAvailable(Placement);
        TW.StatsController.CountV2("debug", 1, "next_game", "prestart", isDue ? "shown" : "no");
        if (!isDue)
        {
            await NoAdsController.Instance.OfferClip(PopupPlacement.AFTERINTERSTITIAL);
            return;
        }
        await WaitForInterstitial(Placement);
        await NoAdsController.Instance.Offer(PopupPlacement.AFTERINTERSTITIAL);
    }

    private void OnGameEnded(GameEndPacket packet)
    {
        (HasPlayed, lastRoom_) = (true, packet.IsRematchAvailable ? packet.RoomId : "");
        // A rematch has its own.
        if (Games.IsOffline() || !ComesBeforeResult || packet.IsRematchAvailable || !Games.IsPresent) return;
        ActionShowInterstitial.Create(InterstitalPlacements.PRE_GAME_INTERSTITAL).RunAction();
    }
}

public sealed class ClipsBetweenGamesFeature : Feature
{
    public override Task BeforeNextGame() => AdsController.NullableInstance?.BeforeNextGame() ?? Task.CompletedTask;
}

/// <summary>Shows an ad as a step: what is queued behind it comes when it has gone.</summary>
public sealed class ActionShowInterstitial : BoardAction
{
    private string placement = "";

    public static ActionShowInterstitial Create(string placement) => new() { placement = placement };

    private static AdsController Ads => AdsController.Instance;

    public override bool IsQueueable() => true;

    public override void Start()
    {
        Ads.OnInterstitialAdClosed.Add(OnEnded);
        Ads.OnInterstitialAdShowFailed.Add(OnEnded);
        // The ad may end, or fail, within the call.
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
        ads.OnInterstitialAdClosed.Remove(OnEnded);
        ads.OnInterstitialAdShowFailed.Remove(OnEnded);
        ads.PreResultInterstitialInProgress = false;
    }
}
