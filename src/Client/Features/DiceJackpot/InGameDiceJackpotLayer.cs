/*
 * Runs a dice game beside the board: a button shown while a game is active and the machine is
 * eligible, and the layer it opens. The button checks twice a second, places and announces itself,
 * and has the layer closed once the machine may not be shown. A press on roll checks connection
 * and cash, sets HasBlockedGameScene and sends the request; the controller's answer starts the
 * dice animation, its error shows a bubble. Both paths finish in End, which clears that shared
 * flag; while it is set, the layer neither closes nor takes another roll.
 */
using Vantor;

namespace Duzu;

/// <summary>The machine's button beside the board. It introduces itself to whoever doesn't know it.</summary>
public sealed class InGameDiceJackPot : Component
{
    private const float Beat = .5f;

    [Bound] private Button EntryButton = null!;
    [Bound] private InGameDiceJackpotLayer inGameDiceJackpotLayer = null!;
    private ComponentHolder table_ = null!;
    /// <summary>
    /// Set along with the tooltip and used up by the next accepted press, whether that opens or
    /// closes the layer.
    /// </summary>
    private bool ShouldEnableFingerAnimation;

    private static InGameDiceJackPotController Machine => InGameDiceJackPotController.Instance;

    protected override void OnStarted()
    {
        table_ = Object.GetComponentInParent<ComponentHolder>()!;
        Follow(Stage.Reshaped, PlaceAnew);
        Schedule(EnableInGameDiceJackpot, Beat, Beat);
    }

    /// <summary>
    /// Works by polling: each beat asks anew for eligibility and an active game, so a change of
    /// either shows within about half a second.
    /// </summary>
    private void EnableInGameDiceJackpot()
    {
        var isHere = Machine.IsIngameDiceJackpotEligibleToShow() && GameController.Instance.IsActive();
        EntryButton.Object.SetActive(isHere);
        if (isHere) table_.InGameHudComponent.Layout.PlaceBesideAdvice(EntryButton.Frame, -1);
        else inGameDiceJackpotLayer.OnGameEndResultScreen();
        // The machine's data is read only once isHere holds. Last shown at 1000 with a resurface
        // time of 600, the tooltip is held back at 1599 and may come again at 1600.
        if (!isHere || LobbyAutoShowScheduler.IsNewcomer
            || DuzuCache.GetLastShownInGameDiceJackpotTooltip() + Machine.InGameDiceJackPotData!.toolTipResurfaceTime > Utils.SecondsNow())
            return;
        // Stored before the tooltip is asked for, so that the following beats find a fresh time
        // and hold it back.
        DuzuCache.SetLastShownInGameDiceJackpotTooltip(Utils.SecondsNow());
        TW.StatsController.CountV2("popup", 1, "show", "match_n_win_tool_tip", "", "", GameController.Instance.Game?.InstanceId ?? "");
        ShouldEnableFingerAnimation = true;
        table_.InGameHudComponent.MentionBetweenTurns(EntryButton.Object, "MATCH_AND_WIN_CASH");
    }

    /// <summary>Finds the machine's place: in an upright window it stands between the buttons.</summary>
    private void PlaceAnew()
    {
        if (!EntryButton.Object.ActiveSelf) return;
        table_.InGameHudComponent.Layout.PlaceBesideAdvice(EntryButton.Frame, -1);
        inGameDiceJackpotLayer.Place();
    }

    private void OnEntryPressed()
    {
        // A press during a roll is dropped here, before the finger flag is cleared.
        if (Machine.HasBlockedGameScene) return;
        SoundManager.Instance.PlayClickSound();
        if (inGameDiceJackpotLayer.IsOpen) inGameDiceJackpotLayer.Close();
        else inGameDiceJackpotLayer.Initialize(ShouldEnableFingerAnimation);
        ShouldEnableFingerAnimation = false;
    }
}

/// <summary>The dice machine beside the board: above, the dice that win; below, the player's own roll.</summary>
public sealed class InGameDiceJackpotLayer : Component
{
    /// <summary>
    /// Tumble is the time between two random faces. Play counts in whole steps of it, so the first
    /// die changes 9 times (.63 seconds for a TumbleTime of .6) and each later one 3 times (.21 for
    /// .2).
    /// </summary>
    private const float diceRollInterval = .2f, finalAnimationDelay = .5f, stateResetDelay = .2f, Tumble = .07f, TumbleTime = .6f, ShownFor = 1.2f;
    private const int CashIcons = 20;

    [Bound] private Button RollButton = null!, AnywhereCloseButton = null!;
    [Bound] private SceneObject inGameMain = null!, errorBubble = null!;
    [Bound] private Frame FTUEFinger = null!, cashImage = null!;
    [Bound] private Picture[] expectedDiceRollSlots = [], rolledDiceRollSlots = [];
    [Bound] private Frame[] rolledDicesFrame = [], ticks = [], crosses = [];
    [Bound] private Label RewardText = null!;

    private ComponentHolder table_ = null!;
    private bool fingerAnimationPlayedOnce;
    /// <summary>
    /// The finger's X at the start, restored before the ping-pong move begins.
    /// </summary>
    private float fingerAt_;
    private Routine? bubble_;

