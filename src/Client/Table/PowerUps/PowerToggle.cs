namespace Duzu;

/// <summary>A power-up in the tray, with its price.</summary>
public sealed class PowerToggle : Component
{
    private const int Numbers = 2, Dots = 3, MostFaces = 3;

    [Bound] private Picture BackGround = null!;
    [Bound] private Label Name = null!, Price = null!;
    [Bound] private SceneObject Glow = null!, Cash = null!, Faces = null!, newTag = null!;
    [Bound] private Shape Face = null!, Cost = null!;

    internal Toggle toggle => GetComponent<Toggle>()!;
    private Animator m_animator => GetComponent<Animator>()!;

    public PowerupConfig Power { get; private set; } = null!;
    public string PowerupId => Power.PowerupId;
    public bool IsOn => toggle.IsOn;
    private static int Look => ExperimentController.Variant(ExperimentNames.DUZU_POWERUP_V2);

    public void InitPowerupButton(PowerupConfig power)
    {
        Power = power;
        Name.UpdateTokenAndRefresh(power.Name);
        BackGround.Art = "Art/" + power.Icon;
        InitialiseIcons();
    }

    /// <summary>Shows the power-up's emblem or, to some players, the values that can be rolled with it.</summary>
    private void InitialiseIcons()
    {
        if (Look < Numbers || Power.DiceValues.Count > MostFaces) return;
        BackGround.Object.SetActive(false);
        foreach (var value in Power.DiceValues)
        {
            var face = Views.Copy(Face, Faces);
            face.Object.GetComponentInChildren<Picture>(true)!.Art = Look >= Dots ? $"Art/die-{value}" : "";
            face.Object.GetComponentInChildren<Label>(true)!.Text = Look >= Dots ? "" : $"{value}";
        }
    }

    /// <summary>Marks the power-up as new while the player has never tried it.</summary>
    /// <returns>Whether it's marked.</returns>
    internal bool ShowIfNew()
    {
        newTag.SetActive(PowerupController.Instance.getController(PowerupId).isPowerupNew());
        return newTag.ActiveSelf;
    }

    internal void ShowPrice(GamePlayer me)
    {
        Cash.SetActive(me.PowerupPrice > 0);
        Cost.Color = ViewValues.Color(me.CanPayPowerup ? "tealLip" : "berryLine");
        if (me.PowerupPrice > 0) Price.Text = Utils.GetLocaleNumber(me.PowerupPrice);
        else Price.UpdateTokenAndRefresh("FREE_TOKEN");
    }

    /// <summary>Shows that the button has been switched.</summary>
    internal void PlayAnim()
    {
        ValueChangedForPowerup(IsOn);
        if (IsOn) Rest();
    }

    /// <summary>Lets the die look charged while the power-up is chosen.</summary>
    private static void ValueChangedForPowerup(bool isOn)
    {
        if (Look >= Numbers || UserController.Instance.EligibleFor2026Exps) DiceChargeAnimAction.Create(isOn).RunAction();
    }

    /// <summary>Shows whether this power-up would help now.</summary>
    /// <param name="isBest">Whether this one would help; otherwise another one would.</param>
    internal void Advise(bool isBest)
    {
        EnableGlow(isBest);
        SetHighlight(isBest);
        m_animator.Play(isBest ? "PowerUpGlowAnim" : "PowerupButtonIdleAnim");
    }

    internal void Rest()
    {
        EnableGlow(false);
        SetHighlight(true);
        m_animator.Play("PowerupButtonIdleAnim");
    }

    private void EnableGlow(bool enable) => Glow.SetActive(enable);
    private void SetHighlight(bool enable) => GetComponent<Looks>()!.Set("dim", !enable);
}
