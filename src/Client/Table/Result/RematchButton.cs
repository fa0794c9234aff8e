using System.Collections;

namespace Duzu;

/// <summary>Asks for another game with the same players. One asks, the others answer; the count-down of the new game takes the result away.</summary>
public sealed class RematchButton : Component
{
    private const long UsualOffer = 30, ClosesEarly = 3;
    private const float OthersSettle = .6f;
    private const int StartsIn = 3;
    /// <summary>The name in statistics for when nobody has declined, but the time was over.</summary>
    private const string DeclineTimeoutSource = "timeout_decline";

    [Bound] private Label RematchText = null!;
    /// <summary>Moves a light that calls to the button while it can be pressed.</summary>
    [Bound] private SceneObject RematchNudge = null!;
    private Routine? waiting_;
    private RematchRecievePopup? question_;
    private long rematchTimer_;
    private bool awaitsHost_;

    /// <summary>Called when there won't be a rematch.</summary>
    public event Action? Withdrawn;
    /// <summary>Called when everybody plays again, and the countdown has begun.</summary>
    public event Action? Starts;
    /// <summary>Called with the id of a player who doesn't want a rematch: their card says so.</summary>
    public event Action<string>? Refused;

    /// <summary>Whether all play again: in a moment the game begins.</summary>
    public bool IsStarting { get; private set; }

    private static GameController Games => GameController.Instance;
    private static RematchPlugin Rematches => Games.RematchPlugin;
    /// <summary>This button and all others that lead on.</summary>
    private CanvasGroup Ways => Object.Parent!.GetComponent<CanvasGroup>()!;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () => Log.Watch(OnRematchPressed());
    protected override void OnDestroyed() => Close();

    /// <param name="isOffered">Whether the player may ask.</param>
    /// <param name="seconds">The time for which the table waits; the button counts it down.</param>
    /// <param name="awaitsHost">Whether it's for the host to ask, as at a private table: the button says so to the others.</param>
    public void Open(bool isOffered, long seconds, bool awaitsHost = false)
    {
        Close();
        Rematches.Requested.Add(ProcessRematcRequest);
        Rematches.Declined.Add(OnRematchDecline);
        Rematches.Failed.Add(OnFailed);
        rematchTimer_ = Utils.SteadyNow() / 1000 + (seconds < 1 ? UsualOffer : seconds) - ClosesEarly;
        awaitsHost_ = awaitsHost;
        Object.SetActive(false);
        foreach (var look in new[] { "asked", "starts" }) GetComponent<Looks>()!.Set(look, false);
        isOffered &= !IsCalledOff;
        if (isOffered || awaitsHost) StartRematchTimer();
        if (!isOffered && awaitsHost) AwaitHost(true);
        // The question stands before the result, which comes next.
        if (Rematches.TakeRequest() is var (request, left)) ApplicationController.Instance.Schedule(() =>
        {
            if (this.Exists() && Object.Parent!.IsActive) Ask(request, left);
        }, 0);
    }

    /// <summary>Whether others have asked for a rematch, and one has declined or gone. At a private table the others can still play.</summary>
    private static bool IsCalledOff => Games.Game is { } game && game.IsInRematch() && !game.IsPrivate()
        && game.PlayersList.Exists(player => player.RematchStatus == RematchStatus.REJECT);

    /// <summary>Lets the player ask for a rematch: the host of the private table has left it to them.</summary>
    public void BecomeHost()
    {
        if (awaitsHost_) StartRematchTimer();
    }

    /// <summary>Lets the player ask for a rematch, while there is time.</summary>
    private void StartRematchTimer()
    {
        AwaitHost(false);
        if (Object.ActiveSelf) return;
        Object.SetActive(true);
        RematchTimer();
        if (Object.ActiveSelf) Schedule(RematchTimer, 1, 1);
    }

    private void AwaitHost(bool waits)
    {
        var button = GetComponent<Button>()!;
        button.Interactable = !waits;
        button.Label!.UpdateTokenAndRefresh(waits ? "HOST_AWAITED" : "REMATCH_TOKEN");
    }

    public void Close()
    {
        CancelAll();
        if (IsStarting) (IsStarting, Ways.BlocksPointer) = (false, true);
        RematchNudge.SetActive(false);
        ComponentExtensions.StopSafely(ref waiting_);
        WithdrawQuestion();
        if (GameController.NullableInstance is not { } games) return;
        games.RematchPlugin.Requested.Remove(ProcessRematcRequest);
        games.RematchPlugin.Declined.Remove(OnRematchDecline);
        games.RematchPlugin.Failed.Remove(OnFailed);
    }

    /// <summary>Takes back the question whether the player plays again: nobody waits for the answer.</summary>
    public void WithdrawQuestion()
    {
        if (question_ != null) PopupController.Instance.HidePopup(question_.PopupComponent);
        question_ = null;
    }

    private void RematchTimer()
    {
        var left = rematchTimer_ - Utils.SteadyNow() / 1000;
        if (left < 1) DisableRematchButton();
        else
        {
            ShowTime(LobbyCard.TimeText(left));
            RematchNudge.SetActive(GetComponent<Button>()!.Interactable);
        }
    }

    private void ShowTime(string text)
    {
        RematchText.Text = text;
        RematchText.Object.Parent!.SetActive(text.Length > 0);
    }

    public void DisableRematchButton()
    {
        CancelAll();
        if (Object.ActiveSelf) CoverOthers();
        Object.SetActive(false);
        Log.Tell(Withdrawn);
    }

