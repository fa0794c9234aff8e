/*
 * Shows the merged rewards of the quest's pass with a button to buy it, and handles what a
 * purchase brings. Granted rewards that hold a quest go to QuestController.Take, whose Changed
 * closes this popup once the pass is there. ShowOpening is a step of its own that brings up the
 * quest popup with sound and confetti.
 */
using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>All that the pass of this quest brings, and its price.</summary>
public sealed class QuestEventPassPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Promise = null!;
    [Bound] private SceneObject Rewards = null!, Reward = null!;
    [Bound] private OfferButton BuyButton = null!;

    private static QuestController Quest => QuestController.Instance;

    public void OnPopupEnable()
    {
        Quest.Changed += CloseWhenBought;
        Promise.UpdateTokenAndRefresh("QUEST_PASS_TEXT", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Quest.SecondsLeft) });
        // All but the template go, or a second opening would add the rewards to the old ones.
        foreach (var old in Rewards.Children.Where(child => child != Reward).ToArray()) old.Destroy();
        var rewards = TokkaraPassReward.MergeRewards(Quest.Event.milestones.SelectMany(milestone => TokkaraPassReward.DeserializeBulk(milestone.passReward)));
        // 3 rewards give 3 columns, 8 give 5.
        Rewards.GetComponent<Grid>()!.Columns = Math.Min(5, rewards.Count);
        foreach (var reward in rewards)
        {
            var place = Reward.Copy(Rewards);
            place.SetActive(true);
            place.GetComponentInChildren<GenericRewardIconCard>(true)!.SetReward(reward);
        }
        BuyButton.Set(QuestPacks.Pass, Quest.Event.passPrice, "quest_pass");
    }

    public void OnPopupDisable()
    {
        if (QuestController.NullableInstance is { } quest) quest.Changed -= CloseWhenBought;
    }

    private void CloseWhenBought()
    {
        // Changed also comes for mere progress, so the pass itself is checked.
        if (Quest.Event.hasPass) Hide();
    }

    /// <summary>The quest opens with what the pass has added.</summary>
    internal static IEnumerator ShowOpening(DuzuRewards bought)
    {
        // Rewards without a quest pass through this step too.
        if (!bought.quest.Exists) yield break;
        if (!PopupController.Instance.IsActive(POPUPS.QUEST_POPUP)) ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction();
        yield return Wait.Seconds(.3f);
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }
}

public static partial class RewardSteps
{
    public static readonly bool QuestPass = Granted.Add(rewards =>
    {
        // Without a quest in the rewards the current one has to stay.
        if (rewards.quest.Exists) QuestController.Instance.Take(Records.Read<DuzuEvent>(rewards.quest));
    });
    public static readonly bool QuestPassOpens = Shown.Add(QuestEventPassPromoPopup.ShowOpening, order: 1);
}
