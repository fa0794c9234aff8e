namespace Duzu;

/// <summary>Somebody would like to play again: who, for how much, and how long the offer stands.</summary>
public sealed class RematchRecievePopup : PopupBase, IPopupDisable
{
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Label Body = null!;
    [Bound] private Button acceptButton = null!, declineButton = null!;
    [Bound] private TimerPanel timerPanel = null!;

    private Action<bool>? responseCallback;
    private long betamountValue;

    protected override void OnCreated()
    {
        acceptButton.Clicked += OnAcceptPressed;
        declineButton.Clicked += OnDeclinePressed;
    }

    public void Initialize(RematchRequestAckPacket request, long seconds, string source, Action<bool> answer)
    {
        (responseCallback, betamountValue) = (answer, request.BetAmount);
        ProfilePic.Show("", request.Avatar);
        Body.UpdateTokenAndRefresh("REMATCH_INVITE_TEXT", new Dictionary<string, string>
        {
            ["NAME"] = Label.Quote(request.Name), ["CHIPS"] = Utils.GetLocaleNumber(request.BetAmount),
        });
        timerPanel.Init(new() { EndTimeMs = Utils.MillisecondsNow() + seconds * 1000, TimerToken = "GLOBAL_TIMER_EX", OnTimerEnd = () => Answer(false) });
        TW.StatsController.CountV2("popup", 1, "rematch", "request_receive", source, "", GameController.Instance.getCurrentGameInstanceId());
    }

    private void OnAcceptPressed()
    {
        if (UserController.GetCurrentUser() is { } user && user.Coins < betamountValue)
            ActionShowInsufficientFundsPopup.Create(ItemTypes.Coins, betamountValue, true, "rematch").RunAction();
        else Answer(true);
    }

    private void OnDeclinePressed() => Answer(false);

    private void Answer(bool accepts)
    {
        TW.StatsController.CountV2("button", 1, "rematch_response", accepts ? "accept" : "reject", "", "", GameController.Instance.getCurrentGameInstanceId());
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        var answer = responseCallback;
        responseCallback = null;
        Hide();
        answer?.Invoke(accepts);
    }

    public override bool OnBack()
    {
        Answer(false);
        return true;
    }

    /// <summary>The offer was called off.</summary>
    public void OnPopupDisable() => responseCallback = null;
}
