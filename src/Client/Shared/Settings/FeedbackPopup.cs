/*
 * Collects a free text and sends it with a star rating. OpenFeedBack creates the popup, puts the
 * rating into it and only then shows it. On opening, OnPopupEnable empties the field and sets the
 * counter and the button through CheckLimit, which also runs at each change of the text.
 * FeedBackSubmit sends both and hides the popup on success.
 */
namespace Duzu;

/// <summary>Asks what the player thinks of the game, in words that are sent to the game's makers.</summary>
public sealed class FeedbackPopup : PopupBase, IPopupEnable
{
    [Bound] private TextField FeedbackInput = null!;
    [Bound] private Label LimitText = null!;
    [Bound] private Button SendButton = null!;
    private int rating_;

    /// <param name="rating">The stars that they gave before; 0 for words alone.</param>
    public static void OpenFeedBack(int rating)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.FEEDBACK_POPUP) is not { } popup) return;
        // Set at each opening, so that a rating from an earlier one isn't sent again.
        popup.GetComponent<FeedbackPopup>()!.rating_ = rating;
        PopupController.Instance.ShowPopup(popup);
    }

    protected override void OnCreated() => FeedbackInput.Changed += _ => CheckLimit();

    public void OnPopupEnable()
    {
        PopupComponent.AddCloseListener(OnCloseButton);
        TW.StatsController.CountV2("popup", 1, "Feedback", "show");
        FeedbackInput.SetSilently("");
        CheckLimit();
    }

    private static void OnCloseButton() => TW.StatsController.CountV2("button", 1, "feedback", "closed");

    /// <summary>
    /// The counter takes the text as typed, but the button looks at the trimmed text: three spaces
    /// count as 3 and still leave it disabled.
    /// </summary>
    private void CheckLimit()
    {
        LimitText.UpdateTokenAndRefresh("TEXT_LIMIT_TOKEN", ("NUM", $"{FeedbackInput.Text.Length}"), ("TOTAL", $"{GiveFeedback.LongestText}"));
        SendButton.Interactable = FeedbackInput.Text.Trim().Length > 0;
    }

    private async Task FeedBackSubmit(Button button)
    {
        TW.StatsController.CountV2("button", rating_, "feedback", "submit");
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        var answer = await Utils.SpinUntil(button.Object, UserController.Instance.SendFeedback(FeedbackInput.Text.Trim(), rating_));
        // What was written waits for another try.
        Toast.Show(answer.Success ? "FEEDBACK_THANKS" : answer.Reason);
        if (answer.Success) Hide();
    }
}
