using System.Collections;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>The texts with which a grant is shown.</summary>
/// <param name="title">The token of the title.</param>
/// <param name="message">The token of the message; what stands in it is in <paramref name="messageToken"/>.</param>
/// <param name="btnToken">The token of the button's text; empty for its usual one.</param>
public sealed record AggregatedRewardFlowParams(string title, string message, Dictionary<string, string>? messageToken = null, string btnToken = "");

/// <summary>
/// Shows all of a grant at once, with a few words, in place of thing by thing. It's the player's already, however this ends.
/// What was in chests, and to what things the pieces belong, is shown after it.
/// </summary>
public abstract class GrantedRewardsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Title = null!, Message = null!;
    [Bound] private RewardCards ItemContainer = null!;
    [Bound] protected Button CollectButton = null!;
    private Purse.Arrival? arrival_;

    /// <summary>The pack that was bought.</summary>
    protected string Source { get; private set; } = "";

    /// <param name="popup">The id of a <see cref="GrantedRewardsPopup"/>.</param>
    /// <param name="words">What is said with it.</param>
    public static Func<DuzuRewards, IEnumerator> With(int popup, Func<AggregatedRewardFlowParams> words) => granted => Show(popup, granted, words());

    private static IEnumerator Show(int popup, DuzuRewards granted, AggregatedRewardFlowParams words)
    {
        if (PopupController.Instance.CreateAndGetPopup(popup) is not { } shown || !shown.GetComponent<GrantedRewardsPopup>()!.InitChildren(granted, words))
            yield break;
        PopupController.Instance.ShowPopup(shown);
        yield return Wait.Until(() => !PopupController.Instance.IsActiveOrQueued(popup));
        granted.IsSeen = true;
    }

    public virtual bool InitChildren(DuzuRewards granted, AggregatedRewardFlowParams words)
    {
        (arrival_, Source) = (granted.Arrival, granted.Source);
        Title.UpdateTokenAndRefresh(words.title);
        Message.UpdateTokenAndRefresh(words.message, words.messageToken);
        if (words.btnToken.Length > 0) CollectButton.Label!.UpdateTokenAndRefresh(words.btnToken);
        var rewards = RewardsResolver.MergeWithFallbackHandling(granted.GetRewardsWithChests());
        return ItemContainer.Show(rearrangeRewards(rewards, granted));
    }

    /// <summary>The rewards that have a card in this popup, in the order of the cards.</summary>
    protected virtual IReadOnlyList<TokkaraPassReward> rearrangeRewards(List<TokkaraPassReward> rewards, DuzuRewards granted) => rewards;

    public virtual void OnPopupEnable()
    {
        CollectButton.Interactable = true;
        ItemContainer.Deal();
    }

    public void OnPopupDisable()
    {
        ItemContainer.Show([]);
        arrival_ = null;
    }

    /// <summary>Collects the rewards when the player goes back, too: nobody should miss what they have got.</summary>
    public override bool OnBack()
    {
        if (CollectButton.Interactable) Log.Watch(OnOkayPressed());
        return true;
    }

    protected virtual async Task OnOkayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        CollectButton.Interactable = false;
        await ItemContainer.Fly(arrival_);
        Hide();
    }
}

/// <summary>Shows the best of what was bought, large. What has no place here is seen after it, one by one.</summary>
public sealed class DuzuRewardsPopup : GrantedRewardsPopup
{
    private const int rewardCurrentlySupportedByUI = 4;
    private static readonly RewardType[] order_ = [RewardType.chest, RewardType.dice, RewardType.frame, RewardType.cash,
        RewardType.coins, RewardType.fragments];

    [Bound] private Label MoreRewardText = null!;

    protected override IReadOnlyList<TokkaraPassReward> rearrangeRewards(List<TokkaraPassReward> rewards, DuzuRewards granted)
    {
        // One of each kind comes before a second one.
        var all = rewards.GroupBy(reward => reward.type).OrderBy(kind => (uint)Array.IndexOf(order_, kind.Key)).SelectMany(kind => kind.Index())
            .OrderBy(reward => reward.Index).Select(reward => reward.Item).ToList();
        granted.Unplaced = [.. all.Skip(rewardCurrentlySupportedByUI).Select(DuzuRewards.KeyOf)];
        MoreRewardText.Object.SetActive(granted.Unplaced.Count > 0);
        MoreRewardText.UpdateTokenAndRefresh("PLUS_REWARD_TOKEN", ("NUM", $"{granted.Unplaced.Count}"));
        return [.. all.Take(rewardCurrentlySupportedByUI)];
    }

    public override bool InitChildren(DuzuRewards granted, AggregatedRewardFlowParams words)
    {
        // Packs of money alone are compared by how much was in them.
        if (granted is { Source.Length: > 0, HasThings: false } && granted.GetRewards() is [var money])
            TW.StatsController.CountV2("popup", 1, "collect_button_purchase", granted.Source, $"{money.type}", $"{money.point}");
        return base.InitChildren(granted, words);
    }

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_REWARD_GRANT, SOUNDPOOL.COMMON);
        ActionShowUIConfetti.Create(new() { Direction = Vantor.ConfettiDirection.CORNERS }).RunAction();
    }

    protected override Task OnOkayPressed()
    {
        if (Source.Length > 0) TW.StatsController.CountV2("button", 1, "duzu_rewards_popup", Source);
        return base.OnOkayPressed();
    }
}

/// <summary>Shows a small reward, such as that of the chest in the list of all events.</summary>
public sealed class GenericRewardPopup : GrantedRewardsPopup;

/// <summary>Shows gifts that come from outside the game, such as for a friend's code.</summary>
public sealed class GrantItemPopup : GrantedRewardsPopup;