    private static InGameDiceJackPotController Machine => InGameDiceJackPotController.Instance;

    protected override void OnStarted()
    {
        table_ = Object.GetComponentInParent<ComponentHolder>()!;
        fingerAt_ = FTUEFinger.AnchoredPosition.X;
        Follow(Machine.PlayGameResponseAction, PlayAnimation);
        Follow(Machine.errorAction, EnableErrorBubble);
    }

    protected override void OnEnabled() => Stage.Pointers.Back += GoBack;
    protected override void OnDisabled() => Stage.Pointers.Back -= GoBack;

    /// <summary>Closes the machine for Escape, unless something lies above it.</summary>
    private bool GoBack()
    {
        // During a roll Close returns without closing, but the answer to Escape is still true.
        if (!IsOpen || PopupController.Instance.IsAnyPopupActive() || table_.InGameHudComponent.BurgerMenu.IsBurgerMenuOpen) return false;
        Close();
        return true;
    }

    protected override void OnDestroyed()
    {
        // The flag lives in the controller, so a layer destroyed in the middle of a roll must
        // clear it, or the next layer could neither roll nor close.
        if (InGameDiceJackPotController.NullableInstance is not { } machine) return;
        machine.HasBlockedGameScene = false;
    }

    public bool IsOpen => inGameMain.ActiveSelf;

    /// <param name="shouldEnableFingerAnimation">Whether the player sees it for the first time.</param>
    public void Initialize(bool shouldEnableFingerAnimation)
    {
        // Comes first, because Place, called by InitializeDicesAndTexts, does nothing until IsOpen
        // is true.
        inGameMain.SetActive(true);
        AnywhereCloseButton.Object.SetActive(true);
        Count("popup", 1, "show");
        InitializeDicesAndTexts();
        PlayFinger(shouldEnableFingerAnimation);
    }

    /// <summary>Shows once where to tap.</summary>
    private void PlayFinger(bool shouldEnableFingerAnimation)
    {
        var isShown = shouldEnableFingerAnimation && !fingerAnimationPlayedOnce;
        FTUEFinger.Object.SetActive(isShown);
        if (!isShown) return;
        fingerAnimationPlayedOnce = true;
        FTUEFinger.AnchoredPosition = FTUEFinger.AnchoredPosition with { X = fingerAt_ };
        UiAnimations.PlayPingPongMoveX(FTUEFinger);
    }

    /// <summary>Closes the machine, also by a tap beside it; a roll is seen to its end.</summary>
    public void Close()
    {
        if (Machine.HasBlockedGameScene || !inGameMain.ActiveSelf) return;
        Count("popup", 1, "hide");
        ForceClose();
    }

    /// <summary>Closes the machine, as the game is over or has none; a roll is seen to its end.</summary>
    public void OnGameEndResultScreen()
    {
        // The button calls this on each beat while it is hidden, so a layer held open by a roll
        // closes on the first beat after End. Unlike Close, it counts no statistic.
        if (!Machine.HasBlockedGameScene) ForceClose();
    }

    private void ForceClose()
    {
        inGameMain.SetActive(false);
        AnywhereCloseButton.Object.SetActive(false);
    }

    /// <summary>
    /// Needs InGameDiceJackPotData to be there. The target goes out as text, such as target_3_5_1;
    /// a missing offer or a cost of zero counts as a free roll.
    /// </summary>
    private static void Count(string counter, int count, string kingdom) =>
        TW.StatsController.CountV2(counter, count, kingdom, "match_n_win", "target_" + Machine.InGameDiceJackPotData!.expectedRoll,
            Machine.InGameDiceJackPotData.clientConfig is { cost: > 0 } ? "paid_roll" : "free_roll", GameController.Instance.Game?.InstanceId ?? "");

    public void Place()
    {
        if (IsOpen && table_.InGameHudComponent.Layout.PlaceAtOwnSeat(inGameMain.Frame)) inGameMain.Frame.Height = 216;
    }

    /// <summary>
    /// Brings the machine to its state before a roll, with marks hidden and the button on. Needs
    /// both the data and its clientConfig.
    /// </summary>
    private void InitializeDicesAndTexts()
    {
        Place();
        var (data, offer) = (Machine.InGameDiceJackPotData!, Machine.InGameDiceJackPotData!.clientConfig!);
        // A roll is written as faces joined by underscores. With three slots, 3_5 gives the faces
        // 3, 5 and, for the missing third, 1. One index walks the slot and mark arrays, so none
        // may be shorter than expectedDiceRollSlots.
        var faces = data.expectedRoll.Split('_');
        for (var i = 0; i < expectedDiceRollSlots.Length; i++)
        {
            (expectedDiceRollSlots[i].Art, rolledDiceRollSlots[i].Art) = ($"Art/die-{faces.ElementAtOrDefault(i) ?? "1"}", "Art/die-rolling");
            foreach (var mark in new[] { rolledDicesFrame[i], ticks[i], crosses[i] }) mark.Object.SetActive(false);
        }
        RewardText.Text = Utils.GetLocaleNumber(offer.rewards.cash);
        var price = offer.cost > 0 ? $"<sprite name=\"cash\">\u00A0{offer.cost}" : LanguageManager.Instance.GetText("DICE_MACHINE_FREE");
        RollButton.Label!.UpdateTextAndRefresh($"{LanguageManager.Instance.GetText("ROLL_TOKEN")} {price}");
        RollButton.Interactable = true;
    }

