namespace Duzu;

/// <summary>
/// Shows two dice that the player has paid for: they tumble until the server has said what they show, tell what each could do, and the one that is tapped is
/// rolled. Whoever lets the time pass sees which of them the server took.
/// </summary>
public sealed class MultiRollLayer : Component
{
    private const float CheckAppears = .25f, CheckSettles = .15f, CheckSize = 2;
    private const float Breath = .3f, BreathPause = .05f;

    private static readonly Powers[] options_ = [Powers.MULTIROLL1, Powers.MULTIROLL2];

    [Bound] private Dice[] diceSlots = [];
    /// <summary>For each die, the sign that says what it could do for the player.</summary>
    [Bound] private SceneObject[] Use = [];
    [Bound] private Picture checkMark = null!;

    private readonly int[] diceValues = new int[options_.Length];
    private bool _selectionLocked;

    protected override void OnCreated()
    {
        for (var i = 0; i < options_.Length; i++)
        {
            var option = i;
            diceSlots[i].SetCustomOnClick(() => { if (!diceSlots[option].isRolling_) OnDiceClicked(option, isTimeOut: false); });
        }
    }

    /// <summary>Shows the dice, as long as there is something to choose from.</summary>
    public void ShowDiceOptions(Game game)
    {
        if (_selectionLocked) return;
        if (!Object.ActiveSelf) Appear(game);
        for (var i = 0; i < options_.Length; i++)
            if (diceValues[i] == 0 && game.GetPowerupDiceOptions(options_[i].Id()) is > 0 and var value) PlayDiceAnimation(i, value);
    }

    /// <summary>Hides the dice when there is nothing to choose from any more. A die that has been marked is still seen for a moment.</summary>
    public void ToggleReset()
    {
        if (!_selectionLocked) Object.SetActive(false);
        else if (!Object.ActiveSelf) _selectionLocked = false;
    }

    private void Appear(Game game)
    {
        Object.SetActive(true);
        ResetCheckMark();
        ApplyPlayerDiceSkinToSlots(game.GetMyPlayer()!);
        for (var i = 0; i < options_.Length; i++)
        {
            diceValues[i] = 0;
            Use[i].SetActive(false);
            diceSlots[i].Frame.Scale = new(1);
            diceSlots[i].TryRolling(chargeAnim: i == 0, diceRollSound: i == 0);
        }
    }

    private void ApplyPlayerDiceSkinToSlots(GamePlayer me)
    {
        foreach (var die in diceSlots) die.SetSkin(me.QuestAssetUsed.GetValueOrDefault("dice", "default"), me.QuestAssetUsedLevel.GetValueOrDefault("dice", 1));
    }

    private void PlayDiceAnimation(int option, int value)
    {
        diceValues[option] = diceSlots[option].DiceValue = value;
        diceSlots[option].AddOnDiceRollCompleteListener(() =>
        {
            ShowUse(option);
            if (option == options_.Length - 1) StartBreathingAnimation();
        });
    }

    private void ShowUse(int option)
    {
        if (GameController.Instance.Game is not { } game || game.GetMyPlayer() is not { } me) return;
        var gain = new LocalSimulationHandler(game, me, _ => { }).GetGain(diceValues[option]);
        Use[option].SetActive(gain != PowerUpNudge.NONE);
        if (gain == PowerUpNudge.NONE) return;
        Use[option].GetComponentInChildren<Picture>()!.Art = gain switch
        {
            PowerUpNudge.POWER_UP_KILL => "Art/skull",
            PowerUpNudge.POWER_UP_HOME => "Art/pawn-home",
            _ => $"Art/pawn-{PlayerColours.NameOf(GameController.Instance.GetColorOfPlayer(me.Index, true))}",
        };
        Use[option].Frame.PunchScale(new(.3f), .3f);
    }

    /// <summary>Lets the dice swell, one after the other.</summary>
    private void StartBreathingAnimation()
    {
        var breath = new Sequence();
        foreach (var die in diceSlots)
            breath.Append(die.Frame.Scale(1.2f, Breath).Ease(Ease.InOutSine)).Append(die.Frame.Scale(.9f, Breath).Ease(Ease.InOutSine))
                .Append(die.Frame.Scale(1, Breath).Ease(Ease.InOutSine)).Wait(BreathPause);
        breath.Loop().Target(this);
    }

    private void StopBreathingAnimation() => Tweens.Kill(this);
    private void ResetCheckMark() => checkMark.Object.SetActive(false);

    /// <summary>Shows the die that the server has rolled for the player.</summary>
    public void OnMultiRollUserTimeout(string id)
    {
        var option = Array.IndexOf(options_, id.ToPower());
        if (Object.IsActive && option >= 0) OnDiceClicked(option, isTimeOut: true);
    }

    private void OnDiceClicked(int option, bool isTimeOut)
    {
        if (_selectionLocked || diceValues[option] == 0) return;
        _selectionLocked = DuzuCache.IsMultiRollUsed = true;
        Object.GetComponentInParent<PowerupLayer>()!.RefreshPowerupLayer(Powers.MULTIROLL1.Id());
        TW.StatsController.CountV2("powerups", diceValues[option], "client_multi_roll_decisions" + (isTimeOut ? "_timeout" : ""), string.Join('_', diceValues),
            $"{GameController.Instance.Game?.CurrentRollIndex}", "powerup_multiroll", GameController.Instance.Game?.InstanceId ?? "");
        SoundManager.Instance.PlayClickSound();
        StopBreathingAnimation();
        for (var i = 0; i < diceSlots.Length; i++) diceSlots[i].Frame.Scale(i == option ? 1.1f : .8f, CheckAppears).Ease(Ease.OutQuad);
        ShowCheckMark(diceSlots[option], () =>
        {
            Object.SetActive(false);
            // The computer may have rolled for the player meanwhile: then this would buy two others.
            if (!isTimeOut && GameController.Instance.Game is { HasDice: true }) InvokeMultiRollSelection(options_[option]);
        });
    }

    private void ShowCheckMark(Dice dice, Action onComplete)
    {
        checkMark.Object.SetActive(true);
        checkMark.Frame.Position = dice.Frame.Position;
        checkMark.Frame.Scale = new(0);
        new Sequence().Append(checkMark.Frame.Scale(CheckSize, CheckAppears).Ease(Ease.OutBack))
            .Append(checkMark.Frame.Scale(1, CheckSettles).Ease(Ease.InOutQuad)).Append(onComplete).Target(checkMark.Frame).OnKill(() =>
            {
                if (!Object.ActiveSelf) return;
                // The line was opened anew before the die was rolled: the player chooses again.
                _selectionLocked = false;
                Object.SetActive(false);
            });
    }

    private static void InvokeMultiRollSelection(Powers power) =>
        GameController.Instance.InputDispatcher.OnDiceClick(GameController.Instance.MyIndex, power.Id());
}
