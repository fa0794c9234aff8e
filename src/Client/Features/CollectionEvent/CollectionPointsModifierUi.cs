/*
 * Counts a game's tokens up in at most two steps, first the multiplier's bonus and then the one
 * for collecting most. Init works out the totals and sets the starting look, and has to run before
 * PlayAnimation, whose steps depend on those totals. Each step lets a panel pop up and then waits
 * for CountUp.
 */
using System.Collections;

namespace Duzu;

/// <summary>Below a result: the tokens of the game, counted up by what multiplies them and what comes on top.</summary>
public sealed class CollectionPointsModifierUi : Component
{
    private const float Pause = .5f, Pop = .3f, CountTime = .6f;

    [Bound] private Picture iconImageComp = null!;
    [Bound] private Label countTextComp = null!, multiplierText = null!, MostText = null!;
    [Bound] private Frame textPanel = null!, Most = null!;

    [Bound] private SceneObject raysBackground = null!;
    /// <summary>
    /// newProgress holds the multiplier's bonus but not most_. With 10 tokens and bonuses of 10 and
    /// 5, the label counts from 10 to 20, then from 20 to 25.
    /// </summary>
    private int oldProgress, newProgress, most_;

    public void Init(CollectionEventResultsMeta result)
    {
        (oldProgress, newProgress, most_) =
            (result.gameCollectionProgress, result.gameCollectionProgress + result.multiplierGameWonBonus, result.mostCollectedBonus);
        iconImageComp.Art = CollectionEventController.Instance.TokenArt;
        countTextComp.Text = $"{oldProgress}";
        multiplierText.Text = result.multiplierString;
        MostText.UpdateTokenAndRefresh("COLLECTION_MOST", new Dictionary<string, string> { ["NUM"] = $"{most_}" });
        Most.Object.SetActive(false);
        // The same test guards the first step in PlayAnimation, so a multiplier that adds nothing
        // is neither shown nor waited for.
        textPanel.Object.SetActive(newProgress > oldProgress);
        textPanel.Scale = default;
    }

    public IEnumerator PlayAnimation()
    {
        yield return Wait.Seconds(Pause);
        if (newProgress > oldProgress)
        {
            yield return textPanel.Scale(1, Pop).Ease(Ease.OutBack);
            yield return CountUp(oldProgress, newProgress);
        }
        if (most_ > 0)
        {
            Most.Object.SetActive(true);
            Most.Scale = default;
            yield return Most.Scale(1, Pop).Ease(Ease.OutBack);
            yield return CountUp(newProgress, newProgress + most_);
        }
        raysBackground.SetActive(false);
    }

    /// <summary>
    /// Sound and punch start at once, while the returned tween lets the routine wait for the end of
    /// the count.
    /// </summary>
    private Tween CountUp(int from, int to)
    {
        Utils.PunchScale(iconImageComp.Object, .25f);
        SoundManager.Instance.PlaySound(SOUNDS.COLLECTION_TOKEN, SOUNDPOOL.COMMON);
        return Tween.Number((long)from, to, CountTime, count => countTextComp.Text = $"{count}").Target(this).CompleteWhenStopped();
    }
}
