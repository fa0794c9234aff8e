using System.Numerics;

namespace Duzu;

/// <summary>Throws a card out of the chest: the card grows and turns twice on its way, and its texts follow.</summary>
public sealed class RewardCardAnimation : Component
{
    private const float UntilStart = .3f, WayTime = .5f, Smallest = .2f, Turns = 2, TextWay = 50;

    [Bound] private SceneObject rewardLayer = null!;
    [Bound] private Frame cardLayer = null!;
    [Bound(Optional = true)] private SceneObject? Back = null;
    [Bound(Optional = true)] private CanvasGroup? allTextsLayer = null;
    private float? textPlace_;

    public void AnimateCard(Vector2 startPos, Vector2 finalPos, Action? onComplete)
    {
        Tweens.Kill(this);
        rewardLayer.SetActive(false);
        if (allTextsLayer != null) allTextsLayer.Opacity = 0;
        Tween.Call(UntilStart, () =>
        {
            rewardLayer.SetActive(true);
            Tween.Number(0f, 1f, WayTime, way => Place(Vector2.Lerp(startPos, finalPos, way), way)).Ease(Ease.OutQuad).Target(this)
                .OnComplete(() => onComplete?.Invoke());
            if (allTextsLayer != null) ShowTexts(allTextsLayer);
        }).Target(this);
    }

    /// <summary>Turns the card, which is in its place already, with its face to the player.</summary>
    public void TurnUp(float seconds, Action onComplete)
    {
        Tweens.Kill(this);
        rewardLayer.SetActive(true);
        Place(default, 1);
        cardLayer.Scale = new(0, 1);
        cardLayer.Scale(1, seconds).Target(this).OnComplete(onComplete);
        if (allTextsLayer != null) ShowTexts(allTextsLayer);
    }

    /// <summary>Draws the card on its way: seen from the side it's narrow, and half of the time it shows its back.</summary>
    private void Place(Vector2 place, float way)
    {
        var (size, side) = (Smallest + (1 - Smallest) * way, MathF.Cos(way * Turns * MathF.Tau));
        (cardLayer.LocalPosition, cardLayer.Scale) = (place, new(size * MathF.Abs(side), size));
        Back?.SetActive(side < 0);
    }

    private void ShowTexts(CanvasGroup texts)
    {
        var place = textPlace_ ??= texts.Frame.AnchoredPosition.X;
        texts.Frame.AnchoredPosition = texts.Frame.AnchoredPosition with { X = place - TextWay };
        (texts.Opacity, texts.Interactable) = (0, false);
        texts.Frame.MoveAnchoredX(place, .35f).Delay(.05f).Target(this);
        texts.Fade(1, .65f).Ease(Ease.InSine).Delay(.15f).Target(this).OnKill(() => texts.Interactable = true);
    }

    protected override void OnDisabled() => Tweens.Kill(this);
}
