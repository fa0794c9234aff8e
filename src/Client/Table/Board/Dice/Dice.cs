using System.Collections;
using System.Numerics;

namespace Duzu;

public enum DiceState { NONE = 0, ROLLING_UP = 1, ROLLING_DOWN = 2, STOPPED = 3 }

/// <summary>
/// The die of a seat. A tap asks for a roll; the die then tumbles until its value is known, and lands on it. Between rolls it shows its logo, or the picture of
/// a collected die.
/// </summary>
public sealed class Dice : Component, IPointerClick, IPointerHover
{
    /// <summary>The turn that brings a value to the front, by value: degrees about each axis.</summary>
    private static readonly Vector3[] faces_ = [default, new(90, -180, 0), new(0, 180, 0), new(0, -90, 0), new(0, 90, 0), new(0, 0, 0), new(-90, -180, 0)];
    /// <summary>The values on the sides of the cube, in its order.</summary>
    private static readonly int[] sides_ = [5, 2, 4, 3, 1, 6];
    private const string AnySix = "Six";
    private const float RollScale = 1.1f, BounceHeight = 18, ChargeScale = 1.07f, ChargeTime = .1f;

    [Bound] private Cube Body = null!;
    [Bound] private Frame Shadow = null!;
    [Bound] private SceneObject DiceLogo = null!, PlainLogo = null!, Idle = null!;
    [Bound] private Picture Figure = null!;

    private Action onDiceRollComplete_ = () => { };
    private Routine? roll_;
    /// <summary>How fast the die tumbles: degrees a second about each axis.</summary>
    private Vector3 spin_;
    private double landsAt_;
    private bool canTap_, m_chargeAnimEnabled;
    private string bundle_ = "";
    private (string Id, int Level) skin_;

    /// <summary>Seconds of each part of a roll: rising, sinking, and resting until the game goes on.</summary>
    public float DiceSpeed { get; set; } = .23f;
    /// <summary>How far the die rises.</summary>
    public float DiceZMove { get; set; } = 52;
    /// <summary>The value that the die shows; -1 while a roll waits for it, 0 for the logo.</summary>
    public int DiceValue { get; set; }
    /// <summary>The power-up of the next roll; "0" for none.</summary>
    public string PowerId { get; set; } = "0";
    /// <summary>Whether the server plays for this seat.</summary>
    public bool autoBotOn_ { get; set; }
    /// <summary>Whether the die is heard: previews that repeat themselves are silent.</summary>
    public bool IsHeard { get; set; } = true;
    public DiceState diceState_ { get; private set; }
    public bool isRolling_ { get; private set; }
    public bool CanTap => canTap_;
    public GameInputDispatcher? inputDispatcher { get; set; }
    private Action? onDiceClickAction;

    protected override void OnCreated() => onDiceClickAction ??= CheckAndRollDice;
    protected override void OnStarted() => TW.StatsController.CountV2("debug", 1, "powerup_debug", "dice_reset");

    /// <param name="callback">Runs at a tap, in place of a roll.</param>
    public void SetCustomOnClick(Action callback) => onDiceClickAction = callback;

    protected override void OnEnabled() => EnableRoll();

    protected override void OnDisabled()
    {
        roll_?.Stop();
        if (isRolling_) diceState_ = DiceState.NONE;
        isRolling_ = false;
        Tweens.Kill(Body.Object);
        resetTransform();
    }

    public void OnPointerClick(Touch touch) => Tap();
    public void Tap() => onDiceClickAction?.Invoke();
    public PointerShape ShapeAt(Vector2 world) => canTap_ ? PointerShape.Hand : PointerShape.Arrow;

    public void SetSkin(string diceId, int level)
    {
        skin_ = (diceId, level);
        ItemArt.Await("dice", diceId, level, this, () => SetSkin(skin_.Id, skin_.Level));
        var isPlain = diceId is "default" or "";
        var dice = ConfigurationController.Instance.DiceConfiguration;
        var info = dice.GetDiceInfo(diceId);
        var look = info != null ? dice.GetUpgradeAssetBundleNameOrDefault(info, (uint)level) : diceId;
        bundle_ = info?.assetBundleName ?? "";
        string Picture(string use) => Art.Pictures.Find("dice", look, use)!;
        Body.Faces = [.. sides_.Select(value => Picture($"face-{value}"))];
        Figure.Art = Picture("icon");
        Figure.Object.SetActive(!isPlain);
        PlainLogo.SetActive(isPlain);
        Idle.SetActive(level > 1);
        ShowDiceLogo(DiceLogo.ActiveSelf);
    }

