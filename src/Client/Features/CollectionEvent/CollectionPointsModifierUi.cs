using System.Collections;
using System.Globalization;

namespace Duzu;

/// <summary>Below a result: the tokens of the game, counted up by what multiplies them and what comes on top.</summary>
public sealed class CollectionPointsModifierUi : Component
{
    private const float Pause = .5f, Pop = .3f, CountTime = .6f;

    [Bound] private Picture iconImageComp = null!;
    [Bound] private Label countTextComp = null!, multiplierText = null!, MostText = null!;
    [Bound] private Frame Multiplier = null!, Most = null!;

    public IEnumerator PlayAnimation(CollectionResult result)
    {
        iconImageComp.Art = CollectionEventController.Instance.TokenArt;
        countTextComp.Text = $"{result.Taken}";
        multiplierText.Text = "×" + result.Multiplier.ToString("0.#", CultureInfo.InvariantCulture);
        MostText.UpdateTokenAndRefresh("COLLECTION_MOST", new Dictionary<string, string> { ["NUM"] = $"{result.MostCollectedBonus}" });
        Most.Object.SetActive(false);
        Multiplier.Object.SetActive(result.Multiplier > 1);
        Multiplier.Scale = default;
        yield return Wait.Seconds(Pause);
        if (result.Multiplier > 1)
        {
            yield return Multiplier.Scale(1, Pop).Ease(Ease.OutBack);
            yield return CountUp(result.Taken, result.Multiplied);
        }
        if (result.MostCollectedBonus == 0) yield break;
        Most.Object.SetActive(true);
        Most.Scale = default;
        yield return Most.Scale(1, Pop).Ease(Ease.OutBack);
        yield return CountUp(result.Multiplied, result.Multiplied + result.MostCollectedBonus);
    }

    private Tween CountUp(int from, int to)
    {
        Utils.PunchScale(iconImageComp.Object, .25f);
        SoundManager.Instance.PlaySound(SOUNDS.COLLECTION_TOKEN, SOUNDPOOL.COMMON);
        return Tween.Number((long)from, to, CountTime, count => countTextComp.Text = $"{count}").Target(this).CompleteWhenStopped();
    }
}
