using System.Collections;

namespace Duzu;

/// <summary>Below a result: the tokens of the game, counted up by what multiplies them and what comes on top.</summary>
public sealed class CollectionPointsModifierUi : Component
{
    private const float Pause = .5f, Pop = .3f, CountTime = .6f;

    [Bound] private Picture iconImageComp = null!;
    [Bound] private Label countTextComp = null!, multiplierText = null!, MostText = null!;
    [Bound] private Frame Multiplier = null!, Most = null!;

    public IEnumerator PlayAnimation(CollectionEventResultsMeta result)
    {
        var multiplied = result.gameCollectionProgress + result.multiplierGameWonBonus;
        iconImageComp.Art = CollectionEventController.Instance.TokenArt;
        countTextComp.Text = $"{result.gameCollectionProgress}";
        multiplierText.Text = result.multiplierString;
        MostText.UpdateTokenAndRefresh("COLLECTION_MOST", new Dictionary<string, string> { ["NUM"] = $"{result.mostCollectedBonus}" });
        Most.Object.SetActive(false);
        Multiplier.Object.SetActive(result.multiplierGameWonBonus > 0);
        Multiplier.Scale = default;
        yield return Wait.Seconds(Pause);
        if (result.multiplierGameWonBonus > 0)
        {
            yield return Multiplier.Scale(1, Pop).Ease(Ease.OutBack);
            yield return CountUp(result.gameCollectionProgress, multiplied);
        }
        if (result.mostCollectedBonus == 0) yield break;
        Most.Object.SetActive(true);
        Most.Scale = default;
        yield return Most.Scale(1, Pop).Ease(Ease.OutBack);
        yield return CountUp(multiplied, multiplied + result.mostCollectedBonus);
    }

    private Tween CountUp(int from, int to)
    {
        Utils.PunchScale(iconImageComp.Object, .25f);
        SoundManager.Instance.PlaySound(SOUNDS.COLLECTION_TOKEN, SOUNDPOOL.COMMON);
        return Tween.Number((long)from, to, CountTime, count => countTextComp.Text = $"{count}").Target(this).CompleteWhenStopped();
    }
}
