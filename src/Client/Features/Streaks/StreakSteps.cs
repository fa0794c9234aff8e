/*
 * Brings the streak card at the table up to date with one state that the server has sent.
 * ActionUpdateInGameStreakUI compares that state with the card on show: it adds a card, updates
 * it, or hands over to ActionInGameStreakMilestoneTransition when the milestone has changed. The
 * controller counts changes that are still unseen and holds the game's result for them, so each
 * branch ends in OnSeen, called directly or passed on as a callback.
 */
namespace Duzu;

/// <summary>Shows what has changed the player's streak, when the move that did has been seen.</summary>
public sealed class ActionUpdateInGameStreakUI : BoardAction
{
    /// <summary>
    /// The state is kept from the time of creation, because the controller's CurrentState may have
    /// moved on when this action gets its turn.
    /// </summary>
    private InGameStreakStateData _capturedState = new();

    public static ActionUpdateInGameStreakUI Create(InGameStreakStateData state) => new() { _capturedState = state };
    public override bool IsQueueable() => true;

    private static InGameStreakController Streaks => InGameStreakController.Instance;

    /// <summary>
    /// Completes as soon as the change is handed to the card, without waiting for the card's
    /// animations; it is OnSeen that tells when those are through.
    /// </summary>
    public override void Start()
    {
        if (HasBoard && Streaks.CurrentConfig is { } config) Show(config);
        else
        {
            // The rewards are the player's already: their seat only has to show them.
            if (_capturedState.rewards != null) ActionController.Instance.RunActionInNextFrame(ActionUpdateInGameHud.Create());
            Streaks.OnSeen();
        }
        OnComplete();
    }

    private void Show(InGameStreakConfigModel config)
    {
        var (state, card) = (_capturedState, Streaks.CurrentInGameStreakCardUI);
        if (!card.Exists())
        {
            // AddCard may give null, after the last milestone for example. The change still counts
            // as seen, or the result would wait for nothing.
            Streaks.CurrentInGameStreakCardUI = AddCard(state);
            Streaks.CurrentInGameStreakCardUI?.AnimateInFromRight();
            Streaks.OnSeen();
        }
        else if (state.currentMilestoneIndex != card!.CurrentStateData.currentMilestoneIndex)
        {
            var next = AddCard(state);
            // Hidden until the transition slides it in, while the full card is still on show.
            next?.Object.SetActive(false);
            // Set before the transition runs, so that a state arriving meanwhile is compared with
            // the new card and doesn't start a second transition.
            Streaks.CurrentInGameStreakCardUI = next;
            Run(ActionInGameStreakMilestoneTransition.Create(card, next, state, config.GetMoveTokenCount(state.move)));
        }
        else
        {
            card.UpdateState(state);
            if (state.streakState == StreakState.VALID_MOVE)
            {
                // The card gets OnSeen as a callback, so the change stays unseen until the card
                // has come to it.
                card.EnqueuePerformedAction(state.move, config.GetMoveTokenCount(state.move), Streaks.OnSeen);
                ExplainOnce(card.Object.Parent!);
            }
            else if (state.streakState == StreakState.DECAY_APPLIED && config.decay is { } decay) card.ShowDecayAction(decay, Streaks.OnSeen);
            else
            {
                // A warning takes no tokens yet; it only names the penalty, or 0 where the table
                // has no decay rules.
                if (state.streakState == StreakState.DECAY_WARNING) card.ShowDecayWarning(config.decay?.zeroSpPenalty ?? 0);
                Streaks.OnSeen();
            }
        }
    }

    /// <summary>Explains streaks once, when there is a flame to look at. In the first two games there is enough to learn.</summary>
    private void ExplainOnce(SceneObject flames)
    {
        // An unknown user counts as too new. With GamesPLayed at 2 nothing is explained; at 3 it
        // is.
        if (DuzuCache.StreakInfoShown || UserController.GetCurrentUser() is not { GamesPLayed: > 2 }) return;
        DuzuCache.StreakInfoShown = true;
        PersistentComponent!.InGameHudComponent.MentionBetweenTurns(flames, "IGS_HINT");
    }

