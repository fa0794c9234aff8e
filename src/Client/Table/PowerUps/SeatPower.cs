namespace Duzu;

/// <summary>At a seat's die: what the player there has just used. At the own die it is the button for power-ups, too.</summary>
public sealed class SeatPower : Component
{
    public enum Offers { Nothing, PowerUps, Reroll }

    private const float UseIsShown = 2.5f;

    [Bound] private Frame PowerupMainButton = null!;
    [Bound] private Picture Power = null!;
    [Bound] private Shape Track = null!, Ring = null!;
    [Bound] private ReddotNotif PowerUpLeft = null!;
    /// <summary>What a press costs that has no second step.</summary>
    [Bound] private SceneObject Cost = null!, CashIcon = null!;
    /// <summary>Behind it are power-ups that the player has never tried.</summary>
    [Bound] private SceneObject NewTag = null!;
    [Bound] private Label CashLeft = null!;
    /// <summary>The booster that brings free ones in this game.</summary>
    [Bound] private SceneObject BoosterPowerUp = null!;

    private Offers offer_;
    private string chosen_ = "0";
    private double useUntil_;
    private int count_, price_;

    public event Action? Pressed;
    public Frame Button => PowerupMainButton;

    public PlayerComponent Seat { get; private set; } = null!;

    protected override void OnCreated()
    {
        Seat = Object.GetComponentInParent<PlayerComponent>()!;
        var fromMiddle = Seat.Frame.Width / 2 - 20;
        PowerupMainButton.AnchoredPosition = new(Seat.Frame.AnchorMin.X > .5f ? -fromMiddle : fromMiddle, -76);
    }

    /// <param name="offer">What a press does.</param>
    /// <param name="count">How many are left.</param>
    /// <param name="timeLeft">From 1 to 0, where it doesn't last.</param>
    public void Offer(Offers offer, int count = 0, float timeLeft = 0)
    {
        var price = GameController.Instance.Game?.GetMyPlayer()?.PowerupPrice ?? 0;
        if (offer != offer_ || count != count_ || price != price_)
        {
            var isNew = offer != offer_;
            (offer_, count_, price_) = (offer, count, price);
            if (isNew && offer != Offers.Nothing)
            {
                useUntil_ = 0;
                chosen_ = "0";
                Pop();
            }
            Show();
        }
        Track.Object.SetActive(timeLeft > 0);
        Ring.Sweep = timeLeft;
        PowerupMainButton.Object.SetActive(offer != Offers.Nothing || Clock.Time < useUntil_);
    }

    /// <summary>One thing at a time: a present says so first.</summary>
    public void UpdateNewTag(bool isNew) => NewTag.SetActive(isNew && offer_ == Offers.PowerUps && !Cost.ActiveSelf);

    /// <summary>For the next throw.</summary>
    public void Choose(string id)
    {
        chosen_ = id;
        Show();
        Pop();
    }

    /// <param name="id">The power-up.</param>
    /// <param name="seconds">While the player there chooses a die, the time for it.</param>
    public void ShowUse(string id, float seconds = UseIsShown)
    {
        Power.Color = Power.Color.WithAlpha(255);
        useUntil_ = Clock.Time + seconds;
        Power.Art = ArtOf(id);
        PowerupMainButton.Object.SetActive(true);
        Pop();
    }

    private void Show()
    {
        var (choosesNothing, isOut) = (offer_ == Offers.PowerUps && chosen_ == "0", offer_ == Offers.PowerUps && count_ == 0);
        if (offer_ != Offers.Nothing) Power.Art = offer_ == Offers.Reroll ? "Art/powerup-reroll" : choosesNothing ? "Art/powerup-lucky" : ArtOf(chosen_);
        // What costs something tells its price in the tray.
        Cost.SetActive(offer_ == Offers.Reroll || choosesNothing && !isOut && price_ <= 0);
        CashIcon.SetActive(price_ > 0);
        if (price_ > 0) CashLeft.UpdateTextAndRefresh(Utils.GetLocaleNumber(price_));
        else CashLeft.UpdateTokenAndRefresh("FREE_TOKEN");
        PowerUpLeft.UpdateNum(choosesNothing ? count_ : 0);
        BoosterPowerUp.SetActive(choosesNothing && !isOut && GameController.Instance.Game?.GetMyPlayer()?.BoosterRoomData?.GetBoosterActiveStatus(BoosterType.PowerUpBooster) == true);
        Power.Color = Power.Color.WithAlpha((byte)(isOut ? 110 : 255));
    }

    private static string ArtOf(string id) =>
        ConfigurationController.Instance.PowerupsConfiguration.Powerups.GetValueOrDefault(id == Powers.MULTIROLL2.Id() ? Powers.MULTIROLL1.Id() : id) is { } power ? "Art/" + power.Icon : "Art/powerup-reroll";

    /// <summary>Draws the eye for a while.</summary>
    public void EnableButtonShineAnimation() => Power.Frame.Scale(1.25f, .35f).Ease(Ease.InOutSine).Yoyo(6);

    private void Pop() => Power.Frame.PunchScale(new(.3f), .4f);

    private void OnPressed()
    {
        if (offer_ != Offers.Nothing) Pressed?.Invoke();
    }
}
