/*
 * Wraps the showing and hiding of popups, confetti and messages in action objects: a static Create
 * fills the private fields, and Start hands the work to PopupController or PopupPool.
 * ActionShowGenericPopup goes further, as it fills a PopUp from its fields and stays linked with
 * it. The action holds the popup in popup_, and the popup holds the action in Message until it
 * hides. That link carries the closing back to whoever awaits Ask, and tells Withdraw whether the
 * popup still shows this message.
 */
using Vantor;

namespace Duzu;

/// <summary>Popups as steps of the action queue. None of them waits for its popup to be closed.</summary>
public abstract class PopupAction : AbstractAction
{
    /// <summary>
    /// The steps built on this class aren't queueable and don't call OnComplete in Start; the
    /// confetti and message steps derive from AbstractAction directly and do call it.
    /// </summary>
    public override bool IsQueueable() => false;
    public override void ForceStop() { }
}

public sealed class ActionShowPopup : PopupAction
{
    private int popupName_;
    private bool isUserTriggered_;
    private TrackingData? trackingData_;

    /// <summary>
    /// A source is counted as the class_ of the tracking data; an empty one leaves the data null,
    /// so ShowPopup gets no override.
    /// </summary>
    public static ActionShowPopup Create(int popupName, bool isUserTriggered = true, string source = "") =>
        new() { popupName_ = popupName, isUserTriggered_ = isUserTriggered, trackingData_ = source.Length > 0 ? new() { class_ = source } : null };

    /// <summary>A popup that the player has asked for, counted with where they did.</summary>
    public static ActionShowPopup Create(int popupName, TrackingData trackingData) => new()
    {
        popupName_ = popupName, isUserTriggered_ = true, trackingData_ = trackingData,
    };

    public override void Start()
    {
        // What the player asked for is created at once, within this call. Anything else is created
        // through the asynchronous call, and Show runs as its callback, possibly after Start has
        // returned.
        if (isUserTriggered_) Show(PopupController.Instance.CreateAndGetPopup(popupName_));
        else PopupController.Instance.CreateAndGetPopupAsync(popupName_, Show);
    }

    private void Show(SceneObject? popup)
    {
        if (popup == null)
        {
            TWLogger.LogException(new InvalidOperationException("ActionShowPopup: Popup Not Found. Could be FATAL"));
            return;
        }
        // The result is also kept in SummaryPopupShown, so each popup shown by this step
        // overwrites that flag. When it's false, a popup the player asked for is brought to the
        // front instead; one that came by itself stays where it is. OnPopupInitialize runs in both
        // cases.
        var isNew = PopupController.Instance.SummaryPopupShown = PopupController.Instance.ShowPopup(popup, statOverride: trackingData_);
        if (!isNew && isUserTriggered_) PopupController.Instance.ComeToFront(popup);
        popup.GetComponent<IPopupInitialize>()?.OnPopupInitialize();
    }
}

public sealed class ActionHidePopup : PopupAction
{
    private int popupName_;
    public static ActionHidePopup Create(int popupName) => new() { popupName_ = popupName };
    public override void Start() => PopupController.Instance.HidePopup(popupName_);
}

public sealed class ActionHideAllPopup : PopupAction
{
    public static ActionHideAllPopup Create() => new();
    public override void Start() => PopupController.Instance.HideAllActivePopups();
}

public sealed class ActionShowCommonPopup : PopupAction
{
    public static ActionShowCommonPopup Create() => new();
    /// <summary>Shows the message on a popup of its own: another may still be open.</summary>
    public override void Start() =>
        PopupController.Instance.ShowPopup(PopupController.Instance.CreateAndGetPopup(POPUPS.COMMON_POPUP, ensureUnused: true));
}

/// <summary>Confetti as a step.</summary>
public sealed class ActionShowUIConfetti : AbstractAction
{
    private ShowConfettiOptions options_ = new();

    /// <summary>
    /// Null options stand for the defaults, so options_ is never null in the members below.
    /// </summary>
    public static ActionShowUIConfetti Create(ShowConfettiOptions? options = null) => new() { options_ = options ?? new() };
    public override bool IsQueueable() => options_.IsQueueable;
    public override void ForceStop() { }

    public override void Start()
    {
        // Without a pool there is no confetti, but the step still vibrates and completes.
        PopupPool.instance?.ShowUIConfetti(options_);
        if (options_.VibrateForMilliseconds > 0) Utils.VibrateDeviceForMiliseconds(options_.VibrateForMilliseconds);
        // Completes at once, without waiting for the confetti to end, so that the steps behind it
        // aren't held up.
        OnComplete();
    }
}

/// <summary>The message that the client shows most: texts, one button or two, and what they do.</summary>
public sealed class ActionShowGenericPopup : AbstractAction
{
    /// <summary>
    /// An empty customPopUpName leaves the popup's name as it is: SetCustomPopUpName ignores it.
    /// </summary>
    private string header_ = "", body_ = "", primaryButtonText_ = "", secondaryButtonText_ = "", trackingData_ = "", customPopUpName = "";
    private Action? primary_, secondary_, closed_;
    private bool twoButtons_, showClose_, queueable_, secondaryActionOnClose_, backButtonClose_, isToken_, shouldQForShow_;
    private Dictionary<string, string>? bodyArgs_;
    private PopupButtonColor primaryButtonColor_, secondaryButtonColor_, continueButtonColor_;
    private int priority_, priorityScore_;

    /// <summary>The popup that shows the message; null before it is shown.</summary>
    public PopUp? popup_ { get; private set; }

