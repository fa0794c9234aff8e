/*
 * Takes a star rating and a written opinion, sends them to the server, and decides after which
 * victories the player is asked for them. OnCreated wires the stars once; each opening then resets
 * the text and the rating, and OnSend passes both on and closes the popup if the server took them.
 * RateUsPopUpLobbyAutoShow brings the same popup up by itself, counting its days from the moment
 * stored in DuzuCache.RateUsFirstLaunch.
 */
using System.Globalization;

namespace Duzu;

/// <summary>How the player likes the game, in stars and words. It goes to those who make it.</summary>
public sealed class FeedbackPopup : PopupBase, IPopupEnable
{
    [Bound] private Button[] Star = null!;
    [Bound] private TextField FeedbackInput = null!;
    [Bound] private Label LimitText = null!;
    [Bound] private Button SendButton = null!;
    private const int GoodRating = 4;
    private int rating_;

    protected override void OnCreated()
    {
        for (var i = 0; i < Star.Length; i++)
        {
            // A copy for each turn of the loop: a handler that captured i itself would see its
            // last value, and each star would give the same rating.
            var stars = i + 1;
            Star[i].Clicked += () => Rate(stars);
        }
        FeedbackInput.Changed += _ => ShowLimit();
    }

    public void OnPopupEnable()
    {
        FeedbackInput.SetSilently("");
        ShowLimit();
        Rate(0);
    }

    private void ShowLimit() => LimitText.Text = $"{FeedbackInput.Text.Length} / {GiveFeedback.LongestText}";

    private void Rate(int stars)
    {
        rating_ = stars;
        // Stars with an index below the rating are lit: 3 lights the indices 0, 1 and 2, and 0
        // lights none.
        for (var i = 0; i < Star.Length; i++) Star[i].Object.GetComponentInChildren<Picture>()!.Art = i < stars ? "Art/star" : "Art/star-empty";
        SendButton.Interactable = stars > 0;
        // The reset on opening passes 0, so it makes no sound and leaves the button locked.
        if (stars > 0) SoundManager.Instance.PlayClickSound();
    }

    private async Task OnSend(Button button)
    {
        // Counted before the connection is checked, so a try without one is in the statistics too.
        TW.StatsController.CountV2("button", rating_, "feedback", "submit");
        if (Utils.CheckAndShowOfflinePopup()) return;
        Utils.ShowSpinner(button.Object);
        var answer = await Server.Call<EmptyResponse>("/user/feedbackSent",
            new GiveFeedback
            {
                rate = rating_, feedback = FeedbackInput.Text.Trim(), ver = DuzuCache.ClientVersion.ToString(CultureInfo.InvariantCulture),
                device = Environment.OSVersion.Platform.ToString(), country = UserController.GetCurrentUser()!.Country + "-from-the-desktop",
            });
        Utils.HideSpinner(button.Object);
        // What was written waits for another try.
        Toast.Show(answer.Success ? "FEEDBACK_THANKS" : "SOMETHING_WENT_WRONG");
        if (!answer.Success) return;
        UserController.Instance.OnRatingGiven();
        Hide();
        // With 4 stars or more the player is asked for a review as well, after this popup has
        // hidden.
        if (rating_ >= GoodRating) CommunityController.Instance.AskForReview();
    }
}

/// <summary>After a victory, on some days, whoever hasn't said it yet.</summary>
public sealed class RateUsPopUpLobbyAutoShow : ILobbyAutoShow
{
    /// <summary>Since the first time.</summary>
    private static readonly int[] days_ = [1, 3, 5, 7, 10, 13, 16, 19, 22, 25, 29, 33, 36, 39, 42, 45, 48, 51, 54, 57, 60, 63, 66, 69, 72, 75, 78, 81, 84, 87, 90];

    private static bool IsFirstTime => DuzuCache.RateUsFirstLaunch == default;

    public int GetPopUpId() => POPUPS.FEEDBACK_POPUP;
    public int GetPriority() => 293;
    /// <summary>
    /// Days are full 24 hours since the first showing, cut to whole numbers: after 47 hours it is
    /// day 1, which is listed, after 49 hours day 2, which isn't.
    /// </summary>
    public bool CanShow() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_RATEUS_POPUP) > 1 && UserController.GetCurrentUser() is { userData_.ratingGivenStatus: false }
        && GameController.Instance.GetGameSummary() is { Initialized: true, FinalRank: 1 } && (IsFirstTime || days_.Contains((int)(Clock.UtcNow - DuzuCache.RateUsFirstLaunch).TotalDays));
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        // Written once, when the popup has really been shown; a later write would move the start
        // from which the days are counted.
        if (shown && IsFirstTime) DuzuCache.RateUsFirstLaunch = Clock.UtcNow;
    }
}

public static partial class ExperimentNames
{
    public const string DUZU_RATEUS_POPUP = "duzu_rateus_popup";
}
