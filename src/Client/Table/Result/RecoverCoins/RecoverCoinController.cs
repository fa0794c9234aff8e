namespace Duzu;

/// <summary>Sells back the stake of a lost game for cash, all of it or a part: from the result, or after leaving the table.</summary>
public sealed class RecoverCoinController : AbstractController<RecoverCoinController>
{
    private RecoverCoinMeta? recoverCoinMeta;
    private string gameId_ = "";
    private GamePlayer? leaving_;
    private int holdsFor_;

    /// <summary>The prices of lost coins; null until the server has told them.</summary>
    public RecoverCoinConfigData? Config { get; set; }

    private static int Variant => ExperimentController.Variant(ExperimentNames.DUZU_CASH_TO_COIN_RECOVERY);

    /// <summary>Whether the player is choosing: a line that breaks behind a finished game is no reason to interrupt.</summary>
    public bool isRecoverCoinSectionInteracted => holdsFor_ > 0;
    public bool isEligible => Variant > 1 && Config != null;
    public bool HasRecoverInfo => isEligible && recoverCoinMeta != null;

    protected override void Initialize()
    {
        var games = GameController.Instance;
        Follow(games.GameStarted, OnGameReset);
        Follow(games.GameEnded, Hear);
        Follow(games.Processed, OnProcessed);
    }

    private void OnGameReset(Game game) => (recoverCoinMeta, leaving_, holdsFor_) = (null, null, 0);

    private void Hear(GameEndPacket packet) => OnGameEnd(packet.RoomId, Match.Last.IsTournamentRoom() ? null : packet.recoverCoinMeta);

    /// <param name="game">The id of the game.</param>
    /// <param name="offer">What can be had back; null for nothing.</param>
    public void OnGameEnd(string game, RecoverCoinMeta? offer) => (gameId_, recoverCoinMeta, holdsFor_) = (game, offer, 0);

    private bool IsNewExitFlowEnabled(Game game) =>
        isEligible && !game.IsOfflineGame && !game.IsPrivate()
            && ExperimentController.Variant(ExperimentNames.DUZU_USER_LEAVE_RESULTS) > 1;

    /// <summary>Whether the player stays at the table until the server answers: only it knows whether there is anything to have back.</summary>
    internal bool StaysAfterLeaving()
    {
        var games = GameController.Instance;
        if (games.Game is not { BetAmount: > 0 } game || !IsNewExitFlowEnabled(game) || games.IsReconnecting() || !game.IsActive()
            || game.HasPlayerWon(game.MyIndex))
            return false;
        (leaving_, gameId_) = (game.GetMyPlayer(), game.RoomId);
        ActionShowUserLeaveResults.Create(null, isLoading: true).RunAction();
        return true;
    }

    private void OnProcessed(InGamePacket packet)
    {
        if (packet is not CloseConnectionAckPacket closed || leaving_ is not { } me) return;
        leaving_ = null;
        if (!SceneController.Instance.IsInGame()) return;
        OnGameEnd(gameId_, closed.gameExitData?.recoverCoinMeta);
        if (HasRecoverInfo)
        {
            ActionShowUserLeaveResults.Create(me, isLoading: false).RunAction();
            return;
        }
        PopupController.Instance.HidePopup(POPUPS.GAME_LEAVE_RESULT_POPUP);
        TW.StatsController.CountV2("events", 1, "UserLeaveResultsPopUp", "autoLobby", gameId_);
        GameController.Instance.GotoLobbyInternal();
    }

    /// <summary>Shows the offer of the last game in one of two places, or in none.</summary>
    public void SetRecoverySection(RecoverCoinSection recoverCoinInner, RecoverCoinSection recoverCoinOuter)
    {
        var (place, other) = Variant >= 4 ? (recoverCoinInner, recoverCoinOuter) : (recoverCoinOuter, recoverCoinInner);
        other.Object.SetActive(false);
        place.Object.SetActive(HasRecoverInfo);
        if (HasRecoverInfo) place.SetData(recoverCoinMeta!, Config!);
    }

    /// <summary>Starts anew, with each touch, the time in which the player isn't interrupted. While they are offered more cash, it doesn't run out.</summary>
    public void OnRecoverCoinSectionInteracted()
    {
        var thresholdTime = holdsFor_ = Config!.autoLobbyThresholdTime.thresholdTime;
        Cancel(nameof(isRecoverCoinSectionInteracted));
        Schedule(nameof(isRecoverCoinSectionInteracted), () =>
        {
            var isShopping = PopupController.Instance.IsActive(POPUPS.NEW_INSUFFICIENT_FUNDS_POPUP)
                || PopupController.Instance.IsActive(POPUPS.INSUFFICIENT_FUNDS_POPUP);
            holdsFor_ = isShopping ? thresholdTime : holdsFor_ - 1;
            if (holdsFor_ < 1) Cancel(nameof(isRecoverCoinSectionInteracted));
        }, 1, 1);
    }

    /// <returns>Whether the player has the coins now.</returns>
    public async Task<bool> RecoverCoin(Button button, long coinAmount, long cashAmount, Frame from)
    {
        if (await Claim.Take<RecoverCoinClaimResponse>(button, "/user/recoverCoin",
            new RecoverCoin
            {
                gameId = gameId_, coinAmount = coinAmount, cashAmount = cashAmount, games = UserController.GetCurrentUser()?.GamesPLayed,
            }, from, closes: false,
            new() { Confirm = Take }) is not { } bought)
            return false;
        recoverCoinMeta = null;
        // A rematch asks the seat's purse.
        Utils.ApplyGameEconomyRewardUiEvent(new() { coins = bought.coinAmount, cash = -bought.cashAmount });
        return true;
    }

    private static Task<bool> Take(RecoverCoinClaimResponse bought)
    {
        UserController.Instance.Purse.Pay(0, bought.cashAmount);
        UserController.Instance.Purse.Gain(new(bought.coinAmount, 0, 0));
        return Task.FromResult(true);
    }
}

public sealed class RecoverCoinsFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("RecoverCoinConfiguration", "recoverCoinConfigVersion", "tw:t:RecoverCoinConfigVersion")
        {
            IsExtended = true, Document = "recoverCoinConfig", Version = "recoverCoinConfigVersion",
            Take = prices => RecoverCoinController.Instance.Config = Records.Read<RecoverCoinConfigData>(prices),
        },
    ];

    public override bool StaysAfterLeaving() => RecoverCoinController.Instance.StaysAfterLeaving();
    public override bool ShouldReconnect() => RecoverCoinController.NullableInstance is not { isRecoverCoinSectionInteracted: true };
}
