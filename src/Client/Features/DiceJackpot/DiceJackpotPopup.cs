/*
 * Runs the dice game on screen: choosing a sum, setting a bet, rolling, and showing the result.
 * OnPopupEnable starts afresh, and Rest returns to the idle state after each roll. OnDiceRollClick
 * carries a roll from the press through the server's answer, the landing of the dice and the
 * flying prize to the next Rest. Two fields guard this path: isRolling_ blocks input during a
 * roll, and roll_ lets a waiting roll notice that the popup was closed. The controller keeps the
 * history and the cash turn, which this class only reads and clears.
 */
using Vantor;

namespace Duzu;

/// <summary>Two dice, three sums to bet on, and what came of the last rolls.</summary>
public sealed class DiceJackpotPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const long Step = 500, LargeIncrement = 100_000, Large = 1_000_000;
    private const float LandingTime = .7f, WinTime = 3, LossTime = 2.2f, Patience = 10;
    /// <summary>
    /// Names for statistics, indexed by cardSelected, so their order must match Card with "none" in
    /// front.
    /// </summary>
    private static readonly string[] names_ = ["none", "less_than_7", "equal_to_7", "greater_than_7"];

    [Bound] private Dice Dice1 = null!, Dice2 = null!;
    [Bound] private DiceJackpotCard Card_Lessthan7 = null!, Card_Equalto7 = null!, Card_Greaterthan7 = null!;
    [Bound] private DiceJackpotHistory Past = null!;
    [Bound] private Frame History = null!, WinLayer = null!;
    [Bound] private Label BetAmount = null!, WinLayerBetWinText = null!;
    [Bound] private SceneObject Bet = null!, SelectoptionLayer = null!, LoseLayer = null!, WinLayerCoinIcon = null!, WinLayerCashIcon = null!;
    [Bound] private Button IncreaseBetButton = null!, DecreaseBetButton = null!, DiceRollButton = null!;

    private readonly List<DiceJackpotHistory> past_ = [];
    private long betAmount;
    /// <summary>
    /// 0 for no choice, otherwise the position in Card plus one. The same number goes to the server
    /// as the bet type.
    /// </summary>
    private int cardSelected;
    private bool isRolling_;
    /// <summary>The number of the present roll. When the player has left the popup, nothing more is shown of a roll, also if they come back.</summary>
    private int roll_;

    private Dice[] Die => [Dice1, Dice2];
    private DiceJackpotCard[] Card => [Card_Lessthan7, Card_Equalto7, Card_Greaterthan7];
    private long SumIncrement => betAmount < Large ? Step : LargeIncrement;
    private static DiceJackpotController Controller => DiceJackpotController.Instance;
    private static UserModel Player => UserController.GetCurrentUser()!;

    protected override void OnCreated()
    {
        // The index counts from 0, but 0 means no choice in cardSelected, hence the added one.
        foreach (var (i, card) in Card.Index()) card.Object.GetComponent<Button>()!.Clicked += () => OnCardClick(i + 1);
    }

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "dice_jackpot");
        // Has to come before ShowHistory below, which would otherwise draw the rolls of the last
        // visit.
        Controller.ResetRollsHistory();
        (betAmount, cardSelected) = (Controller.GetDefaultBet(), 0);
        var skin = Player.GetCurrentEquippedAsset(InventoryCardType.DICE) is { Length: > 0 } id ? id : "default";
        foreach (var die in Die)
        {
            // A press on a die does the same as the roll button.
            die.SetCustomOnClick(DiceRollButton.Click);
            die.SetSkin(skin, InventoryController.Instance.GetAssetLevel("dice", skin));
        }
        Follow(UserController.Instance.EconomyUpdated, OnPurseChanged);
        Rest();
        ShowHistory();
        SoundManager.Instance.StopMusic();
    }

    public void OnPopupDisable()
    {
        // Stops the timers for patience and for Rest. Code that awaits can't be cancelled this
        // way; it stops by itself once it sees that roll_ has changed.
        CancelAll();
        isRolling_ = false;
        roll_++;
        SoundManager.Instance.PlayBGMusic();
    }

    private void OnPurseChanged(EconomyUpdateEventArgs change) => UpdateBetAndWinAmount();

    /// <summary>Makes ready for the next roll, on the same sum.</summary>
    private void Rest()
    {
        // Cleared before UpdateBetAndWinAmount, which would otherwise leave the buttons disabled
        // and the middle card on its old prize.
        isRolling_ = false;
        foreach (var die in Die)
        {
            die.DiceValue = 0;
            die.Reset();
            die.ShowDiceValue(0, true);
        }
        ShowChoice();
        UpdateBetAndWinAmount();
    }

    private void ShowChoice()
    {
        foreach (var (i, card) in Card.Index()) card.Look(cardSelected == i + 1 ? "chosen" : "");
        Tell(cardSelected == 0 ? SelectoptionLayer : null);
    }

    /// <summary>Shows below the dice what to do, or what has come of it; null for nothing.</summary>
    private void Tell(SceneObject? layer)
    {
        foreach (var one in new[] { SelectoptionLayer, WinLayer.Object, LoseLayer }) one.SetActive(one == layer);
    }

    /// <summary>
    /// Also runs whenever the purse changes, even in the middle of a roll, so each part has to
    /// respect isRolling_.
    /// </summary>
    private void UpdateBetAndWinAmount()
    {
        BetAmount.Text = Utils.GetLocaleNumber(betAmount);
        DecreaseBetButton.Interactable = !isRolling_ && betAmount > DiceJackpotRoll.MinBetAmount;
        IncreaseBetButton.Interactable = !isRolling_ && betAmount < DiceJackpotRoll.MaxBetAmount;
        DiceRollButton.Interactable = !isRolling_;
        Bet.GetComponent<Looks>()!.Set("dear", !isRolling_ && UserController.Instance.IsInsufficientCurrency(ItemTypes.Coins, betAmount));
        // The outer sums pay double in coins, also on a cash turn: a bet of 500 shows 1,000.
        foreach (var card in new[] { Card_Lessthan7, Card_Greaterthan7 }) card.ShowReward(2 * betAmount, false);
        // A roll on its way pays what the card said before.
        if (!isRolling_)
            Card_Equalto7.ShowReward(Controller.isJackpotCashTurn ? Controller.CalculateCashBet(betAmount) : DiceJackpotController.card2Multiplier * betAmount,
                Controller.isJackpotCashTurn);
        if (Controller.isJackpotCashTurn && !isRolling_) ExplainCash();
    }

    private static void ExplainCash()
    {
        // Variants below 3 leave without setting the flag, so a player who moves to a higher one
        // later still gets the explanation.
        if (DuzuCache.IsJackpotFirstTimeCash || ExperimentController.Variant(ExperimentNames.DICE_JACKPOT_CASH) < 3) return;
        DuzuCache.IsJackpotFirstTimeCash = true;
        TW.StatsController.CountV2("popup", 1, "dice_jackpot_cashinfo");
        ActionShowGenericPopup.Create("DICE_JACKPOT_TITLE", "DICEJACKPOT_CASH_INFO_TOKEN", primaryButtonText: "OKAY_TOKEN").RunAction();
    }

    private void ShowHistory()
    {
        // Only the copies are destroyed. Past is the model they are made from and must stay.
        foreach (var view in past_) view.Object.Destroy();
        past_.Clear();
        foreach (var (sum, won) in Controller.Rolls)
        {
            past_.Add(Views.Copy(Past, History.Object));
            past_[^1].Show(sum, won);
        }
    }

    private void OnCardClick(int card)
    {
        if (isRolling_) return;
        SoundManager.Instance.PlayClickSound();
        cardSelected = card;
        TW.StatsController.CountV2("button", 1, names_[card], "", "", "dice_jackpot");
        ShowChoice();
    }

    private void OnBetAmountIncrease() => ChangeBet(1);
    private void OnBetAmountDecrease() => ChangeBet(-1);

    /// <summary>
    /// Takes the steps one by one, as the size of a step depends on the bet reached. Two steps up
    /// from 999,500 add 500 and then 100,000, giving 1,100,000 if the maximum allows it. Each step
    /// is kept within the limits.
    /// </summary>
    internal void ChangeBet(int steps)
    {
        if (isRolling_) return;
        for (var i = 0; i < Math.Abs(steps); i++)
            betAmount = Math.Clamp(betAmount + Math.Sign(steps) * SumIncrement, DiceJackpotRoll.MinBetAmount, DiceJackpotRoll.MaxBetAmount);
        UpdateBetAndWinAmount();
    }

    /// <summary>Counts, for statistics, that a held button was let go.</summary>
    internal void StopBetChange(int steps) =>
        TW.StatsController.CountV2("button", 1, "bet_select_layer", steps > 0 ? "plus" : "minus", $"{betAmount}", "dice_jackpot");

    private async Task OnDiceRollClick()
    {
        TW.StatsController.CountV2("button", 1, "roll_dices", names_[cardSelected], $"{betAmount}", "dice_jackpot");
        // The press is counted above even when it's ignored here.
        if (isRolling_ || Utils.CheckAndShowOfflinePopup()) return;
        if (cardSelected == 0)
        {
            TW.StatsController.CountV2("debug", 1, "animation_played", "", "true", "", "dice_jackpot");
            SoundManager.Instance.PlaySound(SOUNDS.DICE_JACKPOT_CARDS_SHAKE, SOUNDPOOL.COMMON);
            foreach (var card in Card) Utils.PunchScale(card.Object, .06f, .4f);
            return;
        }
        if (!PurchaseConfirmation.CanPay(ItemTypes.Coins, betAmount, "dicejackpot"))
        {
            TW.StatsController.CountV2("popup", 1, "out_of_currency_popup", "", "", "dice_jackpot");
            return;
        }
        // Set before the first await, so a second press, another card or a changed bet is refused
        // while the request is under way.
        isRolling_ = true;
        // This roll's own number. It's compared with roll_ after each await, because the popup may
        // have closed in the meantime.
        var roll = ++roll_;
        ShowChoice();
        UpdateBetAndWinAmount();
        foreach (var die in Die) die.TryRolling(false, die == Dice1);
        // Read before the request: the answer overwrites isJackpotCashTurn with the state of the
        // next roll, while the win layer needs that of this one.
        var isCashLastTurn = Controller.isJackpotCashTurn && cardSelected == DiceJackpotRoll.Exactly;
        using var arrival = UserController.Instance.Purse.Expect();
        Schedule(EndLastRollStateAndKickUser, Patience);
        var answer = await Controller.OnDiceRollClicked(betAmount, cardSelected);
        // Completed before the check of roll_, so it also happens when the popup has gone by the
        // time the answer comes.
        arrival.Complete();
        if (roll != roll_) return;
        // The answer came in time, so the timer that would close the popup must not fire.
        Cancel(nameof(EndLastRollStateAndKickUser));
        if (answer is not { Success: true, Payload: { } rolled })
        {
            ServerResponseWithError(answer);
            return;
        }
        foreach (var (die, value) in Die.Zip(rolled.rollVal)) die.DiceValue = value;
        // Gives the dice .7 seconds to land, so that the result doesn't show before they do.
        await Tween.Call(LandingTime, static () => { });
        if (roll != roll_) return;
        OnDiceRollServerResponse(rolled, isCashLastTurn);
        if (rolled.won) await ActionFlyNewRewardToHud.Create(arrival, PopupComponent, FlyingReward.Of(arrival.Amount, WinLayer)).Fly();
        // Checked once more, since a prize may have been flying until now. A closed popup must not
        // get a Rest scheduled.
        if (roll == roll_) Schedule(Rest, rolled.won ? WinTime : LossTime);
    }

    private void ServerResponseWithError(ResponsePayload<DiceJackpotResponse> answer)
    {
        // Makes the popup playable again before the message appears, with the chosen card and the
        // bet kept.
        Rest();
        Claim.Explain(answer);
    }

    /// <summary>Ends a roll for which no answer comes. What it wins is the player's all the same.</summary>
    private void EndLastRollStateAndKickUser()
    {
        TW.StatsController.CountV2("debug", 1, "response_timeout_kick", "", "", "dice_jackpot");
        Hide();
        TW.StatsController.CountV2("debug", 6, "reconnect_popup_show");
        Claim.ExplainSilence();
    }

    private void OnDiceRollServerResponse(DiceJackpotResponse roll, bool isCash)
    {
        TW.StatsController.CountV2("debug", 1, roll.won ? "win_msg_shown" : "lost_msg_shown", $"{roll.rollValueSum}", names_[cardSelected],
            "true", "dice_jackpot");
        var outcome = DiceJackpotRoll.Outcome(roll.rollValueSum);
        if (!roll.won) Card[cardSelected - 1].Look("lost");
        // The card of the rolled sum is marked as won even if the player lost. With card 1 chosen
        // and outcome 3, Card[0] looks lost and Card[2] looks won.
        Card[outcome - 1].Look("won");
        Tell(roll.won ? WinLayer.Object : LoseLayer);
        WinLayerBetWinText.Text = Utils.GetLocaleNumber(roll.winAmount);
        WinLayerCashIcon.SetActive(isCash);
        WinLayerCoinIcon.SetActive(!isCash);
        SoundManager.Instance.PlaySound(
            !roll.won ? SOUNDS.DICE_JACKPOT_GAME_LOST : outcome == DiceJackpotRoll.Exactly ? SOUNDS.DICE_JACKPOT_GRAND_WIN : SOUNDS.DICE_JACKPOT_NORMAL_WIN,
            SOUNDPOOL.COMMON);
        if (roll.won) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        // The controller has held this roll since the answer came; drawing it only now keeps the
        // history from giving the result away.
        ShowHistory();
    }

    private void OnInfoButtonClick() => ActionShowPopup.Create(POPUPS.DICE_JACKPOT_RULES_POPUP).RunAction();
}
