namespace Duzu;

/// <summary>The quest that connects the partner account: what it brings, and the way there.</summary>
public sealed class CrossPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>The browser may be done at any time.</summary>
    private const float BetweenLooks = 3;

    [Bound] private Label Title = null!, CampaignDescText = null!;
    [Bound] private RewardCards Rewards = null!;
    [Bound] private Button CampaignButton = null!;

    private static CrossPromoController Quests => CrossPromoController.Instance;

    public void OnPopupEnable()
    {
        Quests.OnXPromoDataUpdated += Show;
        DuzuCache.XPromoCountViewed = Quests.QuestCount;
        Show();
    }

    public void OnPopupDisable()
    {
        CancelAll();
        if (CrossPromoController.NullableInstance is { } quests) quests.OnXPromoDataUpdated -= Show;
    }

    private void Show()
    {
        if (Quests.Quest is not { } quest) return;
        Title.UpdateTextAndRefresh(TextOf(quest.TitleLoc));
        CampaignDescText.UpdateTextAndRefresh(TextOf(quest.DescriptionLoc));
        Rewards.Show(TokkaraPassReward.DeserializeBulk(Promise(quest.Rewards)));
        CampaignButton.Interactable = quest.QuestState != XPromoQuestState.REWARDED;
        CampaignButton.Label!.UpdateTokenAndRefresh(quest.QuestState switch { XPromoQuestState.COMPLETED => "COLLECT_TEXT_TOKEN", XPromoQuestState.REWARDED => "XPROMO_DONE", _ => "XPROMO_CONNECT" });
    }

    private static string TextOf(Dictionary<string, string> texts) => texts.GetValueOrDefault($"{DuzuCache.Language}") ?? texts.GetValueOrDefault($"{Languages.ENGLISH}") ?? "";

    /// <summary>Of several things the first is shown.</summary>
    private static JSONNode Promise(CPReward reward)
    {
        var promise = JSONNode.Object();
        if (reward.Dice.Length + reward.Frame.Length > 0)
            (((promise["assets"] = JSONNode.Object())["reward"] = JSONNode.Object())[reward.Dice.Length > 0 ? "dice" : "frame"] = JSONNode.Object())["id"] = JSONNode.Array([reward.Dice.Length > 0 ? reward.Dice : reward.Frame]);
        else if (reward.Cash > 0) promise["cash"] = reward.Cash;
        else if (reward.Coins > 0) promise["coins"] = reward.Coins;
        return promise;
    }

    private async Task OnKorrandIDClick(Button button)
    {
        if (Quests.Quest is not { } quest) return;
        SoundManager.Instance.PlayClickSound();
        DuzuCache.SetXPromoLastViewedQuestTimestamp(quest.QuestId, Clock.UtcNow.ToLocalTime());
        TW.StatsController.CountV2("button", 1, "cross_promo", "card_clicked", "PVIDConnect", $"state_{quest.QuestState}_{(quest.QuestState == XPromoQuestState.COMPLETED ? "claim" : "connect")}");
        if (quest.QuestState == XPromoQuestState.COMPLETED) await Quests.claimPVIDReward(button);
        else if (quest.QuestState == XPromoQuestState.UNCONNECTED && !Utils.CheckAndShowOfflinePopup() && Quests.Connect()) Schedule(LookAgain, BetweenLooks, BetweenLooks);
    }

    private void LookAgain()
    {
        if (Quests.Quest?.QuestState == XPromoQuestState.UNCONNECTED) Quests.fetchXPromoQuests();
        else CancelAll();
    }
}
