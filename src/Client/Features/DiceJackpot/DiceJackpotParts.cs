namespace Duzu;

/// <summary>A sum that can be bet on, with what it pays.</summary>
public sealed class DiceJackpotCard : Component
{
    [Bound] private Label RewardText = null!;
    [Bound] private Picture RewardIcon = null!;

    public void ShowReward(long amount, bool isCash) => (RewardText.Text, RewardIcon.Art) = (Utils.GetLocaleNumber(amount), isCash ? "Art/cash" : "Art/coin");

    /// <param name="look">"chosen", "won", "lost", or "" for none.</param>
    public void Look(string look)
    {
        foreach (var state in new[] { "chosen", "won", "lost" }) Object.GetComponent<Looks>()!.Set(state, state == look);
    }
}

/// <summary>The sum of an earlier roll.</summary>
public sealed class DiceJackpotHistory : Component
{
    [Bound] private Label CountVal = null!;

    public void Show(int sum, bool won)
    {
        CountVal.Text = $"{sum}";
        Object.GetComponent<Looks>()!.Set("won", won);
    }
}

/// <summary>A button that changes the bet, faster and faster while it's held.</summary>
public sealed class DiceJackpotStep : Component, IPointerHold, IPointerUp, IPointerExit
{
    private const float Pause = .1f;
    private int times_;

    /// <summary>Whether the button raises the bet (1) or lowers it (-1).</summary>
    public int Steps { get; set; }

    public void OnPointerHold(Touch touch)
    {
        times_ = 0;
        Schedule(Step, 0, Pause);
    }

    public void OnPointerUp(Touch touch)
    {
        if (times_ > 0) Object.GetComponentInParent<DiceJackpotPopup>()!.StopBetChange(Steps);
        times_ = 0;
        CancelAll();
    }

    public void OnPointerExit(Touch touch) => CancelAll();
    protected override void OnDisabled() => CancelAll();

    private void Step() => Object.GetComponentInParent<DiceJackpotPopup>()!.ChangeBet(Steps * ++times_);
}

/// <summary>Explains the chances, and what they pay.</summary>
public sealed class DiceJackpotRulesPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Times = null!;

    public void OnPopupEnable() => Times.Text = $"×{DiceJackpotController.card2Multiplier}";
}
