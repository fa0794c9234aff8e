namespace Duzu;

public enum PowerUpState { DISABLE = 0, READY = 1, ENABLE = 2 }

/// <summary>A power-up that waits for the next roll: the die is charged, and flares as it is rolled.</summary>
public sealed partial class PlayerComponent
{
    [Bound] private SceneObject DiceChargeAnim = null!;
    [Bound] private SceneObject DicePoweredRollAnim = null!;
    [Bound] private ParticleEmitter particleEffect = null!;

    private PowerUpState m_powerUpState;
    private Voice? m_optionSelectedLoopSound;
    private bool playDiceChargeSound;

    public void EnableChargeAnim(bool enable)
    {
        m_powerUpState = enable ? PowerUpState.READY : PowerUpState.DISABLE;
        if (GameController.Instance.IsMyTurn() && enable && !playDiceChargeSound)
        {
            playDiceChargeSound = true;
            StopChargeDiceSound();
            m_optionSelectedLoopSound = SoundManager.Instance.PlaySoundSync(SOUNDS.POWER_UP_OPTION_SELECTED_LOOP, SOUNDPOOL.GAME, loop: true);
        }
        DiceRef.EnableChargeAnim(enable);
        DiceChargeAnim.SetActive(enable);
    }

    /// <param name="val">False lets the next charge be heard again.</param>
    public void SetDiceChargeSound(bool val)
    {
        playDiceChargeSound = val;
        StopChargeDiceSound();
    }

    /// <summary>Shows or hides the die. A hidden die takes no taps, but a roll that has begun goes on.</summary>
    public void OverrideDiceHoderVisibility(bool visible)
    {
        var holder = DiceHolder.GetComponent<CanvasGroup>() ?? DiceHolder.AddComponent<CanvasGroup>();
        (holder.Opacity, holder.BlocksPointer) = (visible ? 1 : 0, visible);
    }

    public void StopChargeDiceSound() => m_optionSelectedLoopSound?.Stop();

    private static bool HasPoweredRolls =>
        UserController.Instance.EligibleFor2026Exps || ExperimentController.Variant(ExperimentNames.DUZU_POWERUP_V2) > 1;

    /// <returns>Whether the roll flares.</returns>
    public bool CheckAndEnablePoweredRollAnim(string powerid)
    {
        SetDiceChargeSound(false);
        if (m_powerUpState == PowerUpState.DISABLE || powerid == "0" || !HasPoweredRolls) return false;
        EnableChargeAnim(false);
        DicePoweredRollAnim.SetActive(true);
        particleEffect.Burst(particleEffect.Count);
        return true;
    }
}
