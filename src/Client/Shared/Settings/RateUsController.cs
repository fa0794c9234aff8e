/*
 * Opens the review when the server's config asks for it and the last match was won. RateUsFeature
 * hands over the config at login and starts the check each time the lobby has loaded; LobbyTurn
 * gets both the condition and the action. ShowReview then uses up the request, reports it to the
 * server and opens the review.
 */
namespace Duzu;

/// <summary>Asks the player after a victory to tell others how they like the game: once for each time that the server wants it.</summary>
public sealed class RateUsController : AbstractController<RateUsController>
{
    private const int AfterVictory = 2;

    private RateUsConfig config_ = new();

    internal void Init(RateUsConfig config) => config_ = config;

    private bool EligibleForRateUsPopup() =>
        config_.placement == AfterVictory && CommunityController.Instance.HasReviews && Match.Last is { Initialized: true, FinalRank: 1 };

    internal void CheckAndShowRateUsPopup() => LobbyTurn.ShowWhenCalm(ShowReview, EligibleForRateUsPopup);

    private void ShowReview()
    {
        // The count carries the time of the showing before this one, so it must come before the
        // next line overwrites it.
        TW.StatsController.CountV2("events", ++DuzuCache.InAppRateUsCount, "in_app_review", "prompt_triggered", "", "", DuzuCache.InAppRateUsShownTime);
        DuzuCache.InAppRateUsShownTime = $"{Utils.MillisecondsNow()}";
        // Makes the condition fail until Init brings another config, so that the next lobby
        // doesn't ask again.
        config_.placement = 0;
        // Not awaited: the review opens without waiting for the server.
        Log.Watch(UpdateLastShown());
        CommunityController.Instance.ShowTheReview();
    }

    private static async Task UpdateLastShown()
    {
        await Server.Insist<EmptyResponse>($"/user/{Uri.EscapeDataString(DuzuCache.Pid)}/InAppRatingPopup/shown");
        UserController.Instance.FetchPlayerReceipt(false);
    }
}

public sealed class RateUsFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        RateUsController.Instance.Init(Records.Read<RateUsConfig>(answer.dataNode["rateUsConfig"]));
    public override void OnLobbyLoaded() => RateUsController.Instance.CheckAndShowRateUsPopup();
}
