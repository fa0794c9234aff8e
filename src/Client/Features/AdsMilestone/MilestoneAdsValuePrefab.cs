/*
 * Draws one clip's frame from the state in AdsMilestoneController. The popup calls Init for each
 * redraw, which sets the number, the side, the prize and the look; FillProgress only plays the
 * sound and animation for a clip just watched.
 */
using System.Numerics;

namespace Duzu;

/// <summary>One frame of the film, with what its clip brings beside it.</summary>
public sealed class MilestoneAdsValuePrefab : Component
{
    private const float Side = 356, WireSide = 106;

    [Bound] public Picture Reward = null!;
    [Bound] private Label amount = null!;
    [Bound] private Frame rewardBox = null!, progressBarHorizontal = null!;

    public int Number { get; private set; }

    /// <summary>
    /// Chests have no amount to show, so their text is empty; the popup uses this for the free
    /// reward as well.
    /// </summary>
    public static string TextOf(TokkaraPassReward reward) =>
        reward.type == TokkaraPassReward.RewardType.chest ? "" : RewardRendererHelper.GetRenderValues(reward).Text;

    public void FillProgress()
    {
        SoundManager.Instance.PlaySound(SOUNDS.PROGRESS_SOUND, SOUNDPOOL.COMMON);
        GetComponent<Animator>()!.Play("AdMilestoneProgressFill");
    }

    private void activateRewardBox(bool show)
    {
        foreach (var part in new[] { rewardBox, progressBarHorizontal }) part.Object.SetActive(show);
    }

    public void Init(int number)
    {
        Number = number;
        var ladder = AdsMilestoneController.Instance;
        // The last frame has no box or wire, as the popup shows its prize on the screen.
        activateRewardBox(number < ladder.Count);
        // Prizes alternate: even numbers have theirs at +356, odd ones at -356.
        var side = number % 2 == 0 ? 1 : -1;
        (rewardBox.AnchoredPosition, progressBarHorizontal.AnchoredPosition) = (new Vector2(side * Side, 0), new Vector2(side * WireSide, 0));
        if (ladder.RewardOf(number) is { } reward) (Reward.Art, amount.Text) = (RewardRendererHelper.GetRenderValues(reward).Art, TextOf(reward));
        var looks = GetComponent<Looks>()!;
        // The three looks exclude each other. With three clips watched, 1 to 3 are done, 4 is
        // next, and only 5 and above can be golden.
        looks.Set("golden", ladder.Config!.goldenMilestone.Contains(number) && number > ladder.Watched + 1);
        looks.Set("next", number == ladder.Watched + 1);
        looks.Set("done", number <= ladder.Watched);
    }
}
