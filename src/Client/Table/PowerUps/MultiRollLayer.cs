namespace Duzu;

/// <summary>
/// Two dice that the player has paid for: they tumble until the server has said what they show, tell what each could do, and the one that is
/// tapped is thrown. Whoever lets the time pass sees which of them the server took.
/// </summary>
public sealed class MultiRollLayer : Component
{
    private const float CheckAppears = .2f, CheckSettles = .14f, CheckSize = 1.5f;
    private const float Breath = .3f, BreathPause = .05f;

    private static readonly Powers[] options_ = [Powers.MULTIROLL1, Powers.MULTIROLL2];

    [Bound] private Dice[] Die = [];
    /// <summary>What a pawn could do with that die.</summary>
    [Bound] private SceneObject[] Use = [];
    [Bound] private Picture CheckMark = null!;
    [Bound] private Frame Info = null!, Row = null!;

    private readonly int[] values_ = new int[options_.Length];
    private bool isChosen_;

    protected override void OnCreated()
    {
        for (var i = 0; i < options_.Length; i++)
        {
            var option = i;
            Die[i].onDiceClickAction = () => { if (!Die[option].isRolling_) Choose(option, isTimeOut: false); };
        }
    }

    /// <param name="isHigh">The sentence stands above the dice, not before them.</param>
    public void Arrange(bool isHigh)
    {
        if (isHigh) Info.Stretch(32, 250, 32, 24);
        else Info.Stretch(36, 20, 470, 20);
        Row.AnchorMin = Row.AnchorMax = Row.Pivot = isHigh ? new(.5f, 0) : new(1, .5f);
        Row.AnchoredPosition = isHigh ? new(0, 48) : new(-16, 4);
    }

    /// <summary>As long as there is something to choose from.</summary>
    public void Offer(Game game)
    {
        if (isChosen_) return;
        if (!Object.ActiveSelf) Appear(game);
        for (var i = 0; i < options_.Length; i++)
            if (values_[i] == 0 && game.GetPowerupDiceOptions(options_[i].Id()) is > 0 and var value) Land(i, value);
    }

    /// <summary>There is nothing to choose from any more. A die that has been marked is still seen for a moment.</summary>
    public void Withdraw()
    {
        if (!isChosen_) Object.SetActive(false);
        else if (!Object.ActiveSelf) isChosen_ = false;
    }

    private void Appear(Game game)
    {
        Object.SetActive(true);
        CheckMark.Object.SetActive(false);
        var me = game.GetMyPlayer()!;
        for (var i = 0; i < options_.Length; i++)
        {
            values_[i] = 0;
            Use[i].SetActive(false);
            Die[i].Frame.Scale = new(1);
            Die[i].SetSkin(me.QuestAssetUsed.GetValueOrDefault("dice", "default"), me.QuestAssetUsedLevel.GetValueOrDefault("dice", 1));
            Die[i].TryRolling(chargeAnim: i == 0, diceRollSound: i == 0);
        }
    }

    private void Land(int option, int value)
    {
        values_[option] = Die[option].DiceValue = value;
        Die[option].AddOnDiceRollCompleteListener(() =>
        {
            ShowUse(option);
            if (option == options_.Length - 1) Breathe();
        });
    }

    private void ShowUse(int option)
    {
        if (GameController.Instance.Game is not { } game || game.GetMyPlayer() is not { } me) return;
        var gain = new LocalSimulationHandler(game, me, _ => { }).GetGain(values_[option]);
        Use[option].SetActive(gain != PowerUpNudge.NONE);
        if (gain == PowerUpNudge.NONE) return;
        Use[option].GetComponentInChildren<Picture>()!.Art = gain switch { PowerUpNudge.POWER_UP_KILL => "Art/skull", PowerUpNudge.POWER_UP_HOME => "Art/pawn-home", _ => $"Art/pawn-{PlayerColours.NameOf(GameController.Instance.GetColorOfPlayer(me.Index, true))}" };
        Use[option].Frame.PunchScale(new(.3f), .3f);
    }

    /// <summary>The dice swell one after the other.</summary>
    private void Breathe()
    {
        var breath = new Sequence();
        foreach (var die in Die)
            breath.Append(die.Frame.Scale(1.1f, Breath).Ease(Ease.InOutSine)).Append(die.Frame.Scale(1, Breath).Ease(Ease.InOutSine)).Wait(BreathPause);
        breath.Loop().Target(this);
    }

    /// <summary>The server has thrown that one for the player.</summary>
    public void OnMultiRollUserTimeout(string id)
    {
        var option = Array.IndexOf(options_, id.ToPower());
        if (Object.IsActive && option >= 0) Choose(option, isTimeOut: true);
    }

    private void Choose(int option, bool isTimeOut)
    {
        if (isChosen_ || values_[option] == 0) return;
        isChosen_ = true;
        if (!isTimeOut) DuzuCache.IsMultiRollUsed = true;
        TW.StatsController.CountV2("powerups", values_[option], "client_multi_roll_decisions" + (isTimeOut ? "_timeout" : ""), string.Join('_', values_), "", "powerup_multiroll", GameController.Instance.Game?.InstanceId ?? "");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        Tweens.Kill(this);
        for (var i = 0; i < Die.Length; i++) Die[i].Frame.Scale(i == option ? 1.1f : .8f, CheckAppears).Ease(Ease.OutQuad);
        CheckMark.Object.SetActive(true);
        CheckMark.Frame.Position = Die[option].Frame.Position;
        CheckMark.Frame.Scale = new(0);
        new Sequence().Append(CheckMark.Frame.Scale(CheckSize, CheckAppears).Ease(Ease.OutBack)).Append(CheckMark.Frame.Scale(1, CheckSettles).Ease(Ease.InOutQuad)).Append(() =>
        {
            Object.SetActive(false);
            if (!isTimeOut) Throw(options_[option]);
        }).Target(CheckMark.Frame);
    }

    private static void Throw(Powers power) => GameController.Instance.InputDispatcher.OnDiceClick(GameController.Instance.MyIndex, power.Id());
}
