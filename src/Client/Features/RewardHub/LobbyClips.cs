namespace Duzu;

/// <summary>Counts for statistics whether the lobby has clips that bring a reward, to find out why clips are missing.</summary>
public sealed class LobbyClips : Component
{
    private static readonly string[] placements_ = [AdsController.RewardedPlacements.LOBBY_FREE_ADS, AdsController.RewardedPlacements.CASH_ON_ADS];

    private readonly long since_ = Utils.MillisecondsNow();
    private int adsInitializeCount_;

    protected override void OnEnabled()
    {
        Count("register_callback");
        if (!AdsManager.Provider.IsActive)
        {
            Count("register_fail_1");
            return;
        }
        adsInitializeCount_++;
        Count("callback_registered");
        AdsController.Instance.RegisterOnAdsAvailableCallback(placements_[0], OnRewardedVideoAvailable);
        Follow(AdsController.Instance.OnRewardedVideoClosed, OnRewardedVideoAdClosed);
        Count("register_success");
    }

    protected override void OnDisabled()
    {
        if (AdsController.NullableInstance is not { } ads) return;
        Count("unregister_callback");
        ads.UnRegisterOnAdsAvailableCallback(placements_[0], OnRewardedVideoAvailable);
    }

    private void OnRewardedVideoAvailable(bool available)
    {
        foreach (var placement in placements_)
            Count("reward_available", $"{available && AdsController.Instance.IsVideoAvailable(placement)}_{available}{CappedOf(placement)}");
    }

    private void OnRewardedVideoAdClosed(string placement)
    {
        if (placements_.Contains(placement)) Count("reward_close", $"{AdsController.Instance.IsVideoAvailable(placement)}{CappedOf(placement)}");
    }

    /// <summary>Says for statistics whether a clip's provider holds it back. Only clips for cash tell that, and ours never does.</summary>
    private static string CappedOf(string placement) => placement == AdsController.RewardedPlacements.CASH_ON_ADS ? $"_{false}" : "";

    private void Count(string step, string flags = "") =>
        TW.StatsController.CountV2("debug", 1, "ads_problem", step, $"{Utils.MillisecondsNow() - since_}", $"{adsInitializeCount_}", flags);
}
