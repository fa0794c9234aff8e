/*
 * Holds the popup with the stars and the rule for showing it unasked in the lobby. In RateUs a
 * press on a star goes to Rating, which keeps the number and redraws; GotoStore then marks the
 * player as having rated and leads on to the review or to FeedbackPopup. RateUsPopUpLobbyAutoShow
 * decides in CanShow whether today is a day to ask, loads the same popup, and notes the day in
 * OnShowComplete. The two are joined by DuzuCache.RateUsClicked, which stops further asking.
 */
namespace Duzu;

/// <summary>
/// Asks how the player likes the game, in stars. Players who like it are asked to tell others; all others can write to the game's makers.
/// </summary>
public sealed class RateUs : PopupBase, IPopupEnable
{
    /// <summary>
    /// From 4 stars on the player is led to the review; 1 to 3 lead to the feedback popup.
    /// </summary>
    private const int GoodRating = 4;
    /// <summary>
    /// The index is the number of stars: 0 gives "smile", before any press, and 5 gives "love". A
    /// sixth star would need a seventh entry.
    /// </summary>
    private static readonly string[] emojis_ = ["smile", "angry", "cry", "sleepy", "wink", "love"];

    [Bound] private Button[] Stars = null!;
    [Bound] private Picture RateUsEmoji = null!;
    [Bound] private Button RatingSubmitButton = null!;
    private int rating_;

    protected override void OnCreated()
    {
        for (var i = 0; i < Stars.Length; i++)
        {
            // Each handler needs a number of its own. If it used i, all of them would see the
            // value after the loop's end.
            var stars = i + 1;
            Stars[i].Clicked += () =>
            {
                SoundManager.Instance.PlayClickSound();
                DuzuCache.UserRating = stars;
                Rating(stars);
            };
        }
    }

    public void OnPopupEnable()
    {
        RateUsEmoji.Object.SetActive(ExperimentController.Variant(ExperimentNames.DUZU_RATEUS_EMOJI) < 2);
        PopupComponent.AddCloseListener(OnCloseButton);
        TW.StatsController.CountV2("popup", 1, DuzuCache.RateUsClicked ? "Feedback" : "RateUs", "show");
        Rating(0);
    }

    private static void OnCloseButton() => TW.StatsController.CountV2("button", 1, "rating", "closed");

    /// <summary>
    /// With 3, the stars at 0, 1 and 2 are full, the rest are empty, and the face is "sleepy". With
    /// 0 nothing can be submitted.
    /// </summary>
    private void Rating(int stars)
    {
        rating_ = stars;
        for (var i = 0; i < Stars.Length; i++) Stars[i].Object.GetComponentInChildren<Picture>()!.Art = i < stars ? "Art/star" : "Art/star-empty";
        RateUsEmoji.Art = "Art/emoji-" + emojis_[stars];
        RatingSubmitButton.Interactable = stars > 0;
    }

    private void GotoStore()
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", rating_, "rating", "ratenow", PopupComponent.PopUpTrackingData?.class_ ?? "");
        // Set before the settings are told below, as their text depends on it. If the settings
        // popup isn't there, that step is skipped.
        DuzuCache.RateUsClicked = true;
        UserController.Instance.OnRatingGiven();
        Hide();
        if (rating_ < GoodRating) FeedbackPopup.OpenFeedBack(rating_);
        else if (CommunityController.Instance.HasReviews) CommunityController.Instance.ShowTheReview();
        else Toast.Show("REVIEW_TITLE");
        PopupController.Instance.GetPopup(POPUPS.SETTING_POPUP, true)?.GetComponent<SettingPopup>()?.CheckRateUsText();
    }
}

/// <summary>Asks players who haven't rated the game yet, after a victory, and on some days only.</summary>
public sealed class RateUsPopUpLobbyAutoShow : ILobbyAutoShow
{
    /// <summary>The days on which to ask, since the first time.</summary>
    private static readonly int[] days_ = [1, 3, 5, 7, 10, 13, 16, 19, 22, 25, 29, 33, 36, 39, 42, 45, 48, 51, 54, 57, 60, 63, 66, 69, 72, 75, 78, 81, 84,
        87, 90];

    private static bool IsFirstTime => DuzuCache.RateUsFirstLaunch == default;
    /// <summary>
    /// Only whole days count: 2 days and 23 hours give 2.
    /// </summary>
    private static int Today => (int)(Clock.UtcNow - DuzuCache.RateUsFirstLaunch).TotalDays;

    public int GetPopUpId() => POPUPS.RATE_US_POPUP;
    public int GetPriority() => 293;
    /// <summary>
    /// The last condition lets the first showing through on any day, without asking for Today,
    /// which has no start yet. Later, 3 days and 5 hours after the first showing give 3, which is
    /// in days_, so the popup may come unless day 3 is already noted.
    /// </summary>
    public bool CanShow() => ExperimentController.Variant(ExperimentNames.DUZU_RATEUS_POPUP) > 1 && !DuzuCache.RateUsClicked
        && UserController.GetCurrentUser() is { RatingGiven: false }
        && Match.Last is { Initialized: true, FinalRank: 1 }
        && (IsFirstTime || Today != DuzuCache.RateUsLastDay && days_.Contains(Today));
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        // GotoStore reports this class, which tells ratings asked for by the lobby from those
        // begun in the settings.
        popup?.GetComponent<PopupComponent>()!.setTrackingData(new() { class_ = "auto" });
        onLoaded(popup);
    });

    public void OnShowComplete(bool shown)
    {
        if (!shown) return;
        // The start must be set before Today is read, so that the first showing is noted as day 0.
        if (IsFirstTime) DuzuCache.RateUsFirstLaunch = Clock.UtcNow;
        DuzuCache.RateUsLastDay = Today;
    }
}

public static partial class ExperimentNames
{
    public const string DUZU_RATEUS_POPUP = "duzu_rateus_popup";
    /// <summary>The experiment with the stars, which have no face from 2 on.</summary>
    public const string DUZU_RATEUS_EMOJI = "duzu_rateus_emoji";
}
