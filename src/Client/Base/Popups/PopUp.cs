/*
 * Shows one message at a time on an instance that is used again for the next one. The setters
 * store texts, button states and colours, and each then calls ButtonActive, which draws the whole
 * stored state anew, so they can be called in any order. A press runs through Answer, which counts
 * it, runs the callback and hides the popup. Hiding reaches OnPopupDisable, which clears the
 * callbacks and tells the message that it has closed.
 */
namespace Duzu;

/// <summary>The colours a message's buttons can have; the look calls them by what they are for.</summary>
public enum PopupButtonColor { Green, Red, Blue, Yellow }

/// <summary>The message popup that most of the client uses: a title, a text, and one button or two.</summary>
public class PopUp : PopupBase, IPopupEnable, IPopupDisable
{
    // States of the buttons in the view.
    private static readonly string[] colorLooks_ = ["green", "red", "blue", "yellow"];

    public SceneObject? CloseButton, BodyImage;
    [Bound] public Button PrimaryButton = null!, SecondaryButton = null!, ContinueButton = null!;
    [Bound] public Label TitleTxt = null!, BodyTxt = null!;

    /// <summary>
    /// IsPrimaryButton stands for the pair of primary and secondary button: ButtonActive shows or
    /// hides both by it.
    /// </summary>
    private bool IsCloseButton, IsPrimaryButton, IsContinueButton, IsImage, IsSecondaryActionOnClose, IsContinueButtonBlue;
    private string PrimaryButtonString = "", SecondaryButtonString = "", ContinueButtonString = "";
    /// <summary>
    /// With isToken the two texts are passed on as tokens, the body with its arguments; otherwise
    /// they're shown as they are and the arguments are ignored.
    /// </summary>
    private (string HeadTitle, string BodyMessage, bool isToken, IReadOnlyDictionary<string, string>? bodyArgs_) popupData = ("", "", false, null);
    private PopupButtonColor primaryButtonColor_, secondaryButtonColor_ = PopupButtonColor.Red, continueButtonColor_ = PopupButtonColor.Red;
    private TrackingData? trackingData_;

    public Action? OnPrimaryClicked { get; set; }
    public Action? OnSecondaryClicked { get; set; }
    /// <summary>The message that the popup shows; null when it's hidden, as the next message uses the same popup.</summary>
    internal ActionShowGenericPopup? Message { get; set; }

    protected override void OnStarted()
    {
        // The listeners look up the callbacks only when pressed, so the next message can bring its
        // own without any button being wired again.
        PrimaryButton.SetClickListener(PrimaryButtonFun);
        SecondaryButton.SetClickListener(SecondaryButtonFun);
        ContinueButton.SetClickListener(ContinueButtonFun);
        // Before the popup hides: hidden, it has forgotten its callbacks.
        PopupComponent.CloseButton?.SetClickListener(() =>
        {
            CloseButtonFun();
            PopupComponent.CloseButtonClicked();
        });
        // CanHandleBack runs this before it reports whether the popup stays open. The check keeps
        // a popup that ignores the back key from counting a close, or running the secondary
        // action, while it stays on the screen.
        PopupComponent.AddBackDelegate(() => { if (PopupComponent.HideOnBackButton) CloseButtonFun(); });
    }

    public void ButtonEnabler(bool closeButton, bool primaryButton, bool continueButton, bool facebookButton, bool overlayExit, bool imagee,
        bool secondaryActionOnClose, bool ContinueButtonBlueColour)
    {
        (IsCloseButton, IsPrimaryButton, IsContinueButton, IsImage, IsSecondaryActionOnClose) =
            (closeButton, primaryButton, continueButton, imagee, secondaryActionOnClose);
        // Blue wins over the continue colour from SetButtonColors for as long as this is set.
        IsContinueButtonBlue = ContinueButtonBlueColour;
        PopupComponent.ChangeOverlayTapType(overlayExit);
        ButtonActive();
    }

    public void SetContentLocalised(string headerID, string bodyMessageID, bool isToken, IReadOnlyDictionary<string, string>? bodyArgs = null)
    {
        popupData = (headerID, bodyMessageID, isToken, bodyArgs);
        ButtonActive();
    }

    public void SetContent(string header, string bodymessage)
    {
        // Texts can carry a line break as a backslash and an n; only the body is converted here,
        // the header stays as given.
        popupData = (header, bodymessage.Replace("\\n", "\n"), false, null);
        ButtonActive();
    }

    public void SetButtonNameLocalised(string primaryID, string secondaryID, string continueID)
    {
        // Empty strings pass through unchanged, and SetName then leaves the label with the text it
        // has.
        static string Lines(string text) => text.Replace("\\n", "\n");
        (PrimaryButtonString, SecondaryButtonString, ContinueButtonString) = (Lines(primaryID), Lines(secondaryID), Lines(continueID));
        ButtonActive();
    }

    public void SetButtonColors(PopupButtonColor primary, PopupButtonColor secondary, PopupButtonColor continueColor)
    {
        (primaryButtonColor_, secondaryButtonColor_, continueButtonColor_) = (primary, secondary, continueColor);
        ButtonActive();
    }

