namespace Duzu;

/// <summary>Tells what is counted in leagues, and how it's won: for a moment when they open, and whenever it's pressed.</summary>
public sealed class RankingPointsToolTip : Component
{
    private const float Pop = .3f, Stays = 2;

    [Bound] private Frame maxBetRect = null!;
    private Tween? currentSequence;

    public bool IsSpeaking => maxBetRect.Object.IsActive;

    public void TriggerAnimation()
    {
        currentSequence?.Kill();
        maxBetRect.Object.SetActive(true);
        currentSequence = new Sequence().Append(maxBetRect.Scale(1, Pop).Ease(Ease.InOutSine)).Wait(Stays).Append(maxBetRect.Scale(0, Pop).Ease(Ease.InOutSine))
            .Append(() => maxBetRect.Object.SetActive(false)).Target(this);
    }

    private void ClickTooltipAnimation()
    {
        SoundManager.Instance.PlayClickSound();
        TriggerAnimation();
    }
}
