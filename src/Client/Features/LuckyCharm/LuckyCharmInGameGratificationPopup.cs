using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>Shows that a charm begins to work: it flies over the board and back. Players play on below it.</summary>
public sealed class LuckyCharmInGameGratificationPopup : PopupBase, IPopupEnable, IPopupDisable
{
    public override bool GoesByItself => true;

    private const float flyInDuration = .8f, textScaleUpDuration = .3f, holdDuration = .5f, textScaleDownDuration = .2f,
        flyBackDuration = .5f, textStartScale = .75f;

    private static readonly SKColor oncePerGameGlowColor = new(102, 255, 229, 175), oncePerEventGlowColor = new(250, 255, 173, 175),
        oncePerEventGratificationColor = new(255, 158, 44, 175);

    [Bound] private Frame rewardGlow = null!, activeTextLayer = null!, activatedTextLayer = null!;
    [Bound] private Picture logoSprite = null!, Glow = null!;
    [Bound] private Label activatedText = null!, readyText = null!;
    private Vector2 initialFlyInPosition, finalFlyInPosition;
    private Tween? _animationSequence;
    private bool _isGameStarted;

    /// <param name="isGameStarted">Whether the game has just begun; otherwise it works in the middle of one.</param>
    /// <param name="consumptionType">Whether it works for a whole game, or once.</param>
    /// <param name="from">The place from where it comes, and to which it goes back.</param>
    /// <param name="over">The place above which it's seen.</param>
    public void Init(bool isGameStarted, LuckyCharmConsumptionType consumptionType, Frame from, Frame over)
    {
        (_isGameStarted, initialFlyInPosition, finalFlyInPosition) = (isGameStarted, from.Position, over.Position);
        LuckyCharmController.Instance.RequestSprite("logoSprite", this, logoSprite);
        var isWholeGame = consumptionType == LuckyCharmConsumptionType.OncePerGame;
        activatedText.Object.SetActive(isGameStarted && isWholeGame);
        readyText.Object.SetActive(isGameStarted && !isWholeGame);
        Glow.Color = isWholeGame ? oncePerGameGlowColor : isGameStarted ? oncePerEventGlowColor : oncePerEventGratificationColor;
    }

    public void OnPopupEnable()
    {
        var text = _isGameStarted ? activatedTextLayer : activeTextLayer;
        foreach (var layer in new[] { activatedTextLayer, activeTextLayer }) layer.Object.SetActive(false);
        (rewardGlow.Position, rewardGlow.Scale, text.Scale) = (initialFlyInPosition, default, new(textStartScale));
        _animationSequence = new Sequence()
            .Append(rewardGlow.Move(finalFlyInPosition, flyInDuration).Ease(Ease.OutCubic)).Join(rewardGlow.Scale(1, flyInDuration).Ease(Ease.OutBack))
            .Append(() => text.Object.SetActive(true))
            .Append(text.Scale(1, textScaleUpDuration).Ease(Ease.OutBack)).Wait(holdDuration)
            .Append(text.Scale(textStartScale, textScaleDownDuration).Ease(Ease.InOutSine))
            .Append(() => text.Object.SetActive(false))
            .Append(rewardGlow.Move(initialFlyInPosition, flyBackDuration).Ease(Ease.InCubic)).Join(rewardGlow.Scale(0, flyBackDuration).Ease(Ease.InBack))
            .Target(Frame).OnComplete(Hide).CompleteWhenStopped();
    }

    public void OnPopupDisable()
    {
        _animationSequence?.Kill();
        LuckyCharmController.NullableInstance?.OnGratificationPopupClose(_isGameStarted);
    }

    protected override void OnDestroyed() => AssetBundleRequestController.NullableInstance?.ReleaseOwner(this);
}