    public void SetTrackingData(TrackingData trackingData)
    {
        trackingData_ = trackingData;
        // The name has to be set before setTrackingData, which writes it into an empty kingdom of
        // the same object. With no kingdom both end up empty: Count then falls back to
        // "generic_popup", and the component takes its object's name when it's shown.
        PopupComponent.PopupName = trackingData.kingdom ?? "";
        PopupComponent.setTrackingData(trackingData);
    }

    /// <summary>
    /// Runs after every setter, so it must cope with a message that is only half set, such as new
    /// texts with the buttons still hidden.
    /// </summary>
    private void ButtonActive()
    {
        if (popupData.isToken)
        {
            TitleTxt.UpdateTokenAndRefresh(popupData.HeadTitle);
            BodyTxt.UpdateTokenAndRefresh(popupData.BodyMessage, popupData.bodyArgs_);
        }
        else
        {
            TitleTxt.UpdateTextAndRefresh(popupData.HeadTitle);
            BodyTxt.UpdateTextAndRefresh(popupData.BodyMessage);
        }
        PopupComponent.CloseButton?.Object.SetActive(IsCloseButton);
        BodyImage?.SetActive(IsImage);
        Set(PrimaryButton, IsPrimaryButton, PrimaryButtonString, primaryButtonColor_);
        Set(SecondaryButton, IsPrimaryButton, SecondaryButtonString, secondaryButtonColor_);
        // A message normally has either the pair or this single button, but nothing here enforces
        // it: the two flags are independent.
        Set(ContinueButton, IsContinueButton, ContinueButtonString, IsContinueButtonBlue ? PopupButtonColor.Blue : continueButtonColor_);
        Arrange(PrimaryButton, SecondaryButton);
    }

    /// <summary>
    /// Moves one of the two to the front of its siblings: variant 2 puts the primary button first,
    /// variants 0 and 1 the secondary one.
    /// </summary>
    internal static void Arrange(Button primary, Button secondary) =>
        (ExperimentController.Variant(ExperimentNames.CONFIRMATION_SWITCH) > 1 ? primary : secondary).Object.SiblingIndex = 0;

    /// <summary>
    /// A hidden button returns early and keeps its old look and name; they're replaced when it's
    /// next shown.
    /// </summary>
    internal static void Set(Button button, bool shown, string token, PopupButtonColor color)
    {
        button.Object.SetActive(shown);
        if (!shown) return;
        // Turns exactly one look on and the others off. The index is the enum's value, so Blue, 2,
        // turns on "blue": colorLooks_ and PopupButtonColor must keep the same order.
        for (var i = 0; i < colorLooks_.Length; i++) button.GetComponent<Looks>()?.Set(colorLooks_[i], i == (int)color);
        SetName(button, token);
    }

    internal static void SetName(Button button, string token)
    {
        if (token.Length > 0) button.Object.GetComponentInChildren<Label>(true)?.UpdateTokenAndRefresh(token);
    }

    private void Count(string button) =>
        TW.StatsController.CountV2("button", 1, trackingData_?.kingdom is { Length: > 0 } name ? name : "generic_popup", button, "", "", "");

    public void PrimaryButtonFun() => Answer("primaryBtn", OnPrimaryClicked);
    public void SecondaryButtonFun() => Answer("secondaryBtn", OnSecondaryClicked);
    /// <summary>
    /// The single button answers with the primary callback but is counted under its own name.
    /// </summary>
    public void ContinueButtonFun() => Answer("continueBtn", OnPrimaryClicked);

    private void Answer(string button, Action? call)
    {
        Count(button);
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        // The call may have closed the popup, and it may show another message by now.
        var showing = PopupComponent.Showing;
        // If the popup was opened as number 4 and the call closes it and opens it again as number
        // 5, Hide finds that 4 no longer shows and leaves the new message alone.
        Log.Tell(call);
        showing.Hide();
    }

    /// <summary>Does what the close button stands for; the popup component hides the popup.</summary>
    public void CloseButtonFun()
    {
        Count("closeBtn");
        // Without the flag a close is only counted here; the message still hears of it through
        // OnClosed once the popup hides.
        if (IsSecondaryActionOnClose) Log.Tell(OnSecondaryClicked);
    }

    public void OnPopupEnable() { }

    public void OnPopupDisable()
    {
        // Message is cleared before OnClosed runs, so a Withdraw made from within that callback
        // returns false instead of hiding the popup a second time.
        var message = Message;
        (OnPrimaryClicked, OnSecondaryClicked, Message) = (null, null, null);
        message?.OnClosed();
        (IsCloseButton, IsPrimaryButton, IsContinueButton, IsImage, IsSecondaryActionOnClose) = (false, false, false, false, false);
        (primaryButtonColor_, secondaryButtonColor_) = (PopupButtonColor.Green, PopupButtonColor.Red);
        // A press beside the popup does nothing until the next ButtonEnabler allows it.
        PopupComponent.ChangeOverlayTapType(false);
    }
}