    private void OnRollPressed()
    {
        // Checked in this order, so a press during a roll brings up no offline popup; without an
        // own player at the table nothing is sent.
        if (Machine.HasBlockedGameScene || Utils.CheckAndShowOfflinePopup() || GameController.Instance.Game?.GetMyPlayer() is not { } me) return;
        var cost = Machine.InGameDiceJackPotData!.clientConfig!.cost;
        SoundManager.Instance.PlayClickSound();
        if (me.Cash < cost)
        {
            ActionShowInsufficientFundsPopup.Create("cash", cost, false, "dicejackpot").RunAction();
            return;
        }
        // Must come before Begin, as it turns the roll button on and Begin turns it off.
        InitializeDicesAndTexts();
        Begin();
        Count("button", 1, "roll");
        Machine.SendPlayRequest();
    }

    private void Begin()
    {
        (Machine.HasBlockedGameScene, RollButton.Interactable) = (true, false);
        // The board below can be used: the game goes on meanwhile.
        AnywhereCloseButton.Object.SetActive(false);
        FTUEFinger.Object.SetActive(false);
    }

    private void PlayAnimation(DiceJackpotClientResponse rolled)
    {
        // The wait for the answer may have been given up already.
        Begin();
        StartRoutine(Play(rolled));
    }

    private void EnableErrorBubble()
    {
        errorBubble.Frame.Position = inGameMain.Frame.Position + new System.Numerics.Vector2(0, 180);
        // Stopped first, or two routines would fade the same bubble when errors follow each other
        // quickly.
        bubble_?.Stop();
        bubble_ = StartRoutine(UiAnimations.ShowAndFadeRoutine(errorBubble));
        End();
    }

    private System.Collections.IEnumerator Play(DiceJackpotClientResponse rolled)
    {
        // Taken before the first wait, so marks and statistic use the same target even if the
        // controller's data changes while the dice tumble.
        var family = Machine.InGameDiceJackPotData!.clientConfig is { cost: > 0 } ? "paid_roll" : "free_roll";
        var (asked, faces) = (Machine.InGameDiceJackPotData!.expectedRoll.Split('_'), rolled.playedDiceRoll.Split('_'));
        SoundManager.Instance.PlaySound(SOUNDS.DICE_ROLL, SOUNDPOOL.GAME);
        for (var i = 0; i < faces.Length; i++)
        {
            for (var time = 0f; time < (i == 0 ? TumbleTime : diceRollInterval); time += Tumble)
            {
                // The dice from i on have not settled and tumble together. Next leaves out its
                // upper bound, so faces run from 1 to 6.
                for (var die = i; die < faces.Length; die++) rolledDiceRollSlots[die].Art = $"Art/die-{Random.Shared.Next(1, 7)}";
                yield return Wait.Seconds(Tumble);
            }
            // Compared by place: asked 3_5_1 and rolled 3_1_5 give one tick and two crosses. The
            // marks decide nothing; whether the player won is read from userWon.
            var isRight = faces[i] == asked.ElementAtOrDefault(i);
            rolledDiceRollSlots[i].Art = $"Art/die-{faces[i]}";
            rolledDicesFrame[i].Object.GetComponent<Looks>()!.Set("missed", !isRight);
            foreach (var mark in new[] { rolledDicesFrame[i], isRight ? ticks[i] : crosses[i] }) mark.Object.SetActive(true);
        }
        yield return Wait.Seconds(finalAnimationDelay);
        TW.StatsController.CountV2("game_dice_roll", rolled.userWon ? 1 : 0, "match_n_win", "result_" + rolled.playedDiceRoll,
            "target_" + string.Join('_', asked), family, GameController.Instance.Game?.InstanceId ?? "");
        if (rolled.userWon) yield return StartRewardAnimation();
        ActionUpdateInGameHud.Create().RunAction();
        yield return Wait.Seconds(rolled.userWon ? stateResetDelay : ShownFor);
        End();
    }

    /// <summary>Lets what was won fly to the cash that the player has at the table.</summary>
    private System.Collections.IEnumerator StartRewardAnimation()
    {
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        if (PopupPool.instance?.HUDLayer is { } layer)
            yield return CoinFlight.Start(layer, "Art/cash", cashImage.Position, table_.InGameHudComponent.CashLeftLayer.Frame, CashIcons);
    }

    private void End()
    {
        Machine.HasBlockedGameScene = false;
        AnywhereCloseButton.Object.SetActive(IsOpen);
        // Without an offer the dice stay as they are, since InitializeDicesAndTexts reads
        // clientConfig without checking it.
        if (IsOpen && Machine.InGameDiceJackPotData?.clientConfig != null) InitializeDicesAndTexts();
    }
}