    /// <summary>Blocks the other buttons for a moment: they move to where this one was, and a press that was meant for it must not hit them.</summary>
    private void CoverOthers()
    {
        var ways = Ways;
        ways.BlocksPointer = false;
        ways.Schedule(() => ways.BlocksPointer = true, OthersSettle);
    }

    private async Task OnRematchPressed()
    {
        TW.StatsController.CountV2("button", Games.Game?.MatchCount ?? 0, Games.IsPrivate() ? "game_over_rematch" : "game_over_rematch_np", "", "", "",
            Games.getCurrentGameInstanceId());
        SoundManager.Instance.PlayClickSound();
        if (UserController.GetCurrentUser() is not { } user || Games.Game is not { } game || game.GetMyPlayer() is not { } me) return;
        if (user.IsModeExpired(game.RuleType))
        {
            ActionShowGenericPopup.Create("BOLT_TOKEN", "BOLT_MODE_EXPIRE_POPUP_BODY", () => Games.Disconnect(true, GameExitType.GAME_INTERNAL, ""),
                primaryButtonText: "LOBBY_TOKEN")
                .RunAction();
            return;
        }
        // Friends play for what all of them can pay.
        if (me.Coins < game.BetAmount && !game.IsPrivate())
        {
            ActionShowInsufficientFundsPopup.Create(ItemTypes.Coins, game.BetAmount, true, "rematch").RunAction();
            return;
        }
        if (!await BeforeGame.Ask(game.RuleType, game.GameType, game.BetAmount)) return;
        if (!FeatureList.Any(feature => feature.AskToTalkOn(OnRematchConfirmed))) OnRematchConfirmed(talks: false);
    }

    private void OnRematchConfirmed(bool talks)
    {
        // Whoever has thought too long has been answered by the table.
        if (!Object.ActiveSelf) return;
        Rematches.SendGameRematch(talks ? InGameCommunicationAddOn.AUDIO_CHAT : InGameCommunicationAddOn.NONE);
        WaitForOthers();
    }

    private void WaitForOthers()
    {
        CancelAll();
        RematchNudge.SetActive(false);
        ShowTime("");
        Object.SetActive(true);
        var button = GetComponent<Button>()!;
        button.Interactable = false;
        button.Label!.UpdateTokenAndRefresh("WAITING_FOR_RESPONSE");
        GetComponent<Looks>()!.Set("asked", true);
        waiting_ = StartRoutine(ShowPrivateTable());
        Schedule(GiveUp, UsualOffer);
    }

    /// <summary>Begins the new game, as all who were asked play again.</summary>
    public void OnAgreed()
    {
        if (waiting_ == null) return;
        waiting_.Stop();
        // Nobody leaves a game by a late press.
        (IsStarting, Ways.BlocksPointer) = (true, false);
        GetComponent<Looks>()!.Set("starts", true);
        waiting_ = StartRoutine(CountToStart());
        Log.Tell(Starts);
    }

    private IEnumerator CountToStart()
    {
        var label = GetComponent<Button>()!.Label!;
        for (var left = StartsIn; left > 0; left--)
        {
            label.UpdateTokenAndRefresh("GAME_STARTS_IN_V2", ("TIME", $"{left}"));
            yield return Wait.Seconds(1);
        }
        label.UpdateTokenAndRefresh("GAME_STARTING_GAME");
    }

    /// <summary>Gives up waiting: a table that closed just before the question came answers nothing.</summary>
    private void GiveUp()
    {
        // A table that has answered says how it ends.
        if (Games.Game?.IsInRematch() == true) return;
        OnFailed();
        Toast.Show("PLAYRE_NOT_AVAILABLE");
    }

    /// <summary>Shows the private table, where the host begins when those who want to have come.</summary>
    private static IEnumerator ShowPrivateTable()
    {
        yield return Wait.Until(() => Games.Game is { } game && game.IsInRematch());
        if (Games.Game is not { } table || !table.IsPrivate()) yield break;
        ResultPopups.Hide();
        RematchPopup.Show();
    }

    private void ProcessRematcRequest(RematchRequestAckPacket request)
    {
        // Who has asked the others for it has said yes, which the line may have lost.
        if (waiting_ != null) Rematches.SendRematchResponse(true);
        else Ask(request, request.Timer < 1 ? UsualOffer : request.Timer);
    }

    private void Ask(RematchRequestAckPacket request, long seconds) =>
        question_ = RematchPlugin.ShowRematchRecieverPopup(request, seconds, "result_screen", Answer, () =>
        {
            // The table says so itself.
            question_ = null;
            DisableRematchButton();
        });

    private void Answer(bool accept)
    {
        question_ = null;
        Rematches.SendRematchResponse(accept);
        if (accept) WaitForOthers();
        else DisableRematchButton();
    }

    private void OnFailed()
    {
        Close();
        DisableRematchButton();
    }

    /// <summary>Ends the offer of a rematch: somebody has declined it, has called their own offer off, or hasn't answered in time.</summary>
    private void OnRematchDecline(RematchDeclineAckPacket answer)
    {
        // At a private table the others can still play.
        if (Games.IsPrivate() || waiting_ == null && question_ == null) return;
        var isByOther = answer.declineSource != DeclineTimeoutSource && answer.Pid != Games.GetMyPlayer()?.Pid;
        if (isByOther && question_ != null)
            TW.StatsController.CountV2("popup", 1, "rematch", "request_cancel_receiver", "", "", Games.getCurrentGameInstanceId());
        Close();
        DisableRematchButton();
        if (isByOther) Log.Tell(Refused, answer.Pid);
    }
}
