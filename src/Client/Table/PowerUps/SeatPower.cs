namespace Duzu;

/// <summary>
/// Shows at a seat's die what the player there has just used. At the die of the player on this device it's also the button for power-ups, on which
/// <see cref="PowerupLayer"/> shows how many are left and what the next one costs.
/// </summary>
public sealed class SeatPower : Component
{
    public enum Offers { Nothing, PowerUps, Reroll }

    private const float UseIsShown = 2.5f;
    private const byte Dim = 110;

    [Bound] internal Frame PowerupMainButton = null!;
    [Bound] internal Animator ButtonShineAnimation = null!;
    [Bound] private Picture Power = null!;
    /// <summary>The button for re-rolls, where power-ups keep the main button meanwhile.</summary>
    [Bound] internal Button RerollButtonComponent = null!;
    [Bound] internal Animator RerollShineAnimation = null!;
    [Bound] private Shape ReRollFillTrack = null!, ReRollFillImage = null!;
    /// <summary>The ring that shows how long a re-roll can be had, or how long power-ups cost nothing.</summary>
    [Bound] private Shape Track = null!, Ring = null!;
    /// <summary>The number, the price and other signs on the main button; hidden while it shows a power-up that is chosen or was used.</summary>
    [Bound] private SceneObject Badges = null!;
    [Bound] internal ReddotNotif PowerUpLeft = null!;
    [Bound] internal SceneObject CashREf = null!, FreeBubble = null!, freePowerupPerkRef = null!, freePowerPlayRef = null!;
    /// <summary>Shown while there are power-ups that the player has never tried.</summary>
    [Bound] internal SceneObject NewTag = null!;
    /// <summary>The signs for cash, one on each button: a re-roll costs as much as a power-up.</summary>
    [Bound] private SceneObject[] CashIcon = null!;
    [Bound] private Label[] CashLeft = null!;
    [Bound] internal BoosterPowerupLayer BoosterPowerUp = null!;

    private Offers offer_;
    private string chosen_ = "0";
    private bool isDim_;
    private double useUntil_;

    public event Action? Pressed;

    public PlayerComponent Seat { get; private set; } = null!;

    protected override void OnCreated()
    {
        Seat = Object.GetComponentInParent<PlayerComponent>()!;
        var fromMiddle = Seat.Frame.Width / 2 - 20;
        PowerupMainButton.AnchoredPosition = new(Seat.Frame.AnchorMin.X > .5f ? -fromMiddle : fromMiddle, -76);
        // What was rolled must be seen beside it.
        RerollButtonComponent.Frame.AnchoredPosition = new(PowerupMainButton.AnchoredPosition.X * 1.13f, 98);
    }

    /// <summary>Shows the main button for what a press on it does, or hides it.</summary>
    /// <param name="offer">What a press does.</param>
    public void Offer(Offers offer)
    {
        if (offer != offer_)
        {
            offer_ = offer;
            if (offer != Offers.Nothing)
            {
                (useUntil_, chosen_) = (0, "0");
                Show();
                Pop();
            }
        }
        PowerupMainButton.Object.SetActive(offer != Offers.Nothing || Clock.Time < useUntil_);
    }

    /// <param name="timeLeft">The part of the time that is left, from 1 to 0; 0 when there is nothing to take back.</param>
    public void OfferReroll(bool isThere, float timeLeft)
    {
        RerollButtonComponent.Object.SetActive(isThere);
        RerollButtonComponent.Interactable = timeLeft > 0;
        ReRollFillTrack.Object.SetActive(timeLeft > 0);
        ReRollFillImage.Sweep = timeLeft;
    }

    /// <param name="part">From 1 to 0.</param>
    public void ShowTimeLeft(float part)
    {
        Track.Object.SetActive(part > 0);
        Ring.Sweep = part;
    }

    public void ShowPrice(int cash)
    {
        foreach (var icon in CashIcon) icon.SetActive(cash > 0);
        foreach (var label in CashLeft)
            if (cash > 0) label.UpdateTextAndRefresh(Utils.GetLocaleNumber(cash));
            else label.UpdateTokenAndRefresh("FREE_TOKEN");
    }

    /// <summary>Shows that no power-up is left.</summary>
    public void SetDim(bool isDim)
    {
        isDim_ = isDim;
        if (offer_ != Offers.Nothing) Show();
    }

    /// <summary>Shows which power-up is chosen for the next roll.</summary>
    public void Choose(string id)
    {
        if (id == chosen_ || offer_ != Offers.PowerUps) return;
        chosen_ = id;
        Show();
        Pop();
    }

    /// <param name="id">The power-up.</param>
    /// <param name="seconds">The time for which it's shown; while the player there chooses a die, the time for that.</param>
    public void ShowUse(string id, float seconds = UseIsShown)
    {
        useUntil_ = Clock.Time + seconds;
        ShowPower(ArtOf(id), isDim: false);
        Badges.SetActive(false);
        PowerupMainButton.Object.SetActive(true);
        Pop();
    }

    private void Show()
    {
        ShowPower(offer_ == Offers.Reroll ? "Art/powerup-reroll" : chosen_ == "0" ? "Art/powerup-lucky" : ArtOf(chosen_), isDim_);
        Badges.SetActive(chosen_ == "0");
    }

    private void ShowPower(string art, bool isDim) => (Power.Art, Power.Color) = (art, Power.Color.WithAlpha(isDim ? Dim : byte.MaxValue));

    private static string ArtOf(string id) =>
        ConfigurationController.Instance.PowerupsConfiguration.Powerups
            .GetValueOrDefault(id == Powers.MULTIROLL2.Id() ? Powers.MULTIROLL1.Id() : id) is { } power
            ? "Art/" + power.Icon
            : "Art/powerup-reroll";

    private void Pop() => Power.Frame.PunchScale(new(.3f), .4f);

    private void OnPressed()
    {
        if (offer_ != Offers.Nothing) Pressed?.Invoke();
    }
}

/// <summary>Shows how many power-ups are left, while a booster has brought some of them.</summary>
public sealed class BoosterPowerupLayer : Component
{
    [Bound] private SceneObject BoosterTextHolder = null!;
    [Bound] private Label BoosterLeftText = null!;
    [Bound] private Picture BoosterIcon = null!;

    internal void Show(int count)
    {
        BoosterTextHolder.SetActive(count > 0);
        BoosterLeftText.Text = $"{count}";
        if (count > 0) BoosterIcon.Art = BoosterController.PictureOf(BoosterType.PowerUpBooster);
    }
}
