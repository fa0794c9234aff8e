/*
 * Fills a banner from a FriendNotificationInfo and takes at most one answer to it. Initialize must
 * come first, since Stay and both buttons read the info it stores. A banner with a Stay of 0
 * checks every half second whether its matter is still open and hides itself when it isn't. Both
 * buttons end in Answer, which counts the press, hides the banner and then runs the callback.
 */
namespace Duzu;

/// <summary>A banner about another player: their picture, what they want, and the answers.</summary>
public sealed class InGameNotification : InGameNotifBase
{
    private const int LongestName = 10;

    [Bound] private Portrait profileComponent = null!;
    [Bound] private Label InvitedLabel = null!, ModeLabel = null!, BetAmountLabel = null!;
    [Bound] private Button acceptButton = null!, declineButton = null!;
    [Bound] private SceneObject nonVoiceBetlayer = null!, Buttons = null!;
    private FriendNotificationInfo info_ = null!;
    private bool isAnswered_;

    private const float Beat = .5f;

    protected override float Stay => info_.Seconds;

    public override void Initialize(NotifcationUIInfo info)
    {
        (info_, isAnswered_) = ((FriendNotificationInfo)info, false);
        profileComponent.Show(info_.pid, info_.snAvtId);
        // Args is copied so that the name isn't written into the message's own arguments. The name
        // is shortened before it's quoted, so the cut can't fall into the quoting.
        InvitedLabel.UpdateTokenAndRefresh(info_.Token, new Dictionary<string, string>(info_.Args) { ["NAME"] = Label.Quote(Utils.TruncateString(info_.name, LongestName)) });
        ModeLabel.UpdateTextAndRefresh(info_.Game);
        ModeLabel.Object.SetActive(info_.Game.Length > 0);
        BetAmountLabel.Text = Utils.GetLocaleNumber(info_.betAmount);
        nonVoiceBetlayer.SetActive(info_.betAmount > 0);
        // Without a first callback there is nothing to answer, and both buttons are hidden.
        Buttons.SetActive(info_.primaryCallback != null);
        acceptButton.Label!.UpdateTokenAndRefresh(info_.AcceptToken);
        declineButton.Label!.UpdateTokenAndRefresh(info_.DeclineToken);
        PopupComponent.PopupName = info_.popupName;
        info_.OnShown?.Invoke();
        if (Stay == 0) Schedule(GoWhenOver, Beat, Beat);
    }

    /// <summary>What waits for an answer may be over before there is one.</summary>
    private void GoWhenOver()
    {
        if (!info_.CanStillShow()) HideSelf();
    }

    private void OnPrimaryButtonClick() => Answer("primary", SOUNDS.CLICK_1, info_.primaryCallback);
    private void OnSecondaryButtonClick() => Answer("secondary", SOUNDS.CLICK_2, info_.secondaryCallback);

    private void Answer(string button, string sound, Action? answer)
    {
        // It can still be pressed while it goes.
        if (isAnswered_) return;
        // Set before anything else happens, so that a second press finds it and returns.
        isAnswered_ = true;
        TW.StatsController.CountV2("button", 1, "slide_in_notif", button + "_button");
        TW.StatsController.CountV2("button", 1, info_.popupName, button, info_.pid);
        SoundManager.Instance.PlaySound(sound, SOUNDPOOL.COMMON);
        HideSelf();
        // A button without a callback only closes the banner.
        answer?.Invoke();
    }
}
