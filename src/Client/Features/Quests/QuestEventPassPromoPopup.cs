using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>All that the pass of one quest brings, and its price. It goes with the quest: nobody pays for another one than they see.</summary>
public sealed class QuestEventPassPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Promise = null!, CutPrice = null!;
    [Bound] private SceneObject Rewards = null!, Reward = null!;
    [Bound] private OfferButton BuyButton = null!;
    private string event_ = "";

    private static QuestController Quest => QuestController.Instance;

    public void OnPopupEnable()
    {
        event_ = Quest.Event.Id;
        Quest.Changed += CloseWhenOver;
        Schedule(CloseWhenOver, 1, 1);
        Promise.UpdateTokenAndRefresh("QUEST_PASS_TEXT", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Quest.SecondsLeft) });
        foreach (var old in Rewards.Children.Where(child => child != Reward).ToArray()) old.Destroy();
        var rewards = TokkaraPassReward.MergeRewards(Quest.Event.Milestones.SelectMany(milestone => milestone.PassReward.Items));
        Rewards.GetComponent<Grid>()!.Columns = Math.Min(5, rewards.Count);
        foreach (var reward in rewards)
        {
            var place = Reward.Copy(Rewards);
            place.SetActive(true);
            place.GetComponentInChildren<GenericRewardIconCard>(true)!.SetReward(reward);
        }
        if (Quest.Event.PassIAPPack is not { } pack) return;
        BuyButton.Set(pack.pkgId, pack.amount, "quest_pass");
        Utils.GetPriceInfoForPack(pack, out _, out var before, out var percent);
        CutPrice.Object.SetActive(before.Length > 0);
        CutPrice.Text = $"<s>{before}</s> −{percent}%";
    }

    public void OnPopupDisable()
    {
        CancelAll();
        if (QuestController.NullableInstance is { } quest) quest.Changed -= CloseWhenOver;
    }

    private void CloseWhenOver()
    {
        if (Quest.Event.Id != event_ || !BuyPopupEventPassCard.IsOffered) Hide();
    }
}

/// <summary>The pass was bought. Behind it the quest opens.</summary>
public sealed class QuestPassCongratsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float JumpTime = .5f, JumpFrom = -500;

    [Bound] private Frame Ticket = null!;
    [Bound] private Label EventName = null!;

    public void OnPopupEnable()
    {
        EventName.UpdateTokenAndRefresh(QuestController.Instance.Event.Config.name);
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_PASS_CONGRATS, SOUNDPOOL.COMMON);
        Ticket.AnchoredPosition = new(0, JumpFrom);
        Ticket.MoveAnchored(default, JumpTime).Ease(Ease.OutBack).CompleteWhenStopped();
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    public void OnPopupDisable()
    {
        if (!PopupController.Instance.IsActive(POPUPS.QUEST_POPUP)) ActionShowQuestPopup.Create("event_pass").RunAction();
    }

    /// <summary>In a game only the locks open.</summary>
    internal static IEnumerator? ShowFor(DuzuRewards bought) =>
        bought.quest.Exists && QuestController.Instance.HasOwnedEventPass && bought.questMilestones == 0 && SceneController.Instance.IsInLobby() ? Show() : null;

    private static IEnumerator Show()
    {
        ActionShowPopup.Create(POPUPS.QUEST_PASS_CONGRATS_POPUP).RunAction();
        yield return Wait.Until(() => !PopupController.Instance.IsActive(POPUPS.QUEST_PASS_CONGRATS_POPUP));
    }
}
