using System.Globalization;

namespace Duzu;

/// <summary>
/// Asks the server for the rewards of watched clips until it has answered, also after a restart of the game. The server pays each clip once.
/// </summary>
public sealed partial class AdsController
{
    /// <summary>The path of the request for what a clip brings.</summary>
    internal const string Reward = "/payment/ClientOfferWallReward";
    /// <summary>Placements whose features give the reward themselves.</summary>
    private static readonly HashSet<string> notPaidHere_ = [RewardedPlacements.BOT, RewardedPlacements.FORCED_ADS_REPLACEMENT];

    private static List<Dictionary<string, string>> Earned
    {
        get => Records.Read<List<Dictionary<string, string>>>(JSONNode.ParseOrNone(DuzuCache.EarnedClips));
        set => DuzuCache.EarnedClips = Records.Write(value);
    }

    private static void Remember(Dictionary<string, string> clip)
    {
        if (notPaidHere_.Contains(clip["placementId"])) return;
        Earned = [.. Earned, clip];
        StoredSettings.Current.Flush();
    }

    private static void Forget(Dictionary<string, string> clip) => Earned = [.. Earned.Where(earned => earned["guid"] != clip["guid"])];

    private void OnPaid(Dictionary<string, string> clip)
    {
        Forget(clip);
        // Not every server says with its answer what the player owns now.
        if (!UserController.Instance.Purse.IsNumbered) UserController.Instance.FetchPlayerReceipt(false);
        // The server's pause begins with the last clip that it has paid.
        if (IsFreeCoins(clip["placementId"]) && GetAdsShownCount(clip["placementId"]) > 0) DuzuCache.FreeRewardedAdsLastMaxTime = Clock.UtcNow;
    }

    private static WatchedClip Sign(Dictionary<string, string> clip) =>
        UserController.GetCurrentUser() is { } user
            ? WatchedClip.Of(user.Pid, user.AccessToken, DuzuCache.ClientVersion.ToString(CultureInfo.InvariantCulture), Utils.SecondsNow(), clip)
            : new();

    /// <summary>Asks for what the last clip brings.</summary>
    public async Task<DummyPayload?> Collect(Button button, Frame? from = null, bool closes = true)
    {
        var clip = lastUsedRewardedCustomParams_;
        var answer = await Claim.Take<DummyPayload>(button, Reward, Sign(clip), from, closes);
        if (answer != null) OnPaid(clip);
        return answer;
    }

    /// <summary>Asks for what the last clip brings, without a button.</summary>
    public async Task<ResponsePayload<DummyPayload>> SendClientAdsCallback()
    {
        var clip = lastUsedRewardedCustomParams_;
        var answer = await Server.Call<DummyPayload>(Reward, Sign(clip));
        if (answer.Success) OnPaid(clip);
        return answer;
    }

    /// <summary>Shows a clip, and then asks the server for its reward, with what the clip was for.</summary>
    /// <param name="placement">Where it is shown.</param>
    /// <param name="customParams">What it was for: "bucketId".</param>
    /// <param name="rewarded">Called when the server has given the reward.</param>
    public void ShowRewardedVideo(string placement, Dictionary<string, string> customParams, Action rewarded) =>
        ShowRewardedVideo(placement, () => Log.Watch(Ask(rewarded)), customParams: customParams);

    private async Task Ask(Action rewarded)
    {
        var answer = await SendClientAdsCallback();
        if (answer.Success) rewarded();
        else Claim.Explain(answer);
    }

    /// <summary>Whether a feature gives the reward for the clip. Otherwise the player collects the placement's own reward with a button.</summary>
    internal bool HasFeatureReward => OnVideoReward != null;

    /// <summary>Gives the reward for the clip that the player has just seen to its end.</summary>
    internal void GiveReward()
    {
        (OnVideoReward, var watched) = (null, OnVideoReward);
        if (watched != null) watched();
        else Log.Watch(ClaimQuietly(lastUsedRewardedCustomParams_, Match.Here));
    }

    /// <summary>Asks for a clip's reward; null when the server hasn't decided, so that it must be asked again.</summary>
    private async Task<ResponsePayload<DummyPayload>?> ClaimQuietly(Dictionary<string, string> clip, string? askedAt = null)
    {
        if (UserController.GetCurrentUser() == null) return null;
        var answer = await Server.Call<DummyPayload>(Reward, Sign(clip));
        // Anything else, such as a server at rest, says nothing of the clip.
        if (!answer.Success && answer.ErrorCode is not (NetworkController.RETURN_CODE_ERROR or NetworkController.RETURN_CODE_BAD_PARAMS)) return null;
        if (answer.Success) OnPaid(clip);
        else Forget(clip);
        if (answer is { Success: true, Granted: { HasThings: true } granted }) DuzuRewardController.Instance.TriggerRewardFlow(granted, askedAt: askedAt);
        return answer;
    }

    /// <summary>Asks for what was earned before the game ended, or while the server couldn't be reached.</summary>
    internal async Task ClaimEarned()
    {
        foreach (var clip in Earned)
        {
            if (await ClaimQuietly(clip) is not { } answer) return;
            // The login has counted the clips that were paid before, but not this one. Clips for free coins were counted by the device, unless it has begun
            // to count anew since.
            if (answer.Success && clip["placementId"] is var placement && (!IsFreeCoins(placement) || GetAdsShownCount(placement) == 0)) Count(placement);
        }
    }
}