    /// <summary>Adds the card of the next milestone; null after the last one.</summary>
    private InGameStreakCardUI? AddCard(InGameStreakStateData state)
    {
        // Also null when the table has no InGameStreakPlace to hold a card.
        if (Streaks.GetMilestoneConfig(state) is not { } milestone
            || PersistentComponent!.Object.GetComponentInChildren<InGameStreakPlace>(true) is not { } place)
            return null;
        var card = place.CreateCard();
        card.Setup(milestone, state);
        return card;
    }
}

/// <summary>Shows that a milestone is full: it pays, and the next one takes its place.</summary>
public sealed class ActionInGameStreakMilestoneTransition : BoardAction
{
    /// <summary>
    /// Both delays count from Start: the move shows after 1, the cards change places after 3, and
    /// the change is seen at 3 + .3 = 3.3.
    /// </summary>
    private const float ActionAnimationDuration = 1, MilestoneTransitionDelay = 3, CardSlideDuration = .3f;

    private InGameStreakCardUI _previousCardUI = null!;
    private InGameStreakCardUI? _nextCardUI;
    private InGameStreakStateData state_ = new();
    private int tokens_;

    public static ActionInGameStreakMilestoneTransition Create(InGameStreakCardUI previous, InGameStreakCardUI? next, InGameStreakStateData state,
        int tokens) =>
        new() { _previousCardUI = previous, _nextCardUI = next, state_ = state, tokens_ = tokens };

    public override void Start()
    {
        _previousCardUI.Fill();
        if (state_.rewards is { } rewards) ShowPayment(rewards);
        // The callback is empty because Exchange reports this change; passing OnSeen here too
        // would count it twice.
        _previousCardUI.Schedule(() => _previousCardUI.EnqueuePerformedAction(state_.move, tokens_, static () => { }), ActionAnimationDuration);
        _previousCardUI.Schedule(Exchange, MilestoneTransitionDelay);
    }

    private void Exchange()
    {
        _previousCardUI.AnimateOutToLeft();
        // There is no next card after the last milestone, and it may have been destroyed during
        // the delay.
        if (_nextCardUI is { } next && next.Exists())
        {
            next.Object.SetActive(true);
            next.AnimateInFromRight();
        }
        After(CardSlideDuration, InGameStreakController.Instance.OnSeen);
    }

    /// <summary>
    /// Coins and cash were added to the player when the message came, so their flights are only for
    /// show, and the HUD is refreshed when a flight ends. An amount of zero starts no flight.
    /// </summary>
    private void ShowPayment(JSONNode rewards)
    {
        Play("Sounds/Streak/StreakWin");
        var (hud, from) = (PersistentComponent!.InGameHudComponent, _previousCardUI.RewardVisual.Frame);
        foreach (var (amount, art, purse) in new[] { (rewards["coins"].Long, "Art/coin", hud.CoinLabel), (rewards["cash"].Long, "Art/cash", hud.CashLabel) })
            if (amount > 0)
                CoinFlight.Start(PersistentComponent.WorldCanvas, art, from.Position, purse.Frame, amount).OnKill(() => Run(ActionUpdateInGameHud.Create()));
        // Unlike coins and cash, power-ups are applied here, when the flight completes. One icon
        // flies, whatever the number.
        if (rewards["powerup"].Long > 0 && PersistentComponent.PowerupLayer.GetMainButton() is { } powerUps)
            CoinFlight.Start(PersistentComponent.WorldCanvas, _previousCardUI.RewardVisual.Art, from.Position, powerUps, 1)
                .OnComplete(() => Utils.ApplyPowerupGameRewardUiEvent(DuzuRewards.FromJson(rewards)));
        if (rewards["xp"].Long is > 0 and var xp) Run(ActionXpFlyAnimation.Create(MyIndex, from.Position, xp, 0));
    }
}
