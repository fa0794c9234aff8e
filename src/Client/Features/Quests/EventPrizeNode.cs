namespace Duzu;

/// <summary>
/// Shows the prize of the last milestone above the quest's name. When the player begins the quest, the prize jumps there from the card that has told of it.
/// </summary>
public sealed class EventPrizeNode : Component
{
    private const float JumpTime = 1, JumpHeight = 120;

    [Bound] private Picture dice = null!;
    [Bound] private Label PrizeText = null!;
    [Bound] private SceneObject PrizeTextLayer = null!;
    private bool isShown_;

    private static QuestController Quest => QuestController.Instance;

    protected override void OnEnabled() => Follow(AssetController.Instance.m_OnAssetDownloaded, OnFinalRewardAssetBundleLoaded);
    private void OnFinalRewardAssetBundleLoaded(AssetBundleWrapper bundle)
    {
        if (isShown_) ShowDice();
    }

    public void ShowDice()
    {
        isShown_ = true;
        QuestRewardSpriteResolver.UpdateFinalRewardLoadingState(dice, dice.Object.Parent!);
    }

    /// <summary>Hides the prize while it's still seen elsewhere.</summary>
    public void HideDice()
    {
        isShown_ = false;
        dice.Object.SetActive(false);
    }

    /// <summary>Says beside the prize how many milestones it takes. In a quest with a pass, the ladder says so.</summary>
    /// <param name="isTold">Whether there is no pass.</param>
    public void UpdatePrizeText(bool isTold)
    {
        PrizeTextLayer.SetActive(isTold);
        GetComponent<Looks>()!.Set("told", isTold);
        if (isTold)
            PrizeText.UpdateTokenAndRefresh("QUEST_STATIC_THEME_GRAND_REWARD_HEADER", ("NUM", $"{Quest.GetEventData().GetMaxMilestoneId()}"));
    }

    /// <param name="place">The place where the prize was seen until now.</param>
    public Tween JumpFrom(Frame place)
    {
        ShowDice();
        var to = dice.Frame.Position;
        (dice.Frame.Position, dice.Frame.Scale) = (place.ToWorld(place.Box.Center), new(place.Height / dice.Frame.Height));
        return new Sequence().Append(dice.Frame.Jump(to, JumpHeight, 1, JumpTime)).Join(dice.Frame.Scale(1, JumpTime).Ease(Ease.OutExpo)).CompleteWhenStopped();
    }

    private void OnDiceClicked()
    {
        if (!isShown_) return;
        TW.StatsController.CountV2("button", 1, Quest.GetEventData().Config.UseStaticAsset ? "events_static_grand_reward_preview" : "event_prize",
            Quest.GetEventId());
        Quest.ShowPreviewForFinalReward();
    }
}
