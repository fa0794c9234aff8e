/*
 * Fills a row of reward buttons from the current league's promotion or stay group and reports
 * whether there was anything to fill it with. Each update replaces the reward array first, because
 * both the icons and their press handlers read from it. A press opens the preview and may add a
 * toast about the group's limit.
 */
namespace Duzu;

/// <summary>What the season's end brings beside the place: for going up or, in the highest league, for staying. A press on a thing shows it whole.</summary>
public sealed class LeagueRewardStrip : Component
{
    private const int _maxRewardIcons = 10;

    [Bound] private Label Words = null!;
    [Bound] private Button Icon = null!;
    private readonly List<Button> icons_ = [];
    private TokkaraPassReward[] rewards_ = [];

    private static LeagueController League => LeagueController.Instance;
    private static string Group => League.CanShowNextLeagueInfo() ? LeagueRewardGroup.Promotion : LeagueRewardGroup.Stay;

    /// <returns>Whether there is a reward to show.</returns>
    public bool UpdateRewardsV2Header()
    {
        rewards_ = [.. SelectDisplayReward().Take(_maxRewardIcons)];
        Words.UpdateTokenAndRefresh(Group == LeagueRewardGroup.Promotion ? "LEAGUE_PROMOTION" : "LEAGUE_STAY_REWARD");
        PopulateRewardIcons();
        return rewards_.Length > 0;
    }

    /// <summary>
    /// No current league, or a missing or empty group, gives an empty list, so the header update
    /// returns false.
    /// </summary>
    private static List<TokkaraPassReward> SelectDisplayReward() =>
        League.GetCurrentLeagueDef()?.GetRewardsForGroup(Group) is { Count: > 0 } reward ? TokkaraPassReward.DeserializeBulk(reward) : [];

    private void PopulateRewardIcons()
    {
        // Buttons are only added and then reused: with 3 present and 5 rewards, two more get
        // indexes 3 and 4.
        while (icons_.Count < rewards_.Length)
        {
            var (icon, index) = (Views.Copy(Icon, Object), icons_.Count);
            // Looks the reward up at press time, so a reused button opens what the latest update
            // put at its index.
            icon.Clicked += () => ShowRewardAssetPreview(rewards_[index]);
            icons_.Add(icon);
        }
        Views.ShowEach(rewards_, icons_, (reward, icon) => icon.Icon!.Art = RewardRendererHelper.GetRenderValues(reward).Art);
    }

    private static void ShowRewardAssetPreview(TokkaraPassReward reward)
    {
        SoundManager.Instance.PlayClickSound();
        RewardPreviewHandler.TryShowPreview(reward);
        // A null or zero limit shows no toast.
        if (League.GetCurrentLeagueDef()?.GetRewardGroupMaxLimit(Group) is > 0 and var most)
            Toast.Show(reward is { type: TokkaraPassReward.RewardType.frame, rentedAsset: not null }
                ? "LEAGUE_REWARD_FRAME_PREVIEW_DESC"
                : "LEAGUE_REWARD_OTHERS_PREVIEW_DESC", ("MAX_LIMIT", $"{most}"));
    }
}
