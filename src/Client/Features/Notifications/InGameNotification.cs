namespace Duzu;

/// <summary>A banner about another player: their picture, what they want, and the answers.</summary>
public sealed class InGameNotification : InGameNotifBase
{
    private const int LongestName = 10;

    [Bound] private Portrait Player = null!;
    [Bound] private Label Message = null!, Game = null!, BetAmount = null!, AcceptText = null!, DeclineText = null!;
    [Bound] private SceneObject Bet = null!, Buttons = null!;
    private FriendNotificationInfo info_ = null!;
    private bool isAnswered_;

    private const float Beat = .5f;

    protected override float Stay => info_.Seconds;

    public override void Initialize(NotifcationUIInfo info)
    {
        (info_, isAnswered_) = ((FriendNotificationInfo)info, false);
        Player.Show(info_.Pid, info_.Avatar);
        Message.UpdateTokenAndRefresh(info_.Token, new Dictionary<string, string>(info_.Args) { ["NAME"] = Label.Quote(Utils.TruncateString(info_.PlayerName, LongestName)) });
        Game.UpdateTextAndRefresh(info_.Game);
        Game.Object.SetActive(info_.Game.Length > 0);
        BetAmount.Text = Utils.GetLocaleNumber(info_.Bet);
        Bet.SetActive(info_.Bet > 0);
        Buttons.SetActive(info_.Accept != null);
        AcceptText.UpdateTokenAndRefresh(info_.AcceptToken);
        DeclineText.UpdateTokenAndRefresh(info_.DeclineToken);
        PopupComponent.PopupName = info_.Name;
        if (Stay == 0) Schedule(GoWhenOver, Beat, Beat);
    }

    /// <summary>What waits for an answer may be over before there is one.</summary>
    private void GoWhenOver()
    {
        if (!info_.CanStillShow()) SlideOut();
    }

    private void OnPrimaryButtonClick() => Answer("primary", SOUNDS.CLICK_1, info_.Accept);
    private void OnSecondaryButtonClick() => Answer("secondary", SOUNDS.CLICK_2, info_.Decline);

    private void Answer(string button, string sound, Action? answer)
    {
        // It can still be pressed while it goes.
        if (isAnswered_) return;
        isAnswered_ = true;
        TW.StatsController.CountV2("button", 1, "slide_in_notif", button + "_button");
        TW.StatsController.CountV2("button", 1, info_.Name, button, info_.Pid);
        SoundManager.Instance.PlaySound(sound, SOUNDPOOL.COMMON);
        SlideOut();
        answer?.Invoke();
    }
}