    /// <summary>Rolls after a tap, which counts when no popup lies above the board and the menu is closed.</summary>
    public void CheckAndRollDice()
    {
        if (PopupController.Instance.IsAnyPopupActive()
            || ActionController.Instance.componentHolder_?.InGameHudComponent.BurgerMenu is { IsBurgerMenuOpen: true })
            LogDropped();
        else RollDice();
    }

    private static void LogDropped()
    {
        var game = GameController.Instance.Game;
        TWLogger.Log($"instance id {game?.InstanceId} roomid {game?.RoomId} index {game?.CurrentIndex} counter {GameController.Instance.DiceProcessCounter} ");
    }

    public void RollDice()
    {
        if (!canTap_)
        {
            LogDropped();
            return;
        }
        var (game, counter) = (GameController.Instance.Game, $"{GameController.Instance.DiceProcessCounter}");
        if (inputDispatcher == null)
        {
            LogDropped();
            TWLogger.LogException(new InvalidOperationException("Dice :: inputDispatcher not init"));
            TW.StatsController.CountV2("debug", game?.CurrentIndex ?? -2, "dice_input", game?.RoomId ?? "", game?.InstanceId ?? "", "dispatcher_null", counter);
            return;
        }
        if (isRolling_ || autoBotOn_ || game == null) return;
        TW.StatsController.CountV2("dice", game.CurrentIndex, "dice_click", game.RoomId, game.InstanceId, PowerId, counter);
        inputDispatcher.OnDiceClick(game.CurrentIndex, PowerId);
        PowerId = "0";
    }

    /// <summary>Lets the die take taps when it's the turn of somebody at this device.</summary>
    public void EnableRoll()
    {
        if (GameController.Instance.Game is not { } game) return;
        canTap_ = GameController.Instance.IsPlayedHere(game.CurrentIndex);
    }

    public void DisableRoll() => canTap_ = false;

    public void AddOnDiceRollCompleteListener(Action listener) => onDiceRollComplete_ += listener;
    public void ShowDiceLogo(bool isVisible)
    {
        DiceLogo.SetActive(isVisible);
        Body.Enabled = !isVisible || PlainLogo.ActiveSelf;
    }

    /// <summary>Turns the die by hand: degrees about each axis.</summary>
    public void Turn(Vector3 by)
    {
        ShowDiceLogo(false);
        Body.Rotation += by;
    }

    /// <summary>Rolls the die, unless it's in the air already. Its value may come later.</summary>
    public void TryRolling(bool chargeAnim, bool diceRollSound)
    {
        if (isRolling_)
        {
            LogDropped();
            return;
        }
        Reset();
        DiceValue = -1;
        roll_ = StartRoutine(StartRollAnimation(chargeAnim, diceRollSound));
    }

    private IEnumerator StartRollAnimation(bool chargeAnim, bool soundReq)
    {
        isRolling_ = true;
        diceState_ = DiceState.ROLLING_UP;
        ShowDiceLogo(false);
        spin_ = new Vector3(840, 560, 150) * (Utils.GetRandomNumber(0, 2) * 2 - 1);
        MoveDiceUp();
        if (soundReq) SoundManager.Instance.PlaySound(chargeAnim ? SOUNDS.POWER_UP_CHARGED_ROLL : SOUNDS.DICE_ROLL, SOUNDPOOL.GAME);
        do
        {
            landsAt_ = Clock.Time + 2 * DiceSpeed;
            yield return Wait.Seconds(DiceSpeed);
        }
        while (!CheckToStopRoll());
        diceState_ = DiceState.ROLLING_DOWN;
        yield return MoveDiceDown();
        (diceState_, isRolling_) = (DiceState.STOPPED, false);
        var landed = onDiceRollComplete_;
        onDiceRollComplete_ = () => { };
        landed();
        ShowDiceValue(DiceValue);
        Settle();
        if (DiceValue == 6 && !SkinEffect.Play(bundle_, Object, IsHeard)) SkinEffect.Play(AnySix, Object, IsHeard);
    }