    /// <summary>
    /// By default title and body are tokens, not finished texts; pass isToken as false for plain
    /// ones. With one button the secondary callback can only run through closing, and only when
    /// secondaryActionOnClose is set.
    /// </summary>
    public static ActionShowGenericPopup Create(string title, string body, Action? primary = null, Action? secondary = null,
        string primaryButtonText = "OKAY_TOKEN", string secondaryButtonText = "CANCEL_TOKEN", bool twoButtons = false, bool showClose = false,
        bool queueable = false, bool secondaryActionOnClose = false, string trackingData = "", bool backButtonClose = true, bool isToken = true,
        Dictionary<string, string>? bodyArgs = null, PopupButtonColor primaryButtonColor = PopupButtonColor.Green,
        PopupButtonColor secondaryButtonColor = PopupButtonColor.Blue, PopupButtonColor continueButtonColor = PopupButtonColor.Green) => new()
        {
            header_ = title, body_ = body, primary_ = primary, secondary_ = secondary, primaryButtonText_ = primaryButtonText,
            secondaryButtonText_ = secondaryButtonText, twoButtons_ = twoButtons, showClose_ = showClose, queueable_ = queueable,
            secondaryActionOnClose_ = secondaryActionOnClose, trackingData_ = trackingData, backButtonClose_ = backButtonClose, isToken_ = isToken,
            bodyArgs_ = bodyArgs, primaryButtonColor_ = primaryButtonColor, secondaryButtonColor_ = secondaryButtonColor,
            continueButtonColor_ = continueButtonColor,
        };

    /// <summary>Lets the message say what this machine lacks, if it lacks anything, in place of its own text.</summary>
    public void Say(MachineFault? fault)
    {
        // Null leaves the message unchanged. Call this before the message is shown, as Fill hands
        // the text to the popup once, and keep isToken true, or the WHERE argument is ignored.
        if (fault == null) return;
        fault.IsTold = true;
        (body_, bodyArgs_) = (fault.Text, new() { ["WHERE"] = fault.Where });
    }

    /// <summary>
    /// Takes effect only before Start. Priority and score are added up in the component: 200 and 5
    /// give 205. Without this call both are 0, and that 0 replaces the priority set in the popup's
    /// view.
    /// </summary>
    public void UpdatePopUpProps(string genericPopUpName, int priority, int score, bool shouldQForShow) =>
        (customPopUpName, priority_, priorityScore_, shouldQForShow_) = (genericPopUpName, priority, score, shouldQForShow);

    /// <summary>Shows the message and waits for the answer: true for the first button, false however else the message is closed.</summary>
    public Task<bool> Ask()
    {
        // The first button sets true and then hides the popup, which calls OnClosed and tries to
        // set false. TrySetResult lets that second attempt fail quietly, where SetResult would
        // throw.
        var answer = new TaskCompletionSource<bool>();
        (primary_, closed_) = (() => answer.TrySetResult(true), () => answer.TrySetResult(false));
        // Both callbacks must be in place before this, since Fill copies primary_ into the popup.
        // A primary callback given to Create is replaced.
        RunAction();
        return answer.Task;
    }

    /// <summary>
    /// Called by the popup's OnPopupDisable, whichever way it was hidden, after a button's own
    /// callback has run.
    /// </summary>
    internal void OnClosed() => closed_?.Invoke();

    /// <summary>Closes the message: it isn't true any more, or nobody has to answer.</summary>
    /// <returns>False when it has been closed already.</returns>
    public bool Withdraw()
    {
        // popup_ stays set after closing, and the same instance may show another message by then;
        // only a Message that is still this one proves that it may be closed. Before the message
        // has been given a popup the result is false as well.
        if (popup_ is not { } popup || !popup.Exists() || popup.Message != this) return false;
        PopupController.Instance.Withdraw(popup.PopupComponent);
        return true;
    }

    public override bool IsQueueable() => queueable_;
    public override void ForceStop() { }

    public override void Start()
    {
        if (PopupController.Instance.GetGenericPopup() is { } popup && popup.GetComponent<PopUp>() is { } content) Fill(popup, content);
        else TWLogger.Log("Genric popup GO null header:" + header_);
        // Runs whether or not a popup was found, so the queue goes on while the message is still
        // open.
        OnComplete();
    }

    private void Fill(SceneObject popup, PopUp content)
    {
        // Everything is set before the popup is shown. The instance may come from an earlier
        // message, and OnPopupDisable doesn't reset such things as HideOnBackButton, so each
        // message has to state its own.
        var component = content.PopupComponent;
        component.HideOnBackButton = backButtonClose_;
        component.SetCustomPopUpName(customPopUpName);
        component.UpdateShowPriorityScore((QueueShowPriority)priority_, priorityScore_);
        content.SetContentLocalised(header_, body_, isToken_, bodyArgs_);
        // Passing twoButtons_ and its opposite shows either the pair or the single button, never
        // both. The body image is on, and a press beside the message doesn't close it.
        content.ButtonEnabler(showClose_, twoButtons_, !twoButtons_, false, false, true, secondaryActionOnClose_, false);
        // The primary text is also the name of the single button, which takes the primary's place
        // when there is only one.
        content.SetButtonNameLocalised(primaryButtonText_, secondaryButtonText_, primaryButtonText_);
        content.SetButtonColors(primaryButtonColor_, secondaryButtonColor_, continueButtonColor_);
        content.SetTrackingData(new TrackingData { kingdom = trackingData_ });
        (content.OnPrimaryClicked, content.OnSecondaryClicked) = (primary_, secondary_);
        popup_ = content;
        // Has to be set before the popup shows: without it OnPopupDisable would find no message to
        // tell, and Ask would get no false on closing.
        content.Message = this;
        // Queued, the popup waits for its turn by the priority set above; otherwise it's shown at
        // once, even over others.
        if (shouldQForShow_) PopupController.Instance.QueueForShow(popup, null, true);
        else PopupController.Instance.ShowPopup(popup);
    }
}
