namespace Duzu;

/// <summary>The card of a player who may play again, with what they say to it.</summary>
public sealed class RematchCard : Component
{
    [Bound] private Label Name = null!;
    [Bound] private Portrait ProfileComponent = null!;
    [Bound] private SceneObject AcceptLayer = null!;
    [Bound] private SceneObject RejectLayer = null!;
    [Bound] private SceneObject WaitingLayer = null!;
    /// <summary>Whether an answer is awaited. At a private table the computer gives none: the host begins with or without it.</summary>
    private bool answers_;

    public void Initialize(GamePlayer player, bool isSelf)
    {
        answers_ = !player.IsComputer || !GameController.Instance.IsPrivate();
        if (isSelf) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(player.Name);
        ProfileComponent.Show(player.Pid, player.SnAvt);
        UpdateStatus(player.RematchStatus);
    }

    public void UpdateStatus(RematchStatus status)
    {
        AcceptLayer.SetActive(status == RematchStatus.ACCEPT);
        RejectLayer.SetActive(status == RematchStatus.REJECT);
        WaitingLayer.SetActive(answers_ && status == RematchStatus.PENDING);
    }
}

/// <summary>Shows who would play again, and what each has answered.</summary>
public abstract class RematchPopupWithPlayerStatus : PopupBase
{
    [Bound] private RematchCard[] RematchCards = null!;
    [Bound] protected SceneObject WaitingTextLayer = null!;
    [Bound] protected Button StartButton = null!;

    protected Dictionary<string, RematchCard> pidToCardMapping_ { get; } = [];
    protected Dictionary<string, RematchStatus> pidToStatusMapping_ { get; } = [];

    protected int CountOf(RematchStatus status) => pidToStatusMapping_.Count(player => player.Value == status);

    protected override void OnCreated() => StartButton.Clicked += OnStartPressed;

    /// <param name="pids">The players, four at most.</param>
    /// <param name="expireTime">The end of the offer, by <see cref="Utils.SteadyNow"/>.</param>
    public virtual void Initialize(List<string> pids, long expireTime)
    {
        if (GameController.Instance.Game is not { } game) return;
        pidToCardMapping_.Clear();
        pidToStatusMapping_.Clear();
        Views.ShowEach(pids.Select(game.GetPlayerById).OfType<GamePlayer>(), RematchCards, (player, card) =>
        {
            card.Initialize(player, player == game.GetMyPlayer());
            pidToCardMapping_[player.Pid] = card;
            pidToStatusMapping_[player.Pid] = player.RematchStatus;
        });
        CheckAndUpdateActionButton();
    }

    public void UpdateStatus(string pid, RematchStatus status)
    {
        SoundManager.Instance.PlayClickSound();
        if (pidToCardMapping_.TryGetValue(pid, out var card))
        {
            card.UpdateStatus(status);
            pidToStatusMapping_[pid] = status;
        }
        CheckAndUpdateActionButton();
    }

    protected abstract void CheckAndUpdateActionButton();
    protected abstract void OnStartPressed();
}

/// <summary>Shows that the player has asked the opponent for another game: both wait for the answer.</summary>
public sealed class RematchSenderPopup : RematchPopupWithPlayerStatus, IPopupDisable
{
    [Bound] private TimerPanel timerPanel = null!;
    [Bound] private Label WaitingText = null!;
    private ActionShowGenericPopup? question_;

    private static void Count(string classs, string family = "") =>
        TW.StatsController.CountV2("popup", 1, "rematch", "request_send", classs, family, GameController.Instance.getCurrentGameInstanceId());

    public override void Initialize(List<string> pids, long expireTime)
    {
        Count("initiate");
        base.Initialize(pids, expireTime);
        timerPanel.Object.SetActive(true);
        timerPanel.Init(new() { EndTimeMs = expireTime, TimerToken = "GLOBAL_TIMER_EX", OnTimerEnd = OnTimerEnd });
    }

    public void OnPopupDisable()
    {
        timerPanel.Object.SetActive(false);
        // There is nothing to call off any more.
        question_?.Withdraw();
    }

    private void OnTimerEnd()
    {
        Count("rejected", "timerEnd");
        Hide();
    }

    protected override void CheckAndUpdateActionButton()
    {
        var (accepted, players) = (CountOf(RematchStatus.ACCEPT), pidToCardMapping_.Count);
        // One is enough: the others don't play without them.
        if (CountOf(RematchStatus.REJECT) > 0)
        {
            Count("rejected", "recieverDeclined");
            Hide();
            return;
        }
        // The result's button counts down to the game.
        if (players > 0 && accepted == players) Hide();
        else WaitingText.UpdateTokenAndRefresh("WAITING_FOR_RESPONSE");
    }

    public override bool OnBack()
    {
        OnStartPressed();
        return true;
    }

    /// <summary>Calls the rematch off.</summary>
    protected override void OnStartPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        question_ = ActionShowGenericPopup.Create("REMATCH_TOKEN", "REMATCH_CANCEL_CONFIRMATION", () =>
        {
            TW.StatsController.CountV2("button", 1, "rematch_cancel", "", "", "", GameController.Instance.getCurrentGameInstanceId());
            GameController.Instance.RematchPlugin.SendRematchResponse(false);
            Hide();
        }, null, "YES_TEXT_TOKEN", "NO_TEXT_TOKEN", twoButtons: true);
        question_.RunAction();
    }
}