    protected override void OnFrame()
    {
        if (!isRolling_) return;
        if (DiceValue is < 1 or > 6)
        {
            Body.Rotation += spin_ * Clock.Delta;
            return;
        }
        // It turns evenly, and slower and slower on the way down, so that it comes to rest on its value just as it lands.
        var left = Math.Max(0, (float)(landsAt_ - Clock.Time));
        var slow = Math.Min(left, DiceSpeed);
        Body.Rotation = faces_[DiceValue] - spin_ * (slow * slow / (2 * DiceSpeed) + left - slow);
    }

    /// <summary>Lets the die throb while a power-up waits for the roll.</summary>
    public void EnableChargeAnim(bool enable)
    {
        if (m_chargeAnimEnabled == enable) return;
        m_chargeAnimEnabled = enable;
        Tweens.Kill(Body.Object);
        if (enable) Body.Frame.Scale(ChargeScale, ChargeTime).Yoyo();
        else resetTransform();
    }

    private void MoveDiceUp() => Lift(RollScale, DiceZMove, Ease.OutQuad);
    private Tween MoveDiceDown() => Lift(1, 0, Ease.InQuad);

    private Tween Lift(float scale, float height, Ease ease)
    {
        Tweens.Kill(Body.Object);
        Body.Frame.Scale(scale, DiceSpeed).Ease(ease);
        Shadow.Scale(height > 0 ? .8f : 1, DiceSpeed).Ease(ease);
        return Body.Frame.MoveAnchoredY(height, DiceSpeed).Ease(ease);
    }

    /// <summary>Lets the die give in as it hits the tray, and bounce once.</summary>
    private void Settle()
    {
        if (IsHeard) SoundManager.Instance.PlaySound("Sounds/dice_land", SOUNDPOOL.GAME);
        new Sequence().Append(Body.Frame.Scale(new Vector2(1.1f, .88f), .04f).Ease(Ease.OutQuad))
            .Append(Body.Frame.MoveAnchoredY(BounceHeight, .09f).Ease(Ease.OutQuad)).Join(Body.Frame.Scale(new Vector2(.97f, 1.04f), .09f))
            .Append(Body.Frame.MoveAnchoredY(0, .1f).Ease(Ease.InQuad))
            .Append(Body.Frame.Scale(new Vector2(1.05f, .95f), .04f)).Append(Body.Frame.Scale(1, .09f)).Target(Body.Frame);
        var rest = Body.Rotation;
        Tween.Number(Utils.GetRandomNumber(0, 2) * 28f - 14, 0, .26f, angle => Body.Rotation = rest with { Z = rest.Z + angle })
            .Ease(Ease.OutQuad).Target(Body.Frame);
    }

    private void resetTransform()
    {
        m_chargeAnimEnabled = false;
        Body.Frame.Scale = Shadow.Scale = Vector2.One;
        Body.Frame.AnchoredPosition = Vector2.Zero;
    }

    /// <summary>Ends any roll. A six stays to be seen; other values give way to the logo.</summary>
    public void Reset()
    {
        var isInTheAir = isRolling_;
        roll_?.Stop();
        (diceState_, isRolling_) = (DiceState.NONE, false);
        if (DiceValue != 6) DiceValue = 0;
        Tweens.Kill(Body.Object);
        resetTransform();
        var landed = onDiceRollComplete_;
        onDiceRollComplete_ = () => { };
        EnableRoll();
        landed();
        // A roll that is broken off must not leave the die on its edge.
        ShowDiceValue(DiceValue, overrride: isInTheAir);
    }

    /// <param name="val">1 to 6, or 0 for the logo.</param>
    /// <param name="overrride">Shows the logo even when the same player rolls again.</param>
    public void ShowDiceValue(int val, bool overrride = false)
    {
        if (val is >= 1 and <= 6) Body.Rotation = faces_[val];
        else if (val == 0 && (overrride || GameController.Instance.Game is not { } game
            || game.NextIndex != game.CurrentIndex || game.NextIndex != game.MyIndex))
        {
            ShowDiceLogo(!isRolling_);
            Body.Rotation = default;
        }
    }

    public bool CheckToStopRoll() => DiceValue != -1;
}
