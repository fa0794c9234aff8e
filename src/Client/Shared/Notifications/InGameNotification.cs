namespace Duzu;

/// <summary>A banner about another player: their picture, what they want, and the answers.</summary>
public sealed class InGameNotification : InGameNotifBase
{
    private const int LongestName = 10;

    [Bound] private Portrait profileComponent = null!;
    [Bound] private Label InvitedLabel = null!, ModeLabel = null!, BetAmountLabel = null!;
    [Bound] private Button acceptButton = null!, declineButton = null!;
    [Bound] private SceneObject nonVoiceBetlayer = null!, voiceInviteLayer = null!, Buttons = null!, Line = null!;
    private FriendNotificationInfo info_ = null!;
    private bool isAnswered_;

    private const float Beat = .5f;

    protected override float Stay => info_.Ends is { } ends ? (float)(ends - Clock.UtcNow).TotalSeconds : info_.Seconds;

    /// <summary>Whether the player has had time to answer. From then on other popups may open, as a friend may wait for long.</summary>
    public override bool LetsOthersCome => Clock.Time >= info_.SpokeAt + SliderNotificationController.LetsOthersSpeak;

    public override void Initialize(NotifcationUIInfo info)
    {
        (info_, isAnswered_) = ((FriendNotificationInfo)info, false);
        profileComponent.Show(info_.pid, info_.snAvtId);
        InvitedLabel.UpdateTokenAndRefresh(info_.Token,
            new Dictionary<string, string>(info_.Args) { ["NAME"] = Label.Quote(Utils.TruncateString(info_.name, LongestName)) });
        foreach (var part in new[] { ModeLabel.Object, nonVoiceBetlayer, voiceInviteLayer }) part.SetActive(false);
        if (info is InviteNotificationInfo invite) InitializeInvite(invite);
        Buttons.SetActive(info_.primaryCallback != null);
        acceptButton.Label!.UpdateTokenAndRefresh(info_.AcceptToken);
        declineButton.Label!.UpdateTokenAndRefresh(info_.DeclineToken);
        PopupComponent.PopupName = info_.popupName;
        if (!info.HasSpoken) info_.OnShown?.Invoke();
        if (info_.CallsPlayer) Schedule(GoWhenOver, Beat, Beat);
        if (!info_.ShowsTime) return;
        info_.Ends ??= Clock.UtcNow.AddSeconds(info_.Seconds);
        ModeLabel.Object.SetActive(true);
        Schedule(ShowTime, 0, Beat);
    }

    /// <summary>Puts the buttons beside the words, or below them where there is no room for both.</summary>
    protected override void Fit(bool isNarrow)
    {
        Buttons.SetParent(isNarrow ? Line.Parent! : Line, false);
        base.Fit(isNarrow);
    }

    private void ShowTime()
    {
        var left = Math.Max(0, (long)Math.Ceiling(Stay));
        ModeLabel.UpdateTokenAndRefresh("GLOBAL_TIMER_EX", ("TIME", LobbyCard.TimeText(left)));
    }

    protected override void OnTimeOver()
    {
        if (info_.ShowsTime) TW.StatsController.CountV2("popup", 1, info_.popupName, "timeout");
    }

    /// <summary>Shows what is played at the table, for how much, and whether one can talk there.</summary>
    private void InitializeInvite(InviteNotificationInfo invite)
    {
        var rule = SliderNotificationController.NameOf(invite.ruleType);
        ModeLabel.UpdateTextAndRefresh(invite.gameType == GameType.TYPE_2v2 ? $"{rule} · {invite.gameType.GetDescription()}" : rule);
        ModeLabel.Object.SetActive(true);
        BetAmountLabel.Text = Utils.GetLocaleNumber(invite.betAmount);
        nonVoiceBetlayer.SetActive(invite.betAmount > 0);
        voiceInviteLayer.SetActive(invite.CommunicationAddOn == InGameCommunicationAddOn.AUDIO_CHAT
            && ExperimentController.Variant(ExperimentNames.VOICE_CHAT) > 1);
    }

    /// <summary>Takes the banner away when what waits for an answer is over.</summary>
    private void GoWhenOver()
    {
        if (!info_.CanStillShow()) HideSelf();
    }

    private void OnPrimaryButtonClick() => Answer(true, SOUNDS.CLICK_1, info_.primaryCallback);
    private void OnSecondaryButtonClick() => Answer(false, SOUNDS.CLICK_2, info_.secondaryCallback);

    private void Answer(bool isAccepted, string sound, Action? answer)
    {
        var button = isAccepted ? "primary" : "secondary";
        // The buttons can still be pressed while the banner leaves.
        if (isAnswered_) return;
        isAnswered_ = true;
        if (info_.popupStats is { } stats)
            TW.StatsController.CountV2("button", 0, stats.kingdom!, isAccepted ? "accept" : "reject", stats.class_!, stats.family!, stats.genus + "_popup");
        else
        {
            TW.StatsController.CountV2("button", 1, "slide_in_notif", button + "_button");
            TW.StatsController.CountV2("button", 1, info_.popupName, button, info_.pid);
        }
        SoundManager.Instance.PlaySound(sound, SOUNDPOOL.COMMON);
        HideSelf();
        answer?.Invoke();
    }
}
