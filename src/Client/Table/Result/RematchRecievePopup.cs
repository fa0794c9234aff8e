namespace Duzu;

/// <summary>Asks whether the player plays again: with whom, for how much, and how long the offer stands.</summary>
public sealed class RematchRecievePopup : PopupBase, IPopupDisable
{
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Label Body = null!;
    [Bound] private Button acceptButton = null!, declineButton = null!;
    [Bound] private TimerPanel timerPanel = null!;

    private Action<bool>? responseCallback;
    private RematchRequestAckPacket request_ = new();
    private long betamountValue => request_.BetAmount;
    private string gameInstanceId = "";
    /// <summary>Whether the player has accepted, and is being asked if they mean it.</summary>
    private bool isAsking_;

    protected override void OnCreated()
    {
        acceptButton.Clicked += () => Log.Watch(OnAcceptPressed());
        declineButton.Clicked += OnDeclinePressed;
    }

    public void Initialize(RematchRequestAckPacket request, long seconds, string source, Action<bool> answer, Action? timeIsOver = null)
    {
        gameInstanceId = GameController.Instance.lastGameGenusValue.Trim() is { Length: > 0 } game ? game : request.RoomId;
        (responseCallback, request_) = (answer, request);
        ProfilePic.Show("", request.Avatar);
        Body.UpdateTokenAndRefresh(request.BetAmount > 0 ? "REMATCH_INVITE_TEXT" : "REMATCH_INVITE_NO_BET",
            ("NAME", Label.Quote(request.Name)), ("CHIPS", Utils.GetLocaleNumber(request.BetAmount)));
        timerPanel.Init(new()
        {
            EndTimeMs = Utils.SteadyNow() + seconds * 1000, TimerToken = "GLOBAL_TIMER_EX", OnTimerEnd = () => TimeIsOver(timeIsOver),
        });
        TW.StatsController.CountV2("popup", 1, "rematch", "request_receive", source, "", gameInstanceId);
    }

    private async Task OnAcceptPressed()
    {
        var showing = PopupComponent.Showing;
        if (!PurchaseConfirmation.CanPay(ItemTypes.Coins, betamountValue, "rematch", isBet: true)) return;
        isAsking_ = true;
        var plays = await BeforeGame.Ask((RuleType)request_.RType, (GameType)request_.GType, betamountValue);
        isAsking_ = false;
        if (plays && showing.IsOpen) Answer(true);
    }

    private void OnDeclinePressed() => Answer(false);

    private void Answer(bool accepts)
    {
        TW.StatsController.CountV2("button", 1, "rematch_response", accepts ? "accept" : "reject", "", "", gameInstanceId);
        SoundManager.Instance.PlayClickSound();
        var answer = responseCallback;
        End(() => answer?.Invoke(accepts));
    }

    /// <summary>Closes the offer when its time is over. It goes on after an answer, while the next game may be starting.</summary>
    private void TimeIsOver(Action? then)
    {
        if (responseCallback != null) End(then);
    }

    private void End(Action? then)
    {
        responseCallback = null;
        Hide();
        then?.Invoke();
    }

    public override bool OnBack()
    {
        Answer(false);
        return true;
    }

    /// <summary>Drops the offer when the popup closes, and with it what the player may be asked before the game.</summary>
    public void OnPopupDisable()
    {
        responseCallback = null;
        if (isAsking_) BeforeGame.IsOver.Tell();
    }
}
