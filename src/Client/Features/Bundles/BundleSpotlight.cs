using System.Collections;

namespace Duzu;

/// <summary>Each thing of an offer has its turn in the light, as it is in play; in between all of it is to be seen.</summary>
public sealed class BundleSpotlight : Component
{
    private const float AllTime = 3, TurnTime = 4, FadeTime = .25f;

    [Bound] private CanvasGroup Light = null!;
    [Bound] private ItemPreviewComponent Preview = null!;
    [Bound] private Label ThingName = null!;
    /// <summary>For what can't be seen in play: chests, and packs of stickers.</summary>
    [Bound] private SceneObject Stand = null!;
    [Bound] private Picture Look = null!;
    private Routine? showing_;

    /// <param name="rewards">What is in it. Money has no turn.</param>
    /// <param name="onCycle">Once all have had theirs.</param>
    /// <returns>False when there is nothing to light.</returns>
    public bool Show(IEnumerable<TokkaraPassReward> rewards, Action? onCycle = null)
    {
        Stop();
        if (rewards.Where(reward => reward.type is TokkaraPassReward.RewardType.chest or TokkaraPassReward.RewardType.albumCardPack || RewardPreviewHandler.CardOf(reward) != null).ToArray() is not { Length: > 0 } things) return false;
        showing_ = StartRoutine(Go(things, onCycle));
        return true;
    }

    public void Stop()
    {
        showing_?.Stop();
        Light.Object.SetActive(false);
    }

    private IEnumerator Go(TokkaraPassReward[] things, Action? onCycle)
    {
        while (true)
        {
            yield return Wait.Seconds(AllTime);
            Light.Object.SetActive(true);
            foreach (var thing in things)
            {
                var (card, look) = (RewardPreviewHandler.CardOf(thing), RewardRendererHelper.GetRenderValues(thing));
                ThingName.UpdateTokenAndRefresh(look.Token);
                Stand.SetActive(card == null);
                Preview.Object.SetActive(card != null);
                Look.Art = look.Art;
                if (card != null) Preview.Play(card);
                Light.Opacity = 0;
                yield return Light.Fade(1, FadeTime);
                yield return Wait.Seconds(TurnTime);
            }
            yield return Light.Fade(0, FadeTime);
            Light.Object.SetActive(false);
            onCycle?.Invoke();
        }
    }
}
